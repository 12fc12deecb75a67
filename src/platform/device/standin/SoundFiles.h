// The sound card of the stand-in phone: two files of raw 16-bit samples that may come, go and be replaced at any time.
#pragma once
#include <fcntl.h>
#include <sys/types.h>
#include "Descriptor.h"
#include "SoundStep.h"

class CSoundFile {
public:
    CSoundFile(const char* path, int flags) : m_pPath(path), m_nFlags(flags) {}
    const CDescriptor& Follow();        // what the path names now

private:
    const char* const m_pPath;
    const int m_nFlags;
    CDescriptor m_vFile;
    dev_t m_nDevice = 0;
    ino_t m_nInode = 0;
};

class CMicrophone {
public:
    SoundStep Read();                   // the next 10 ms, from the beginning again after the end
private:
    CSoundFile m_vFile{"/tmp/standin/mic", O_RDONLY};
};

class CLoudspeaker {
public:
    void Write(const SoundStep& sound);
private:
    CSoundFile m_vFile{"/tmp/standin/speaker", O_WRONLY | O_APPEND};
};
