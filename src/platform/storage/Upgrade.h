// Upgrades the firmware from a stream.
#pragma once

class IUpgrader {
public:
    virtual ~IUpgrader() {}
    virtual int OpenStream() = 0;                       // 1 when there is a stream
    virtual int ReadStream(void* buffer, int size) = 0; // bytes read, 0 at the end
    virtual void CloseStream() = 0;
    virtual void OnRomBegin() {}
    virtual void OnDoneRomJudge() {}
    virtual void OnDownload(int received, int total) { (void)received; (void)total; }
    virtual void OnRomEnd() {}
    virtual void OnPrevInstall(const char* name, const char* version) { (void)name; (void)version; }
    virtual void OnSyncInstall() {}
    virtual void OnDoneInstall(const char* name, const char* version, bool success)
    {
        (void)name;
        (void)version;
        (void)success;
    }
};

// Stores the firmware, installs it and returns what upui_Install answers; -1 when the stream does not open, is empty or
// cannot be stored. Blocks until it has finished.
int upui_Upgrade(IUpgrader* source, int mode);

// 0 is success. The file ends with the closing boundary of the upload form, so an installer has to use the length in
// the firmware's own header. On a real phone, the installer first checks the maker's signature. This one
// only records the file.
extern int (*upui_Install)(const char* file);
