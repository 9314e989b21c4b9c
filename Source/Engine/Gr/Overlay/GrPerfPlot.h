// Where everything of a performance graph stands on the screen, and the samples that its curves go through.
// Places are pixels from the top left.
#pragma once

#include "Base/Rtl/Coord.h"
#include "Engine/Gr/Device/GrPerf.h"

constexpr int32_t GR_PLOT_TEXT_HEIGHT = 16;

struct GrPlotText {
    std::u16string text;
    Coord2i corner;
    int32_t room;  // what is wider is cut
    uint32_t color;
};

// Lines of one colour, as the rectangles of pixels that they cover.
struct GrPlotLines {
    uint32_t color;
    TArray<RectI> rects = {};
};

// All but the curves.
struct GrPlotFrame {
    GrPlotLines grid, outlines;
    TArray<GrPlotText> texts = {};
};

class CGrPerfPlot {
public:
    explicit CGrPerfPlot(GrPerfGraph& graph) : m_graph(&graph) {}

    GrPerfGraph& GetGraph() const { return *m_graph; }
    // Another size starts the curves anew. True when it is another.
    bool SetScreenSize(Coord2u size);
    // False on a screen that has no room for it.
    bool HasRoom() const { return m_points > 1; }
    // The newest sample takes the oldest one's place, as on an oscilloscope. Without room nothing is kept.
    void AddSample(std::span<const float> values);

    GrPlotFrame MakeFrame() const;
    void TraceCurve(size_t series, TArray<RectI>& rects) const;

private:
    void AddScale(GrPlotFrame& frame) const;
    void AddToggles(GrPlotFrame& frame, RectI box) const;

    GrPerfGraph* m_graph;
    Coord2u m_screen = {};
    RectI m_area = {};
    size_t m_points = 0, m_next = 0;
    TArray<int32_t> m_rows;  // of the points, for one series after the other
};
