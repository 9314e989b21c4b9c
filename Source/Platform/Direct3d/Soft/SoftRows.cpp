#include "Platform/Direct3d/Soft/SoftRows.h"

#include <sys/mman.h>

#include <new>

namespace {

constexpr uint32_t ROWS_OF_BAND = 16;  // a multiple of a compressed block's height

// Reserves address space. The system provides memory only for pages that are written.
uint32_t* MapTexels(size_t bytes) {
    void* texels =
        mmap(nullptr, bytes, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE, -1, 0);
    if (texels == MAP_FAILED) throw std::bad_alloc();
    madvise(texels, bytes, MADV_NOHUGEPAGE);
    return static_cast<uint32_t*>(texels);
}

}  // namespace

CSoftRows::CSoftRows(size_t texels, uint32_t height, uint32_t levels, Decode decode)
    : m_bytes(texels * sizeof(uint32_t)), m_texels(MapTexels(m_bytes)), m_decode(std::move(decode)) {
    uint32_t bands = 0;
    for (uint32_t level = 0; level < levels; ++level) {
        m_firstBands[level] = bands;
        bands += (SoftGetLevelSize({1, height}, level).y + ROWS_OF_BAND - 1) / ROWS_OF_BAND;
    }
    m_bands = std::make_unique<std::atomic<EBand>[]>(bands);
    m_missing = bands;
}

CSoftRows::~CSoftRows() { munmap(m_texels, m_bytes); }

void CSoftRows::Need(uint32_t level, const SoftPlane& plane, uint32_t first, uint32_t last) {
    for (uint32_t band = first / ROWS_OF_BAND; band <= last / ROWS_OF_BAND; ++band)
        if (m_bands[m_firstBands[level] + band].load(std::memory_order_acquire) != BAND_READY)
            Fill(level, plane, band);
}

void CSoftRows::Fill(uint32_t level, const SoftPlane& plane, uint32_t band) {
    std::atomic<EBand>& state = m_bands[m_firstBands[level] + band];
    if (EBand found = BAND_MISSING; !state.compare_exchange_strong(found, BAND_BEGUN)) {
        state.wait(BAND_BEGUN);
        return;
    }
    const uint32_t first = band * ROWS_OF_BAND, end = std::min(first + ROWS_OF_BAND, plane.size.y);
    m_decode(level, first, end, plane);
    for (uint32_t y = first; y < end; ++y) plane.GetRow(y)[plane.size.x] = plane.GetRow(y)[0];
    if (end == plane.size.y) {
        if (band) Need(level, plane, 0, 0);
        std::copy_n(plane.GetRow(0), plane.size.x + 1, plane.GetRow(end));
    }
    state = BAND_READY;
    state.notify_all();
    --m_missing;
}
