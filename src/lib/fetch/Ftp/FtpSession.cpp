/*
 * Logs in on a control connection and opens a second connection for the data. Each command goes
 * out on the control connection and its reply is read before the next command, so the two stay in
 * step. LogIn has to succeed before OpenData, which asks for a port and needs the address of the
 * control connection's peer. Positive results are the server's codes, negative ones are local
 * failures, and Expect turns both into 0 or an error.
 */
#include "FtpSession.h"
#include "TransferResult.h"

static const size_t kLongestLine = 8 * 1024;
static const size_t kLongestReply = 64 * 1024;

int CFtpSession::ReadReply()
{
    const auto end = PeerClock::now() + std::chrono::seconds(m_settings.timeout);
    std::string line;
    // Time and size limit the whole reply, not each line, so endless continuation lines can't hold
    // the caller. The 2 stands for CR LF and makes empty lines count too.
    for (size_t length = 0; length < kLongestReply && PeerClock::now() < end; length += line.size() + 2) {
        if (m_control.ReadLine(line, kLongestLine) != 0)
            return DL_ERR_READ;
        if (const auto reply = ParseFtpReply(line)) {
            m_reply = *reply;
            return m_reply.code;
        }
    }
    return DL_ERR_READ;
}

int CFtpSession::Command(const std::string& name, const std::string& argument)
{
    const std::string line = argument.empty() ? name : name + " " + argument;
    if (m_control.Write(line + "\r\n") == 0)
        return ReadReply();
    // The password must not reach the log.
    libd_log(LIBD_FTP, LIBD_ERROR, "Error send command %s\n", name == "PASS" ? "PASS" : line.c_str());
    return DL_ERR_SEND;
}

static int Expect(int reply, int wanted, int otherwise = DL_ERR_FTP_REPLY)
{
    // A negative reply, such as a failed read, passes through unchanged; only a real but unwanted
    // code becomes `otherwise`.
    return reply == wanted ? 0 : reply < 0 ? reply : otherwise;
}

int CFtpSession::Authenticate(const std::string& user, const std::string& password)
{
    if (const int fault = Expect(ReadReply(), 220))
        return fault;
    const int reply = Command("USER", user.empty() ? "anonymous" : user);
    // 331 asks for a password. Some servers answer USER with 230 at once, and then PASS is left
    // out.
    const int fault = reply == 331 ? Expect(Command("PASS", password), 230, DL_ERR_FTP_PASSWORD)
                                   : Expect(reply, 230, DL_ERR_FTP_USER);
    // Binary type, or the server might convert line ends.
    return fault ? fault : Expect(Command("TYPE", "I"), 200);
}

int CFtpSession::LogIn(const std::string& host, int port, const std::string& user, const std::string& password)
{
    if (const int fault = m_control.Open(host, port, m_settings)) {
        libd_log(LIBD_FTP, LIBD_ERROR, "Connect Error\n");
        return fault;
    }
    const int fault = Authenticate(user, password);
    if (fault)
        libd_log(LIBD_FTP, LIBD_ERROR, "ftp login error\n");
    return fault;
}

int CFtpSession::AskFor(const char* command, int& port)
{
    // Only the first letter tells EPSV from PASV, and it selects both the expected code and the
    // parser.
    const bool extended = command[0] == 'E';
    if (const int fault = Expect(Command(command), extended ? 229 : 227))
        return fault;
    const auto found = extended ? ParseFtpExtendedPassive(LastReply()) : ParseFtpPassive(LastReply());
    port = found.value_or(0);
    return found ? 0 : Refuse(LIBD_FTP, DL_ERR_FTP_REPLY, "Passive mode string format error\n");
}

int CFtpSession::AskForPort(int& port)
{
    if (!m_settings.useIPv6)
        return AskFor("PASV", port);
    const int fault = AskFor("EPSV", port);
    // 522 means that the server doesn't support the network protocol. Only then is PASV worth a
    // try; other faults go to the caller.
    if (fault != DL_ERR_FTP_REPLY || LastReply().find("522") == std::string::npos)
        return fault;
    libd_log(LIBD_FTP, LIBD_WARNING, "ERRFTP:[%s], Try use PASV\n", LastReply().c_str());
    return AskFor("PASV", port);
}

int CFtpSession::OpenData()
{
    int port;
    if (const int fault = AskForPort(port))
        return fault;
    const int fault = m_data.Open(m_control.PeerAddress(), port, m_settings);
    if (fault)
        libd_log(LIBD_FTP, LIBD_ERROR, "Create data connection failed\n");
    return fault;
}
