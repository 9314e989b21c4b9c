#include "Vq/Ui/Game/Chart/GmMapPlaces.h"

#include "Base/Rtl/Math.h"
#include "Engine/Map/Map.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Protocol/CharMapMsg.h"

namespace {

bool IsAbsent(const WorldMapRect& rect) { return rect == WorldMapRect{}; }

bool IsUnlocked(uint32_t mission) { return CharCliGetMissions(CHAR_MISSIONS_UNLOCKED).Test(mission); }

// Which of tag, name and travel a type of mission can have on the world map.
uint32_t GetPossible(EMissionType type) {
    if (type == MISSION_TYPE_COUNTRY) return MAP_TRAVEL_MASK_NAME;
    if (type == MISSION_TYPE_FRONTIER) return 0;
    if (type == MISSION_TYPE_DEPTHS || type == MISSION_TYPE_DUNGEON) return MAP_TRAVEL_MASK_ICON;
    return MAP_TRAVEL_MASK_TRAVEL | MAP_TRAVEL_MASK_ICON | MAP_TRAVEL_MASK_NAME;
}

}  // namespace

WorldMapRect GmMapGetMissionMapRect(uint32_t mission) {
    const MissionClientData& data = ConstMissionGetClientData(mission);
    const bool isOutpost = MissionCliIsInOutpost();
    const WorldMapRect &wanted = isOutpost ? data.outpostRect : data.gameRect,
                       &other = isOutpost ? data.gameRect : data.outpostRect;
    return IsAbsent(wanted) ? other : wanted;
}

WorldMapRect GmMapGetPlace() {
    const uint32_t mission = MissionCliGetMissionId();
    const WorldMapRect rect = GmMapGetMissionMapRect(mission);
    if (!IsAbsent(rect)) return rect;
    const auto [x, y] = ConstMissionGetClientData(mission).location;
    return {x, y, x, y};
}

WorldMapRect GmMapGetPicturePlace() {
    const RectF map = MapGetRect();
    return {0, 0, uint32_t(map.Width() / XY_DIST), uint32_t(map.Height() / XY_DIST)};
}

WorldMapRect GmMapGetShownPlace() {
    return GmMapIsFullyRevealed() ? GmMapGetPicturePlace() : GmMapGetPlace();
}

std::optional<Coord2f> GmMapGetMissionLocation(uint32_t mission) {
    const Coord2u location = ConstMissionGetClientData(mission).location;
    if (location != Coord2u{}) return Coord2f{float(location.x), float(location.y)};
    const WorldMapRect rect = GmMapGetMissionMapRect(mission);
    if (IsAbsent(rect)) return {};
    return Coord2f{float((rect.x0 + rect.x1) / 2), float((rect.y0 + rect.y1) / 2)};
}

std::optional<Coord2f> GmMapGetMissionMarkerPoint(const WorldMapRect& place, uint32_t mission) {
    if (mission == MISSIONS || MathRectIsEmpty(place)) return {};
    const MissionClientData& data = ConstMissionGetClientData(mission);
    if (data.world != MissionCliGetMissionWorld()) return {};
    // The marker points above the place's tag.
    constexpr float TAG_HEIGHT = 35;
    std::optional<Coord2f> point = GmMapGetMissionLocation(mission);
    if (data.location != Coord2u{}) point->y -= TAG_HEIGHT;
    return point;
}

uint32_t GmMapGetActiveQuestMission() {
    const CharQuest* quest = CharCliQuestGetActive();
    return quest ? quest->markerMission : MISSIONS;
}

uint32_t GmMapGetTravelTarget(uint32_t mission) {
    const MissionClientData& data = ConstMissionGetClientData(mission);
    if (!(data.flags & MISSION_FLAG_TRAVEL_TO_SUCCESSOR)) return mission;
    ASSERT(data.successor != MISSIONS);
    return data.successor;
}

uint32_t GmMapGetTravelMask(uint32_t mission) {
    mission = GmMapGetTravelTarget(mission);
    const MissionClientData& data = ConstMissionGetClientData(mission);
    const uint32_t possible = GetPossible(data.type);
    const bool isLocked = !(data.flags & MISSION_FLAG_BY_PORT) && !IsUnlocked(mission),
               isPlaceless = possible & MAP_TRAVEL_MASK_ICON && data.location == Coord2u{};
    if (!(data.flags & MISSION_FLAG_HIDDEN) && !isLocked && !isPlaceless) return possible;
    return mission == GmMapGetActiveQuestMission() ? possible & MAP_TRAVEL_MASK_NAME : 0;
}

uint32_t GmMapGetMissionFaction(uint32_t mission) {
    const MissionClientData& data = ConstMissionGetClientData(mission);
    if (data.world != WORLD_FAR_COAST) return MISSION_FACTION_NONE;
    if (data.faction != MISSION_FACTION_NONE) return data.faction;
    if (!data.factionThreshold) return MISSION_FACTION_NONE;
    return GuildCliGetFrontier() < data.factionThreshold;
}

uint32_t GmMapFactionColorIndex(uint32_t faction) { return faction < 2 ? faction + 1 : 5; }

TArray<uint32_t> GmMapGetPortList(uint32_t sourceWorld) {
    ASSERT(sourceWorld < WORLDS);
    TArray<uint32_t> ports;
    if (MissionCliIsObserver()) return ports;
    const uint32_t firstPort = ConstMissionGetChapterData(0).port;
    if (!CharCliIsPvpCharacter()) {
        for (uint32_t chapter = CHAPTERS - 1; chapter; --chapter)
            if (const uint32_t port = ConstMissionGetChapterData(chapter).port;
                port != MISSIONS && IsUnlocked(port))
                ports.Add(port);
        if (!ports.IsEmpty() && firstPort != MISSIONS) ports.Add(firstPort);
    } else if (sourceWorld != WORLD_OF_MATCHES && firstPort != MISSIONS) {
        ports.Add(firstPort);
    }
    const uint32_t lastWorld = ConstMissionGetClientData(MISSION_FARTHEST_PORT).world;
    const auto isThere = [&](uint32_t port) { return ConstMissionGetClientData(port).world == lastWorld; };
    if (IsUnlocked(MISSION_FARTHEST_PORT) && std::ranges::any_of(ports, isThere))
        ports.Add(MISSION_FARTHEST_PORT);
    return ports;
}

bool GmMapShowsFootprints() {
    return !MissionCliIsInOutpost() && !(MissionCliGetMissionFlags() & MISSION_FLAG_MATCH);
}

bool GmMapIsFullyRevealed() {
    return MissionCliIsObserver() ||
           (ConstMissionGetClientData(MissionCliGetMissionId()).mapPicture &&
            MissionCliGetMissionFlags() & MISSION_FLAG_MATCH && !MissionCliIsInOutpost());
}

bool GmMapIsExplored(Coord2f mapPoint) {
    if (!CharCliGetExploredDims().x) return true;
    // Points that are NaN are refused too.
    const Coord2f cell = mapPoint * (1.0f / CHAR_EXPLORED_CELL_TILES);
    const auto isInside = [](float value) { return value >= 0 && value < CHAR_EXPLORED_SIDE_MAX; };
    return isInside(cell.x) && isInside(cell.y) && CharCliIsExplored({uint32_t(cell.x), uint32_t(cell.y)});
}
