// Servers for tests: real ones, and one whose answers the test writes.
#pragma once
#include <arpa/inet.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <unistd.h>
#include <csignal>
#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <utility>
#include <vector>
#include "Files.h"
#include "Peer.h"

// Starts a server program and waits until its port accepts connections or, for UDP, is in use.
class ServerProgram {
public:
    enum Protocol { TCP, UDP };

    ServerProgram(std::vector<std::string> command, int port, Protocol protocol = TCP) : m_process(std::move(command))
    {
        for (int i = 0; i < 2000 && !(protocol == TCP ? Accepts(port) : IsTaken(port)); ++i)
            usleep(5000);
    }
    ~ServerProgram()
    {
        m_process.Signal(SIGTERM);
        m_process.Succeeded();                  // waits for its end
    }

private:
    static bool Accepts(int port)
    {
        const int client = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
        sockaddr_in address{AF_INET, htons(uint16_t(port)), {htonl(INADDR_LOOPBACK)}, {}};
        const bool accepted = connect(client, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0;
        close(client);
        return accepted;
    }

    static bool IsTaken(int port)
    {
        const int socket = ::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
        const sockaddr_in address{AF_INET, htons(uint16_t(port)), {htonl(INADDR_LOOPBACK)}, {}};
        const bool taken = bind(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0;
        close(socket);
        return taken;
    }

    Process m_process;
};

// While it exists, it is the only name server, and it does not answer.
class SilentNameServer {
public:
    SilentNameServer() : m_socket(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0)), m_before(ReadText("/etc/resolv.conf"))
    {
        const sockaddr_in address{AF_INET, htons(53), {htonl(INADDR_LOOPBACK)}, {}};
        bind(m_socket, reinterpret_cast<const sockaddr*>(&address), sizeof address);
        WriteText("/etc/resolv.conf", "nameserver 127.0.0.1\n");
    }
    ~SilentNameServer()
    {
        WriteText("/etc/resolv.conf", m_before);
        close(m_socket);
    }
    SilentNameServer(const SilentNameServer&) = delete;
    SilentNameServer& operator=(const SilentNameServer&) = delete;

    bool IsAsked() const
    {
        char byte;
        return recv(m_socket, &byte, 1, MSG_PEEK | MSG_DONTWAIT) > 0;
    }

private:
    const int m_socket;
    const std::string m_before;
};

// Listens on 127.0.0.1 and passes one connection after another to the test's function. Closes it when that returns.
class ScriptedServer {
public:
    explicit ScriptedServer(std::function<void(int socket)> serve)
        : m_listener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0))
    {
        sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
        socklen_t size = sizeof address;
        bind(m_listener, reinterpret_cast<sockaddr*>(&address), size);
        listen(m_listener, 8);
        getsockname(m_listener, reinterpret_cast<sockaddr*>(&address), &size);
        m_port = ntohs(address.sin_port);
        m_thread = std::thread([this, serve = std::move(serve)] {
            for (int client; (client = accept4(m_listener, nullptr, nullptr, SOCK_CLOEXEC)) >= 0; close(client))
                serve(client);
        });
    }
    ~ScriptedServer()
    {
        shutdown(m_listener, SHUT_RDWR);
        m_thread.join();
        close(m_listener);
    }
    ScriptedServer(const ScriptedServer&) = delete;
    ScriptedServer& operator=(const ScriptedServer&) = delete;

    int Port() const { return m_port; }
    std::string Url(const std::string& path = "/") const { return "http://127.0.0.1:" + std::to_string(m_port) + path; }

    static void Say(int socket, const std::string& text) { send(socket, text.data(), text.size(), MSG_NOSIGNAL); }

    // What the client sends until the text ends with `end`, or until it closes.
    static std::string Hear(int socket, const std::string& end)
    {
        std::string heard;
        for (char letter; recv(socket, &letter, 1, 0) == 1;) {
            heard += letter;
            if (heard.size() >= end.size() && heard.compare(heard.size() - end.size(), end.size(), end) == 0)
                break;
        }
        return heard;
    }
    static void WaitForClose(int socket)
    {
        char rest[4096];
        while (recv(socket, rest, sizeof rest, 0) > 0) {
        }
    }

private:
    int m_listener;
    int m_port = 0;
    std::thread m_thread;
};
