#include "Vq/Ui/Game/Score/ScoreHistory.h"

#include <map>

#include "Base/Rtl/Str.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Gr/Fnt/GrFont.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrModelLayers.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharScoreTeams.h"
#include "Vq/Const/ConstColor.h"
#include "Vq/Const/ConstFont.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Game/Score/ScoreBand.h"
#include "Vq/Ui/Msg/UiMsgChar.h"

namespace {

constexpr uint32_t FVF = GR_FVF_POSITION | GR_FVF_TEXCOORDS(1);
struct Vertex {
    Coord3f position;
    Coord2f texture = {};
};

constexpr uint32_t TICK_UNITS = 32, TICK_SECONDS = 30, SCROLL_PER_SCORE = 2;
constexpr float PLOT_BOTTOM = 12;
constexpr float SCORE_MAX = 255;  // higher ones lie above the chart
constexpr float LEVELS[] = {0.25f, 0.5f, 0.75f};
constexpr uint32_t BAND_ALPHA = 0xC0000000;

// The lines behind the bands.
class CLines {
public:
    void AddRect(const RectF& rect) {
        const auto first = static_cast<uint16_t>(m_vertices.Count());
        for (const Coord2f corner :
             {Coord2f{rect.x0, rect.y1}, {rect.x1, rect.y1}, {rect.x1, rect.y0}, {rect.x0, rect.y0}})
            m_vertices.Add({{corner.x, corner.y, 0}});
        for (const uint16_t index : {0, 1, 2, 0, 2, 3}) m_indices.Add(static_cast<uint16_t>(first + index));
    }
    GrSubmodelDesc Build(uint32_t color) const {
        return {GrGeosetCreate(FVF, m_vertices, m_indices),
                GrBuildColorMaterial(color, GR_MATERIAL_INTERFACE)};
    }

private:
    TArray<Vertex> m_vertices;
    TArray<uint16_t> m_indices;
};

class CScoreHistory final : public CFrameClass {
    struct Series {
        uint32_t team;
        HGrDynaset band;
        HGrModel model;
        bool isShown = true;
    };

public:
    void OnFrameCreate(uint32_t scoreType) {
        m_scoreType = scoreType;
        const ConstFont& small = ConstFontGet(FONT_SMALL);
        m_font = GrFontCreate(small.cellSize);
        const ConstFontRange ascii = ConstFontGetRanges()[FONT_RANGE_ASCII];
        GrFontAddRange(m_font, ascii.first, ascii.end, small.files[FONT_RANGE_ASCII]);
        FrameSetScrollOffset(m_frame, {});  // clips the bands
        FrameRegisterMsg(m_frame, FRAME_MSG_PREPARE, UI_MSG_SCORE_HISTORY_RESET, UI_MSG_SCORE_HISTORY_SLICE);
        FollowTeams();
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        if (layout.size == m_size) return;
        m_size = layout.size;
        FrameClearContent(m_frame);
        m_isStale = true;
        TellOverflow();
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            FrameAddColor(m_frame, {0, 0, m_size.x, m_size.y}, 0xC0000000, FRAME_CONTENT_BACKGROUND);
        if (update.HasLayer(FRAME_CONTENT_CLIENT)) {
            m_lines = BuildLines();
            FrameAddModels(m_frame, {&m_lines, 1}, FRAME_CONTENT_CLIENT);
        }
        if (update.HasLayer(FRAME_CONTENT_IMAGE))
            for (const Series& series : m_series)
                if (series.isShown) FrameAddModels(m_frame, {&series.model, 1}, FRAME_CONTENT_IMAGE);
        if (update.HasLayer(FRAME_CONTENT_TEXT)) AddLabels();
        PlaceLines();
    }

    void OnFramePrepare(float) override {
        if (!std::exchange(m_isStale, false)) return;
        for (const Series& series : m_series) BuildBand(series);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(SCORE_HISTORY_MSG_SHOW_TEAM, [&](const ScoreHistoryTeam& team) {
            if (team.series >= m_series.Count()) return;
            m_series[team.series].isShown = team.isShown;
            FrameClearContentLayers(m_frame, FrameContentMask(FRAME_CONTENT_IMAGE));
        });
        msg.On(SCORE_HISTORY_MSG_SET_TYPE, [&](uint32_t type) {
            m_scoreType = type;
            m_isStale = true;
        });
        msg.On(SCORE_HISTORY_MSG_SET_SCROLL, [&](uint32_t scroll) { Scroll(scroll & ~1u); });
        msg.On(UI_MSG_SCORE_HISTORY_RESET, [&] { Follow(); });
        msg.On(UI_MSG_SCORE_HISTORY_SLICE, [&] { Follow(); });
    }

private:
    uint32_t GetTickOffset() const { return m_scroll % TICK_UNITS; }

    void Scroll(uint32_t scroll) {
        if (scroll == m_scroll) return;
        const bool showsOtherTicks = scroll / TICK_UNITS != m_scroll / TICK_UNITS;
        m_scroll = scroll;
        m_isStale = true;
        if (showsOtherTicks) FrameClearContentLayers(m_frame, FrameContentMask(FRAME_CONTENT_TEXT));
        PlaceLines();
    }

    // Updates the teams too, since one may join with any score.
    void Follow() {
        const TArray<uint32_t> teams = CharCliScoreGetTeams();
        if (!std::ranges::equal(teams, m_series, {}, {}, &Series::team)) FollowTeams();
        m_isStale = true;
        TellOverflow();
    }
    void FollowTeams() {
        m_series.Clear();
        for (const uint32_t team : CharCliScoreGetTeams()) {
            const uint32_t color = (ConstColorGetAgentColorA(team) & 0xFFFFFF) | BAND_ALPHA;
            const HGrDynaset band = GrDynasetCreate(FVF);
            m_series.Add(
                {team, band, BuildModel({{band, GrBuildColorMaterial(color, GR_MATERIAL_INTERFACE)}})});
        }
        FrameClearContentLayers(m_frame, FrameContentMask(FRAME_CONTENT_IMAGE));
    }

    // Scores are drawn a little further apart than the chart scrolls for each. A wide chart needs room for
    // the difference.
    void TellOverflow() const {
        if (m_size == Coord2f{}) return;  // scores may come before the first layout
        // Uses the longest history, since a team that has left gets no more scores.
        size_t count = 0;
        for (const Series& series : m_series)
            count = std::max(count, CharCliScoreGetHistory(series.team).size());
        if (!count) return FrameNotify(m_frame, SCORE_HISTORY_NOTIFY_OVERFLOW, 0);
        const float missing = std::max(0.0f, m_size.x / 16 - TICK_UNITS);
        const float overflow = SCROLL_PER_SCORE * float(count) - std::floor(m_size.x) + missing;
        FrameNotify(m_frame, SCORE_HISTORY_NOTIFY_OVERFLOW, static_cast<uint32_t>(std::max(0.0f, overflow)));
    }

    void BuildBand(const Series& series) {
        const std::span history = CharCliScoreGetHistory(series.team);
        const size_t first = m_scroll / SCROLL_PER_SCORE;
        const auto count = static_cast<size_t>(m_size.x / SCORE_BAND_STEP) + 3;
        m_heights.Clear();
        if (first < history.size())
            for (const CharScoreSlice& scores :
                 history.subspan(first, std::min(count, history.size() - first)))
                m_heights.Add(PLOT_BOTTOM +
                              float(scores[m_scoreType]) * (m_size.y - PLOT_BOTTOM) / SCORE_MAX);
        ScoreBandBuild(m_heights, m_band);

        const std::span vertices = GrDynasetLockVertices<Vertex>(series.band, m_band.points.Count());
        for (size_t i = 0; i < vertices.size(); ++i)
            vertices[i] = {{m_band.points[i].x, m_band.points[i].y, 0}};
        GrDynasetUnlockVertices(series.band, {}, {m_size.x, m_size.y, 0});
        GrDynasetSetIndices(series.band, m_band.indices);
    }

    // Three dashed levels, and the axis with its ticks. They extend one tick beyond the chart.
    HGrModel BuildLines() const {
        constexpr float AXIS = 11, TICK_BOTTOM = 7, TICK_TOP = 14, DASH = 4;
        // A line thinner than a pixel could vanish.
        const float width = m_size.x + TICK_UNITS, line = std::max(1.0f, FrameGetPixelSize());
        CLines levels, axis;
        for (const float share : LEVELS) {
            const float y = std::round(PLOT_BOTTOM + share * (m_size.y - PLOT_BOTTOM));
            for (float x = 0; x < width; x += 2 * DASH) levels.AddRect({x, y, x + DASH, y + line});
        }
        axis.AddRect({0, AXIS, width, AXIS + line});
        for (float x = 0; x < width; x += TICK_UNITS) axis.AddRect({x, TICK_BOTTOM, x + line, TICK_TOP});
        return BuildModel({levels.Build(0xFF808080), axis.Build(UI_COLOR_WHITE)});
    }
    static HGrModel BuildModel(std::initializer_list<GrSubmodelDesc> submodels) {
        const HGrModel model = GrModelCreate(submodels);
        GrModelSetLayer(model, GR_MODEL_LAYER_INTERFACE);
        return model;
    }

    void AddLabels() {
        m_labels.Clear();
        const uint32_t first = m_scroll / TICK_UNITS;
        for (uint32_t i = 0; i * TICK_UNITS < static_cast<uint32_t>(m_size.x) + TICK_UNITS; ++i)
            m_labels.Add(GetLabel((first + i) * TICK_SECONDS));
        FrameAddModels(m_frame, m_labels, FRAME_CONTENT_TEXT);
    }
    HGrModel GetLabel(uint32_t seconds) {
        constexpr uint32_t HOUR = 3600;
        constexpr float HEIGHT = 11, BELOW_DIGITS = 2;  // the digits are 7 high
        HGrModel& label = m_labelsBySeconds[seconds];
        if (!label) {
            const uint32_t minutes = seconds / 60 % 60;
            const std::u16string time =
                seconds < HOUR ? StrPrintf(u"%02u:%02u", minutes, seconds % 60)
                               : StrPrintf(u"%u:%02u:%02u", seconds / HOUR, minutes, seconds % 60);
            label = GrFontBuildModel(m_font, time, HEIGHT, {0, -BELOW_DIGITS, 0}, UI_COLOR_GOLD);
        }
        return label;
    }

    void PlaceLines() const {
        const float x = -float(GetTickOffset());
        const auto place = [](const HGrModel& model, float toX) {
            if (!model) return;
            GrTransformIdentity(GR_TRANSFORM_WORLD);
            GrTransformTranslate(GR_TRANSFORM_WORLD, {toX, 0, 0});
            GrModelSetTransform(model, 0);
        };
        place(m_lines, x);
        for (size_t i = 0; i < m_labels.Count(); ++i) place(m_labels[i], x + float(i * TICK_UNITS));
        for (const Series& series : m_series) place(series.model, 0);
    }

    uint32_t m_scoreType = 0;
    uint32_t m_scroll = 0;
    Coord2f m_size = {};
    bool m_isStale = true;
    TArray<Series> m_series;
    HGrModel m_lines;
    HGrFont m_font;
    std::map<uint32_t, HGrModel> m_labelsBySeconds;
    TArray<HGrModel> m_labels;  // the visible ones, a tick apart
    TArray<float> m_heights;    // m_heights and m_band are kept to reuse their memory
    ScoreBand m_band;
};

}  // namespace

constinit const TFrameProc<uint32_t> ScoreHistoryProc = FrameProcOf<CScoreHistory>("ScoreHistory");
