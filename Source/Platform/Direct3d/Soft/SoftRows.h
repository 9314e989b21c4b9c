// The texels of a large texture of which only a small part is visible at a time, such as a world map. Rows
// are decoded, and take up memory, when they are first needed. Any thread may call.
#pragma once

#include <atomic>
#include <functional>
#include <memory>

#include "Platform/Direct3d/Soft/SoftPlane.h"

class CSoftRows {
public:
    // Fills the rows of a level from `first` up to, but not including, `end`.
    using Decode = std::function<void(uint32_t level, uint32_t first, uint32_t end, const SoftPlane& plane)>;

    // `texels` is the number for all levels, and `height` that of rows in the first level.
    CSoftRows(size_t texels, uint32_t height, uint32_t levels, Decode decode);
    ~CSoftRows();
    CSoftRows(const CSoftRows&) = delete;
    CSoftRows& operator=(const CSoftRows&) = delete;

    uint32_t* GetTexels() const { return m_texels; }
    bool AreMissing() const { return m_missing.load(std::memory_order_acquire); }
    // Returns when the rows from `first` to `last` are decoded. `plane` is the level's.
    void Need(uint32_t level, const SoftPlane& plane, uint32_t first, uint32_t last);

private:
    // The state of a band of rows, which are decoded together.
    enum EBand : uint8_t { BAND_MISSING, BAND_BEGUN, BAND_READY };

    void Fill(uint32_t level, const SoftPlane& plane, uint32_t band);

    const size_t m_bytes;
    uint32_t* const m_texels;
    const Decode m_decode;
    std::array<uint32_t, SOFT_LEVELS_MAX> m_firstBands = {};  // indexed by level
    std::unique_ptr<std::atomic<EBand>[]> m_bands;
    std::atomic<uint32_t> m_missing = 0;  // number of missing bands
};
