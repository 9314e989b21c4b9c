#include "Vq/Ui/Game/Compass/CompassMarkers.h"

#include "Base/Rtl/Math.h"

namespace {

constexpr float REACH = 0.046875f;  // of the disc's square

}  // namespace

// Markers fade towards the middle, where they would hide the player, and are strongest on the rim.
bool CCompassMarkers::Update(const CompassDisc& disc, uint32_t standsOut) {
    const size_t sheets = GetModels().size();
    m_markers.Update();
    m_icons.Clear();
    for (const GmMapMarker& marker : m_markers.GetShown()) {
        constexpr float NEAR = 0.1015625f, FAR = 0.328125f, FULL = 158, RIM = 191;
        const float radius = MathLength(disc.GetOffset(marker.worldPoint));
        const float alpha = marker.id == standsOut         ? 255
                            : radius > CompassDisc::RADIUS ? RIM
                            : radius > FAR
                                ? FULL + (RIM - FULL) * (radius - FAR) / (CompassDisc::RADIUS - FAR)
                            : radius < NEAR ? FULL * radius / NEAR
                                            : FULL;
        m_icons.Add({marker.cell, disc.ToFrame(marker.worldPoint, CompassDisc::RADIUS),
                     uint32_t(alpha) << 24 | 0xFFFFFF});
    }
    m_markers.Draw(m_icons, disc.side / 16);
    return GetModels().size() != sheets;
}

const CharMarker* CCompassMarkers::Find(const CompassDisc& disc, Coord2f framePoint) const {
    float nearest = REACH * disc.side;
    const CharMarker* found = nullptr;
    for (const GmMapMarker& marker : m_markers.GetShown()) {
        const float distance = MathLength(disc.ToFrame(marker.worldPoint, CompassDisc::RADIUS) - framePoint);
        if (distance >= nearest) continue;
        nearest = distance;
        found = CharCliMarkerGet(marker.id);
    }
    return found;
}

bool CCompassMarkers::HasNear(Coord2f worldPoint) const {
    return std::ranges::any_of(m_markers.GetShown(), [&](const GmMapMarker& marker) {
        return MathLength(marker.worldPoint - worldPoint) <=
               REACH * CompassDisc::WORLD_RADIUS / CompassDisc::RADIUS;
    });
}
