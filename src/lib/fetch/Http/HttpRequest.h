// The text of an HTTP request.
#pragma once
#include <string>
#include <utility>
#include <vector>
#include "fetch.h"

// The host, followed by its port unless that is the scheme's default.
std::string HostAndPort(const dl_url& url);

class CHttpRequest {
public:
    CHttpRequest() = default;
    // Further header lines are sent as they are, after the client's own.
    CHttpRequest(int method, std::string furtherHeaders, std::string body)
        : m_method(method), m_furtherHeaders(std::move(furtherHeaders)), m_body(std::move(body))
    {
    }

    // Sets a form with one file as the body: 0 or a DL_RESULT. The further headers name its boundary.
    int SetFile(const std::string& path);

    int SetTarget(const dl_url& url); // DL_ERR_URL for an unknown method
    void SetHeader(const std::string& name, const std::string& value);
    void RemoveHeader(const std::string& name);
    void AddOwnHeaders(const dl_url& url, const std::string& userAgent);
    void ChangeToGet();

    const char* Method() const; // null for an unknown one
    const std::string& Path() const { return m_path; }
    std::string Text() const;

private:
    int m_method = DL_HTTP_GET;
    std::string m_path;
    std::string m_line; // with its CR LF
    std::vector<std::pair<std::string, std::string>> m_headers;
    std::string m_furtherHeaders;
    std::string m_body;
};
