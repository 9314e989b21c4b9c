#include "Vq/Ui/Game/Map/GmMapTravel.h"

#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Ui/Game/Chart/GmMapPlaces.h"
#include "Vq/Ui/Game/Map/GmMapInfo.h"
#include "Vq/Ui/Msg/UiMsgGuild.h"

void GmMapOpenInfo(FrameId map, uint32_t childCode, uint32_t mission, Coord2f point) {
    const FrameId info = FrameCreate(map, 0, childCode, GmMapInfoProc({mission, point}));
    FrameSetLayer(info, 3);
    const Coord2f room = FrameGetClientSize(map), size = FrameMeasureUnbounded(info);
    // The panel opens towards the map's middle. On a small screen it may cover the place, but its buttons
    // stay in reach.
    const auto place = [](float at, float length, float end) {
        constexpr float BESIDE = 28;
        const float wanted = at < end / 2 ? at + BESIDE : at - length - BESIDE;
        return std::clamp(wanted, 0.0f, std::max(0.0f, end - length));
    };
    FrameSetPosSize(info, {place(point.x, size.x, room.x), place(point.y, size.y, room.y)}, size);
}

bool GmMapTravel(UiDistrict target) {
    target.mission = GmMapGetTravelTarget(target.mission);
    const MissionClientData& data = ConstMissionGetClientData(target.mission);
    if (data.flags & MISSION_FLAG_BY_PORT) return false;
    if (data.type == MISSION_TYPE_GUILD_HALL)
        FrameBroadcastMsg(UI_MSG_TRAVEL_BY_KEY, GuildCliGetPlayerGuildKey());
    else
        FrameBroadcastMsg(UI_MSG_DISTRICT_TRAVEL, target);
    return true;
}
