// Computes the progress since a given moment from the file client's totals.
#pragma once

#include "Net/FileCli/FileClient.h"
#include "Vq/Download/DownloadStats.h"

class CDownloadTracker {
public:
    // `usualMs` is the usual time for loading when there is nothing to download; 0 if nobody waits for that.
    CDownloadTracker(const FileClientStatus& status, uint32_t nowMs, uint32_t usualMs = 0)
        : m_beginMs(nowMs), m_usualMs(usualMs), m_first(status), m_sampled(status), m_sampleMs(nowMs) {}

    uint32_t GetBeginMs() const { return m_beginMs; }

    const DownloadStats& Update(const FileClientStatus& status, uint32_t nowMs);

private:
    EDownloadState GetState(const FileClientStatus& status) const;
    void Sample(const FileClientStatus& status, uint32_t nowMs);
    uint32_t EstimateLoaded(uint32_t nowMs) const;

    uint32_t m_beginMs, m_usualMs;
    FileClientStatus m_first;
    FileClientStatus m_sampled;
    uint32_t m_sampleMs;
    // Smoothed rates per second.
    float m_byteRate = 0, m_fileRate = 0;
    DownloadStats m_stats;
};
