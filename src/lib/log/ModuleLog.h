// The log of a program or a library: records "TAG[pid]: MODULE<level> time text". Records above the level of their
// module are dropped. Threads write until the very end, so a log is made with new and never destroyed.
#pragma once
#include <atomic>
#include <cstdarg>
#include <ctime>
#include <mutex>
#include <string>
#include <vector>

class CModuleLog {
public:
    struct Form {
        const char* tag;                  // until another is set
        std::vector<const char*> modules; // the first means all of them
        size_t longestRecord;
        bool isColoured;    // on the console: errors red, warnings yellow
        int patience = 100; // milliseconds to wait for a busy system log; then drops records until it recovers
    };
    enum Option {
        SYSTEM_LOG = 1,
        CONSOLE = 2,
        TIME = 4,
        LOG_FILE = 8, // in place of the system log
        ALL_SINKS = SYSTEM_LOG | CONSOLE | LOG_FILE,
        OPEN_ONCE = 16, // does not reopen a system log or file that fails
    };
    using Callback = void (*)(const char* record, int length);

    static void SetClock(time_t (*clock)()); // of all logs: the time that the phone shows, instead of the machine's

    explicit CModuleLog(const Form& form);
    ~CModuleLog() = delete;

    // Both reset every level to 4. Start also logs its options, and sets the tag only for a system log.
    void Start(const char* tag, unsigned options, Callback callback);
    void Reset(unsigned options, Callback callback, const char* file = nullptr);
    void SetSinks(unsigned options, const char* file = nullptr);
    void SetTag(const char* tag); // only four characters are used; null: the tag of the form

    const char* Name(int module) const;        // null: no such module
    int Level(int module) const;               // -1: no such module
    int SetLevel(int module, int level);       // the previous level, 0 for all modules, or -1: no such module
    int SetLevel(const char* name, int level); // compares five characters, up to a blank; -EINVAL: no such module

    void Write(int module, int level, const char* format, va_list arguments) __attribute__((format(printf, 4, 0)));

    // ---- Not called in this phone

    unsigned Options() const;
    void PrintState() const;

private:
    void SetAllLevels(int level);
    void Tell(const char* format, ...) __attribute__((format(printf, 2, 3)));
    void Print(int level, const std::string& record) const;
    void Deliver(const std::string& record);
    bool Send(const std::string& record);
    void Open();
    void Close();

    const Form m_form;
    std::vector<std::atomic<int>> m_levels;

    mutable std::mutex m_mutex; // for all that follows
    std::string m_tag;
    unsigned m_options = CONSOLE;
    std::string m_file;
    Callback m_callback = nullptr;
    int m_output = -1; // the system log or the file
    bool m_hangs = false;
};
