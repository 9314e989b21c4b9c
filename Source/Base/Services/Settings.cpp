#include "Base/Services/Settings.h"

#include <mutex>

#include "Base/File/File.h"
#include "Base/Os/DiskFile.h"
#include "Base/Os/Exe.h"
#include "Base/Os/Path.h"
#include "Base/Rtl/Log.h"
#include "Base/Services/Profile.h"

namespace {

std::mutex s_mutex;  // a change reads the file and writes it back

FilePath SettingsPath() { return FilePath::FromDisk(PathCombine(InGetUserConfigPath(), "settings.ini")); }

// Fails when there are settings that can't be read, so that nobody writes over them.
Result<CProfile> ReadSettings() {
    CProfile settings;
    if (auto read = settings.AddFile(SettingsPath()); !read && read.ErrorCode() != DISK_FILE_MISSING) {
        LogPrintf(LOG_PLAYER, "The settings can't be read: %s", read.Error());
        return read.GetFailure();
    }
    return settings;
}

CProfileValue ReadSetting(std::u16string_view program, std::u16string_view name) {
    std::lock_guard lock(s_mutex);
    const auto settings = ReadSettings();
    return settings ? settings->Get(program, name) : CProfileValue();
}

}  // namespace

std::u16string OsRegReadProgramString(std::u16string_view program, std::u16string_view name) {
    return ReadSetting(program, name).ToString();
}

int32_t InGetTerritory() { return ReadSetting(ProgramGetShortName(), u"Territory").ToInt(-1); }

Result<void> InSetTerritory(int32_t territory) {
    std::lock_guard lock(s_mutex);
    auto settings = TRY(ReadSettings());
    settings.Set(ProgramGetShortName(), u"Territory", territory);
    TRY(PathCreateDirectory(InGetUserConfigPath()));
    const std::string text = settings.Write();
    return FileWrite(SettingsPath(), std::as_bytes(std::span(text)));
}
