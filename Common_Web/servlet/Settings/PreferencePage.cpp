/*
 * Serves the page of general preferences: language, backlight, ring tone, wallpaper and unlock
 * PIN. The constructor gives WebPage a table of settings and a table of operations; loading and
 * writing go through the base class, while the overrides supply what the tables cannot express.
 * The four handlers for files follow one order: check the request, keep the settings valid, change
 * the file, notify the phone, show the page again.
 */
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include "AlertRings.h"
#include "Features/UnlockPin.h"
#include "PageDevice.h"
#include "PageMedia.h"
#include "PageTools.h"
#include "PageUploads.h"
#include "WebPage.h"
#include "configParser.h"
#include "etlMessage.h"
#include "trace.h"

static constexpr char kRings[] = "/data/userdata/sound/", kWallpapers[] = "/data/userdata/wallpaper/";

class SettingsPreferenceServlet final : public WebPage {
public:
    // Ringtype is SHOWN and UnlockPIN is COMPUTED: the values to store for both come from
    // ComputeValues.
    SettingsPreferenceServlet()
        : WebPage({"settings-preference", "settings-preference",
                   {
                       {"PredialAutodial", "SettingsLiveDialpad"},
                       {"LanguageWebLang", "SettingsWebLanguage"},
                       {"EnableWatchDog", "SettingsWatchdog", PageSetting::BOTH, ToAll(ST_PREFERENCE)},
                       {"InterDigitTime", "SettingsInterDigitTime"},
                       {"InactiveLevel", "SettingsUnusedBackLight", PageSetting::BOTH, ToPhone(ST_BACKLIGHT)},
                       {"ActiveLevel", "SettingsActiveLevel", PageSetting::BOTH, ToPhone(ST_BACKLIGHT)},
                       {"BacklightLevel", "SettingsBacklightTime"},
                       {"BacklightTime", "SettingsBacklightTime", PageSetting::BOTH, ToPhone(ST_BACKLIGHT)},
                       {"ContrastLevel", "SettingsContrastCtrl", PageSetting::BOTH, ToPhone(ST_BACKLIGHT)},
                       {"Ringtype", "SettingsRingTypeSetting", PageSetting::SHOWN},
                       {"CurrentWallpaper", "SettingsWallpaper", PageSetting::STORED, ToPhone(ST_WALLPAPER, 1)},
                       {"UnlockPIN", "PhoneUnlockPIN", PageSetting::COMPUTED, ToPhone(ST_PHONELOCK)},
                   }},
                  {{"load", &SettingsPreferenceServlet::loadConfig, BY_DEFAULT},
                   {"write", &SettingsPreferenceServlet::writeConfig, CHANGES},
                   {"upload", &SettingsPreferenceServlet::uploadRing, CHANGES, "SettingsRingTypeSetting"},
                   {"deleteRing", &SettingsPreferenceServlet::deleteRing, CHANGES, "SettingsRingTypeSetting"},
                   {"uploadWallpaper", &SettingsPreferenceServlet::uploadWallpaper, CHANGES, "SettingsWallpaper"},
                   {"deleteWallpaper", &SettingsPreferenceServlet::deleteWallpaper, CHANGES, "SettingsWallpaper"}})
    {
    }

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
    NewValues ComputeValues(HttpRequest* request) override;
    // Judges the PIN as the form sent it; ComputeValues hands the same text to StoredPin to get
    // the form that is stored.
    std::string WhyFormRefused(HttpRequest* request) override
    {
        return WhyPinRefused(ChangedText(request, "UnlockPIN", "PhoneUnlockPIN"));
    }
    void StoreMore(HttpRequest* request) override;

    int uploadRing(HttpRequest* request, HttpResponse* response);
    int deleteRing(HttpRequest* request, HttpResponse* response);
    int uploadWallpaper(HttpRequest* request, HttpResponse* response);
    int deleteWallpaper(HttpRequest* request, HttpResponse* response);
};

// Offers the levels 1 to 10 and marks the stored one. With a stored 0 or 12 no row is marked.
static TMPL_loop* GetLevelLoop(const char* key)
{
    const int chosen = configParser_GetConfigInt(key);
    TMPL_loop* loop = nullptr;
    for (int level = 1; level <= 10; ++level)
        loop = AddRow(loop, {{"selValue", level}, {"selName", level}, {"selected", level == chosen ? "selected" : ""}});
    return loop;
}

bool SettingsPreferenceServlet::FillPage(HttpRequest*, TMPL_varlist* list)
{
    std::list<std::string> languages;
    ReadFiles::FindFiles(&languages, "/phone/www/htdocs/language", ".js", false, false);
    TMPL_loop* loop = nullptr;
    for (const std::string& language : languages)
        loop = AddRow(loop, {{"selValue", language}, {"selName", language}});
    TMPL_add_loop(list, "languageLoop", loop);
    TMPL_add_loop(list, "activeLevelLoop", GetLevelLoop("ActiveLevel"));
    TMPL_add_loop(list, "contrastLoop", GetLevelLoop("ContrastLevel"));
    TMPL_add_loop(list, "wallpaperLoop", GetWallpaperLoop(configParser_GetConfigString("CurrentWallpaper").c_str()));
    TMPL_add_loop(list, "ringTypeloop",
                  GetRingToneLoop(configParser_GetConfigString("Ringtype").c_str(), RING_PLAIN, true));
    SetVariables(list, {{"ColorfulScreen", "true"}});
    GetTR069Supported(list);
    return true;
}

WebPage::NewValues SettingsPreferenceServlet::ComputeValues(HttpRequest* request)
{
    const auto ring = ChangedText(request, "Ringtype", "SettingsRingTypeSetting");
    // The test of ring comes first, since a field without a new value has no text to look at. A
    // text in which GetRealRingName finds no name is treated like an unchanged field, so the old
    // ring stays.
    return {{"Ringtype", ring && !GetRealRingName(ring->c_str()).empty() ? ring : std::nullopt},
            {"UnlockPIN", StoredPin(ChangedText(request, "UnlockPIN", "PhoneUnlockPIN"))}};
}

// Needs the new values in the configuration already, because it reads the levels back from there.
void SettingsPreferenceServlet::StoreMore(HttpRequest*)
{
    if (HasStored("CurrentWallpaper"))          // the setting's own notice only reloads the list of wallpapers
        ToPhone(ST_WALLPAPER, 0).Send();
    // Some phones have a separate program for the screen.
    const auto tell = [](uint32_t message, int level) {
        // The result is ignored, so a message that reaches nobody does not turn the saving into a
        // failure.
        msgPostMsgToThread(msgGetThreadByName("app_screenui"), message, level, 0);
    };
    if (HasStored("BacklightLevel"))
        tell(SCREEN_MSG_BACKLIGHT_LEVEL, configParser_GetConfigInt("BacklightLevel"));
    // Unlike the other two messages, this one does not carry its setting: the 0 is sent whatever
    // time was stored.
    if (HasStored("BacklightTime"))
        tell(SCREEN_MSG_BACKLIGHT_TIME, 0);
    if (HasStored("ContrastLevel"))
        tell(SCREEN_MSG_CONTRAST, configParser_GetConfigInt("ContrastLevel"));
}

// Rings

// True if the phone can play the sound; otherwise it would play Ring1. Like a PC, the file is little-endian.
static bool IsPlayableRing(const UploadedFile& file)
{
    // The first 36 bytes of a WAV file. waveFormat spans two neighbouring fields, "WAVE" and the
    // chunk name "fmt ", so one comparison checks both. A file with another chunk before "fmt " is
    // therefore refused.
    struct {
        char riff[4];
        uint32_t fileSize;
        char waveFormat[8];
        uint32_t size;
        uint16_t format, channels;
        uint32_t rate, byteRate;
        uint16_t frame, bits;
    } header{};
    // 4 + 4 + 8 + 4 + 2 * 2 + 2 * 4 + 2 * 2 = 36. Padding between the fields would shift them
    // against the bytes of the file, so a change of the struct must keep this size.
    static_assert(sizeof header == 36);
    enum { PCM = 1, A_LAW = 6, MU_LAW = 7 };
    // The header starts as zeros, so a file that is missing or ends before "WAVEfmt " fails the
    // comparison below instead of being judged by random memory.
    std::ifstream(file.GetPath(), std::ios::binary).read(reinterpret_cast<char*>(&header), sizeof header);
    if (memcmp(header.riff, "RIFF", 4) != 0 || memcmp(header.waveFormat, "WAVEfmt ", 8) != 0 || header.channels != 1)
        return false;
    if (header.format == PCM)
        return header.bits == 16 && (header.rate == 8000 || header.rate == 16000);
    // 16 kHz is accepted for PCM alone: a mu-law file with rate 16000 gives false here.
    return (header.format == A_LAW || header.format == MU_LAW) && header.rate == 8000;
}

// Checks size and space before taking the file, then its content, and moves it to its final name
// last. A file that fails a check does not replace a ring of the same name.
int SettingsPreferenceServlet::uploadRing(HttpRequest* request, HttpResponse* response)
{
    constexpr long kMaxBytes = 8 * 1024 * 1024, kReservedBytes = 2555904;
    std::string reason;
    if (!CheckUploadFile(request, "/data/", kRings, reason, true, kMaxBytes, kReservedBytes))
        return Refuse(response, reason.c_str());
    // The temporary name lacks ".wav", the ending by which RingValues searches this folder for
    // sounds. It lies in the folder of the final name, so the move stays within one directory.
    const UploadedFile ring(request, "nameUploadRing", std::string(kRings) + "ringtone_XXXXXX");
    if (!ring.Exists() || ring.GetName().empty())
        return Refuse(response, "Error:File isn't exist!");
    if (!IsPlayableRing(ring))
        return Refuse(response, "Error:A ring is a WAV file with one channel, 8 or 16 kHz, 16 bits.");
    // Alert rings are chosen by position in the list of sounds, which a new file can shift. This
    // object therefore has to exist before the move and needs a name: a nameless temporary would
    // be destroyed at the end of this line, before the file has changed. It lives until the method
    // returns.
    const CAlertRingKeeper kept;
    if (!ring.MoveTo(kRings + RingName(ring.GetName())))
        return Refuse(response, "Error:File upload error!");
    ToPhone(ST_RING).Send();
    return ShowAgain(response);
}

// The results of remove are ignored, so a sound or picture without a checksum file is no error.
static void RemoveWithChecksum(const std::string& file)
{
    remove(file.c_str());
    remove((file + ".MD5").c_str());
}

int SettingsPreferenceServlet::deleteRing(HttpRequest* request, HttpResponse* response)
{
    const char* ring = request->getParameter("Ringtype");
    const std::string name = GetRealRingName(ring);
    // The name goes straight into a path that is removed, so it has to pass this test before
    // anything else is done with it.
    if (!IsPlainFileName(name))
        return Refuse(response, "Error:Delete ring error!");
    const std::string current = configParser_GetConfigString("Ringtype");
    // The setting may hold the bare name or the longer form that the page sends, and the
    // replacement keeps the form it finds. With "Birds.wav" stored it becomes "Ring1.wav", with
    // "Config:Birds.wav" it becomes "Resource:Ring1.wav".
    if (current == name || current == ring)
        writeConfigOperate(FILE_GLOBAL, "Ringtype", current == name ? "Ring1.wav" : "Resource:Ring1.wav", -1);
    // Created before the removal, after which the later sounds move up one position.
    const CAlertRingKeeper kept;
    RemoveWithChecksum(kRings + name);
    ToPhone(ST_RING).Send();
    return ShowAgain(response);
}

// Wallpapers

int SettingsPreferenceServlet::uploadWallpaper(HttpRequest* request, HttpResponse* response)
{
    // One byte less than 5 * 1024 * 1024 = 5242880. The length is that of the whole request, so
    // the form's own parts count as well as the picture.
    constexpr int kMaxBytes = 5242879;
    if (request->getContentLength() > kMaxBytes)
        return Refuse(response, "The file is too large,please less than 5M!");
    const UploadedFile picture(request, "nameUploadWallpaper", std::string(kWallpapers) + "ringtone_XXXXXX");
    if (!picture.Exists() || picture.GetName().empty())
        return Refuse(response, "Error:File isn't exist!");
    const std::string name = PictureName(picture.GetName(), picture.GetPath());
    // 1 means success and 2 too high a resolution; every other result is reported as a failed
    // compression.
    switch (ProcessUserPhoto(picture.GetPath(), kWallpapers + name, 480, 272, 5242280, true)) {
        case 1:
            // The 1 announces a changed list of wallpapers, whereas StoreMore sends 0 when another
            // one was chosen.
            ToPhone(ST_WALLPAPER, 1).Send();
            return ShowAgain(response);
        case 2: return Refuse(response, "Fail to upload photo ! [The Resolution of the picture is too large]");
        default: return Refuse(response, "Fail to upload photo ! [Can not compress the picture]");
    }
}

int SettingsPreferenceServlet::deleteWallpaper(HttpRequest* request, HttpResponse* response)
{
    const char* wallpaper = request->getParameter("Wallpapertype");
    std::string owner;
    const std::string name = GetRealRingName(wallpaper, &owner);
    // owner tells the user's own files from those of the phone, which this page does not delete.
    if (owner != "Config" || !IsPlainFileName(name))
        return Refuse(response, "Error:Only your own wallpapers can be deleted!");
    // The setting changes before the file goes, so that it does not name a missing picture in
    // between.
    if (configParser_GetConfigString("CurrentWallpaper") == wallpaper)
        writeConfigOperate(FILE_GLOBAL, "CurrentWallpaper", "pictures (01).png", -1);
    RemoveWithChecksum(kWallpapers + name);
    ToPhone(ST_WALLPAPER, 1).Send();
    return ShowAgain(response);
}

// The caller receives a new object. C linkage keeps the function's name unmangled, so that it can
// be found by that plain name.
extern "C" HttpServlet* createSettingsPreferenceServlet() { return new SettingsPreferenceServlet; }
