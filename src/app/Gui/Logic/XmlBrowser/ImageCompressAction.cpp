/*
 * Scales an image file to the requested size and leaves the outcome in m_error and m_param.result.
 */
#include "ImageScale.h"
#include "LoadActions.h"
#include "etlFile.h"
#include "trace.h"

CImageCompressAction::CImageCompressAction(const std::string& imageFile, const CompressImgParam& param)
    : CXMLBrowserAction(LOAD_OPT_COMPRESS), m_imageFile(imageFile), m_param(param)
{
}

bool CImageCompressAction::Exec()
{
    m_param.result = false;
    if (m_param.width < 1 || m_param.height < 1) {
        app_log(MODULE_XML_BROWSER, 6, "Invalid compress param.\n");
        m_error = 2;
        return false;
    }
    if (!pathFileExist(m_imageFile.c_str())) {
        m_error = 1;
        return false;
    }
    const SCALE_RESULT result = ScaleImage(m_imageFile, m_param.file, m_param.width, m_param.height, m_param.limit);
    if (result == SCALE_TOO_LARGE)
        app_log(MODULE_XML_BROWSER, 6, "Too hight of resolution!\n");
    // 0 is success, 3 too large and 4 any other scaling failure; 1 and 2 were set above for a
    // missing file and a bad size. Exec still returns true here, so callers must look at the
    // result.
    m_error = result == SCALE_DONE ? 0 : result == SCALE_TOO_LARGE ? 3 : 4;
    m_param.result = m_error == 0;
    return true;
}
