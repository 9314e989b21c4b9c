#include "Vq/Download/Download.h"

#include "Base/Rtl/Time.h"
#include "Vq/Alert/Alert.h"
#include "Vq/Const/ConstTxtEmb.h"
#include "Vq/Download/Downloader.h"

namespace {

// Consecutive failed connections.
constexpr uint32_t TRIES_IN_VAIN = 3;

struct Waiting {
    DownloadCallback callback;
    uint32_t order;  // the last order before the callback was added
};

class Downloads {
public:
    explicit Downloads(CDownloader* downloader) : m_downloader(downloader) {
        if (m_downloader) m_downloader->PostReport();
        FileSetDamageHandler([](const FilePath& path) {
            // Only for files from a server. The client recreates its own files, and reports itself what was
            // lost.
            if (path.GetFileId() >= FILE_ID_SERVED_FIRST) EventPost(DOWNLOAD_EVENT_DAMAGE, false);
        });
    }
    ~Downloads() { FileSetDamageHandler({}); }
    Downloads(const Downloads&) = delete;
    Downloads& operator=(const Downloads&) = delete;

    void Order(std::function<void(CFileClient&)> order) {
        ++m_lastOrder;
        if (m_downloader) return m_downloader->Order(m_lastOrder, std::move(order));
        EventPost(DOWNLOAD_EVENT_REPORT, {.order = m_lastOrder, .status = {.hasIndex = true}});
    }
    void ApplyMode() {
        const EFilePriority lowest = isPaused                        ? FILE_PRIORITY_HIGH
                                     : mode == DOWNLOAD_MODE_LOADING ? FILE_PRIORITY_NORMAL
                                                                     : FILE_PRIORITY_LOW;
        // During the game, a single thread leaves the processor to rendering.
        const size_t threadCount = mode == DOWNLOAD_MODE_GAME ? 1 : FileClientGetThreadCount();
        Order([=](CFileClient& client) {
            client.SetLowestPriority(lowest);
            client.SetThreadCount(threadCount);
        });
    }

    const FileClientStatus& GetStatus() const { return m_status; }
    bool IsPending(EDownloadList list) const { return m_completeOrders[list] != m_lastOrder; }
    void Wait(DownloadCallback callback, EDownloadList list) {
        if (std::ranges::find(waiting[list], callback, &Waiting::callback) == waiting[list].end())
            waiting[list].Add({callback, m_lastOrder});
    }
    // Taken one at a time, since a callback may add and cancel others.
    void RunCallbacks(EDownloadList list) {
        while (!waiting[list].IsEmpty() && waiting[list][0].order <= m_completeOrders[list]) {
            const DownloadCallback callback = waiting[list][0].callback;
            waiting[list].RemoveAt(0);
            callback();
        }
    }

    TArray<Waiting> waiting[DOWNLOAD_LISTS];
    EDownloadMode mode = DOWNLOAD_MODE_START;
    bool isPaused = false;
    std::optional<CDownloadTracker> tracker;
    EDownloadTrack trackKind = DOWNLOAD_TRACK_STATUS_ICON;
    uint32_t loadingMs = 10'000;  // how long the last loading screen was shown

private:
    void OnReport(const DownloadReport& report) {
        m_status = report.status;
        if (!m_status.wantedFiles) m_completeOrders[DOWNLOAD_LIST_ALL] = report.order;
        if (!m_status.awaitedFiles) m_completeOrders[DOWNLOAD_LIST_AWAITED] = report.order;
        // A small file that still fits interrupts the "disk full" state for a moment, which mustn't open
        // another box.
        if (!m_status.wantedFiles) m_hasToldOfDisk = false;
        if (m_status.isDiskFull && !std::exchange(m_hasToldOfDisk, true))
            AlertShow(ConstTxtEmbGet(TEXTEMB_DISK_FULL), MESSAGE_BOX_WARNING);

        if (!m_status.wantedFiles && m_status.storedFiles != m_storedBeforeDamage)
            m_storedBeforeDamage.reset();
        if (m_storedBeforeDamage && m_status.link.failedTries >= TRIES_IN_VAIN)
            TellOfDamage(
                "Its file server can't be reached to download it anew. Until that works again, what "
                "needs it is missing or looks wrong.");
    }
    void OnDamage(bool isDownloaded) {
        if (isDownloaded)
            m_storedBeforeDamage = m_status.storedFiles;
        else
            TellOfDamage(
                "It can't be downloaded anew now, so what needs it is missing or looks wrong. Start the "
                "game with -repair when its servers can be reached.");
    }
    void TellOfDamage(std::string_view remedy) {
        if (!std::exchange(m_hasToldOfDamage, true))
            AlertShow(StrPrintf("Some of the game's data on this computer is damaged. %s", remedy),
                      MESSAGE_BOX_WARNING);
    }

    CDownloader* const m_downloader;
    FileClientStatus m_status;
    bool m_hasToldOfDisk = false, m_hasToldOfDamage = false;
    std::optional<uint32_t> m_storedBeforeDamage;  // nothing if no damaged file is being replaced
    uint32_t m_lastOrder = 0;
    uint32_t m_completeOrders[DOWNLOAD_LISTS] = {};  // the last order after which the list was empty
    const EventHandler m_onReport =
        EventRegister(DOWNLOAD_EVENT_REPORT, [this](const DownloadReport& report) { OnReport(report); });
    const EventHandler m_onDamage =
        EventRegister(DOWNLOAD_EVENT_DAMAGE, [this](bool isDownloaded) { OnDamage(isDownloaded); });
};

std::optional<Downloads> s_downloads;

void Order(std::function<void(CFileClient&)> order) {
    if (s_downloads) s_downloads->Order(std::move(order));
}

EFilePriority GetPriority(uint32_t flags) {
    if (flags & DOWNLOAD_FLAG_HIGH_PRIORITY) return FILE_PRIORITY_HIGH;
    return flags & DOWNLOAD_FLAG_LOW_PRIORITY ? FILE_PRIORITY_LOW : FILE_PRIORITY_NORMAL;
}

void RequestStage(EFileStage stage, EFilePriority priority) {
    Order([=](CFileClient& client) { client.Want(client.GetIndex().List(stage), priority, true); });
}

}  // namespace

CDownloads::CDownloads(CDownloader* downloader) {
    ASSERT(!s_downloads);
    s_downloads.emplace(downloader);
}

CDownloads::~CDownloads() { s_downloads.reset(); }

void DownloadRequest(std::span<const FileId> fileIds, uint32_t flags) {
    if (fileIds.empty()) return;
    Order([fileIds = TArray<FileId>(fileIds), flags](CFileClient& client) {
        client.Want(fileIds, GetPriority(flags), flags & DOWNLOAD_FLAG_CANCELABLE);
    });
}

bool DownloadHasRequested() { return s_downloads && s_downloads->GetStatus().wantedFiles; }

void DownloadCancelAll() {
    // Otherwise the callbacks would take the empty list to mean that their files have come.
    if (s_downloads && s_downloads->IsPending(DOWNLOAD_LIST_ALL))
        s_downloads->waiting[DOWNLOAD_LIST_ALL].Clear();
    Order([](CFileClient& client) { client.CancelAll(); });
}

void DownloadPromoteAll() {
    Order([](CFileClient& client) { client.Promote(FILE_PRIORITY_HIGH); });
}

void DownloadPromotePending() {
    Order([](CFileClient& client) { client.Promote(FILE_PRIORITY_NORMAL); });
}

void DownloadRunWhenComplete(DownloadCallback callback, EDownloadList list) {
    if (s_downloads && s_downloads->IsPending(list)) return s_downloads->Wait(callback, list);
    DownloadCancelCallback(callback);
    callback();
}

void DownloadCancelCallback(DownloadCallback callback) {
    if (!s_downloads) return;
    for (TArray<Waiting>& list : s_downloads->waiting)
        for (size_t i = list.Count(); i-- > 0;)
            if (list[i].callback == callback) list.RemoveAt(i);
}

void DownloadPoll() {
    if (!s_downloads) return;
    for (const EDownloadList list : {DOWNLOAD_LIST_AWAITED, DOWNLOAD_LIST_ALL})
        s_downloads->RunCallbacks(list);
}

void DownloadSetMode(EDownloadMode mode) {
    if (!s_downloads) return;
    s_downloads->mode = mode;
    s_downloads->ApplyMode();
    if (mode == DOWNLOAD_MODE_PREGAME) RequestStage(FILE_STAGE_PREGAME, FILE_PRIORITY_LOW);
    if (mode == DOWNLOAD_MODE_CHARACTER_CREATION)
        RequestStage(FILE_STAGE_CHARACTER_CREATION, FILE_PRIORITY_NORMAL);
}

void DownloadSetPaused(bool isPaused) {
    if (!s_downloads) return;
    s_downloads->isPaused = isPaused;
    s_downloads->ApplyMode();
}

void DownloadFlushArchive() {
    Order([](CFileClient& client) { client.Commit(); });
}

void DownloadTrackBegin(EDownloadTrack kind) {
    if (!s_downloads) return;
    s_downloads->tracker.emplace(s_downloads->GetStatus(), TimeGetMs(),
                                 kind == DOWNLOAD_TRACK_LOADING_SCREEN ? s_downloads->loadingMs : 0);
    s_downloads->trackKind = kind;
}

void DownloadTrackEnd() {
    if (!s_downloads) return;
    if (DownloadIsLoadingScreenActive())
        s_downloads->loadingMs = std::max(TimeGetMs() - s_downloads->tracker->GetBeginMs(), 1000u);
    s_downloads->tracker.reset();
}

bool DownloadIsLoadingScreenActive() {
    return s_downloads && s_downloads->tracker && s_downloads->trackKind == DOWNLOAD_TRACK_LOADING_SCREEN;
}

DownloadStats DownloadGetStats() {
    if (!s_downloads || !s_downloads->tracker) return {};
    return s_downloads->tracker->Update(s_downloads->GetStatus(), TimeGetMs());
}
