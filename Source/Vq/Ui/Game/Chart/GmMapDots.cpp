#include "Vq/Ui/Game/Chart/GmMapDots.h"

#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Game/Chart/Assets.h"
#include "Vq/Ui/Game/Chart/GmMapQuads.h"

namespace {

constexpr uint32_t NO_LIVING_FOE = AV_FILTER_NO_LIVING_FRIEND << 2;

// The groups of people from the bottom up.
struct Group {
    uint32_t filter;
    bool isDim = false, hasCorners = false;
};
constexpr Group GROUPS[] = {
    {AV_FILTER_FOE | AV_FILTER_NO_LIVING, true},
    {AV_FILTER_PLAYER | AV_FILTER_NO_DEAD_FRIEND | AV_FILTER_NO_LIVING_FRIEND | NO_LIVING_FOE, true},
    {AV_FILTER_FRIEND | AV_FILTER_NO_LIVING_FRIEND, true},
    {AV_FILTER_NPC | AV_FILTER_MINION | AV_FILTER_COMPANION | AV_FILTER_NO_DEAD, false, true},
    {AV_FILTER_FOE | AV_FILTER_NO_DEAD},
    {AV_FILTER_PLAYER | AV_FILTER_NO_DEAD | AV_FILTER_NO_LIVING_FRIEND},
    {AV_FILTER_FRIEND | AV_FILTER_NO_DEAD_FRIEND},
};

constexpr uint32_t Halve(uint32_t color) { return (color & 0xFF00'0000) | (color >> 1 & 0x7F'7F7F); }

// The part of the texture with one of the two pictures, which lie side by side in its upper half.
constexpr RectF GetUv(bool hasCorners) {
    const float left = hasCorners ? 0.5f : 0;
    return {left, 0, left + 0.5f, 31.0f / 64};
}

}  // namespace

CGmMapDots::CGmMapDots() : m_dots(GrTextureCreateFromFile(PICTURE_MAP_DOTS, GR_TEXTURE_NO_MIPS), 10) {
    const HGrMaterial ring =
        GrMaterialCreate({{GrTextureCreateFromFile(PICTURE_MAP_DOT_RING, GR_TEXTURE_NO_MIPS),
                           GR_TEXOP_ADD_ALPHA, GR_TEXFLAG_TINTED | GR_TEXFLAG_CLAMP | GR_TEXFLAG_TRANSFORM}},
                         GR_MATERIAL_INTERFACE, 11);
    m_models = {m_dots.GetModel(),
                GrBuildModel(GrBuildQuad({-0.5f, -0.5f, 0.5f, 0.5f}, 0, GR_BUILD_UV_TEXTURE), ring)};
    GrModelSetColor(m_models[1], 0xFFFF'FF00);
}

TArray<GmMapDot>& CGmMapDots::Find() {
    m_found.Clear();
    for (const Group& group : GROUPS) {
        m_agents.Clear();
        AvFindAgents(group.filter, m_agents);
        for (const AgentId agent : m_agents) {
            const uint32_t color = AvCharGetColor(agent, AV_COLOR_MARKER);
            const Coord3f at = AvGetPosition(agent);
            m_found.Add({agent, group.isDim ? Halve(color) : color, group.hasCorners, {at.x, at.y}});
        }
    }
    return m_found;
}

void CGmMapDots::Draw(float halfSize, AgentId ringed) {
    m_quads.Clear();
    const GmMapDot* found = nullptr;
    for (const GmMapDot& dot : m_found) {
        m_quads.Add({dot.point, dot.color, GetUv(dot.hasCorners)});
        if (dot.agent == ringed) found = &dot;
    }
    m_dots.Set(m_quads, halfSize);

    const HGrModel& ring = m_models[1];
    GrModelSetVisible(ring, ringed && found);
    if (!ringed || !found) return;
    const float side = 3 * halfSize;
    const GrMatrix world =
        GrMatrixFromRows({side, 0, 0, found->point.x}, {0, side, 0, found->point.y}, {0, 0, side, 0});
    GrModelSetTransforms(ring, {&world, 1});
    GrModelSetTexMatrix(ring, 0, GrMatrixFromTexRows({0.5f, 0, found->hasCorners ? 0.5f : 0}, {0, 0.5f, 0}));
}
