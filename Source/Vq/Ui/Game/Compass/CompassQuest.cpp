#include "Vq/Ui/Game/Compass/CompassQuest.h"

#include "Base/Rtl/Angle.h"
#include "Base/Rtl/Math.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Game/Chart/Assets.h"

CCompassQuest::CCompassQuest() : m_quads(GrTextureCreateFromFile(PICTURE_MAP_QUEST, GR_TEXTURE_FULL_DETAIL)) {
    if (const CharQuest* quest = CharCliQuestGetActive()) Show(*quest);
}

void CCompassQuest::Show(const CharQuest& quest) {
    m_id = quest.id;
    m_goal = quest.marker ? std::optional(quest.marker->Xy()) : std::nullopt;
}

std::optional<Coord2f> CCompassQuest::Update(const CompassDisc& disc, float seconds) {
    constexpr float SECONDS_A_TURN = 16, FADES_WITHIN = 0.1015625f;
    if (!m_goal) {
        m_quads.Set({}, 0);
        return {};
    }
    m_turns = std::fmod(m_turns + seconds / SECONDS_A_TURN, 1.0f);
    const float spin = m_turns * 2 * MATH_PI;
    const Coord2f offset = disc.GetOffset(*m_goal);
    const float radius = MathLength(offset), heading = MathHeading(offset);
    const bool isNear = radius <= CompassDisc::RADIUS;
    const float pulse = isNear ? 1 + 0.2f * std::sin(spin * 8) : 1.5f + 0.1f * std::sin(spin * 12);
    const auto alpha = uint32_t(255 * std::min(1.0f, radius / FADES_WITHIN));
    const Coord2f at = disc.ToFrame(*m_goal, CompassDisc::RADIUS);
    const RectF uv = isNear ? RectF{0, 0, 0.5f, 1} : RectF{0.5f, 0, 1, 1};
    m_quads.Set(std::array{GmMapQuad{at, alpha << 24 | 0xFFFFFF, uv, isNear ? heading - spin : heading}},
                pulse * disc.side / 32);
    return at;
}
