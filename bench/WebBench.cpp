// Pages of the web management over HTTP, compared with a plain file from the same server.
#include <arpa/inet.h>
#include <benchmark/benchmark.h>
#include <sys/socket.h>
#include <unistd.h>
#include <fstream>
#include <optional>
#include "configParser.h"
#include "Servers.h"

constexpr int kPort = 18080;

class Connection {                              // kept alive, as a browser does
public:
    Connection() : m_socket(socket(AF_INET, SOCK_STREAM, 0))
    {
        sockaddr_in server{AF_INET, htons(kPort), {htonl(INADDR_LOOPBACK)}, {}};
        if (connect(m_socket, reinterpret_cast<sockaddr*>(&server), sizeof server) != 0)
            abort();
    }
    ~Connection() { close(m_socket); }

    // Sends one request and reads exactly until its answer ends, since bytes left over in the
    // socket would be taken for the start of the next answer. Any failure ends the program, so no
    // broken run is reported.
    std::string Ask(const std::string& method, const std::string& path, const std::string& body = "")
    {
        const std::string request = method + " " + path + " HTTP/1.1\r\nHost: localhost\r\nCookie: " + s_sCookie +
                                    "\r\nContent-Type: application/x-www-form-urlencoded\r\nContent-Length: " +
                                    std::to_string(body.size()) + "\r\n\r\n" + body;
        if (write(m_socket, request.data(), request.size()) != ssize_t(request.size()))
            abort();
        std::string answer;
        // The headers may arrive in several parts; their end must be there before the length can
        // be looked up.
        while (answer.find("\r\n\r\n") == std::string::npos)
            Read(answer);
        const size_t length = answer.find("Content-Length: "), end = answer.find("\r\n\r\n") + 4;
        // Without the header find gives npos, which is larger than any end, and a match inside the
        // body lies behind end too; both lead to the chunked case. Else the 16 skips
        // "Content-Length: ": with headers of 200 bytes and a length of 1,000 it reads on until
        // 1,200.
        if (length < end)
            while (answer.size() < end + strtoul(answer.c_str() + length + 16, nullptr, 10))
                Read(answer);
        else
            while (answer.compare(answer.size() - 5, 5, "0\r\n\r\n") != 0)      // in chunks
                Read(answer);
        return answer;
    }
    void LogIn()
    {
        const std::string answer = Ask("POST", "/servlet?p=login&q=login", "username=admin&pwd=admin");
        // 12 is the length of "Set-Cookie: ". From "Set-Cookie: a=1; Path=/" it keeps "a=1".
        const size_t cookie = answer.find("Set-Cookie: ") + 12;
        s_sCookie = answer.substr(cookie, answer.find(';', cookie) - cookie);
    }

private:
    void Read(std::string& answer)
    {
        char part[65536];
        const ssize_t count = read(m_socket, part, sizeof part);
        // 0 means that the server has closed the connection, so the rest of the answer will not
        // come.
        if (count <= 0)
            abort();
        answer.append(part, size_t(count));
    }

    // Shared by all connections, so that one login also serves those opened later.
    inline static std::string s_sCookie;
    const int m_socket;
};

static void StartServer()
{
    static bool started = false;
    // Page runs several times, but files and servers are set up only at the first call.
    if (std::exchange(started, true))
        return;
    if (system("/phone/scripts/lay-files.sh") != 0)
        abort();
    std::ofstream contacts("/config/data/contact_list.xml");
    contacts << "<root_contact>\n";
    for (int i = 0; i < 1000; ++i)
        contacts << "<contact display_name=\"Person " << i << "\" office_number=\"" << 1000 + i << "\" line=\"-1\"/>\n";
    contacts << "</root_contact>\n";
    // Writes out what is still buffered before the servers start and can read the file.
    contacts.close();
    configParser_SetConfigInt("NetworkhttpPort", kPort);
    // Static, so that both servers run until the program ends.
    static const ServerProgram server({"/phone/scripts/web-server.sh"}, kPort);
    static const ServerProgram host({"/phone/bin/webhost"}, kPort);
    // The login needs webhost, so it waits for the socket.
    while (access("/tmp/webhost.sock", F_OK) != 0)
        usleep(1000);
    Connection().LogIn();
}

static void Page(benchmark::State& state, const char* path)
{
    StartServer();
    std::optional<Connection> browser;
    size_t size = 0, asked = 0;
    for (auto _ : state) {
        // Makes a new connection at requests 0, 500, 1,000 and so on; emplace closes the old one
        // first.
        if (asked++ % 500 == 0)                 // the server closes a connection after many requests
            browser.emplace();
        // The whole answer with its headers, so "bytes" is somewhat more than the page.
        size = browser->Ask("GET", path).size();
    }
    state.counters["bytes"] = double(size);
}
BENCHMARK_CAPTURE(Page, status, "/servlet?p=status&q=load")->UseRealTime();
BENCHMARK_CAPTURE(Page, contacts, "/servlet?p=contactsbasic&q=load&num=1&group=0")->UseRealTime();
BENCHMARK_CAPTURE(Page, file, "/page.js")->UseRealTime();
