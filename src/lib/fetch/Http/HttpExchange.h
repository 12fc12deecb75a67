// Sends a request, and sends it again as redirects and challenges ask for, until there is a response for the caller.
#pragma once
#include <memory>
#include <string>
#include <vector>
#include "Connection.h"
#include "HttpAuth.h"
#include "HttpRequest.h"
#include "HttpResponse.h"

struct Login {
    std::string user, password;
};

class CHttpExchange {
public:
    CHttpExchange(CConnection& connection, CHttpResponse& response, const TransferSettings& settings)
        : m_connection(connection), m_response(response), m_settings(settings), m_answersAllowed(settings.authTimes)
    {
    }

    // A file, if given, is sent as a form. 0 or a DL_RESULT.
    int Prepare(const dl_url_info& info, const char* file);

    // Answers each challenge with the next of these logins, instead of always with the login of the request.
    void UseLogins(std::vector<Login> logins);

    // The final status, or a DL_RESULT. urlBuffer receives the target of each redirect.
    int Run(char* urlBuffer);

private:
    struct Step {
        int status;
        int (CHttpExchange::*next)(int status);
    };
    static const Step kSteps[];

    int Connect();
    int Reconnect();
    int Send();
    int Redirect(int status);
    int AnswerChallenge(int status);
    bool ChooseChallenge();
    int Authorize();
    std::string Target(const std::string& location) const;
    void LeaveOrigin(const dl_url& target);

    using UrlRecord = std::unique_ptr<dl_url, decltype(&dl_url_free)>;

    CConnection& m_connection;
    CHttpResponse& m_response;
    const TransferSettings m_settings;
    UrlRecord m_url{nullptr, dl_url_free}, m_connectUrl{nullptr, dl_url_free};
    CHttpRequest m_request;
    AuthState m_auth;
    std::vector<Login> m_logins;
    size_t m_answers = 0, m_answersAllowed;
    size_t m_redirects = 0;
    bool m_mayLogIn = true;
    char* m_urlBuffer = nullptr;
};
