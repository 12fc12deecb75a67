// One response: its head, then its body piece by piece.
#pragma once
#include <cstdint>
#include <string>
#include <vector>
#include "Connection.h"

class CHttpResponse {
public:
    // The status, or a DL_RESULT.
    int ReadHead(CConnection& connection);

    // The value of the header with this name (in lower case); of several, the one at `index`. Null if missing.
    const char* Find(const std::string& name, int index = 0) const;
    // The first whole header line that contains the text, null when there is none.
    const char* FindLine(const std::string& text) const;
    void ClearHeaders() { m_lines.clear(); }

    // Fills the buffer and returns the number of bytes: fewer, down to 0, at the end of the body. -1 if the body is
    // truncated or a timeout occurs.
    ssize_t ReadBody(CConnection& connection, char* buffer, size_t length);

    // Skips the rest of the body if it is short. True when the connection can take another request.
    bool SkipBody(CConnection& connection);

private:
    enum Framing { BY_LENGTH, CHUNKED, UNTIL_CLOSE };

    int ReadHeadLine(CConnection& connection, std::string& line, size_t limit);
    int ReadStatus(CConnection& connection);
    int ReadLines(CConnection& connection);
    int SetFraming(int status);
    bool NextChunk(CConnection& connection);

    std::vector<std::string> m_lines; // names in lower case
    size_t m_headSize = 0;
    Framing m_framing = BY_LENGTH;
    uint64_t m_left = 0; // bytes to come of the body, or of the current chunk
    bool m_insideChunks = false, m_lastChunk = false;
};
