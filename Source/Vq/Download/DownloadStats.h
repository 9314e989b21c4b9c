// The progress of awaited files, as the splash and the loading screen show it.
#pragma once

#include <cstdint>
#include <optional>

enum EDownloadState : uint32_t {
    DOWNLOAD_STATE_CONNECTING = 0,
    DOWNLOAD_STATE_DOWNLOADING = 2,
    DOWNLOAD_STATE_EXPANDING,
    DOWNLOAD_STATE_LOADING,  // nothing is awaited
    DOWNLOAD_STATE_FAILED,   // a file couldn't be had, or the disk is full
};

struct DownloadStats {
    uint32_t changeCount = 0;  // increases whenever another member changes
    EDownloadState state = DOWNLOAD_STATE_CONNECTING;
    uint32_t percent = 0;
    uint64_t receivedBytes = 0;
    uint64_t bytesPerSecond = 0;
    uint32_t remainingFiles = 0;
    std::optional<uint32_t> remainingSeconds;  // nothing until it can be estimated

    bool operator==(const DownloadStats&) const = default;
};
