// The sound card of the stand-in phone: two files of raw 16-bit samples that may come, go and be replaced at any time.
#pragma once
#include <fcntl.h>
#include <sys/types.h>
#include "Descriptor.h"
#include "SoundStep.h"

class CSoundFile {
public:
    CSoundFile(const char* path, int flags) : m_path(path), m_flags(flags) {}
    const CDescriptor& ReopenIfReplaced();  // the file that the path names now

private:
    const char* const m_path;
    const int m_flags;
    CDescriptor m_file;
    dev_t m_device = 0;
    ino_t m_inode = 0;
};

class CMicrophone {
public:
    SoundStep Read();                   // the next 10 ms, from the beginning again after the end
    void DiscardPending();              // unread sound in a pipe
private:
    CSoundFile m_file{"/tmp/standin/mic", O_RDONLY};
};

class CLoudspeaker {
public:
    void Write(const SoundStep& sound);
private:
    CSoundFile m_file{"/tmp/standin/speaker", O_WRONLY | O_APPEND};
};
