#include "Vq/Ui/Game/Map/GmMapQuest.h"

#include "Engine/Frame/Frame.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Game/Chart/GmMapChart.h"
#include "Vq/Ui/Game/Chart/GmMapPlaces.h"

namespace {

// What tells of a quest, and may mark its goal.
constexpr const TFrameMsg<const CharQuest*>* NEWS[] = {
    &UI_MSG_CHAR_CHALLENGE_ADD, &UI_MSG_CHAR_CHALLENGE_ACTIVE_MARKER, &UI_MSG_CHAR_CHALLENGE_ACTIVE,
    &UI_MSG_CHAR_CHALLENGE_MARKER};

void Mark(CGmMapView& view, const WorldMapRect& place, bool isWorldMap, const CharQuest& quest) {
    std::optional<Coord2f> point;
    if (quest.marker) point = GmMapWorldToMap(place, quest.marker->Xy());
    const bool isElsewhere =
        quest.markerMission != MISSIONS && quest.markerMission != MissionCliGetMissionId();
    if (isWorldMap && isElsewhere)
        view.SetMarks(quest.id, point, GmMapGetMissionMarkerPoint(place, quest.markerMission));
    else
        view.SetMarks(quest.id, {}, point);
}

}  // namespace

void GmMapRegisterQuest(FrameId frame) {
    for (const auto* news : NEWS) FrameRegisterMsg(frame, *news);
    FrameRegisterMsg(frame, UI_MSG_CHAR_CHALLENGE_ACTIVE_CLEAR, UI_MSG_CHAR_CHALLENGE_REMOVE);
}

bool GmMapIsQuestChange(const FrameMsg& msg) {
    return std::ranges::any_of(NEWS, [&](const auto* news) { return msg.Is(*news); }) ||
           msg.Is(UI_MSG_CHAR_CHALLENGE_ACTIVE_CLEAR) || msg.Is(UI_MSG_CHAR_CHALLENGE_REMOVE);
}

void GmMapShowQuest(CGmMapView& view, const WorldMapRect& place, bool isWorldMap) {
    if (const CharQuest* quest = CharCliQuestGetActive()) Mark(view, place, isWorldMap, *quest);
}

void GmMapFollowQuest(CGmMapView& view, const WorldMapRect& place, bool isWorldMap, const FrameMsg& msg) {
    for (const auto* news : NEWS)
        msg.On(*news, [&](const CharQuest* quest) {
            const CharQuest* active = CharCliQuestGetActive();
            if (!active || active->id == quest->id) Mark(view, place, isWorldMap, *quest);
        });
    msg.On(UI_MSG_CHAR_CHALLENGE_ACTIVE_CLEAR, [&] { view.ClearMarks(); });
    msg.On(UI_MSG_CHAR_CHALLENGE_REMOVE, [&](uint32_t quest) {
        if (quest == view.GetMarkedQuest()) view.ClearMarks();
    });
}
