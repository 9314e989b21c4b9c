#include "Vq/Ui/Game/Map/GmMapQuest.h"

#include "Engine/Frame/Frame.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Game/Chart/GmMapChart.h"
#include "Vq/Ui/Game/Chart/GmMapPlaces.h"

namespace {

constexpr FrameMsgId MESSAGES[] = {
    &UI_MSG_CHAR_CHALLENGE_ADD,    &UI_MSG_CHAR_CHALLENGE_ACTIVE_CLEAR, &UI_MSG_CHAR_CHALLENGE_ACTIVE_MARKER,
    &UI_MSG_CHAR_CHALLENGE_REMOVE, &UI_MSG_CHAR_CHALLENGE_ACTIVE,       &UI_MSG_CHAR_CHALLENGE_MARKER,
};

}  // namespace

void GmMapRegisterQuest(FrameId frame) {
    for (const FrameMsgId message : MESSAGES) FrameRegisterMsg(frame, message);
}

bool GmMapIsQuestChange(const FrameMsg& msg) { return std::ranges::count(MESSAGES, msg.GetId()); }

void GmMapShowQuest(CGmMapView& view, const WorldMapRect& place, bool isWorldMap) {
    const CharQuest* quest = CharCliQuestGetActive();
    if (!quest) return view.SetMarks({}, {});
    std::optional<Coord2f> point;
    if (quest->marker) point = GmMapWorldToMap(place, quest->marker->Xy());
    const bool isElsewhere =
        quest->markerMission != MISSIONS && quest->markerMission != MissionCliGetMissionId();
    if (isWorldMap && isElsewhere)
        view.SetMarks(point, GmMapGetMissionMarkerPoint(place, quest->markerMission));
    else
        view.SetMarks({}, point);
}
