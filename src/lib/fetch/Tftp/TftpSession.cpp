/*
 * Runs a download or an upload block by block, each block being acknowledged before the next is
 * sent. A download begins with StartDownload(), after which Read() passes packets through
 * TakePacket() and TakeData() and hands out bytes from m_leftover. An upload begins with
 * StartUpload(), which must succeed before SendFile() cuts the file into pieces for SendBlock().
 * Both directions share m_block, the number whose turn it is, and m_blockSize, which stays at 512
 * until the server has answered the offered options.
 */
#include "TftpSession.h"
#include <algorithm>
#include <cerrno>
#include <charconv>
#include <fstream>
#include "fetch.h"

static const unsigned kSmallestBlock = 24;
static const unsigned kLargestBlock = 1432; // what fits into an Ethernet frame
static const size_t kPlainBlock = 512;      // without options
static const int kTries = 6;
static const int kShortestFirstWait = 3; // seconds

bool CTftpSession::AgreeOnBlockSize(const TftpPacket& options)
{
    const auto value = options.Option("blksize");
    unsigned size = kPlainBlock;
    // A text that is no number, or one too large for unsigned, becomes 0 and fails the range check
    // below. Without the option the size stays 512 and passes, so the error branch can rely on
    // value being set.
    if (value && std::from_chars(value->data(), value->data() + value->size(), size).ec != std::errc())
        size = 0;
    if (size < kSmallestBlock || size > kLargestBlock) {
        libd_log(LIBD_TFTP, LIBD_ERROR, "bad blocksize '%s'\n", value->c_str());
        libd_log(LIBD_TFTP, LIBD_ERROR, "err blksize\n");
        m_socket.Send({TFTP_ERROR, 8, std::string("err blksize") + '\0'});
        return false;
    }
    if (value)
        libd_log(LIBD_TFTP, LIBD_INFO, "using blksize %u\n", size);
    else
        libd_log(LIBD_TFTP, LIBD_INFO, "server only supports blocksize of %u\n", size);
    m_blockSize = size;
    return true;
}

std::optional<TftpPacket> CTftpSession::Receive()
{
    // Measures the wait for this packet alone, not the time the caller spends between two packets.
    const auto start = PeerClock::now();
    auto packet = m_socket.Receive(int(m_settings.timeout));
    if (!packet || m_rateCheck.IsTooSlow(PeerClock::now() - start))
        return std::nullopt;
    m_rateCheck.Count(packet->content.size());
    return packet;
}

// --- download

int CTftpSession::StartDownload(const std::string& file)
{
    libd_log(LIBD_TFTP, LIBD_NOTICE, "Send Request Packet\n");
    m_block = 1;
    if (!m_socket.SendRequest(TftpPacket::Request(TFTP_READ_REQUEST, file, kLargestBlock)))
        return DL_ERR_SEND;
    // The answer stays in the socket for the first Read(). With a timeout of 1 the wait still
    // lasts 3 seconds.
    return m_socket.WaitForAnswer(std::max(kShortestFirstWait, int(m_settings.timeout))) ? 0 : DL_ERR_NO_TFTP_SERVER;
}

bool CTftpSession::Acknowledge(uint16_t block)
{
    if (m_socket.Send({TFTP_ACKNOWLEDGEMENT, block, {}}))
        return true;
    libd_log(LIBD_TFTP, LIBD_ERROR, "Send %d ack error! errno\n", block);
    return false;
}

int CTftpSession::TakeData(const TftpPacket& packet)
{
    // If the acknowledgement cannot be sent, neither m_leftover nor m_block has changed.
    if (!Acknowledge(m_block)) {
        libd_log(LIBD_TFTP, LIBD_ERROR, "Send Ack Error\n");
        return DL_ERR_SEND;
    }
    m_leftover += packet.content;
    // A block that is not full ends the file, even an empty one.
    m_last = packet.content.size() < m_blockSize;
    // Wraps from 65535 to 0, so a file may have more blocks than the number can count.
    m_block++;
    return 1;
}

// 1: the expected block, 0: another packet, or a DL_RESULT.
int CTftpSession::TakePacket(const TftpPacket& packet)
{
    if (packet.opcode == TFTP_ERROR)
        return DL_ERR_READ;
    if (packet.opcode == TFTP_OPTIONS && m_block == 1) {
        libd_log(LIBD_TFTP, LIBD_INFO, "recv OACK\n");
        if (!AgreeOnBlockSize(packet))
            return DL_ERR_READ;
        // Acknowledging block 0 accepts the options and lets the server begin with block 1. No
        // data has come yet, so the result is 0, which costs Read() one try.
        return Acknowledge(0) ? 0 : DL_ERR_SEND;
    }
    // Also passes over packets that were too short to parse, as their opcode is 0.
    if (packet.opcode != TFTP_DATA || packet.content.size() > m_blockSize)
        return 0;
    if (packet.number == m_block)
        return TakeData(packet);
    libd_log(LIBD_TFTP, LIBD_WARNING, "tftp syn err\n");
    m_socket.Discard();
    // The server repeats a block when its acknowledgement got lost, so that one is sent again, but
    // the content is not stored twice. The cast makes 65535 the predecessor of 0.
    const bool repeated = packet.number == uint16_t(m_block - 1);
    return !repeated || Acknowledge(packet.number) ? 0 : DL_ERR_SEND;
}

int CTftpSession::Read(char* buffer, size_t length)
{
    // Unusable packets use up the tries, the sixth in one call being an error, while silence is an
    // error at once. With blocks of 1432 bytes and a length of 1000, the first call leaves 432
    // bytes over; the second receives one more block and leaves 864.
    for (int tries = kTries; m_leftover.size() < length && !m_last;) {
        const auto packet = Receive();
        const int taken = packet ? TakePacket(*packet) : DL_ERR_READ;
        if (taken < 0)
            return taken;
        if (taken == 0 && --tries == 0)
            return DL_ERR_READ;
    }
    const size_t handedOut = std::min(length, m_leftover.size());
    m_leftover.copy(buffer, handedOut);
    m_leftover.erase(0, handedOut);
    return int(handedOut);
}

// --- upload

int CTftpSession::StartUpload(const std::string& file)
{
    // Another try follows an unexpected packet only; silence or an error packet ends the upload.
    for (int tries = 0; tries < kTries; tries++) {
        if (!m_socket.SendRequest(TftpPacket::Request(TFTP_WRITE_REQUEST, file, kLargestBlock)))
            return DL_ERR_SEND;
        const auto answer = Receive();
        if (!answer || answer->opcode == TFTP_ERROR)
            return DL_ERR_READ;
        if (answer->opcode == TFTP_OPTIONS && !AgreeOnBlockSize(*answer))
            return DL_ERR_READ;
        // A server that ignores the options acknowledges block 0 instead, and the block size stays
        // 512.
        if (answer->opcode == TFTP_OPTIONS || (answer->opcode == TFTP_ACKNOWLEDGEMENT && answer->number == 0)) {
            m_block = 1;
            return 0;
        }
        m_socket.Discard();
    }
    return DL_ERR_READ;
}

int CTftpSession::SendBlock(const std::string& content)
{
    const bool isLast = content.size() < m_blockSize;
    for (int tries = 0; tries < kTries; tries++) {
        if (!m_socket.Send({TFTP_DATA, m_block, content})) {
            libd_log(LIBD_TFTP, LIBD_ERROR, "Send DATA Error\n");
            return DL_ERR_SEND;
        }
        const auto answer = Receive();
        if (!answer || answer->opcode == TFTP_ERROR)
            return DL_ERR_READ;
        if (answer->opcode == TFTP_ACKNOWLEDGEMENT && answer->number == m_block) {
            m_block++;
            m_rateCheck.Count(content.size());
            return 0;
        }
        // Otherwise a late acknowledgement of an earlier block could be taken for the answer to
        // the repeated one. After the last block, waiting packets are left for the next Receive().
        if (!isLast)
            m_socket.Discard();
    }
    return DL_ERR_READ;
}

int64_t CTftpSession::SendFile(const char* path)
{
    const int64_t size = dl_get_file_size(path);
    if (size > m_settings.maxFileSize) {
        libd_log(LIBD_TFTP, LIBD_ERROR, "File %s size larger than maxsize %ld\n", path, long(m_settings.maxFileSize));
        return DL_ERR_READ;
    }
    std::ifstream file(path, std::ios::binary);
    if (!file) {
        libd_log(LIBD_TFTP, LIBD_ERROR, "Can't open %s\n", path);
        return DL_ERR_PARAMETER;
    }
    int64_t sent = 0;
    std::string piece;
    do { // a last block that is full is followed by an empty one
        piece.resize(m_blockSize);
        file.read(piece.data(), std::streamsize(piece.size()));
        // Reaching the end of the file sets the eof and fail bits but not the bad bit, so a short
        // last piece is no error.
        if (file.bad())
            return DL_ERR_READ;
        // Cuts the piece to what was read, which also ends the loop: 1000 bytes go out as 512 and
        // 488.
        piece.resize(size_t(file.gcount()));
        if (const int fault = SendBlock(piece))
            return fault;
        sent += int64_t(piece.size());
    } while (piece.size() == m_blockSize);
    return sent;
}
