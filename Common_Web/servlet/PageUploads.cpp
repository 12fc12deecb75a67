#include "absent.h"

#include <unistd.h>
#include <algorithm>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include "PageUploads.h"

bool IsPlainFileName(const std::string& name)
{
    const auto isPartOfPath = [](unsigned char c) { return c < ' ' || c == '/' || c == '\\'; };
    return !name.empty() && name != "." && name != ".." && std::none_of(name.begin(), name.end(), isPartOfPath);
}

// Only a path that the server has made counts: a text field of that name could hold any.
UploadedFile::UploadedFile(HttpRequest* request, const char* field, const std::string& pattern)
{
    const size_t fixed = pattern.rfind("XXXXXX");
    if (request->saveUploadFiles(pattern.c_str()) < 1)
        return;
    const char** values = request->getParameterValues(field);
    if (!values || !values[0] || !values[1])
        return;
    const std::string path = values[0];
    if (path.size() != pattern.size() || path.compare(0, fixed, pattern, 0, fixed) != 0 ||
        !IsPlainFileName(path.substr(fixed)))
        return;
    m_sPath = path;
    GetSimpleUpdateFileName(values[1], m_sName);
    if (!IsPlainFileName(m_sName))
        m_sName.clear();
}

bool UploadedFile::MoveTo(const std::string& target) const
{
    return Exists() && RenameUploadFile(m_sPath.c_str(), target.c_str()) == 1;
}

// Between file systems the copy is made beside the target.
int RenameUploadFile(const char* from, const char* to)
{
    if (rename(from, to) == 0)
        return 1;
    const std::string beside = std::string(to) + ".new";
    std::error_code error;
    if (!std::filesystem::copy_file(from, beside, std::filesystem::copy_options::overwrite_existing, error) ||
        rename(beside.c_str(), to) != 0) {
        unlink(beside.c_str());
        return 0;
    }
    unlink(from);
    return 1;
}

int GetSimpleUpdateFileName(const char* path, std::string& name)
{
    if (!path)
        return 0;
    const std::string text = path;
    name = text.substr(text.find_last_of("/\\") + 1);
    return 1;
}

int CheckUploadFile(HttpRequest* request, const char* partition, const char* folder, std::string& message,
                    bool uploadOnly, long maxTotal, long leastFree)
{
    Absent(__func__);
    return {};
}

int CheckConfigFreeSize(HttpRequest* request, HttpResponse* response, const char* path, bool isFolder)
{
    Absent(__func__);
    return {};
}

long GetFileSize(const char* path)
{
    Absent(__func__);
    return {};
}

long GetDirSize(const char* path)
{
    Absent(__func__);
    return {};
}

long GetPartionFreeSize(const char* path)
{
    Absent(__func__);
    return {};
}

bool UnpackArchive(const std::string& archive, const std::string& folder)
{
    Absent(__func__);
    return {};
}
