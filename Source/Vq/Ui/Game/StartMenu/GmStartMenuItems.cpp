#include "Vq/Ui/Game/StartMenu/GmStartMenuItems.h"

#include "Engine/Text/Text.h"
#include "Vq/Char/Cli/CharScoreTeams.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Game/Panels/GmPanels.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/StartMenu/Assets.h"

namespace {

bool Holds(const GmMenuItem& item, EGmMenuRules rule, bool isMet) { return isMet || !(item.rules & rule); }

}  // namespace

TArray<const GmMenuItem*> GmStartMenuGetItems() {
    TArray<const GmMenuItem*> items = GmPanelsGet().menu;
    for (const GmDialogRow& row : GmPanelsGet().dialogs)
        if (row.dialog->menu.place) items.Add(&row.dialog->menu);
    std::ranges::sort(items, {}, &GmMenuItem::place);
    // Each has a place of its own.
    ASSERT(std::ranges::adjacent_find(items, {}, &GmMenuItem::place) == items.end());
    return items;
}

TArray<const GmMenuItem*> GmStartMenuFindByKey(uint32_t key) {
    TArray<const GmMenuItem*> items = GmStartMenuGetItems();
    items.RemoveIf([&](const GmMenuItem* item) { return item->key != key; });
    return items;
}

CodedView GmStartMenuGetItemName(const GmMenuItem& item) {
    const bool hasNoAttributes = &item == &DLG_DECK_BUILDER.menu && MissionCliIsChapter5Mission();
    return TextEncodeId(hasNoAttributes ? TEXT_START_SKILLS_ONLY.id : item.name);
}

bool GmStartMenuIsItemVisible(const GmMenuItem& item) {
    return Holds(item, GM_MENU_IN_GAME, MissionCliIsInGameMap()) &&
           Holds(item, GM_MENU_IN_OUTPOST, MissionCliIsInOutpost()) &&
           Holds(item, GM_MENU_OBSERVING, MissionCliIsObserver()) &&
           Holds(item, GM_MENU_PLAYING, !MissionCliIsObserver()) &&
           Holds(item, GM_MENU_ON_DESKTOP, !NetGameClientPlatformIsSteamDeck());
}

bool GmStartMenuIsItemEnabled(const GmMenuItem& item) {
    const uint32_t flags = MissionCliGetMissionFlags();
    const bool isInMatch = MissionCliIsInGameMap() && flags & MISSION_FLAG_MATCH;
    return Holds(item, GM_MENU_NEEDS_OUTPOST, MissionCliIsInOutpost()) &&
           Holds(item, GM_MENU_NEEDS_CHARACTER, !MissionCliIsObserver()) &&
           Holds(item, GM_MENU_NEEDS_MAP, MissionCliGetMissionType() != MISSION_TYPE_GUILD_HALL) &&
           Holds(item, GM_MENU_NEEDS_PARTY_FORMING, !(flags & MISSION_FLAG_NO_PARTY_FORMING)) &&
           Holds(item, GM_MENU_NEEDS_SCORES, isInMatch || !CharCliScoreGetTeams().IsEmpty()) &&
           Holds(item, GM_MENU_NEEDS_OWN_GEAR, !MissionCliIsInGameMap() || !MissionCliIsChapter5Mission());
}

bool GmStartMenuIsItemAvailable(const GmMenuItem& item) {
    return GmStartMenuIsItemVisible(item) && GmStartMenuIsItemEnabled(item) &&
           (&item != &DLG_PARTY_SEARCH.menu || PartyCliGetPartyId());
}

bool GmStartMenuIsItemPinned(const GmMenuItem& item) {
    return !(PrefGetWindow(item.pref).flags & PREF_WINDOW_UNPLACED);
}
