// What drawing costs: the counters of DdiPerf.h over a time, and graphs that an overlay shows over the
// picture.
#pragma once

#include <span>
#include <string>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Handle.h"
#include "Engine/Gr/Ddi/DdiPerf.h"

enum EGrPeriod : uint8_t {
    GR_PERIOD_AVERAGE,     // for each frame of the last second
    GR_PERIOD_THIS_FRAME,  // so far
    GR_PERIOD_LAST_FRAME,
    GR_PERIOD_LAST_SECOND,
    GR_PERIOD_TOTAL,  // since the start
    GR_PERIODS,
};
uint32_t GrPerfCounterGet(EGrCounter counter, EGrPeriod period);

class CGrPerfGraph;
using HGrPerfGraph = THandle<CGrPerfGraph>;

struct GrPerfSeries {
    std::u16string name;
    uint32_t color;  // ARGB 8888
};
struct GrPerfGraph {
    std::u16string title;
    TArray<GrPerfSeries> series;
    float low, high;
    TArray<std::u16string> toggleNames;
    uint32_t toggles = ~0u;  // bit i: toggle i is on
    uint32_t id = 0;         // counts them in the order of their creation
};
// At most 32 toggles, which the player switches in the overlay.
HGrPerfGraph GrPerfGraphCreate(std::u16string title, std::span<const GrPerfSeries> series, float low,
                               float high, std::span<const std::u16string> toggleNames = {});
// One value for each series, shown with this frame.
void GrPerfGraphSetValues(const HGrPerfGraph& graph, std::span<const float> values);

// Who shows the graphs. It draws with models and fonts, so it stands above the device (GrPerfOverlay.h).
class IGrPerfOverlay {
public:
    virtual void OnValues(GrPerfGraph& graph, std::span<const float> values) = 0;
    virtual void OnClose(const GrPerfGraph& graph) = 0;
    // In the mode GR_DEBUG_PERF, before the default device's back buffer is shown or read.
    virtual void Draw() = 0;

protected:
    ~IGrPerfOverlay() = default;
};
void GrPerfSetOverlay(IGrPerfOverlay* overlay);
