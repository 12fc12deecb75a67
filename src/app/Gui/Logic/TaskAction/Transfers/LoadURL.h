// A minimal HTTP/1.0 client, which checks whether a server answers "OK".
#pragma once
#include <string>

namespace NS_TA {

class Load_URL {
public:
    enum ANSWER { ANSWER_FAILED = -1, ANSWER_OK, ANSWER_NOK, ANSWER_OTHER, ANSWER_TIMEOUT };

    // Whether the URL's body is "OK", "NOK" or something else.
    int http_receive(const std::string& url);

private:
    bool http_parse_url(const std::string& url);
    int http_query(int socket) const;           // HTTP status, or -1
    int http_get(std::string& body);            // HTTP status, or -1
    static bool http_read_line(int socket, std::string& line);
    bool http_read_buffer(int socket, std::string& body, size_t length);

    std::string m_host, m_file;
    int m_port = 80;
    bool m_timedOut = false;
};

}
