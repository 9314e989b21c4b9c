#include "Vq/AgentView/Select/AvMarks.h"

#include "Base/Rtl/Math.h"
#include "Vq/AgentView/Assets.h"
#include "Vq/AgentView/Fx/AvMap.h"
#include "Vq/AgentView/Keys/AvFiles.h"

namespace {

constexpr MapOverlayParam TURNING[] = {{0, MAP_OVERLAY_RADIANS_PER_SECOND, MATH_PI / 4}};
// Two rings: one grows while the other shrinks.
constexpr float PULSE_DEPTH = 0.25f, PULSE_SECONDS = 3;
constexpr MapOverlayParam PULSING[] = {{0, MAP_OVERLAY_SCALE_DEPTH, PULSE_DEPTH},
                                       {0, MAP_OVERLAY_SCALE_FREQUENCY, 1 / PULSE_SECONDS},
                                       {1, MAP_OVERLAY_SCALE_DEPTH, PULSE_DEPTH},
                                       {1, MAP_OVERLAY_SCALE_FREQUENCY, 1 / PULSE_SECONDS},
                                       {1, MAP_OVERLAY_SCALE_PHASE, PULSE_SECONDS / 2}};

void Replace(GhostId& ghost, FileId file, float seconds, std::optional<AgentPoint> point) {
    AvGhostDestroyNow(std::exchange(ghost, {}));
    if (!point || !AvIsFinite(*point)) return;
    const Coord3f ground = AvMapGroundPoint(*point);
    if (const HModel model = AvUtilCreateModel(file, ground))
        ghost = AvGhostCreateAtPoint(model, 0, seconds, ground);
}

}  // namespace

CAvMarks::CAvMarks()
    : m_ring(GrTextureCreateFromFile(PICTURE_AV_RING, GR_TEXTURE_NO_MIPS)),
      m_dashedRing(GrTextureCreateFromFile(PICTURE_AV_RING_DASHED, GR_TEXTURE_NO_MIPS)),
      m_examples{CreateMarker({0, SELECT_ART_PULSING}, 1), CreateMarker({0, SELECT_ART_DASHED}, 1)} {
    for (const HMapOverlay& example : m_examples) MapOverlayHide(example);
}

HMapOverlay CAvMarks::CreateMarker(AvMarkerStyle style, float radius) const {
    const bool isDashed = style.art == SELECT_ART_DASHED;
    const MapOverlayLayer pulse = {m_ring, MAP_OVERLAY_TINTED | MAP_OVERLAY_SCALE_PULSE};
    const HMapOverlay marker =
        isDashed ? MapOverlayCreate(radius, {{m_dashedRing, MAP_OVERLAY_TINTED | MAP_OVERLAY_ROTATES}})
                 : MapOverlayCreate(radius, {pulse, pulse});
    MapOverlaySetParams(marker, isDashed ? std::span<const MapOverlayParam>(TURNING) : PULSING);
    const auto channel = [&](uint32_t shift) { return static_cast<uint8_t>(style.color >> shift); };
    MapOverlaySetColor(marker, {channel(16), channel(8), channel(0), channel(24)});
    return marker;
}

void CAvMarks::SetCursor(std::optional<AgentPoint> point) {
    Replace(m_cursor, AV_FILE_TARGET_CURSOR, 0, point);
}

void CAvMarks::SetFlag(uint32_t flag, std::optional<AgentPoint> point, bool isShown) {
    if (flag >= AV_FLAGS) return;
    Flag& mark = m_flags[flag];
    // A flag that is set again at the same point isn't made anew, so that it goes on waving.
    if (std::exchange(mark.point, point) == point && (mark.ghost || !isShown)) return;
    Replace(mark.ghost, AV_FILES_FLAG[flag], INFINITY, isShown ? point : std::nullopt);
}
