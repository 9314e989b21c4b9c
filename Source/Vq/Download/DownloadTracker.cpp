#include "Vq/Download/DownloadTracker.h"

#include <cmath>

constexpr uint32_t SAMPLE_MS = 500;
constexpr float SECONDS_MAX = 100 * 3600;

const DownloadStats& CDownloadTracker::Update(const FileClientStatus& status, uint32_t nowMs) {
    if (nowMs - m_sampleMs >= SAMPLE_MS) Sample(status, nowMs);
    DownloadStats stats = m_stats;
    stats.state = GetState(status);
    stats.receivedBytes = status.link.receivedBytes - m_first.link.receivedBytes;
    stats.bytesPerSecond = static_cast<uint64_t>(m_byteRate);
    stats.remainingFiles = status.awaitedFiles;

    // Dependencies may be found during the download, but the bar goes back only if it was full.
    const uint64_t done = status.storedFiles - m_first.storedFiles;
    const bool isLoading = !done && stats.state == DOWNLOAD_STATE_LOADING;
    const auto percent = isLoading ? EstimateLoaded(nowMs)
                         : done    ? static_cast<uint32_t>(100 * done / (done + status.awaitedFiles))
                                   : 0;
    stats.percent = m_stats.remainingFiles ? std::max(percent, m_stats.percent) : percent;

    stats.remainingSeconds.reset();
    if (stats.state == DOWNLOAD_STATE_DOWNLOADING && m_fileRate > 0)
        stats.remainingSeconds =
            std::ceil(std::min(static_cast<float>(status.awaitedFiles) / m_fileRate, SECONDS_MAX));

    if (stats != m_stats) ++stats.changeCount;
    return m_stats = stats;
}

EDownloadState CDownloadTracker::GetState(const FileClientStatus& status) const {
    if (status.isDiskFull) return DOWNLOAD_STATE_FAILED;
    if (!status.hasIndex) return DOWNLOAD_STATE_CONNECTING;
    if (!status.awaitedFiles)
        return status.failedFiles != m_first.failedFiles ? DOWNLOAD_STATE_FAILED : DOWNLOAD_STATE_LOADING;
    if (!status.askedFiles) return DOWNLOAD_STATE_EXPANDING;
    return status.link.isConnected ? DOWNLOAD_STATE_DOWNLOADING : DOWNLOAD_STATE_CONNECTING;
}

// Approaches the end more and more slowly, and never reaches it.
uint32_t CDownloadTracker::EstimateLoaded(uint32_t nowMs) const {
    if (!m_usualMs) return 0;
    const float share = static_cast<float>(nowMs - m_beginMs) / static_cast<float>(m_usualMs);
    return static_cast<uint32_t>(99 * (1 - std::exp(-2 * share)));
}

void CDownloadTracker::Sample(const FileClientStatus& status, uint32_t nowMs) {
    const auto smooth = [seconds = static_cast<float>(nowMs - m_sampleMs) / 1000](float& rate,
                                                                                  uint64_t count) {
        const float latest = static_cast<float>(count) / seconds;
        rate = rate > 0 ? rate + (latest - rate) / 4 : latest;
    };
    smooth(m_byteRate, status.link.receivedBytes - m_sampled.link.receivedBytes);
    smooth(m_fileRate, status.storedFiles - m_sampled.storedFiles);
    m_sampled = status;
    m_sampleMs = nowMs;
}
