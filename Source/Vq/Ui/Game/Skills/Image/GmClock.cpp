#include "Vq/Ui/Game/Skills/Image/GmClock.h"

#include "Base/Rtl/Math.h"
#include "Engine/Frame/FrameClass.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrModelLayers.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Vq/Ui/Game/Skills/Image/GmSkEffects.h"

namespace {

struct Shade {
    const HGrMaterial material = GrBuildColorMaterial(0xA0000000, GR_MATERIAL_INTERFACE);
};

// The fan's rim, in turns: the top, the four corners, and the top again.
constexpr float RIM[] = {0, 0.125f, 0.375f, 0.625f, 0.875f, 1};
constexpr uint16_t INDICES[] = {0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 5, 0, 5, 6};

// The point on the square's edge that a clock hand points to after so many turns.
Coord3f GetRimPoint(float turns) {
    const float x = std::sin(turns * 2 * MATH_PI), y = std::cos(turns * 2 * MATH_PI);
    const float scale = 0.5f / std::max(std::abs(x), std::abs(y));
    return {0.5f + x * scale, 0.5f + y * scale, 0};
}

}  // namespace

GmClock::GmClock() : m_fan(GrDynasetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(1))) {
    Set(0, 1);
    GrDynasetSetIndices(m_fan, INDICES);
    m_model = GrBuildModel(m_fan, FrameGetShared<Shade>().material, GR_MODEL_LAYER_INTERFACE);
}

void GmClock::Set(float elapsedSeconds, float totalSeconds) {
    m_total = totalSeconds;
    m_elapsed = std::min(elapsedSeconds, totalSeconds);
    const float turns = m_total > 0 ? m_elapsed / m_total : 1;

    // The triangles that the hand has passed collapse onto it.
    const std::span vertices = GrDynasetLockVertices<GmSkVertex>(m_fan, 1 + std::size(RIM));
    vertices[0] = {{0.5f, 0.5f, 0}, {}};
    for (size_t index = 0; index < std::size(RIM); ++index)
        vertices[1 + index] = {GetRimPoint(std::max(RIM[index], turns)), {}};
    GrDynasetUnlockVertices(m_fan, {0, 0, 0}, {1, 1, 0});
}

bool GmClock::Advance(float seconds) {
    Set(m_elapsed + seconds, m_total);
    return m_elapsed < m_total;
}
