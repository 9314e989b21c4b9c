#include "Engine/Gr/Fnt/FntShared.h"

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Time.h"
#include "Engine/Gr/Device/IGrDevice.h"
#include "Engine/Gr/Fnt/FntBand.h"

namespace {

constexpr uint32_t BUSY_BUILDS = 50;  // more than a frame should need
constexpr uint32_t EXCESS_REPORTED = 800;
constexpr uint32_t PAUSE_MS = 100;

std::weak_ptr<CFntShared> s_shared;

}  // namespace

std::shared_ptr<CFntShared> CFntShared::Get() {
    std::shared_ptr<CFntShared> shared = s_shared.lock();
    if (!shared) s_shared = shared = std::shared_ptr<CFntShared>(new CFntShared);
    return shared;
}

CFntShared::CFntShared() : m_nowMs(TimeGetMs()) {
    IGrDeviceRegisterStep(GR_STEP_FRAME_FONTS, [](uint32_t) {
        if (const auto shared = s_shared.lock()) shared->EndFrame();
    });
    IGrDeviceRegisterStep(GR_STEP_FRAME_FONT_RAMPS, [](uint32_t) {
        if (const auto shared = s_shared.lock()) shared->ramps.EndFrame();
    });
    IGrDeviceRegisterStep(GR_STEP_LAST_DEVICE_FONT_RAMPS, [](uint32_t) {
        if (const auto shared = s_shared.lock()) shared->ramps.Clear();
    });
}

GrSheetPlace CFntShared::Place(Coord2u dims, const ImgConstView& image) {
    for (const HGrTextureSheet& sheet : m_sheets)
        if (const auto place = GrTextureSheetPlace(sheet, dims, image)) return *place;
    constexpr Coord2u sheetDims = {FNT_PAGE_SIDE, FNT_PAGE_SIDE};
    m_sheets.Add(GrTextureSheetCreate(sheetDims, GR_FORMAT_ARGB4444, GR_TEXTURE_NO_MIPS));
    return *GrTextureSheetPlace(m_sheets.Top(), dims, image);
}

void CFntShared::EndFrame() {
    const auto sheetCount = static_cast<uint32_t>(m_sheets.Count());
    GrPerfCounterAdd(GR_COUNTER_FONT_SHEETS, sheetCount);
    // A single busy frame is one that opens a window.
    if (m_buildCount <= BUSY_BUILDS)
        m_busyFrames -= m_busyFrames > 0;
    else if (m_busyFrames++)
        m_excess += m_buildCount;
    m_buildCount = 0;

    const uint32_t nowMs = TimeGetMs();
    const uint32_t frameMs = nowMs - std::exchange(m_nowMs, nowMs);
    if (m_excess >= EXCESS_REPORTED) {
        LogPrintf(LOG_PERF, "GrFontBuildModel(): Extremely frequent calls. %u pages allocated.", sheetCount);
        m_excess = 0;
    } else if (frameMs > PAUSE_MS) {
        m_excess = 0;
    } else if (m_excess) {
        --m_excess;
    }
}
