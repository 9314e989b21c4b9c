// Turns the file client's totals into the progress since some moment.
#pragma once

#include "Net/FileCli/FileClient.h"
#include "Vq/Download/DownloadStats.h"

class CDownloadTracker {
public:
    CDownloadTracker(const FileClientStatus& status, uint32_t nowMs)
        : m_first(status), m_sampled(status), m_sampleMs(nowMs) {}

    const DownloadStats& Update(const FileClientStatus& status, uint32_t nowMs);

private:
    EDownloadState GetState(const FileClientStatus& status) const;
    void Sample(const FileClientStatus& status, uint32_t nowMs);

    FileClientStatus m_first;
    FileClientStatus m_sampled;
    uint32_t m_sampleMs;
    // Smoothed, for each second.
    float m_byteRate = 0, m_fileRate = 0;
    DownloadStats m_stats;
};
