#include "Engine/Gr/Device/GrPerf.h"

#include "Base/Rtl/Time.h"
#include "Engine/Gr/Device/GrDeviceObject.h"

// Counters

namespace {

using Counters = std::array<uint32_t, GR_COUNTERS>;

constexpr uint32_t WINDOW_MS = 1000;

// The totals at the end of each frame of the last second, from the newest that is a second old or older.
class CHistory {
public:
    CHistory() {
        m_frames.Reserve(1000);
        m_frames.Add({Counters{}, TimeGetMs()});
    }
    void Add(const Counters& counters) {
        const uint32_t now = TimeGetMs();
        m_frames.Add({counters, now});
        while (m_oldest + 1 < m_frames.Count() && now - m_frames[m_oldest + 1].timeMs >= WINDOW_MS)
            ++m_oldest;
        // Once in a while is enough to keep the array short.
        if (m_oldest > m_frames.Count() / 2) {
            m_frames.RemoveAt(0, m_oldest);
            m_oldest = 0;
        }
    }
    const Counters& GetNewest() const { return m_frames.Top().counters; }
    const Counters& GetOldest() const { return m_frames[m_oldest].counters; }
    const Counters& GetBeforeNewest() const {
        const size_t newest = m_frames.Count() - 1;
        return m_frames[newest > m_oldest ? newest - 1 : newest].counters;
    }

private:
    struct Frame {
        Counters counters;
        uint32_t timeMs;
    };

    TArray<Frame> m_frames;
    size_t m_oldest = 0;
};

CHistory& GetHistory() {
    static CHistory history;
    return history;
}

}  // namespace

void GrPerfEndFrame() {
    GrPerfCounterAdd(GR_COUNTER_FRAMES, 1);
    GetHistory().Add(s_grCounters);
}

uint32_t GrPerfCounterGet(EGrCounter counter, EGrPeriod period) {
    ASSERT(counter < GR_COUNTERS);
    const CHistory& history = GetHistory();
    const uint32_t newest = history.GetNewest()[counter];
    const uint32_t lastSecond = newest - history.GetOldest()[counter];
    switch (period) {
        case GR_PERIOD_AVERAGE: {
            const uint32_t frames =
                history.GetNewest()[GR_COUNTER_FRAMES] - history.GetOldest()[GR_COUNTER_FRAMES];
            return frames ? (lastSecond + frames / 2) / frames : 0;
        }
        case GR_PERIOD_THIS_FRAME: return s_grCounters[counter] - newest;
        case GR_PERIOD_LAST_FRAME: return newest - history.GetBeforeNewest()[counter];
        case GR_PERIOD_LAST_SECOND: return lastSecond;
        case GR_PERIOD_TOTAL: return newest;
        default: ASSERT_NO_CASE(period);
    }
}

// Graphs

static IGrPerfOverlay* s_overlay;

void GrPerfSetOverlay(IGrPerfOverlay* overlay) { s_overlay = overlay; }
IGrPerfOverlay* GrPerfGetOverlay() { return s_overlay; }

class CGrPerfGraph final : public CHandleObject {
public:
    explicit CGrPerfGraph(GrPerfGraph graph) : graph(std::move(graph)) {}
    ~CGrPerfGraph() override {
        if (s_overlay) s_overlay->OnClose(graph);
    }

    GrPerfGraph graph;
};

HGrPerfGraph GrPerfGraphCreate(std::u16string title, std::span<const GrPerfSeries> series, float low,
                               float high, std::span<const std::u16string> toggleNames) {
    static uint32_t s_count;
    ASSERT(toggleNames.size() <= 32);
    return HandleCreate<CGrPerfGraph>(
        GrPerfGraph{std::move(title), TArray(series), low, high, TArray(toggleNames), ~0u, ++s_count});
}

void GrPerfGraphSetValues(const HGrPerfGraph& handle, std::span<const float> values) {
    GrPerfGraph& graph = HandleGetObject(handle)->graph;
    ASSERT(values.size() == graph.series.Count());
    if (s_overlay) s_overlay->OnValues(graph, values);
}
