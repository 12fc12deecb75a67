#include "absent.h"

#include "awaymode.h"

int fwd_SetPhoneCfg(const char* text)
{
    Absent(__func__);
    return {};
}

int fwd_GetFwdInfo(ETL_StringHelper::chReferenceStringT<char>& text, int account)
{
    Absent(__func__);
    return {};
}
