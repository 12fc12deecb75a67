/*
 * Carries one request through redirects and login challenges to its final response. Prepare comes
 * first, then UseLogins if there are several logins, then Run. Run connects, sends and reads the
 * head of the response, and a table picks the step for its status. A step updates the URL, the
 * request, the login and, where needed, the connection, and its DL_OK makes Run send the request
 * again. The connection and response belong to the caller, who reads the body from them
 * afterwards.
 */
#include "HttpExchange.h"
#include <strings.h>
#include <algorithm>
#include <cerrno>
#include "TransferResult.h"

static const int kHttps = 1;

// A status that isn't listed is final and goes to the caller as it is, 304 and 407 included.
const CHttpExchange::Step CHttpExchange::kSteps[] = {
    {301, &CHttpExchange::Redirect},
    {302, &CHttpExchange::Redirect},
    {303, &CHttpExchange::Redirect},
    {307, &CHttpExchange::Redirect},
    {308, &CHttpExchange::Redirect},
    {401, &CHttpExchange::AnswerChallenge},
};

static std::string TextOf(const char* text)
{
    return text ? text : "";
}

int CHttpExchange::Prepare(const dl_url_info& info, const char* file)
{
    int code = DL_OK;
    m_url.reset(dl_url_parse(info.url, info.user, info.password, &code));
    // connect_url only says where to connect; the request and the TLS host name still come from
    // the URL itself.
    if (m_url && info.connect_url)
        m_connectUrl.reset(dl_url_parse(info.connect_url, nullptr, nullptr, &code));
    if (code != DL_OK)
        return code;
    m_url->method = info.method;
    m_logins = {{TextOf(info.user), TextOf(info.password)}};

    m_request = CHttpRequest(info.method, TextOf(info.headers), TextOf(info.body));
    code = m_request.SetTarget(*m_url);
    if (code == DL_OK && file)
        code = m_request.SetFile(file);
    if (code != DL_OK)
        return Refuse(LIBD_HTTP, code, "make request error\n");
    m_request.AddOwnHeaders(*m_url, m_settings.userAgent);
    return DL_OK;
}

void CHttpExchange::UseLogins(std::vector<Login> logins)
{
    m_logins = std::move(logins);
    // One answer for each login, so with two logins a third 401 ends in DL_ERR_AUTH.
    m_answersAllowed = m_logins.size();
}

int CHttpExchange::Run(char* urlBuffer)
{
    m_urlBuffer = urlBuffer;
    int result = Connect();
    if (result == DL_OK)
        result = Send();
    while (result == DL_OK) {
        const int status = m_response.ReadHead(m_connection);
        const auto step =
            std::find_if(std::begin(kSteps), std::end(kSteps), [&](auto& each) { return each.status == status; });
        if (step == std::end(kSteps))
            return status;
        // Any result but DL_OK ends the loop and is returned, even a positive one such as the 401
        // from AnswerChallenge.
        result = (this->*step->next)(status);
        if (result == DL_OK && Send() != DL_OK)
            return Refuse(LIBD_HTTP, DL_ERR_SEND, "Request Send Error\n");
    }
    return result;
}

int CHttpExchange::Connect()
{
    const dl_url& peer = m_connectUrl ? *m_connectUrl : *m_url;
    int code = m_connection.Open(peer.host, peer.port, m_settings);
    // The scheme and host of the URL count here, not those of the connect URL: TLS has to reach
    // the server that the request is meant for.
    if (code == DL_OK && m_url->scheme == kHttps)
        code = m_connection.StartTls(m_url->host, m_settings);
    return code == DL_OK ? DL_OK : Refuse(LIBD_HTTP, code, "Connect Error\n");
}

int CHttpExchange::Reconnect()
{
    const int code = Connect();
    // A certificate error stays recognisable; other failures become DL_ERR_CONNECT.
    return code == DL_OK || code == DL_ERR_CERTIFICATE ? code : DL_ERR_CONNECT;
}

int CHttpExchange::Send()
{
    if (m_connection.Write(m_request.Text()) == 0)
        return DL_OK;
    libd_log(LIBD_HTTP, LIBD_ERROR, "write error, errno %d\n", errno);
    return DL_ERR_SEND;
}

int CHttpExchange::Redirect(int status)
{
    // With a limit of 5, the sixth redirect fails, and 0 forbids them all. The count runs through
    // the whole exchange, with challenges in between.
    if (m_redirects++ >= m_settings.maxRedirects)
        return DL_ERR_REDIRECT;
    const char* location = m_response.Find("location");
    if (!location)
        return Refuse(LIBD_HTTP, DL_ERR_REDIRECT, "Can't find location header\n");
    libd_log(LIBD_HTTP, LIBD_NOTICE, "redirect to new url\n");
    // Has to come before m_url changes, since a relative location refers to the old URL. The
    // caller's buffer thus ends up with the last target, and stays empty without a redirect.
    const std::string address = Target(location);
    CopyText(m_urlBuffer, DL_URL_BUFFER_SIZE, address);
    UrlRecord target(dl_url_parse(address.c_str(), m_url->user, m_url->password, nullptr), dl_url_free);
    if (!target)
        return DL_ERR_REDIRECT_URL;

    // This and LeaveOrigin compare with the old URL, so both must precede the move.
    const bool sameScheme = target->scheme == m_url->scheme;
    LeaveOrigin(*target);
    m_url = std::move(target);
    // The other redirects keep the method.
    if (status == 303)
        m_request.ChangeToGet();
    m_request.SetTarget(*m_url);
    // A Digest answer covers the path and has to be computed again after SetTarget. If the origin
    // has changed, LeaveOrigin has reset `done`, and no login goes along.
    if (m_auth.server.done && Authorize() != DL_OK)
        return DL_ERR_AUTH;
    // With a connect URL the peer stays the same, so the connection can serve again. The old body
    // must be read first, or its bytes would be taken for the next head.
    if (m_connectUrl && sameScheme && m_response.SkipBody(m_connection))
        return DL_OK;
    return Reconnect();
}

// "/a/b/../c" leads to "/a/c".
static std::string RemoveDotSegments(const std::string& path)
{
    std::string direct;
    for (size_t begin = 0, end; begin < path.size(); begin = end) {
        // Each part starts with its own slash, hence the search from begin + 1: "/a/b/../c" falls
        // into "/a", "/b", "/.." and "/c".
        end = std::min(path.find('/', begin + 1), path.size());
        const std::string part = path.substr(begin, end - begin);
        if (part == "/..")
            direct.erase(std::min(direct.rfind('/'), direct.size()));
        else if (part != "/.")
            direct += part;
        // A dot segment at the end names a directory and keeps its slash: "/a/b/.." becomes "/a/".
        if (end == path.size() && (part == "/.." || part == "/."))
            direct += '/';
    }
    return direct;
}

// Resolves a location, which may be relative to the URL of the request.
std::string CHttpExchange::Target(const std::string& location) const
{
    const size_t mark = location.find_first_of(":/?#");
    if (mark != std::string::npos && location[mark] == ':')
        return location;
    const std::string scheme = m_url->scheme == kHttps ? "https:" : "http:";
    if (location.compare(0, 2, "//") == 0)
        return scheme + location;
    const std::string here = m_url->path, path = here.substr(0, here.find('?'));
    const std::string server = scheme + "//" + HostAndPort(*m_url);
    if (location.empty() || location[0] == '#')
        return server + here;
    if (location[0] == '?')
        return server + path + location;
    // A location "c" seen from "/a/b?x=1" becomes "/a/c": the query is already cut off and the
    // last part gives way.
    const std::string whole = location[0] == '/' ? location : path.substr(0, path.rfind('/') + 1) + location;
    // Dots after the question mark or hash are data and must not be resolved.
    const size_t query = std::min(whole.find_first_of("?#"), whole.size());
    return server + RemoveDotSegments(whole.substr(0, query)) + whole.substr(query);
}

// Drops the login when a redirect changes the host, port or scheme, so that nobody else can read it. Only a host that
// redirects from http to its own https pages may still ask for the login.
void CHttpExchange::LeaveOrigin(const dl_url& target)
{
    const bool sameHost = strcasecmp(target.host, m_url->host) == 0;
    if (sameHost && target.scheme == m_url->scheme && target.port == m_url->port)
        return;
    // Once false, this stays false, so a later redirect back to the first host doesn't bring the
    // login back.
    m_mayLogIn = m_mayLogIn && sameHost && target.scheme == kHttps && m_url->scheme != kHttps;
    m_auth = {};
    m_request.RemoveHeader("Authorization");
}

int CHttpExchange::AnswerChallenge(int status)
{
    if (m_answers >= m_answersAllowed || !m_mayLogIn)
        return DL_ERR_AUTH;
    // Without a challenge there is nothing to answer, and the 401 becomes the final status.
    if (!m_response.Find("www-authenticate"))
        return status;
    if (!ChooseChallenge())
        return Refuse(LIBD_HTTP, DL_ERR_AUTH, "Input Auth Error\n");

    // Each answer takes the next login. If more answers than logins are allowed, the last login is
    // used again.
    const Login& login = m_logins[std::min(m_answers++, m_logins.size() - 1)];
    m_auth.server.user = login.user;
    m_auth.server.password = login.password;
    if (Authorize() != DL_OK)
        return DL_ERR_AUTH;
    libd_log(LIBD_HTTP, LIBD_NOTICE, "Reconnect %s:%d\n", m_url->host, m_url->port);
    // A new connection spares reading the rest of the 401's body.
    return Reconnect();
}

// Servers may offer several schemes, each in a header of its own. Prefers Digest, since Basic sends the password in
// clear text.
bool CHttpExchange::ChooseChallenge()
{
    for (const int scheme : {AUTH_DIGEST, AUTH_BASIC}) {
        for (int i = 0; const char* challenge = m_response.Find("www-authenticate", i); i++) {
            // Every call overwrites m_auth.server, so the search must stop at the match. With
            // Basic listed before Digest, the first round parses Basic, passes it over and returns
            // with Digest in place.
            if (Curl_input_auth(m_auth, 0, challenge) == CHALLENGE_USABLE && m_auth.server.scheme == scheme)
                return true;
        }
    }
    return false;
}

// Computes the login header for the current request: a Digest answer is valid for one method and path only.
int CHttpExchange::Authorize()
{
    if (Curl_output_auth(m_auth, 0, m_request.Method(), m_request.Path().c_str()) != ANSWER_BUILT)
        return Refuse(LIBD_HTTP, DL_ERR_AUTH, "Output Auth Error\n");
    const std::string& line = m_auth.server.answer;
    // SetHeader takes name and value apart, so "Authorization: Basic eA==" with its CR LF is cut
    // to "Basic eA==".
    const size_t begin = line.find(' ') + 1;
    m_request.SetHeader("Authorization", line.substr(begin, line.find("\r\n") - begin));
    return DL_OK;
}
