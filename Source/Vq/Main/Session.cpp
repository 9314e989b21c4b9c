#include "Vq/Main/Session.h"

#include <filesystem>

#include "Base/File/Archive.h"
#include "Base/Os/Exe.h"
#include "Base/Os/Path.h"
#include "Base/Rtl/Str.h"
#include "Base/Services/Settings.h"
#include "Net/FileCli/FileIndex.h"
#include "Vq/Alert/Alert.h"
#include "Vq/Param/Param.h"
#include "Vq/Pref/PrefStore.h"

namespace {

// All that a recording says of how its session was started, since it steers what is repeated: these switches,
// the territory of the settings, these files of the user's folder, and the client's own ones in the archive.
// Everything else, such as servers and where to write, is for whoever plays it back to choose.
constexpr std::string_view SWITCHES[] = {"autologin", "character", "dsound",   "dx9",     "email",
                                         "fmod",      "fps",       "gles3",    "map",     "mock",
                                         "mute",      "noshaders", "nosound",  "noui",    "oldfov",
                                         "password",  "perf",      "resetmap", "sndasio", "sndwinmm"};
constexpr std::string_view CHAT_FILTER = "ChatFilter.ini", TEMPLATES = "Templates/";

struct OwnFile {
    FileId id;         // 0 for a file in the user's folder
    std::string name;  // the path in the user's folder
    ByteArray bytes;
};

struct Start {
    std::vector<std::string> arguments;
    int32_t territory;
    std::string archive;  // where it lies in the folder that all programs share, if it does
    std::vector<OwnFile> files;
};

ByteArray Write(const Start& start) {
    ByteWriter writer;
    writer.Write(static_cast<uint32_t>(start.arguments.size()));
    for (const std::string& argument : start.arguments) writer.WriteString(argument);
    writer.Write(start.territory);
    writer.WriteString(start.archive);
    writer.Write(static_cast<uint32_t>(start.files.size()));
    for (const OwnFile& file : start.files) {
        writer.Write(file.id);
        writer.WriteString(file.name);
        writer.Write(static_cast<uint32_t>(file.bytes.Count()));
        writer.WriteBytes(file.bytes);
    }
    return writer.Take();
}

std::optional<Start> Read(std::span<const std::byte> settings) {
    ByteCursor cursor(settings);
    Start start;
    for (uint32_t count = cursor.Read<uint32_t>().value_or(0); count; --count) {
        auto argument = cursor.ReadString<char>();
        if (!argument) return {};
        start.arguments.push_back(std::move(*argument));
    }
    const auto territory = cursor.Read<int32_t>();
    auto archive = cursor.ReadString<char>();
    const auto fileCount = cursor.Read<uint32_t>();
    if (!territory || !archive || !fileCount) return {};
    start.territory = *territory;
    start.archive = std::move(*archive);
    for (uint32_t i = 0; i < *fileCount; ++i) {
        const auto id = cursor.Read<FileId>();
        auto name = cursor.ReadString<char>();
        const auto bytes = cursor.ReadBytes(cursor.Read<uint32_t>().value_or(UINT32_MAX));
        if (!id || !name || !bytes) return {};
        start.files.push_back({*id, std::move(*name), ByteArray(*bytes)});
    }
    return start;
}

// The password is replaced by an 'x' for each character.
std::vector<std::string> GetArguments() {
    std::vector<std::string> arguments = ParamGetArguments(SWITCHES);
    if (const size_t length = ParamGetString(PARAM_STRING_PASSWORD).size())
        arguments.insert(arguments.end(), {"-password", std::string(length, 'x')});
    return arguments;
}

std::vector<OwnFile> GatherFiles() {
    std::vector<OwnFile> files;
    const auto add = [&](FileId id, std::string name, const FilePath& path) {
        if (auto bytes = FileRead(path)) files.push_back({id, std::move(name), std::move(*bytes)});
    };
    for (FileId id = 1; id < FILE_ID_SERVED_FIRST; ++id)
        if (FileExists(id)) add(id, {}, id);
    const std::string folder = InGetUserDataPath() + '/';
    const auto addAll = [&](std::string_view pattern, uint32_t flags) {
        for (const PathEntry& entry : PathFindFiles(folder + std::string(pattern), PATH_FIND_FILES | flags))
            add(0, entry.path.substr(folder.size()), FilePath::FromDisk(entry.path));
    };
    addAll(CHAT_FILTER, 0);
    addAll(std::string(TEMPLATES) + "*.txt", PATH_FIND_RECURSIVE);
    return files;
}

// Empty for an archive that lies elsewhere: no recording names its player's own folders.
std::string NameArchive(const std::string& path) {
    const std::string name = PathMakeRelative(ExeGetSharedDataPath(), path);
    return name.starts_with("../") ? std::string() : name;
}

Result<void> RestoreFile(const OwnFile& file) {
    if (file.id) {
        if (file.id >= FILE_ID_SERVED_FIRST) return Fail("it holds a file that isn't the client's own");
        return FileWrite(file.id, file.bytes);
    }
    const std::filesystem::path name = std::filesystem::path(file.name).lexically_normal();
    if (name != CHAT_FILTER && !name.native().starts_with(TEMPLATES))
        return Fail("it holds a file for another folder");
    const std::filesystem::path path = InGetUserDataPath() / name;
    TRY(PathCreateDirectory(path.parent_path()));
    return FileWrite(FilePath::FromDisk(path), file.bytes);
}

Result<void> Restore(Start& start) {
    std::vector<char*> arguments;
    for (std::string& argument : start.arguments) arguments.push_back(argument.data());
    TRY(ParamParse(arguments, SWITCHES));
    TRY(InSetTerritory(start.territory));
    for (const OwnFile& file : start.files) TRY(RestoreFile(file));
    return {};
}

Result<HArchive> OpenGameData(const std::string& recordedName, const std::string& ownPath) {
    const std::string shared = PathFromString(ExeGetSharedDataPath()) + '/';
    const std::string recordedPath = PathFromString(recordedName, shared);
    auto recorded = ArchiveOpen(recordedPath.starts_with(shared) ? recordedPath : ownPath, ARCHIVE_READ);
    if (recorded) return recorded;
    if (auto own = ArchiveOpen(ownPath, ARCHIVE_READ)) return own;
    return Fail("A playback needs the game data of its session: %s", recorded.Error());
}

// Reads the default archive only. A playback also mounts the archive of the recorded session, whose
// preferences may have changed since.
Result<std::string> ReadProfile() {
    if (ParamGetFlag(PARAM_FLAG_PREFRESETLOCAL) && FileExists({}, PREF_FILE)) TRY(FileDelete(PREF_FILE));
    const auto bytes = FileRead({}, PREF_FILE);
    if (!bytes) return std::string();
    return std::string(reinterpret_cast<const char*>(bytes->data()), bytes->Count());
}

}  // namespace

void SessionTellLostOptions() {
    const bool isLost = FileExists({}, PREF_FILE) ? !FileRead({}, PREF_FILE) : ArchiveHasLostFiles({});
    if (!isLost) return;
    AlertShow(
        "The options that were saved on this computer are damaged, and can't be had back. The game begins "
        "with its usual ones, which you can change again.",
        MESSAGE_BOX_WARNING);
}

Result<Session> SessionOpen(const std::string& archivePath) {
    Session session;
    if (const std::u16string& path = ParamGetString(PARAM_STRING_PLAYBACK); !path.empty()) {
        session.player = TRY(EventPlayer::Open(StrToUtf8(path)));
        std::optional<Start> start = Read(session.player->GetSettings());
        if (!start) return Fail("The beginning of '%s' is damaged", path);
        if (const auto restored = Restore(*start); !restored)
            return Fail("'%s' can't be played back: %s", path, restored.Error());
        ArchiveMount(TRY(OpenGameData(start->archive, archivePath)));
    }
    const std::string profile = TRY(ReadProfile());
    PrefLoadProfile(StrFromUtf8(profile));

    if (const std::u16string& path = ParamGetString(PARAM_STRING_RECORD); !path.empty()) {
        const ByteArray settings =
            session.player
                ? ByteArray(session.player->GetSettings())
                : Write({GetArguments(), InGetTerritory(), NameArchive(archivePath), GatherFiles()});
        session.recorder = TRY(EventRecorder::Create(StrToUtf8(path), settings));
    }
    return session;
}
