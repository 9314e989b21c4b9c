#include "Engine/Gr/Overlay/GrPerfPlot.h"

#include <cmath>

#include "Base/Rtl/Format.h"
#include "Base/Rtl/Str.h"

namespace {

constexpr uint32_t WHITE = 0xFFFFFFFF, GRID_GRAY = 0xFF7F7F7F, OFF_GRAY = 0xFFC0C0C0;
constexpr int32_t MARGIN = 4, SCALE_WIDTH = 64, BOX_WIDTH = 120, INSET = 2;
constexpr int32_t HEIGHT_PERCENT = 60, POINT_SPACING = 2, DIVISIONS = 10;
constexpr int32_t TOGGLE_HEIGHT = 20, CHECK_BOX_SIZE = 16;

// From left to right. Each column gets the rows that the line passes in it.
void AddLine(TArray<RectI>& rects, Coord2i from, Coord2i to) {
    const int32_t width = to.x - from.x;
    for (int32_t i = 0; i < width; ++i) {
        const int32_t enters = from.y + (to.y - from.y) * i / width;
        const int32_t leaves = from.y + (to.y - from.y) * (i + 1) / width;
        const int32_t last = leaves + (enters > leaves) - (enters < leaves);
        rects.Add({from.x + i, std::min(enters, last), from.x + i + 1, std::max(enters, last) + 1});
    }
}

// Through the pixels at its corners.
void AddOutline(TArray<RectI>& rects, const RectI& box) {
    for (const int32_t y : {box.y0, box.y1}) rects.Add({box.x0, y, box.x1 + 1, y + 1});
    for (const int32_t x : {box.x0, box.x1}) rects.Add({x, box.y0, x + 1, box.y1});
}

void AddBox(GrPlotFrame& frame, const RectI& box, std::u16string heading) {
    AddOutline(frame.outlines.rects, box);
    frame.texts.Add({std::move(heading), {box.x0 + 1, box.y0 - GR_PLOT_TEXT_HEIGHT}, box.Width(), WHITE});
}

}  // namespace

bool CGrPerfPlot::SetScreenSize(Coord2u size) {
    if (std::exchange(m_screen, size) == size) return false;
    const auto width = static_cast<int32_t>(size.x), height = static_cast<int32_t>(size.y);
    const int32_t plotHeight = height * HEIGHT_PERCENT / 100, top = (height - plotHeight) / 2;
    m_area = {MARGIN, top, width - MARGIN - BOX_WIDTH - SCALE_WIDTH, top + plotHeight};
    m_points = static_cast<size_t>(std::max(m_area.Width() / POINT_SPACING, 0));
    m_next = 0;
    m_rows.SetCountRaw(m_points * m_graph->series.Count());
    std::ranges::fill(m_rows, m_area.y1);
    return true;
}

void CGrPerfPlot::AddSample(std::span<const float> values) {
    if (!HasRoom()) return;
    for (size_t series = 0; series < values.size(); ++series) {
        const float share = (values[series] - m_graph->low) / (m_graph->high - m_graph->low);
        const float rise = share > 0 ? std::min(share, 1.f) * static_cast<float>(m_area.Height()) : 0;
        m_rows[series * m_points + m_next] = m_area.y1 - static_cast<int32_t>(std::lround(rise));
    }
    m_next = (m_next + 1) % m_points;
}

void CGrPerfPlot::TraceCurve(size_t series, TArray<RectI>& rects) const {
    const auto getPoint = [&](size_t i) {
        return Coord2i{m_area.x0 + static_cast<int32_t>(i) * POINT_SPACING, m_rows[series * m_points + i]};
    };
    rects.Clear();
    for (size_t i = 1; i < m_points; ++i) AddLine(rects, getPoint(i - 1), getPoint(i));
}

GrPlotFrame CGrPerfPlot::MakeFrame() const {
    GrPlotFrame frame = {{GRID_GRAY}, {WHITE}};
    AddBox(frame, m_area, m_graph->title);
    AddScale(frame);

    RectI box = {m_area.x1 + SCALE_WIDTH, m_area.y0, m_area.x1 + SCALE_WIDTH + BOX_WIDTH, m_area.y0};
    for (const auto& [name, color] : m_graph->series) {
        frame.texts.Add({name, {box.x0 + INSET, box.y1}, BOX_WIDTH - 2 * INSET, color});
        box.y1 += GR_PLOT_TEXT_HEIGHT;
    }
    AddBox(frame, box, u"Legend");
    box.y0 = box.y1 += GR_PLOT_TEXT_HEIGHT + MARGIN;
    if (!m_graph->toggleNames.IsEmpty()) AddToggles(frame, box);
    return frame;
}

void CGrPerfPlot::AddScale(GrPlotFrame& frame) const {
    const float range = m_graph->high - m_graph->low;
    const bool isWhole = std::fmod(range, float{DIVISIONS}) < 0.01f;
    for (int32_t i = 0; i < DIVISIONS; ++i) {
        const int32_t y = m_area.y0 + m_area.Height() * i / DIVISIONS;
        if (i) frame.grid.rects.Add({m_area.x0 + 1, y, m_area.x1, y + 1});
        const float value = m_graph->low + static_cast<float>(DIVISIONS - i) / DIVISIONS * range;
        frame.texts.Add({StrFromUtf8(isWhole ? StrPrintf("%0.0f", value) : StrPrintf("%0.2f", value)),
                         {m_area.x1 + 1, y - GR_PLOT_TEXT_HEIGHT / 2},
                         SCALE_WIDTH,
                         WHITE});
    }
}

// Into a box without height, which grows.
void CGrPerfPlot::AddToggles(GrPlotFrame& frame, RectI box) const {
    constexpr Coord2i TICK[] = {{3, 8}, {7, 12}, {14, 3}};
    for (size_t i = 0; i < m_graph->toggleNames.Count(); ++i, box.y1 += TOGGLE_HEIGHT) {
        const Coord2i corner = {box.x0 + INSET, box.y1 + INSET};
        const bool isOn = m_graph->toggles >> i & 1;
        AddOutline(frame.outlines.rects,
                   {corner.x, corner.y, corner.x + CHECK_BOX_SIZE, corner.y + CHECK_BOX_SIZE});
        for (size_t stroke = 1; isOn && stroke < std::size(TICK); ++stroke)
            AddLine(frame.outlines.rects, corner + TICK[stroke - 1], corner + TICK[stroke]);
        frame.texts.Add({m_graph->toggleNames[i],
                         {box.x0 + TOGGLE_HEIGHT, corner.y},
                         BOX_WIDTH - TOGGLE_HEIGHT - INSET,
                         isOn ? WHITE : OFF_GRAY});
    }
    AddBox(frame, box, u"Toggles");
}
