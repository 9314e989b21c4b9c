// Downloads as the game sees them: asking for files, learning when they are there, and the progress that the
// screens show. All that comes back arrives as events, so a recorded session plays back without a server. On
// the interactive thread. Where no CDownloads lives, as in most tests, every file counts as there.
//
//     DownloadRequest(fileIds, DOWNLOAD_FLAG_HIGH_PRIORITY);
//     DownloadRunWhenComplete(OnFilesArrived, DOWNLOAD_LIST_AWAITED);
//
// Who only waits for one file needs none of this: see Base/File/PendingFile.h.
#pragma once

#include <memory>

#include "Base/File/FilePath.h"
#include "Vq/Download/DownloadStats.h"

class CDownloader;

// Makes the functions below work, in the thread's event context.
class CDownloads {
public:
    // The downloader outlives it. It is null where there is no file server, and in a playback.
    explicit CDownloads(CDownloader* downloader);
    ~CDownloads();
    CDownloads(const CDownloads&) = delete;
    CDownloads& operator=(const CDownloads&) = delete;
};

enum EDownloadFlags : uint32_t {
    DOWNLOAD_FLAG_CANCELABLE = 0x1,
    // These two say who asks, and change nothing.
    DOWNLOAD_FLAG_FOR_MAP = 0x2,
    DOWNLOAD_FLAG_FOR_ITEM = 0x4,
    DOWNLOAD_FLAG_LOW_PRIORITY = 0x8,
    DOWNLOAD_FLAG_HIGH_PRIORITY = 0x10,
};

// Fetches those that the archive lacks, and all that they depend on.
void DownloadRequest(std::span<const FileId> fileIds, uint32_t flags = 0);
inline void DownloadRequest(FileId fileId, uint32_t flags = 0) { DownloadRequest({&fileId, 1}, flags); }
// Whether anything is still on its way.
bool DownloadHasRequested();
// Those that are cancelable. What waits for DOWNLOAD_LIST_ALL is never called then.
void DownloadCancelAll();
void DownloadPromoteAll();      // to the high priority
void DownloadPromotePending();  // those of the low priority, to the normal one

enum EDownloadList : uint32_t {
    DOWNLOAD_LIST_ALL,
    DOWNLOAD_LIST_AWAITED,  // without those of the low priority
    DOWNLOAD_LISTS,
};
using DownloadCallback = void (*)();
// Calls it once, when the list's files are there or can't be had: at once when nothing is pending, and else
// from DownloadPoll. One that waits already isn't added again.
void DownloadRunWhenComplete(DownloadCallback callback, EDownloadList list);
void DownloadCancelCallback(DownloadCallback callback);
void DownloadPoll();  // each frame

// What the player is doing decides what is fetched unasked, and how much of the machine that may take.
enum EDownloadMode : uint32_t {
    DOWNLOAD_MODE_START,
    DOWNLOAD_MODE_PREGAME,
    DOWNLOAD_MODE_CHARACTER_CREATION,
    DOWNLOAD_MODE_LOADING,  // files of the low priority wait
    DOWNLOAD_MODE_GAME,
};
void DownloadSetMode(EDownloadMode mode);
// All but the files of the high priority wait.
void DownloadSetPaused(bool isPaused);
// Commits what has arrived, without waiting for the disk.
void DownloadFlushArchive();

// One at a time follows the progress, from its call on.
enum EDownloadTrack : uint32_t { DOWNLOAD_TRACK_STATUS_ICON, DOWNLOAD_TRACK_LOADING_SCREEN };
void DownloadTrackBegin(EDownloadTrack kind);
void DownloadTrackEnd();
bool DownloadIsLoadingScreenActive();
// Both are zero while nobody follows.
DownloadStats DownloadGetStats();
inline uint64_t DownloadGetProgress() { return DownloadGetStats().receivedBytes; }
