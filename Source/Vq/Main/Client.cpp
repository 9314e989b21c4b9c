#include "Vq/Main/Client.h"

#include <filesystem>
#include <thread>

#include "Base/File/Archive.h"
#include "Base/Os/Crash.h"
#include "Base/Os/DiskFile.h"
#include "Base/Os/Exe.h"
#include "Base/Os/LogSinks.h"
#include "Base/Os/Path.h"
#include "Base/Os/Seal.h"
#include "Base/Os/Worker.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"
#include "Base/Services/Url.h"
#include "Engine/Event/EventContext.h"
#include "Engine/Frame/FrameCapture.h"
#include "Vq/Alert/Alert.h"
#include "Vq/Const/ConstTxtEmb.h"
#include "Vq/Diag/Diag.h"
#include "Vq/Download/Download.h"
#include "Vq/Main/Expanders.h"
#include "Vq/Main/Modules.h"
#include "Vq/Main/PrefSaver.h"
#include "Vq/Main/Session.h"
#include "Vq/Main/Update.h"
#include "Vq/Param/Param.h"
#include "Vq/Ui/Display/UiDisplay.h"

namespace {

// Keeps a second client from starting. The system releases the lock even if the client crashes.
Result<std::unique_ptr<IDiskFile>> LockInstance(const std::string& folder) {
    const std::string path = PathCombine(folder, std::string(CLIENT_TITLE) + ".lock");
    auto lock = DiskFileOpen(path, DISK_FILE_WRITE);
    if (!lock && lock.ErrorCode() == DISK_FILE_MISSING) lock = DiskFileOpen(path, DISK_FILE_CREATE);
    if (!lock && lock.ErrorCode() == DISK_FILE_IN_USE) return Fail("%s is running already", CLIENT_TITLE);
    return lock;
}

// The archive beside the program if there is one, or else the one in the user's folder.
std::string GetArchivePath(const std::string& folder) {
    const std::string path = PathSetExtension(ExeGetPath(), ".dat");
    return DiskFileGetInfo(path) ? path : PathCombine(folder, PathGetFileName(path));
}

// What the client makes in the user's folder is nobody else's business, from his e-mail address to the lock:
// who holds that keeps the client from starting. An archive beside the program may be shared with other
// users, and so may a folder that was there before.
void KeepPrivate(const std::string& path) {
    if (const auto kept = DiskFileMakePrivate(path); !kept) LogPrintf(LOG_ERROR, "%s", kept.Error());
}

Result<HArchive> OpenArchive(const std::string& path) {
    auto archive = ArchiveOpen(path, ARCHIVE_WRITE);
    // The system closes a killed client's archive a moment after it releases the lock.
    for (int tries = 0; archive.ErrorCode() == DISK_FILE_IN_USE && tries < 20; ++tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        archive = ArchiveOpen(path, ARCHIVE_WRITE);
    }
    if (!archive && archive.ErrorCode() == DISK_FILE_MISSING) archive = ArchiveCreate(path);
    if (!archive && archive.ErrorCode() == DISK_FILE_FULL)
        return Fail("The disk is full. Make some room and start again.\n\n%s", archive.Error());
    if (!archive && !archive.ErrorCode()) {
        std::string aside = path + ".damaged";
        for (int i = 2; DiskFileGetInfo(aside); ++i) aside = StrPrintf("%s.damaged%i", path, i);
        TRY(DiskFileMove(path, aside));
        AlertShow(StrPrintf("%s. It is called %s now, and the game begins anew, with its usual options.",
                            archive.Error(), PathGetFileName(aside)),
                  MESSAGE_BOX_WARNING);
        archive = ArchiveCreate(path);
    }
    return archive;
}

// While this exists, the client writes into a temporary user folder, and does nothing else that a recording
// from somebody else could ask for: a playback leaves no traces. The player himself may want a film or
// another recording of it.
class CPlaybackFolder {
public:
    explicit CPlaybackFolder(const std::string& userFolder) : m_path(PathCombine(userFolder, "Playback")) {
        Clear();
        m_seal.emplace(TArray<std::string>{m_path, FRAME_CAPTURE_FOLDER,
                                           StrToUtf8(ParamGetString(PARAM_STRING_RECORD))});
        InSetUserFolder(m_path);
    }
    ~CPlaybackFolder() {
        InSetUserFolder({});
        Clear();
    }
    CPlaybackFolder(const CPlaybackFolder&) = delete;
    CPlaybackFolder& operator=(const CPlaybackFolder&) = delete;

private:
    void Clear() {
        std::error_code error;
        std::filesystem::remove_all(m_path, error);
    }

    const std::string m_path;
    std::optional<COsSeal> m_seal;
};

struct DefaultArchive {
    explicit DefaultArchive(HArchive archive) { ArchiveSetDefault(std::move(archive)); }
    ~DefaultArchive() { ArchiveSetDefault({}); }
};

Result<void> RepairArchive() {
    const auto removed = TRY(ArchiveRepair({}));
    for (const FilePath& path : removed)
        LogPrintf(LOG_PLAYER, "File %s was damaged and is gone", path.GetDisplayName());
    return {};
}

std::optional<Failure> s_failure;

Result<void> RunLoop(Session session, CDownloader* downloader) {
    ModulesRegisterState();
    EventContext context(
        {.interactive = true, .recorder = std::move(session.recorder), .player = std::move(session.player)});
    const EventScope scope(context);
    const EventHandler close = EventRegister(INPUT_WINDOW_CLOSE, EventQuit, -1);
    const EventHandler onDeviceError = EventRegister(INPUT_DEVICE_ERROR, [] {
        LogPrintf(LOG_ERROR, "Driver internal error encountered.");
        ClientFail(Fail("%s", ConstTxtEmbGet(TEXTEMB_VIDEO_DRIVER_ERROR)));
    });
    const PrefSaver saver;
    const CDownloads downloads(downloader);
    ModuleRun modules;
    TRY(modules.Start({NetGetLoop(), TRY(NetReadServers())}));
    context.Run();
    if (s_failure) return *s_failure;
    TRY(context.GetPlayback());
    return saver.GetResult();
}

}  // namespace

void ClientFail(Failure failure) {
    s_failure = std::move(failure);
    EventQuit();
}

Result<void> ClientRun() {
    const std::string folder = InGetUserDataPath();
    std::error_code ignored;  // the folder's creation meets it again
    const bool isNew = !std::filesystem::exists(folder, ignored);
    TRY(PathCreateDirectory(folder));
    if (isNew) KeepPrivate(folder);
    CrashInstall(PathCombine(folder, "Halvorn.log"));
    if (ParamGetFlag(PARAM_FLAG_DIAG)) return DiagRun(PathCombine(folder, DiagGetLogFileName()));
    // Comes before LogToFile, which would overwrite the log of a client that runs already.
    const auto lock = TRY(LockInstance(folder));
    if (ParamGetFlag(PARAM_FLAG_LOG)) TRY(LogToFile(PathCombine(folder, "Tessarine.log")));
    LogPrintf(LOG_DEBUG, "%s, build %u", CLIENT_TITLE, ProgramGetBuild());

    if (const std::string website = StrToUtf8(ParamGetString(PARAM_STRING_WEBSITE));
        !website.empty() && !UrlSetWebsite(website))
        return Fail("\"%s\" is no web address", website);

    const std::string archivePath = GetArchivePath(folder);
    std::optional<CPlaybackFolder> playback;
    if (!ParamGetString(PARAM_STRING_PLAYBACK).empty()) {
        playback.emplace(folder);
        TRY(PathCreateDirectory(InGetUserDataPath()));
    }
    const std::string openedPath =
        playback ? PathCombine(InGetUserDataPath(), PathGetFileName(archivePath)) : archivePath;
    auto archive = TRY(playback ? ArchiveCreate(openedPath) : OpenArchive(openedPath));
    if (openedPath.starts_with(folder)) KeepPrivate(openedPath);
    const DefaultArchive defaultArchive(std::move(archive));
    FileSetRemaker(ExpandersRemake);
    SessionTellLostOptions();
    if (ParamGetFlag(PARAM_FLAG_REPAIR)) TRY(RepairArchive());

    const Update update = TRY(UpdateRun());
    const Result<void> result =
        update.goesOn ? RunLoop(TRY(SessionOpen(archivePath)), update.downloader.get()) : Result<void>();
    // A worker that hangs may still use what would be destroyed here.
    if (!WorkerStop()) std::_Exit(EXIT_FAILURE);
    return result;
}
