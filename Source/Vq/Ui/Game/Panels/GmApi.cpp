#include "Vq/Ui/Game/Panels/GmApi.h"

#include "Engine/Frame/Input/FrameKey.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Chat/ChatEdit.h"
#include "Vq/Const/ConstItemDefs.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Const/ConstMissionKinds.h"
#include "Vq/Friend/Friend.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Game/Panels/Assets.h"

namespace {

bool s_isTouchLayout = false;
Coord2f s_viewSize = {};

struct UpgradeTexts {
    EItemType type;
    TextId prefix, suffix;
};
constexpr UpgradeTexts UPGRADE_TEXTS[] = {
    {ITEM_TYPE_HAMMER, TEXT_UPGRADE_HAMMER_PREFIX, TEXT_UPGRADE_HAMMER_SUFFIX},
    {ITEM_TYPE_BOW, TEXT_UPGRADE_BOW_PREFIX, TEXT_UPGRADE_BOW_SUFFIX},
    {ITEM_TYPE_GLAIVE, TEXT_UPGRADE_GLAIVE_PREFIX, TEXT_UPGRADE_GLAIVE_SUFFIX},
    {ITEM_TYPE_STAFF, TEXT_UPGRADE_STAFF_PREFIX, TEXT_UPGRADE_STAFF_SUFFIX},
    {ITEM_TYPE_SWORD, TEXT_UPGRADE_SWORD_PREFIX, TEXT_UPGRADE_SWORD_SUFFIX},
    {ITEM_TYPE_KNIVES, TEXT_UPGRADE_KNIVES_PREFIX, TEXT_UPGRADE_KNIVES_SUFFIX},
    {ITEM_TYPE_FLAIL, TEXT_UPGRADE_FLAIL_PREFIX, TEXT_UPGRADE_FLAIL_SUFFIX},
    {ITEM_TYPE_JAVELIN, TEXT_UPGRADE_JAVELIN_PREFIX, TEXT_UPGRADE_JAVELIN_SUFFIX},
    {ITEM_TYPE_FOCUS, TEXT_ID_NONE, TEXT_UPGRADE_FOCUS_SUFFIX},
    {ITEM_TYPE_ROD, TEXT_ID_NONE, TEXT_UPGRADE_ROD_SUFFIX},
    {ITEM_TYPE_SHIELD, TEXT_ID_NONE, TEXT_UPGRADE_SHIELD_SUFFIX},
};
constexpr EItemType ARMOR_TYPES[] = {ITEM_TYPE_ANY_ARMOR, ITEM_TYPE_BOOTS, ITEM_TYPE_CHEST,
                                     ITEM_TYPE_GLOVES,    ITEM_TYPE_HELM,  ITEM_TYPE_LEGS};

bool IsDead(AgentId agent) { return AvCharGetFlags(agent) & CHAR_STATUS_DEAD; }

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
    // This one opens when three others have been won.
    constexpr uint32_t gatedMission = 38, gates[] = {116, 117, 118};
    if (mission == gatedMission)
        return std::ranges::all_of(gates, HasFirstGoal) ? uint32_t{MISSION_TYPE_STORY} : GM_MAP_ICON_LOCKED;

    const MissionClientData& data = ConstMissionGetClientData(mission);
    const bool isLocked = (data.world == WORLD_BORDER || data.world == WORLD_UNDER) &&
                          data.flags & MISSION_FLAG_WARN_SMALL_PARTY &&
                          !CharCliGetMissionMedal(mission, true) && data.unlockBit != MISSION_UNLOCK_NONE &&
                          !CharCliGetFinishedQuests().Test(data.unlockBit);
    return isLocked ? GM_MAP_ICON_LOCKED : uint32_t{data.type};
}

TextId GmApiGetItemTypeText(uint32_t itemType, uint32_t itemFlags) {
    if (itemFlags & ITEM_FLAG_INSCRIPTION) return TEXT_UPGRADE_INSCRIPTION;
    const bool isPrefix = itemFlags & ITEM_FLAG_PREFIX;
    if (std::ranges::count(ARMOR_TYPES, itemType))
        return isPrefix ? TEXT_UPGRADE_ARMOR_PREFIX : TEXT_UPGRADE_ARMOR_SUFFIX;
    const auto row = std::ranges::find(UPGRADE_TEXTS, itemType, &UpgradeTexts::type);
    if (row == std::end(UPGRADE_TEXTS)) return TEXT_ID_NONE;
    if (isPrefix && row->prefix != TEXT_ID_NONE) return row->prefix;
    return itemFlags & ITEM_FLAG_SUFFIX ? row->suffix : TEXT_ID_NONE;
}

bool GmApiCanMakePvpItems() { return CharCliIsPvpCharacter() && MissionCliGetMap() != MISSION_MAP_GAME; }

void GmApiAddRecentPlayer(uint32_t player, EFriendCategory category) {
    const std::u16string_view name = ChatCopyName(CharCliPlayerGetCharName(player));
    if (!name.empty()) FriendAdd(name, name, category);
}

bool GmApiIsPartyAgent(AgentId agent) {
    if (!agent) return false;
    if (const uint32_t player = AvCharGetPlayerId(agent)) return GmApiIsPartyPlayer(player);
    if (MissionCliIsObserver()) return true;
    const AgentId own = CharCliAgentGetControlled();
    return own && (agent == own || (IsDead(own) && (PartyCliFindHenchman(PARTY_OWN, agent) ||
                                                    PartyCliFindHero(PARTY_OWN, agent))));
}

bool GmApiIsPartyPlayer(uint32_t player) {
    if (!player) return false;
    if (MissionCliIsObserver()) return true;
    const uint32_t own = MissionCliGetPlayerId();
    return own &&
           (player == own || (IsDead(CharCliPlayerGetAgent(own)) && PartyCliFindPlayer(PARTY_OWN, player)));
}
