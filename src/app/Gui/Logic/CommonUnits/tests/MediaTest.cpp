/*
 * Checks the rules for ring tones, photos and wallpapers on real files: which ones may be deleted,
 * how settings name them, and when the wallpaper falls back to the default. The tests create their
 * files with Touch and compare both the returned result and what is left on the disk or in the
 * settings.
 */
#include <gmock/gmock.h>
#include <filesystem>
#include "Files.h"
#include "Media/WallpaperManager.h"
#include "configParser.h"
#include "phonekit.h"

namespace fs = std::filesystem;
using testing::ElementsAre;

constexpr char kPhoneRings[] = "/phone/resource/sysdata/sound/";
constexpr char kUserRings[] = "/data/userdata/sound/";

static std::string Touch(const std::string& path)
{
    fs::create_directories(fs::path(path).parent_path());
    WriteText(path, "x");
    return path;
}

TEST(Media, Only_the_users_own_files_can_be_deleted)
{
    const std::string beside = "/data/userdata/sounds/a.wav", secret = "/data/secret.wav";
    // The order matters: the first row deletes a.wav, so the same path in the second row is gone.
    // The folder "sounds" begins like the user's folder "sound" but is another one, and
    // "../../secret.wav" leads from /data/userdata/sound/ to /data/secret.wav.
    const struct { std::string path; int result; } files[] = {
        {Touch(std::string(kUserRings) + "a.wav"), MEDIA_REMOVED},
        {std::string(kUserRings) + "a.wav", MEDIA_KEPT},                    // gone already
        {std::string(kPhoneRings) + "Ring2.wav", MEDIA_KEPT},
        {Touch(beside), MEDIA_OUTSIDE},
        {std::string(kUserRings) + "../../secret.wav", MEDIA_OUTSIDE},
    };
    Touch(secret);
    for (const auto& file : files)
        CommonUnits_AddRing(file.path);
    for (const auto& file : files)
        EXPECT_EQ(CommonUnits_RemoveRing(file.path), file.result) << file.path;
    EXPECT_FALSE(Exists(std::string(kUserRings) + "a.wav"));
    EXPECT_TRUE(Exists(beside) && Exists(secret));
}

TEST(Media, Settings_store_media_files_with_a_folder_prefix)
{
    // The first two rows are converted in both directions. The last two stay as they are, one
    // because of its type and one because the file lies in a subfolder.
    const struct { const char* name; const char* path; PHFileType type; } files[] = {
        {"Config:a.wav", "/data/userdata/sound/a.wav", PH_FILE_RING},
        {"Default:Default.jpg", "/phone/resource/sys-res/image/Default.jpg", PH_FILE_WALLPAPER},
        {"Default:x.png", "Default:x.png", PH_FILE_PHOTO},                  // photos have no such folder
        {"/data/userdata/sound/sub/a.wav", "/data/userdata/sound/sub/a.wav", PH_FILE_RING},
    };
    for (const auto& file : files) {
        std::string text = file.name;
        EXPECT_EQ(CommonUnits_Hide2Real(text, file.type), file.path);
        EXPECT_EQ(CommonUnits_Real2Hide(text, file.type), file.name);
    }
    // A name that leads out of the folder is not converted and comes back unchanged.
    std::string out = "Config:../../config/data/htpasswd";
    EXPECT_EQ(CommonUnits_Hide2Real(out, PH_FILE_RING), "Config:../../config/data/htpasswd");
}

TEST(Media, The_wallpaper_is_reset_when_its_file_is_deleted_but_not_when_the_folder_is_missing)
{
    const fs::path folder = "/data/userdata/wallpaper";
    Touch(folder / "mine.jpg");
    configParser_SetConfigString("CurrentWallpaper", "Config:mine.jpg");
    // With the folder away, the file cannot be found although nobody deleted it. The setting must
    // survive this, so that the wallpaper is back once the folder is.
    fs::rename(folder, "/data/away");
    NS_CU::CWallpaperManager unreadable;
    EXPECT_EQ(configParser_GetConfigString("CurrentWallpaper"), "Config:mine.jpg");

    fs::rename("/data/away", folder);
    NS_CU::CWallpaperManager complete;
    EXPECT_EQ(configParser_GetConfigString("CurrentWallpaper"), "Config:mine.jpg");
    EXPECT_EQ(complete.RemoveWallpaper(folder / "mine.jpg"), MEDIA_REMOVED);
    // Only now is the file really gone while its folder can be read, so the setting changes to the
    // default.
    complete.SynDefaultWallpaper();
    EXPECT_EQ(configParser_GetConfigString("CurrentWallpaper"), "Default:Default.jpg");
}
