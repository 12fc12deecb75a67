// The transfer of one file over TFTP. Results are 0 or more, or a DL_RESULT.
#pragma once
#include <string>
#include "PeerWait.h"
#include "TftpSocket.h"
#include "TransferSettings.h"

class CTftpSession {
public:
    explicit CTftpSession(const TransferSettings& settings)
        : m_settings(settings), m_rateCheck(int(settings.timeout))
    {
    }

    int Open(const std::string& host, int port) { return m_socket.Open(host, port, m_settings.useIPv6); }

    int StartDownload(const std::string& file);
    int Read(char* buffer, size_t length); // fills the buffer; less at the end of the file

    const TransferSettings& Settings() const { return m_settings; }

    // ---- Not called in this phone

    int StartUpload(const std::string& file);
    int64_t SendFile(const char* path); // the number of bytes

private:
    std::optional<TftpPacket> Receive(); // nothing if the server is silent or too slow
    bool AgreeOnBlockSize(const TftpPacket& options);
    bool Acknowledge(uint16_t block);
    int TakePacket(const TftpPacket& packet);
    int TakeData(const TftpPacket& packet);
    int SendBlock(const std::string& content);

    TransferSettings m_settings;
    CTftpSocket m_socket;
    CRateCheck m_rateCheck;
    size_t m_blockSize = 512;
    uint16_t m_block = 0;   // expected or to be sent
    std::string m_leftover; // received and not yet handed out
    bool m_last = false;    // the last block has come
};
