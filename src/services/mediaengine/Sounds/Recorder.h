// Records a call into a WAVE file whose header is valid after every frame. The callback runs on the recorder's thread.
// Results are 0 or a negative errno value.
#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>
#include "TimedThread.h"
#include "WaveFile.h"

enum RecordMode {
    RECORD_DELETE     = 0x001,                  // an existing file
    RECORD_APPEND     = 0x002,
    RECORD_OVERWRITE  = 0x010,                  // at the size limit: start over
    RECORD_DROP       = 0x020,                  // at the size limit: end
    RECORD_MIX        = 0x100,
    RECORD_INTERLEAVE = 0x200,
};
enum RecordSource { RECORD_SPEAKER = 1, RECORD_MICROPHONE = 2, RECORD_BOTH = 3 };
enum RecordEvent {
    RECORD_STARTED         = 0xAA00,
    RECORD_STOPPED         = 0xAA01,
    RECORD_PAUSED          = 0xAB00,
    RECORD_RESUMED         = 0xAB01,
    RECORD_READ_SPEAKER    = 0xAC00,            // result: bytes read, 0 none yet, or a negative error
    RECORD_READ_MICROPHONE = 0xAC01,
};

struct RecorderConfig {
    int32_t mode = RECORD_DELETE | RECORD_DROP | RECORD_MIX;
    int32_t format = 1;
    int32_t rate = 16000;
    int32_t bits = 16;
    int32_t frameSize = 640;                    // bytes of each source
    int32_t channels = 1;
    int32_t sources = RECORD_BOTH;
};

class CRecorder {
public:
    using Callback = std::function<int(int event, void* data, int size)>;

    explicit CRecorder(Callback callback);
    ~CRecorder();
    CRecorder(const CRecorder&) = delete;

    int Configure(const RecorderConfig& config);                // during a recording only the sources change
    int Start(const char* path, int limitKb);   // 0: no limit
    int Stop();
    int Pause();
    int Resume();
    bool IsPaused() const;
    bool IsRecording() const;                   // also false if the file has been deleted or is full

private:
    struct Source {
        int bit, event;
        const char* readError;
        std::vector<int16_t> frame;
        int filled = 0;                         // bytes
    };

    int Begin();
    int OpenFile();
    int CreateFile();
    int ContinueFile();
    void CloseFile();
    int End();
    int SetPaused(bool paused);

    void OnDue();
    int ReadFrame();
    bool Combine();
    bool WriteFrame();
    bool MakeRoom(int size);
    bool SetDataSize(int size);

    const Callback m_callback;
    RecorderConfig m_config;
    std::string m_path;
    int64_t m_limit = 0;
    int m_file = -1;
    WaveInfo m_wave;
    Source m_sources[2];
    std::vector<int16_t> m_sound;               // what goes into the file
    bool m_isPaused = false;
    std::unique_ptr<CTimedThread> m_thread;     // exists during a recording; then only it uses the members above
};
