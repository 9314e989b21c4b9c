// The missions whose files the archive has, with the versions of their manifests. The record is a file of the
// archive, and is read when first needed.
#pragma once

#include "Vq/Protocol/MissionEntryMsg.h"

constexpr FileId MANIFEST_RECORD_FILE = 5;

class CManifestRecord {
public:
    using Mask = std::array<std::byte, MISSION_MASK_BYTES>;

    uint32_t GetVersion(uint32_t mission);
    // A bit for each mission whose version a server has confirmed within the last day.
    const Mask& GetMask();

    void Mark(uint32_t mission, uint32_t version);
    void ClearMask();
    // Writes the file if anything has changed.
    void Save();

private:
    void Load();
    bool Read(std::span<const std::byte> bytes);

    std::array<uint32_t, MISSIONS> m_versions = {};
    Mask m_mask = {};
    uint64_t m_maskClearedAt = 0;  // a file time
    bool m_isLoaded = false, m_isChanged = false;
};
