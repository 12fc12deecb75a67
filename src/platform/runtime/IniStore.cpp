#include "IniStore.h"
#include <algorithm>
#include <atomic>
#include <cerrno>
#include <chrono>
#include <cstring>
#include <fcntl.h>
#include <mutex>
#include <shared_mutex>
#include <sys/stat.h>
#include <unistd.h>
#include "PlainText.h"
#include "ProcessLock.h"
#include "WholeFile.h"
#include "etlLock.h"

static std::string_view Trimmed(std::string_view text)
{
    constexpr char kBlanks[] = " \t\r\v\f";
    const size_t first = text.find_first_not_of(kBlanks);
    if (first == std::string_view::npos)
        return {};
    return text.substr(first, text.find_last_not_of(kBlanks) - first + 1);
}

static IniLine Parse(std::string_view text)
{
    IniLine line;
    line.text = text;
    const std::string_view trimmed = Trimmed(text);
    const size_t equals = trimmed.find('=');
    if (trimmed.size() > 1 && trimmed.front() == '[' && trimmed.back() == ']') {
        line.kind = IniLine::SECTION;
        line.name = Trimmed(trimmed.substr(1, trimmed.size() - 2));
    } else if (equals != std::string_view::npos && equals > 0) {
        line.kind = IniLine::KEY;
        line.name = Trimmed(trimmed.substr(0, equals));
        line.value = Trimmed(trimmed.substr(equals + 1));
    }
    return line;
}

IniContent::IniContent(std::string_view text)
{
    while (!text.empty()) {
        const size_t end = std::min(text.find('\n'), text.size());
        m_lines.push_back(Parse(text.substr(0, end)));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    Index();
}

// If a section or key is repeated, the first one counts.
void IniContent::Index()
{
    m_sections.clear();
    Section* section = nullptr;
    for (size_t i = 0; i < m_lines.size(); ++i) {
        const IniLine& line = m_lines[i];
        if (line.kind == IniLine::SECTION) {
            const auto [entry, fresh] = m_sections.try_emplace(line.name);
            section = fresh ? &entry->second : nullptr;
        } else if (line.kind == IniLine::KEY && section) {
            section->try_emplace(line.name, i);
        }
    }
}

const std::string* IniContent::Find(std::string_view section, std::string_view key) const
{
    const auto entries = m_sections.find(section);
    if (entries == m_sections.end())
        return nullptr;
    const auto entry = entries->second.find(key);
    return entry == entries->second.end() ? nullptr : &m_lines[entry->second].value;
}

std::string IniContent::SectionText(std::string_view section) const
{
    std::string text;
    const auto entries = m_sections.find(section);
    if (entries != m_sections.end())
        for (const auto& [key, line] : entries->second)
            text += key + "=" + m_lines[line].value + "\n";
    return text;
}

void IniContent::Set(const std::string& section, const std::string& key, const std::string& value)
{
    const IniLine line{IniLine::KEY, key + "=" + value, key, value};
    const auto entries = m_sections.find(section);
    if (entries == m_sections.end()) {
        m_lines.push_back({IniLine::SECTION, "[" + section + "]", section, {}});
        m_lines.push_back(line);
    } else if (const auto entry = entries->second.find(key); entry != entries->second.end()) {
        m_lines[entry->second] = line;
        return;
    } else {
        auto at = std::find_if(m_lines.begin(), m_lines.end(), [&](const IniLine& l) {
            return l.kind == IniLine::SECTION && l.name == section;
        });
        at = std::find_if(at + 1, m_lines.end(), [](const IniLine& l) { return l.kind == IniLine::SECTION; });
        while (at[-1].kind == IniLine::OTHER && Trimmed(at[-1].text).empty())
            --at;
        m_lines.insert(at, line);
    }
    Index();
}

std::string IniContent::Text() const
{
    std::string text;
    for (const IniLine& line : m_lines)
        text += line.text + "\n";
    return text;
}

namespace {

struct Stamp {
    explicit Stamp(const struct stat& info)
        : device(info.st_dev), inode(info.st_ino), size(info.st_size), sec(info.st_mtim.tv_sec),
          nsec(info.st_mtim.tv_nsec)
    {
    }
    bool operator==(const Stamp& o) const
    {
        return device == o.device && inode == o.inode && size == o.size && sec == o.sec && nsec == o.nsec;
    }
    dev_t device;
    ino_t inode;
    off_t size;
    time_t sec;
    long nsec;
};

// The cache is used without checking the file as long as no process has written through this library, no message has
// come from another process, and kRecheckInterval has not passed. The interval is for writers without this library.
using Clock = std::chrono::steady_clock;
constexpr auto kRecheckInterval = std::chrono::milliseconds(10);

// Counts writes, shared by all processes. Null if there is no shared memory for it: then every read checks the file.
std::atomic<uint32_t>* Writes()
{
    static_assert(std::atomic<uint32_t>::is_always_lock_free);
    static auto* writes = static_cast<std::atomic<uint32_t>*>(
        chNamedObjectManager::GetNamedObject("settingsWrites", sizeof(std::atomic<uint32_t>)));
    return writes;
}
std::atomic<uint32_t> g_messagesReceived{0};

struct CacheState {
    uint32_t writes = 0, news = 0;
    Clock::time_point time;

    static CacheState Now()
    {
        const auto* writes = Writes();
        return {writes ? writes->load() : 0, g_messagesReceived.load(), Clock::now()};
    }
    bool IsStillValid(const CacheState& now) const
    {
        return Writes() && writes == now.writes && news == now.news && now.time - time < kRecheckInterval;
    }
};

struct Cached {
    Stamp stamp;
    std::shared_ptr<const IniContent> content;
    CacheState seen;
};

std::shared_mutex g_cacheMutex;
std::map<std::string, Cached, std::less<>>& Cache()
{
    static auto* cache = new std::map<std::string, Cached, std::less<>>;
    return *cache;
}

std::shared_ptr<const IniContent> Load(const std::string& file, const CacheState& now)
{
    const int fd = open(file.c_str(), O_RDONLY | O_CLOEXEC);
    struct stat info {};
    if (fd < 0)
        return nullptr;
    std::optional<std::string> text;
    if (fstat(fd, &info) == 0 && S_ISREG(info.st_mode))
        text = ReadWholeFile(fd);
    close(fd);
    if (!text)
        return nullptr;
    auto content = std::make_shared<const IniContent>(PlainText(*text));
    std::lock_guard lock(g_cacheMutex);
    Cache().insert_or_assign(file, Cached{Stamp(info), content, now});
    return content;
}

// The file's current content, from the cache if the file is unchanged.
std::shared_ptr<const IniContent> Look(const std::string& file, const CacheState& now)
{
    struct stat info {};
    if (stat(file.c_str(), &info) != 0)
        return nullptr;
    {
        std::lock_guard lock(g_cacheMutex);
        const auto cached = Cache().find(file);
        if (cached != Cache().end() && cached->second.stamp == Stamp(info)) {
            cached->second.seen = now;
            return cached->second.content;
        }
    }
    return Load(file, now);
}

}

std::string IniValue(const char* text) { return std::string(Trimmed(std::string_view(text, strcspn(text, "\n")))); }

void IniExpectChanges() { ++g_messagesReceived; }

std::shared_ptr<const IniContent> IniRead(const char* file)
{
    const CacheState now = CacheState::Now();
    {
        std::shared_lock lock(g_cacheMutex);
        const auto cached = Cache().find(std::string_view(file));
        if (cached != Cache().end() && cached->second.seen.IsStillValid(now))
            return cached->second.content;
    }
    const auto content = Look(file, now);
    if (content || (errno != EMFILE && errno != ENFILE))
        return content;
    std::shared_lock lock(g_cacheMutex);       // out of file descriptors: use the cached content
    const auto cached = Cache().find(std::string_view(file));
    return cached == Cache().end() ? nullptr : cached->second.content;
}

bool IniWrite(const std::string& file, const std::string& section, const IniValues& values, bool* changed)
{
    const ProcessLock lock("WRLockiniFileName");            // held by everybody who writes or copies ini files
    const auto present = Look(file, CacheState::Now());
    if (!present && access(file.c_str(), F_OK) == 0)
        return false;                           // the file exists, but is unreadable: writing would lose its settings
    IniContent content = present ? *present : IniContent();
    bool differs = false;
    for (const auto& [key, value] : values) {
        const std::string* old = content.Find(section, key);
        if (old && *old == value)
            continue;
        content.Set(section, key, value);
        differs = true;
    }
    if (changed)
        *changed = differs;
    if (!differs)
        return true;
    const bool replaced = ReplaceFile(file, content.Text());
    if (auto* writes = Writes())
        ++*writes;
    return replaced;
}
