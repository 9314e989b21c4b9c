// The texels of a large texture, such as a map of the world, of which little is seen at a time. Rows are
// decoded, and take memory, when somebody first needs them. Any thread.
#pragma once

#include <atomic>
#include <functional>
#include <memory>

#include "Platform/Direct3d/Soft/SoftPlane.h"

class CSoftRows {
public:
    // Fills the rows from `first` up to `end` of a level.
    using Decode = std::function<void(uint32_t level, uint32_t first, uint32_t end, const SoftPlane& plane)>;

    // So many for all levels, the first of which has `height` rows.
    CSoftRows(size_t texels, uint32_t height, uint32_t levels, Decode decode);
    ~CSoftRows();
    CSoftRows(const CSoftRows&) = delete;
    CSoftRows& operator=(const CSoftRows&) = delete;

    uint32_t* GetTexels() const { return m_texels; }
    bool AreMissing() const { return m_missing.load(std::memory_order_acquire); }
    // Returns when the rows from `first` to `last` are there. The plane is the level's.
    void Need(uint32_t level, const SoftPlane& plane, uint32_t first, uint32_t last);

private:
    // Of some rows, which are decoded together.
    enum EBand : uint8_t { BAND_MISSING, BAND_BEGUN, BAND_READY };

    void Fill(uint32_t level, const SoftPlane& plane, uint32_t band);

    const size_t m_bytes;
    uint32_t* const m_texels;
    const Decode m_decode;
    std::array<uint32_t, SOFT_LEVELS_MAX> m_firstBands = {};  // of the levels
    std::unique_ptr<std::atomic<EBand>[]> m_bands;
    std::atomic<uint32_t> m_missing = 0;  // bands
};
