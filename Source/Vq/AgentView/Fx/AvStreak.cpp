#include "Vq/AgentView/Fx/AvStreak.h"

#include "Vq/AgentView/Keys/AvModelKeys.h"

#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Effects/EffectBox.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrModelLayers.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Vq/AgentView/Fx/AvModelUtil.h"
#include "Vq/Const/ConstColor.h"
#include "Vq/Const/ConstEffect.h"

namespace {

constexpr float SECONDS_MAX = 60;
constexpr float U_PER_SEGMENT = 0.1f;
constexpr Coord3f FALLBACK_HALF_WIDTH = {0, 0, 5};

using Edges = std::array<Coord3f, 2>;

// A line across the ribbon. Two neighbouring rungs enclose a segment.
struct Rung {
    Edges edges;
    float u, alpha;
};

constexpr uint32_t STREAK_FVF = GR_FVF_POSITION | GR_FVF_DIFFUSE | GR_FVF_TEXCOORDS(1);
struct StreakVertex {
    Coord3f position;
    uint32_t color;
    Coord2f uv;
};

std::optional<Edges> FindEdges(const HModel& model, bool mayFallBack) {
    Edges edges;
    if (!AvUtilGetActionPoints(model, AV_POINT_STREAK_EDGE, edges)) {
        const std::optional<Coord3f> point = mayFallBack ? AvUtilGetActionPoint(model, 0) : std::nullopt;
        if (!point) return std::nullopt;
        edges = {*point - FALLBACK_HALF_WIDTH, *point + FALLBACK_HALF_WIDTH};
    }
    return std::isfinite(MathLengthSq(edges[0] + edges[1])) ? std::optional(edges) : std::nullopt;
}

HGrMaterial MakeMaterial(const StreakData& look) {
    const HGrTexture texture =
        look.texture ? GrTextureCreateFromFile(look.texture, GR_TEXTURE_ENABLE_MODIFICATION)
                     : GrBuildColorTexture(0xFF000000 | CONST_COLOR_DYE_BASE, GR_TEXTURE_ENABLE_MODIFICATION);
    GrTextureAdjust(texture, ConstColorAdjustHsv(look.hue, look.saturation, look.value));
    return GrMaterialCreate(
        {{texture, GR_TEXOP_BLEND, GR_TEXFLAG_MODULATE_ARG | GR_TEXFLAG_DIFFUSE_ALPHA | GR_TEXFLAG_CLAMP_V}},
        GR_MATERIAL_WAIT_FOR_TEXTURES | GR_MATERIAL_NO_DEPTH_WRITE | GR_MATERIAL_DISABLE_CULLING);
}

class CStreak {
public:
    CStreak(const StreakData& look, const HGrMaterial& material, const HModel& model, float seconds,
            const Edges& edges)
        : m_look(&look),
          m_source(model),
          m_segmentsPerSecond(float(look.segments) / seconds),
          m_older(edges),
          m_newer(edges),
          m_model(GrBuildModel(m_mesh, material, GR_MODEL_LAYER_EFFECTS)) {
        m_rungs.Reserve(look.segments + 1);
    }

    bool IsFinished() const { return !m_source; }

    void Update(float seconds, TArray<HGrModel>& models) {
        Fade(seconds);
        m_age += seconds;
        const bool hasSource = Grow();
        if (!hasSource || (m_rungs.IsEmpty() && m_emitted == m_look->segments)) m_source = nullptr;
        if (IsFinished() || m_rungs.Count() < 2) return;
        WriteMesh();
        models.Add(m_model);
    }

private:
    void Fade(float seconds) {
        const float loss = seconds * m_look->alpha / m_look->fadeSeconds;
        for (Rung& rung : m_rungs) rung.alpha = std::max(rung.alpha - loss, 0.0f);
        // The oldest segment stays until its newer rung has faded too.
        const auto shown = std::ranges::find_if(m_rungs, &Rung::alpha);
        const size_t faded = size_t(shown - m_rungs.begin());
        if (shown == m_rungs.end())
            m_rungs.Clear();
        else if (faded > 1)
            m_rungs.RemoveAt(0, faded - 1);
    }

    // False if the model has no valid position.
    bool Grow() {
        const auto due = uint32_t(std::min(m_segmentsPerSecond * m_age, float(m_look->segments)));
        if (due <= m_emitted) return true;
        const std::optional<Edges> now = FindEdges(m_source, true);
        if (!now) return false;

        const float fullAlpha = m_look->alpha;
        if (m_rungs.IsEmpty()) m_rungs.Add({m_newer, float(m_emitted) * U_PER_SEGMENT, fullAlpha});
        for (uint32_t step = 1, steps = due - m_emitted; step <= steps; ++step) {
            const float t = float(step) / float(steps);
            const auto getEdge = [&](size_t i) { return MathSpline3(t, m_older[i], m_newer[i], (*now)[i]); };
            const float alpha = std::lerp(m_rungs.Top().alpha, fullAlpha, t);
            m_rungs.Add({{getEdge(0), getEdge(1)}, float(++m_emitted) * U_PER_SEGMENT, alpha});
        }
        m_older = std::exchange(m_newer, *now);
        return true;
    }

    void WriteMesh() {
        StreakVertex* vertex = GrDynasetLockVertices<StreakVertex>(m_mesh, 2 * m_rungs.Count()).data();
        for (const Rung& rung : m_rungs)
            for (float v = 1; const Coord3f& edge : rung.edges) {
                *vertex++ = {edge, uint32_t(rung.alpha) << 24 | 0xFFFFFF, {rung.u, v--}};
                m_box.Add(edge);
            }
        GrDynasetUnlockVertices(m_mesh, m_box.low, m_box.high);

        constexpr size_t SEGMENT[] = {1, 0, 2, 1, 2, 3};
        const auto indices = GrDynasetLockIndices(m_mesh, std::size(SEGMENT) * (m_rungs.Count() - 1));
        for (size_t i = 0; i < indices.size(); ++i)
            indices[i] = uint16_t(i / std::size(SEGMENT) * 2 + SEGMENT[i % std::size(SEGMENT)]);
        GrDynasetUnlockIndices(m_mesh);
    }

    const StreakData* m_look;
    HModel m_source;
    float m_segmentsPerSecond;
    float m_age = 0;
    uint32_t m_emitted = 0;
    Edges m_older, m_newer;  // the edges when the ribbon last grew, and the time before
    TArray<Rung> m_rungs;    // the oldest first
    EffectBox m_box;         // of all that were ever made
    HGrDynaset m_mesh = GrDynasetCreate(STREAK_FVF);
    HGrModel m_model;
};

TArray<CStreak> s_streaks;
// A material for each class, since colouring its texture takes longer than a swing lasts.
std::array<HGrMaterial, STREAK_CLASSES> s_materials;

}  // namespace

// The classes' materials differ only in their textures, so preparing one is enough.
void AvStreakInit() {
    s_materials[STREAK_WEAPON] = MakeMaterial(ConstStreakGet(STREAK_WEAPON));
    GrDeviceValidateMaterial(s_materials[STREAK_WEAPON], STREAK_FVF);
}

void AvStreakCreate(uint32_t streakClass, const HModel& model, float seconds, bool mayFallBack) {
    const StreakData& look = ConstStreakGet(streakClass);
    if (!model || !look.segments || !(seconds > 0 && seconds < SECONDS_MAX)) return;
    const std::optional<Edges> edges = FindEdges(model, mayFallBack);
    if (!edges) return;
    if (!s_materials[streakClass]) s_materials[streakClass] = MakeMaterial(look);
    s_streaks.Add(CStreak(look, s_materials[streakClass], model, seconds, *edges));
}

bool AvStreakUpdateAll(float seconds, TArray<HGrModel>& models) {
    const size_t before = models.Count();
    for (CStreak& streak : s_streaks) streak.Update(seconds, models);
    s_streaks.RemoveIf([](const CStreak& streak) { return streak.IsFinished(); });
    GrModelListSetCamera(std::span(models).subspan(before));
    return models.Count() != before;
}

void AvStreakShutdown() {
    s_streaks = {};
    s_materials = {};
}

size_t AvStreakGetCount() { return s_streaks.Count(); }
