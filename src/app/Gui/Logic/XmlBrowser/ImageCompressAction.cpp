#include <sys/wait.h>
#include <fstream>
#include <iterator>
#include <mutex>
#include "LoadActions.h"
#include "etlFile.h"
#include "machine.h"
#include "trace.h"

constexpr char kAnswer[] = "/tmp/imageScale.out";

CImageCompressAction::CImageCompressAction(const std::string& imageFile, const CompressImgParam& param)
    : CXMLBrowserAction(LOAD_OPT_COMPRESS), m_imageFile(imageFile), m_param(param)
{
}

// The tool answers by a file, which all its runs share.
static std::string Scale(const std::string& source, const CompressImgParam& param)
{
    static std::mutex oneAtATime;
    const std::lock_guard lock(oneAtATime);
    remove(kAnswer);
    const std::string width = std::to_string(param.width), height = std::to_string(param.height),
                      limit = std::to_string(param.limit);
    const char* const arguments[] = {"/phone/scripts/imageScale.sh", source.c_str(),     width.c_str(),
                                     height.c_str(),                 param.file.c_str(), limit.c_str(),
                                     nullptr};
    app_log(MODULE_XML_BROWSER, 6, "system: %s %s %s %s %s %s\n", arguments[0], arguments[1], arguments[2], arguments[3],
            arguments[4], arguments[5]);
    const int status = g_machine.run(arguments, nullptr, true);
    if (status == -1 || !WIFEXITED(status))
        return "";
    std::ifstream answer(kAnswer);
    return {std::istreambuf_iterator<char>(answer), {}};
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
    const std::string answer = Scale(m_imageFile, m_param);
    if (answer == "2")
        app_log(MODULE_XML_BROWSER, 6, "Too hight of resolution!\n");
    m_error = answer == "1" ? 0 : answer == "2" ? 3 : 4;
    m_param.result = m_error == 0;
    return true;
}
