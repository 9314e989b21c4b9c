#include "Vq/Ui/Game/Map/GmMapLocations.h"

#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Ui/Game/Chart/GmMapPlaces.h"
#include "Vq/Ui/Game/Map/GmMapLocation.h"

namespace {

// How far tags and names may reach beyond their place's point, in UI units.
constexpr Coord2f MARGIN = {200, 100};

bool IsNear(Coord2f point, const GmMapChart& chart) {
    const Coord2f at = chart.ToLocal(point);
    return at.x > -MARGIN.x && at.x < chart.size.x + MARGIN.x && at.y > -MARGIN.y &&
           at.y < chart.size.y + MARGIN.y;
}

}  // namespace

template <class Function>
void CGmMapLocations::ForEach(Function&& function) const {
    for (const uint32_t mission : ConstMissionGetWorldMissions(m_world))
        if (const FrameId location = FrameGetChild(m_frame, m_firstCode + mission))
            function(location, mission);
}

void CGmMapLocations::Rebuild(const GmMapChart& chart, bool onlySeen) {
    const uint32_t hall = GuildCliGetHallMission();
    const bool hasPorts = !GmMapGetPortList(m_world).IsEmpty(),
               hasOnlyHall = m_world == WORLD_OF_MATCHES && !CharCliIsPvpCharacter() && !hasPorts;
    for (const uint32_t mission : ConstMissionGetWorldMissions(m_world)) {
        const MissionClientData& data = ConstMissionGetClientData(mission);
        const std::optional<Coord2f> point = GmMapGetMissionLocation(mission);
        const bool isHall = data.type == MISSION_TYPE_GUILD_HALL;
        const uint32_t mask = GmMapGetTravelMask(mission);
        const bool isWanted = point && (hasPorts || !(data.flags & MISSION_FLAG_BY_PORT)) &&
                              (isHall ? mission == hall : !hasOnlyHall) &&
                              mask & (MAP_TRAVEL_MASK_ICON | MAP_TRAVEL_MASK_NAME) &&
                              (!onlySeen || IsNear(*point, chart));
        FrameId location = FrameGetChild(m_frame, m_firstCode + mission);
        // Whether a place has a name, a tag or both is fixed when it is created.
        if (location && (!isWanted || FrameGetUserData<uint32_t>(location) != mask)) {
            FrameDestroy(location);
            location = {};
        }
        if (location || !isWanted) continue;
        // Over the map's edge, as places do.
        location = FrameCreate(m_frame, FRAME_STYLE_PARENT_LAYOUT, m_firstCode + mission,
                               GmMapCtlLocationProc(mission), u"StandsOut");
        FrameSetUserData(location, mask);
        FrameSendMsg(location, MAP_LOCATION_MSG_SET_SMALL, m_areSmall);
        FrameEnable(location, m_areEnabled);
        Place(location, mission, chart);
    }
}

void CGmMapLocations::Place(FrameId location, uint32_t mission, const GmMapChart& chart) const {
    const std::optional<Coord2f> point = GmMapGetMissionLocation(mission);
    if (!point) return;
    const Coord2f size = FrameMeasureUnbounded(location);
    FrameSetPosSize(location, chart.ToLocal(*point) - size * 0.5f, size);
}

void CGmMapLocations::Place(const GmMapChart& chart) const {
    ForEach([&](FrameId location, uint32_t mission) { Place(location, mission, chart); });
}

void CGmMapLocations::SetLooks(bool areSmall, bool areEnabled) {
    m_areSmall = areSmall;
    m_areEnabled = areEnabled;
    ForEach([&](FrameId location, uint32_t) {
        FrameSendMsg(location, MAP_LOCATION_MSG_SET_SMALL, areSmall);
        FrameEnable(location, areEnabled);
    });
}

void CGmMapLocations::Fade(float source, float target, float seconds) const {
    ForEach([&](FrameId location, uint32_t) { FrameFadeOpacity(location, source, target, seconds); });
}
