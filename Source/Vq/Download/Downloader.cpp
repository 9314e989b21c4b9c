#include "Vq/Download/Downloader.h"

#include "Base/Rtl/Time.h"

constexpr uint32_t REPORT_MS = 100;
// Waiting code requests its file again and again. Passing this on now and then also restores a file that the
// game has deleted since.
constexpr uint32_t REQUEST_AGAIN_MS = 1000;
// Number of times that a damaged file is replaced. After that the disk or the memory must be at fault.
constexpr uint32_t REPLACED_MAX = 3;

CDownloader::CDownloader(CNetLoop& loop, FileClientDesc desc)
    : m_loop(loop), m_archive(desc.archive), m_hosts(desc.hosts) {
    desc.onIndex = [this] { OnIndex(); };
    desc.onChange = [this] { OnChange(); };
    desc.onFailed = [this](FileId fileId) {
        const std::lock_guard lock(m_mutex);
        m_failed.insert(fileId);
    };
    m_loop.Call([&] {
        m_reportTimer.emplace(m_loop);
        m_client.emplace(m_loop, std::move(desc));
    });
    FileSetSupplier(this);
}

CDownloader::~CDownloader() {
    FileSetSupplier(nullptr);
    m_loop.Call([this] {
        m_client.reset();
        m_reportTimer.reset();
    });
}

void CDownloader::Order(uint32_t number, std::function<void(CFileClient&)> order) {
    m_loop.Post([this, number, order = std::move(order)] {
        order(*m_client);
        m_order = number;
        OnChange();
    });
}

void CDownloader::Call(const std::function<void(CFileClient&)>& function) {
    m_loop.Call([&] { function(*m_client); });
}

void CDownloader::PostReport() {
    m_loop.Post([this] { Report(); });
}

bool CDownloader::Request(FileId fileId) {
    const std::lock_guard lock(m_mutex);
    if (m_failed.contains(fileId) || (m_index && !m_index->Find(fileId))) return false;
    const uint32_t nowMs = TimeGetRealMs();
    const auto [requested, isNew] = m_requestedMs.try_emplace(fileId);
    if (!isNew && nowMs - requested->second < REQUEST_AGAIN_MS) return true;
    requested->second = nowMs;
    m_loop.Post([this, fileId] { m_client->Want({&fileId, 1}, FILE_PRIORITY_HIGH); });
    return true;
}

bool CDownloader::IsListed(FileId fileId) {
    const std::lock_guard lock(m_mutex);
    return m_index && m_index->Find(fileId);
}

bool CDownloader::Replace(FileId fileId) {
    const auto canReplace = [&] {
        const std::lock_guard lock(m_mutex);
        m_requestedMs.erase(fileId);
        return !m_failed.contains(fileId) && m_index && m_index->Find(fileId) &&
               m_replacedCounts[fileId] < REPLACED_MAX;
    };
    if (!canReplace()) return false;
    if (FileDropDamaged(m_archive, fileId)) {
        const std::lock_guard lock(m_mutex);
        ++m_replacedCounts[fileId];
        EventPost(DOWNLOAD_EVENT_DAMAGE, true);
    }
    return Request(fileId);
}

void CDownloader::OnIndex() {
    CFileIndex index = m_client->GetIndex();
    const std::lock_guard lock(m_mutex);
    m_index = std::move(index);
    m_failed.clear();
}

void CDownloader::OnChange() {
    const FileClientStatus status = m_client->GetStatus();
    const bool isNewOrder = m_order != m_reported.order;
    if (!isNewOrder && status == m_reported.status) return;
    const auto isThrough = [&](uint32_t FileClientStatus::*count) {
        return !(status.*count) && (isNewOrder || m_reported.status.*count);
    };
    if (isThrough(&FileClientStatus::awaitedFiles) || isThrough(&FileClientStatus::wantedFiles))
        return Report();
    if (!m_reportTimer->IsRunning()) m_reportTimer->Start(REPORT_MS, [this] { Report(); });
}

void CDownloader::Report() {
    m_reportTimer->Stop();
    m_reported = {m_order, m_client->GetStatus()};
    // The report is recorded, and its padding may contain old stack data, such as a key.
    __builtin_clear_padding(&m_reported);
    EventPost(DOWNLOAD_EVENT_REPORT, m_reported);
}
