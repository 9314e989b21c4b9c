#include "Engine/Gr/Overlay/GrPerfOverlay.h"

#include "Engine/Gr/Device/GrOffscreen.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"

namespace {

constexpr int KEY_PRIORITY = 100;  // before the interface
constexpr float DEPTH = 0.5f;
constexpr size_t RECTS_MAX = 0x10000 / 4;  // that 16-bit indices reach

struct Vertex {
    Coord3f position;
    Coord2f uv = {};
};

// Digits are the first ten, and letters go on from there and round.
std::optional<uint32_t> GetToggle(uint32_t character) {
    if (character >= '0' && character <= '9') return character - '0';
    if (character >= 'A' && character <= 'Z') return (character - 'A' + 10) % 32;
    return {};
}

void SetRects(const HGrDynaset& shape, std::span<const RectI> rects, float screenHeight) {
    rects = rects.first(std::min(rects.size(), RECTS_MAX));
    Vertex* vertex = GrDynasetLockVertices<Vertex>(shape, rects.size() * 4).data();
    uint16_t* index = GrDynasetLockIndices(shape, rects.size() * 6).data();
    float right = 0;
    for (int first = 0; const RectI& rect : rects) {
        for (const int32_t y : {rect.y0, rect.y1})
            for (const int32_t x : {rect.x0, rect.x1})
                *vertex++ = {{static_cast<float>(x), screenHeight - static_cast<float>(y), DEPTH}};
        for (const int corner : {0, 1, 2, 2, 1, 3}) *index++ = static_cast<uint16_t>(first + corner);
        first += 4;
        right = std::max(right, static_cast<float>(rect.x1));
    }
    GrDynasetUnlockIndices(shape);
    GrDynasetUnlockVertices(shape, {0, 0, DEPTH}, {right, screenHeight, DEPTH});
}

}  // namespace

CGrPerfOverlay::CGrPerfOverlay()
    : m_ink(GrMaterialCreate({{GrBuildColorTexture(0xFFFFFFFF), GR_TEXOP_BLEND, GR_TEXFLAG_TINTED}},
                             GR_MATERIAL_INTERFACE)),
      m_onKey(EventRegister(
          INPUT_KEY_DOWN, [this](const InputKey& key) { OnKey(key); }, KEY_PRIORITY)) {
    GrPerfSetOverlay(this);
}

CGrPerfOverlay::~CGrPerfOverlay() { GrPerfSetOverlay(nullptr); }

const GrPerfGraph* CGrPerfOverlay::GetCurrent() const {
    return m_plots.IsEmpty() ? nullptr : &m_plots[m_current].GetGraph();
}

size_t CGrPerfOverlay::Find(const GrPerfGraph& graph) const {
    const auto found =
        std::ranges::find(m_plots, &graph, [](const CGrPerfPlot& plot) { return &plot.GetGraph(); });
    return static_cast<size_t>(found - m_plots.begin());
}

void CGrPerfOverlay::OnValues(GrPerfGraph& graph, std::span<const float> values) {
    if (values.empty()) return;
    size_t index = Find(graph);
    if (index == m_plots.Count()) {
        while (index && m_plots[index - 1].GetGraph().id > graph.id) --index;
        m_plots.Insert(index, CGrPerfPlot(graph));
        // The first one stands until a key chooses another.
        if (m_current && index <= m_current) ++m_current;
        m_models.Clear();
    }
    m_plots[index].AddSample(values);
}

void CGrPerfOverlay::OnClose(const GrPerfGraph& graph) {
    const size_t index = Find(graph);
    if (index == m_plots.Count()) return;
    m_plots.RemoveAt(index);
    if (index < m_current) --m_current;
    if (m_current == m_plots.Count()) m_current = 0;
    m_models.Clear();
}

void CGrPerfOverlay::OnKey(const InputKey& key) {
    if (m_plots.IsEmpty() || GrDeviceGetDebugMode() != GR_DEBUG_PERF) return;
    if (key.key == KEY_TAB && !(key.modifiers & ~KEY_MODIFIER_SHIFT)) {
        m_current = (m_current + (key.modifiers ? m_plots.Count() - 1 : 1)) % m_plots.Count();
    } else if (const auto toggle =
                   key.modifiers == KEY_MODIFIER_ALT ? GetToggle(InputKeyToChar(key.key)) : std::nullopt) {
        if (!key.repeat) m_plots[m_current].GetGraph().toggles ^= 1u << *toggle;
    } else {
        return;
    }
    m_models.Clear();
}

CGrPerfOverlay::Stroke CGrPerfOverlay::MakeStroke(uint32_t color) const {
    const HGrDynaset shape = GrDynasetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(1));
    return {shape, GrModelCreate({{.geometry = shape, .material = m_ink, .color = color}})};
}

void CGrPerfOverlay::MakeModels(const CGrPerfPlot& plot, float screenHeight) {
    const GrPlotFrame frame = plot.MakeFrame();
    m_models.Clear();
    m_curves.Clear();
    for (const GrPlotLines* lines : {&frame.grid, &frame.outlines}) {
        const Stroke stroke = MakeStroke(lines->color);
        SetRects(stroke.shape, lines->rects, screenHeight);
        m_models.Add(stroke.model);
    }
    for (const GrPerfSeries& series : plot.GetGraph().series) {
        const Stroke stroke = MakeStroke(series.color);
        m_curves.Add(stroke.shape);
        m_models.Add(stroke.model);
    }
    for (const auto& [text, corner, room, color] : frame.texts) {
        const Coord3f position = {static_cast<float>(corner.x),
                                  screenHeight - static_cast<float>(corner.y + GR_PLOT_TEXT_HEIGHT), DEPTH};
        const size_t fitting = GrFontMeasureText(m_font, text, GR_PLOT_TEXT_HEIGHT, 0, room).characters;
        if (fitting)
            m_models.Add(
                GrFontBuildModel(m_font, text.substr(0, fitting), GR_PLOT_TEXT_HEIGHT, position, color));
    }
}

void CGrPerfOverlay::Draw() {
    if (m_plots.IsEmpty()) return;
    CGrPerfPlot& plot = m_plots[m_current];
    const Coord2u size = {GrDeviceGetMetric(GR_METRIC_WIDTH), GrDeviceGetMetric(GR_METRIC_HEIGHT)};
    if (plot.SetScreenSize(size)) m_models.Clear();
    if (!plot.HasRoom()) return;

    const CGrOffscreenScope backBuffer({});
    const CGrTransformScope projection(GR_TRANSFORM_PROJECTION), view(GR_TRANSFORM_VIEW),
        world(GR_TRANSFORM_WORLD);
    GrDeviceSetViewport({0, 0, 1, 1});
    GrTransformPixels();
    GrTransformIdentity(GR_TRANSFORM_WORLD);
    if (m_models.IsEmpty()) {
        MakeModels(plot, static_cast<float>(size.y));
        for (const HGrModel& model : m_models) GrModelSetTransform(model, 0);
        GrModelListSetCamera(m_models);
    }
    for (size_t series = 0; series < m_curves.Count(); ++series) {
        plot.TraceCurve(series, m_rects);
        SetRects(m_curves[series], m_rects, static_cast<float>(size.y));
    }
    for (const HGrModel& model : m_models) GrDeviceRenderModels({&model, 1});
}
