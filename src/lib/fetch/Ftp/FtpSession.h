// A login on an FTP server and the connection for one file. Results are 0 or a DL_RESULT; for DL_ERR_FTP_REPLY,
// LastReply tells the server's reason.
#pragma once
#include <string>
#include "Connection.h"
#include "FtpReply.h"

class CFtpSession {
public:
    explicit CFtpSession(const TransferSettings& settings) : m_settings(settings) {}

    int LogIn(const std::string& host, int port, const std::string& user, const std::string& password);
    int OpenData(); // passive: the server chooses the port

    // Sends a command and returns the code of the reply, or a DL_RESULT.
    int Command(const std::string& name, const std::string& argument = "");
    int ReadReply();
    const std::string& LastReply() const { return m_reply.text; }

    const TransferSettings& Settings() const { return m_settings; }
    CConnection& Data() { return m_data; }

    // ---- Not called in this phone

    void SetTimeout(int seconds) { m_settings.timeout = uint32_t(seconds); }

private:
    int Authenticate(const std::string& user, const std::string& password);
    int AskForPort(int& port);
    int AskFor(const char* command, int& port);

    TransferSettings m_settings;
    CConnection m_control, m_data;
    FtpReply m_reply;
};
