#pragma once
#include <cstdint>

// Records a call into a WAVE file: far-end speech and microphone come frame by frame from a callback on the recorder's
// thread. Results are 0 or a negative errno value.

enum RecordMode {
    RECORD_DELETE     = 0x001,  // an existing file
    RECORD_APPEND     = 0x002,
    RECORD_OVERWRITE  = 0x010,  // at the size limit, from the beginning
    RECORD_DROP       = 0x020,  // at the size limit
    RECORD_MIX        = 0x100,
    RECORD_INTERLEAVE = 0x200,
};
enum RecordSource { RECORD_SPEAKER = 1, RECORD_MICROPHONE = 2, RECORD_BOTH = 3 };

struct RecordConfig {
    int32_t mode;  // RecordMode bits
    int32_t format;
    int32_t sampleRate;
    int32_t bitsPerSample;
    int32_t frameSize;  // bytes of each source
    int32_t channels;
    int32_t sources;
};

enum RecordEvent {
    RECORD_STARTED         = 0xAA00,
    RECORD_STOPPED         = 0xAA01,
    RECORD_PAUSED          = 0xAB00,
    RECORD_RESUMED         = 0xAB01,
    RECORD_READ_SPEAKER    = 0xAC00,  // result: bytes read, 0 none yet, or a negative error
    RECORD_READ_MICROPHONE = 0xAC01,
};
typedef int (*RecordCallback)(void* user, int event, void* data, int length);

class CallRecorder;

int record_create(CallRecorder** recorder, void* user, RecordCallback callback);
int record_free(CallRecorder* recorder);
int record_config(CallRecorder* recorder, const RecordConfig* config);
int record_load_default(CallRecorder* recorder, RecordConfig* config);  // applies it and gives it back
int record_start(CallRecorder* recorder, const char* path, int limitKB);  // 0: no limit
int record_stop(CallRecorder* recorder);
int record_pause(CallRecorder* recorder);
int record_resume(CallRecorder* recorder);

int record_is_paused(CallRecorder* recorder);
int record_is_recording(CallRecorder* recorder);

const char* record_version();
const char* record_build_time();
void record_set_log(void (*hook)(void* context, const char* line), void* context);
