// Downloads for the game: requesting files, learning when they have come, and the progress shown on screens.
// All results are events, so a recorded session plays back without a server. On the interactive thread.
// Without a CDownloads, as in most tests, every file counts as downloaded.
//
//     DownloadRequest(fileIds, DOWNLOAD_FLAG_HIGH_PRIORITY);
//     DownloadRunWhenComplete(OnFilesArrived, DOWNLOAD_LIST_AWAITED);
//
// To wait for a single file, use Base/File/PendingFile.h instead.
#pragma once

#include <memory>
#include <span>

#include "Base/File/FilePath.h"
#include "Vq/Download/DownloadStats.h"

class CDownloader;

// Enables the functions below, in the thread's event context.
class CDownloads {
public:
    // The downloader must outlive this object. It is null without a file server, and in a playback.
    explicit CDownloads(CDownloader* downloader);
    ~CDownloads();
    CDownloads(const CDownloads&) = delete;
    CDownloads& operator=(const CDownloads&) = delete;
};

enum EDownloadFlags : uint32_t {
    DOWNLOAD_FLAG_CANCELABLE = 0x1,
    // DOWNLOAD_FLAG_FOR_… only name the purpose, and have no effect.
    DOWNLOAD_FLAG_FOR_MAP = 0x2,
    DOWNLOAD_FLAG_FOR_ITEM = 0x4,
    DOWNLOAD_FLAG_LOW_PRIORITY = 0x8,
    DOWNLOAD_FLAG_HIGH_PRIORITY = 0x10,
};

// Downloads files that the archive lacks, with everything that they depend on.
void DownloadRequest(std::span<const FileId> fileIds, uint32_t flags = 0);
inline void DownloadRequest(FileId fileId, uint32_t flags = 0) { DownloadRequest({&fileId, 1}, flags); }
// Whether any download is pending.
bool DownloadHasRequested();
// Cancels all cancelable downloads, and drops the callbacks for DOWNLOAD_LIST_ALL.
void DownloadCancelAll();
void DownloadPromoteAll();      // to high priority
void DownloadPromotePending();  // from low to normal priority

enum EDownloadList : uint32_t {
    DOWNLOAD_LIST_ALL,
    DOWNLOAD_LIST_AWAITED,  // all but those of low priority
    DOWNLOAD_LISTS,
};
using DownloadCallback = void (*)();
// Calls the function once, when each of the list's files has come or can't be had: at once if nothing is
// pending, otherwise from DownloadPoll. A function that is already waiting isn't added again.
void DownloadRunWhenComplete(DownloadCallback callback, EDownloadList list);
void DownloadCancelCallback(DownloadCallback callback);
void DownloadPoll();  // in each frame

// What the player is doing. Determines which files are downloaded without a request, and how much of the
// machine this may use.
enum EDownloadMode : uint32_t {
    DOWNLOAD_MODE_START,
    DOWNLOAD_MODE_PREGAME,
    DOWNLOAD_MODE_CHARACTER_CREATION,
    DOWNLOAD_MODE_LOADING,  // files of low priority wait
    DOWNLOAD_MODE_GAME,
};
void DownloadSetMode(EDownloadMode mode);
// Pauses all downloads but those of high priority.
void DownloadSetPaused(bool isPaused);
// Commits downloaded files without waiting for the disk.
void DownloadFlushArchive();

// Tracks the progress from this call on. Only one tracker can run at a time.
enum EDownloadTrack : uint32_t { DOWNLOAD_TRACK_STATUS_ICON, DOWNLOAD_TRACK_LOADING_SCREEN };
void DownloadTrackBegin(EDownloadTrack kind);
void DownloadTrackEnd();
bool DownloadIsLoadingScreenActive();
// Both are zero without a tracker.
DownloadStats DownloadGetStats();
inline uint64_t DownloadGetProgress() { return DownloadGetStats().receivedBytes; }
