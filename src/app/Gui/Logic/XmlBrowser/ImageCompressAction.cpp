#include "absent.h"

#include "LoadActions.h"

CImageCompressAction::CImageCompressAction(const std::string& imageFile, const CompressImgParam& param)
    : CXMLBrowserAction(LOAD_OPT_TYPE{}), m_imageFile()
{
    Absent(__func__);
}

bool CImageCompressAction::Exec()
{
    Absent(__func__);
    return {};
}
