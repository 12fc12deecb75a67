// The XSI server, for tests. It knows the user "ann@pbx" with the password "secret".
#pragma once
#include <cstdlib>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <utility>
#include <vector>
#include "Servers.h"
#include "configParser.h"

// Answers HTTP requests on the local machine from documents a test stores by target, and records
// the requests that would change something. Serve parses one request from a client and checks its
// credentials, then Status picks the result from the refusals, the stored documents and the
// optional callback. The test's calls and Status share the maps and the list under m_lock.
// SetAccount points the first account at this server's port, so it has to run before the code
// under test reads those settings.
class XsiServer {
public:
    // Returns the HTTP status. `target` is the part of the URL after the user, `document` the one stored for it.
    using Answer = std::function<int(const std::string& method, const std::string& target, const std::string& body,
                                     std::string& document)>;

    explicit XsiServer(Answer answer = nullptr) : m_answer(std::move(answer)) {}

    void SetAccount(const std::string& password = "secret") const           // of the first line
    {
        const std::pair<const char*, std::string> settings[] = {
            {"AccountBroadsoftXSIServerType", "http"},
            {"AccountBroadsoftXSIHostAddr",   "127.0.0.1"},
            {"AccountBroadsoftXSIPort",       std::to_string(m_server.Port())},
            {"AccountBroadsoftXSIUserID",     "ann@pbx"},
            {"AccountBroadsoftXSIPassword",   password},
        };
        for (const auto& [key, value] : settings)
            configParser_SetConfigString(configParser_GetAccountConfigName(key, 0).c_str(), value.c_str());
    }
    void SetDocument(const std::string& target, const std::string& document)
    {
        const std::lock_guard lock(m_lock);
        m_documents[target] = document;
    }
    void Refuse(const std::string& request, int status)                     // all that contain `request`; 0: no more
    {
        const std::lock_guard lock(m_lock);
        m_refused[request] = status;
    }
    std::vector<std::string> Changes()          // "PUT calls/1 BODY": new requests other than GET
    {
        const std::lock_guard lock(m_lock);
        return std::exchange(m_changes, {});
    }

private:
    void Serve(int client)
    {
        const std::string head = ScriptedServer::Hear(client, "\r\n\r\n");
        const size_t length = head.find("Content-Length:"), user = head.find("/user/ann");
        // The 15 skips the header name and its colon, and strtoul skips the blank after it.
        // Without the header the body stays empty and nothing more is read.
        std::string body(length == std::string::npos ? 0 : strtoul(head.c_str() + length + 15, nullptr, 10), ' ');
        if (!body.empty())
            recv(client, body.data(), body.size(), MSG_WAITALL);
        const std::string method = head.substr(0, head.find(' '));
        // The search starts past "/user/", so it finds the slash that ends the user name: "PUT
        // /x/user/ann@pbx/calls/1 HTTP/1.1" gives the target "calls/1".
        const size_t begin = user == std::string::npos ? user : head.find('/', user + 6);
        const std::string target =
            begin == std::string::npos ? "" : head.substr(begin + 1, head.find(' ', begin) - begin - 1);

        std::string document;
        // A request without the expected credentials never reaches Status, so it is not recorded
        // and gets an empty document.
        const int status = head.find("Basic YW5uQHBieDpzZWNyZXQ=") == std::string::npos
                               ? 401
                               : Status(method, target, body, document);
        ScriptedServer::Say(client, "HTTP/1.1 " + std::to_string(status) +
                                        " X\r\nWWW-Authenticate: Basic realm=\"xsi\"\r\nContent-Length: " +
                                        std::to_string(document.size()) + "\r\n\r\n" + document);
    }

    int Status(const std::string& method, const std::string& target, const std::string& body, std::string& document)
    {
        const std::lock_guard lock(m_lock);
        const std::string request = method + " " + target;
        // A refusal returns before the request is recorded, so Changes omits it. If several
        // entries match, the first in key order wins.
        for (const auto& [refused, status] : m_refused)
            if (status != 0 && request.find(refused) != std::string::npos)
                return status;
        if (method != "GET")
            m_changes.push_back(body.empty() ? request : request + " " + body);
        // An unknown target yields an empty document with status 200. The callback edits a copy,
        // for this reply only, and runs with m_lock held, so it must not call SetDocument, Refuse
        // or Changes.
        document = m_documents[target];
        return m_answer ? m_answer(method, target, body, document) : 200;
    }

    const Answer m_answer;
    std::mutex m_lock;
    std::map<std::string, std::string> m_documents;
    std::map<std::string, int> m_refused;
    std::vector<std::string> m_changes;
    // Declared last so that it is built after the state Serve uses and destroyed before it.
    ScriptedServer m_server{[this](int client) { Serve(client); }};
};
