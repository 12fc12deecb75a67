#include "SoundFiles.h"

#include <sys/stat.h>

const CDescriptor& CSoundFile::ReopenIfReplaced()
{
    struct stat named;
    if (stat(m_path, &named) != 0) {
        m_file.Close();
    } else if (!m_file || named.st_dev != m_device || named.st_ino != m_inode) {
        m_file = CDescriptor(open(m_path, m_flags | O_NONBLOCK | O_CLOEXEC));
        m_device = named.st_dev;
        m_inode = named.st_ino;
    }
    return m_file;
}

SoundStep CMicrophone::Read()
{
    SoundStep sound = {};
    const CDescriptor& file = m_file.ReopenIfReplaced();
    if (!file)
        return sound;
    auto* bytes = reinterpret_cast<char*>(sound.data());
    size_t filled = 0;
    bool atStart = false;
    while (filled < sizeof sound) {
        const ssize_t count = read(file, bytes + filled, sizeof sound - filled);
        if (count > 0) {
            filled += static_cast<size_t>(count);
            atStart = false;
            continue;
        }
        // A pipe cannot be rewound, and an empty file has no sound.
        if (count < 0 || atStart || lseek(file, 0, SEEK_SET) != 0)
            break;
        atStart = true;
        filled -= filled % sizeof(int16_t);
    }
    return sound;
}

void CMicrophone::DiscardPending()
{
    const CDescriptor& file = m_file.ReopenIfReplaced();
    char old[4096];
    while (file && lseek(file, 0, SEEK_CUR) < 0 && read(file, old, sizeof old) > 0) {
    }
}

void CLoudspeaker::Write(const SoundStep& sound)
{
    const CDescriptor& file = m_file.ReopenIfReplaced();
    if (file && write(file, sound.data(), sizeof sound) < 0) {
        // a pipe that nobody reads; the sound is lost
    }
}
