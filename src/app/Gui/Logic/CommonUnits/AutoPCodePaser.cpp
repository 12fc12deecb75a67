#include "absent.h"

#include "AutoPCodePaser.h"

void CAutoPCodePaser::Init()
{
    Absent(__func__);
}

void CAutoPCodePaser::Release()
{
    Absent(__func__);
}

int CAutoPCodePaser::MatchAutoProvisionPrefix(const std::string& text)
{
    Absent(__func__);
    return {};
}

int CAutoPCodePaser::MatchAutopEnterCode(const std::string& text)
{
    Absent(__func__);
    return {};
}

int CAutoPCodePaser::MatchAutoPCodePrefix(const std::string& text)
{
    Absent(__func__);
    return {};
}

const autop_info* CAutoPCodePaser::GetMatchedAutopData() const
{
    Absent(__func__);
    return {};
}

CAutoPCodePaser* GetParserInstance()
{
    static auto* const instance = new CAutoPCodePaser;
    return instance;
}
