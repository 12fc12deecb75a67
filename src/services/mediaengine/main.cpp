#include <unistd.h>
#include <cstdio>
#include "Devices/Amplifier.h"
#include "EndSignals.h"
#include "EngineLog.h"
#include "EngineOptions.h"
#include "VoiceConfig.h"
#include "VoiceServer.h"

namespace {
void StartLog(const EngineOptions& options)
{
    EngineLogInit(kEngineName, options.logSink, options.logMode, "/tmp/vpm_file.log");
    EngineLog(LOG_ANY, 0, "ipp init\n");
    EngineLog(LOG_ANY, 0, "Version :%s for %s\n", kEngineVersion, "release");
    EngineLog(LOG_ANY, 0, "Built-at:%s,%s\n", __DATE__, __TIME__);
    EngineLog(LOG_ANY, 0, "Logmode :0x%08x\n", options.logMode);
    EngineLog(LOG_ANY, 0, "setting :memcheck=%d,assert=%d\n", 0, 0);
}

std::string FindDspImage()
{
    for (const char* path : {"/lib/modules/pt2.ld", "/lib/modules/pa1.ld", "/vantoro/lib/pt2.ld", "/vantoro/lib/pa1.ld",
                             "/phone/lib/pt2.ld", "/phone/lib/pa1.ld", "/phone/bin/cordless.coma"}) {
        if (access(path, R_OK) == 0)
            return path;
    }
    EngineLog(LOG_ANY, 4, "failed to find dsp image,%m, may be another board\n");
    return "";
}

VoiceConfig LoadConfig(const EngineOptions& options)
{
    VoiceConfig config;
    config.hardware = ReadHardwareVersion();
    config.files = FilesOfModel(config.hardware.version);
    config.applyMask = vpm_load_profile(config) ? APPLY_ALL : APPLY_NO_PROFILE;
    config.dspImage = options.dspImage.empty() ? FindDspImage() : options.dspImage;
    config.tuningProfile = options.tuningProfile;
    return config;
}
}

int main(int argc, char** argv)
{
    EngineOptions options;
    if (!ParseOptions(argc, argv, options))
        return 0;
    if (msgGetThreadByName("vaServer")) {
        fputs("mediaengine is already running\n", stderr);
        return 1;
    }
    HandleEndSignals();
    StartLog(options);
    if (!ApplyLogLevels(options))
        return 0;
    if (options.shell)
        EngineLog(LOG_ANY, 3, "the debug shell is not available\n");

    VoiceConfig config = LoadConfig(options);
    CAmplifier amplifier(config.hardware.version);
    CVoiceServer server(config);
    if (options.echoTest)
        server.StartEchoTest();
    server.Run();
    EngineLog(LOG_ANY, 0, "IPC has quit,%m\n");
    return 0;
}
