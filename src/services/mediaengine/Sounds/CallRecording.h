// Records what the devices of the current mode play and pick up. Results are 0 or a negative errno value.
#pragma once
#include <atomic>
#include <string>
#include "Recorder.h"

class CCallRecording {
public:
    CCallRecording();
    ~CCallRecording();
    CCallRecording(const CCallRecording&) = delete;

    int Start(const std::string& path, int limitKb, int ippMode);
    int Stop();
    int Pause();
    int Resume();
    void SetMode(int ippMode);                  // a running recording switches to the devices of the new mode

private:
    int OnRecorderEvent(int event, void* data, int size);
    int Read(int direction, void* data, int size);
    int ReadUpsampled(int direction, void* data, int size);
    bool Capture(bool on);
    void Flush() const;
    bool HasDevice() const;

    int m_device;
    std::atomic<int> m_mode{0};
    int16_t m_lastSample[2] = {};               // of each direction, at the previous read
    RecorderConfig m_config;
    CRecorder m_recorder;
};
