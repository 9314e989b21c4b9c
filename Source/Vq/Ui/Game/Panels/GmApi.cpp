#include "Vq/Ui/Game/Panels/GmApi.h"

#include "Engine/Frame/Input/FrameKey.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Chat/ChatEdit.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Friend/Friend.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Party/Cli/PartyCli.h"

namespace {

bool s_isTouchLayout = false;
Coord2f s_viewSize = {};

bool HasFirstGoal(uint32_t mission) {
    return CharCliGetMissions(CHAR_MISSIONS_FIRST_GOAL).Test(mission) ||
           CharCliGetMissions(CHAR_MISSIONS_HARD_FIRST_GOAL).Test(mission);
}

}  // namespace

bool GmViewIsTouchLayout() { return s_isTouchLayout; }
Coord2f GmViewGetSize() { return s_viewSize; }
void GmViewSetTouchLayout(bool isTouch) { s_isTouchLayout = isTouch; }
void GmViewSetSize(Coord2f size) { s_viewSize = size; }

bool GmChatIsCallKeyDown() {
    return !MissionCliIsObserver() &&
           std::ranges::any_of(FrameEnumKeyRemap(CONST_KEY_CALL_TARGET), FrameIsKeyDown);
}

float GmApiEstimateReadingTime(std::u16string_view text) {
    return static_cast<float>(text.size()) * 0.075f + 1;
}

uint32_t GmApiGetMissionMapIcon(uint32_t mission) {
    constexpr uint32_t gates[] = {MISSION_FIRST_GATE, MISSION_SECOND_GATE, MISSION_THIRD_GATE};
    if (mission == MISSION_GATED)
        return std::ranges::all_of(gates, HasFirstGoal) ? uint32_t{MISSION_TYPE_STORY} : GM_MAP_ICON_LOCKED;

    const MissionClientData& data = ConstMissionGetClientData(mission);
    const bool isLocked = (data.world == WORLD_BORDER || data.world == WORLD_UNDER) &&
                          data.flags & MISSION_FLAG_WARN_SMALL_PARTY &&
                          !CharCliGetMissionMedal(mission, false) && data.unlockBit != MISSION_UNLOCK_NONE &&
                          !CharCliGetFinishedQuests().Test(data.unlockBit);
    return isLocked ? GM_MAP_ICON_LOCKED : uint32_t{data.type};
}

bool GmApiCanMakePvpItems() { return CharCliIsPvpCharacter() && !MissionCliIsInGameMap(); }

void GmApiAddRecentPlayer(uint32_t player, EFriendCategory category) {
    const std::u16string_view name = ChatCopyName(CharCliPlayerGetCharName(player));
    if (!name.empty()) FriendAdd(name, name, category);
}

bool GmApiIsPartyAgent(AgentId agent) {
    if (!agent) return false;
    if (const uint32_t player = AvCharGetPlayerId(agent)) return GmApiIsPartyPlayer(player);
    if (MissionCliIsObserver()) return true;
    const AgentId own = CharCliAgentGetControlled();
    return own && (agent == own || (AvCharIsDead(own) && (PartyCliFindHenchman(PARTY_OWN, agent) ||
                                                          PartyCliFindHero(PARTY_OWN, agent))));
}

bool GmApiIsPartyPlayer(uint32_t player) {
    if (!player) return false;
    if (MissionCliIsObserver()) return true;
    const uint32_t own = MissionCliGetPlayerId();
    return own && (player == own ||
                   (AvCharIsDead(CharCliPlayerGetAgent(own)) && PartyCliFindPlayer(PARTY_OWN, player)));
}
