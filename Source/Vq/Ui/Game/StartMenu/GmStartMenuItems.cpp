#include "Vq/Ui/Game/StartMenu/GmStartMenuItems.h"

#include "Engine/Text/Text.h"
#include "Vq/Char/Cli/CharScoreTeams.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/StartMenu/Assets.h"

namespace {

enum ERule : uint32_t {
    // The item is listed only
    LISTED_IN_GAME = 0x1,
    LISTED_IN_OUTPOST = 0x2,
    LISTED_OBSERVING = 0x4,
    LISTED_PLAYING = 0x8,
    LISTED_ON_DESKTOP = 0x10,
    // The item is grey unless
    NEEDS_OUTPOST = 0x100,
    NEEDS_CHARACTER = 0x200,
    NEEDS_MAP = 0x400,
    NEEDS_PARTY_FORMING = 0x800,
    NEEDS_SCORES = 0x1000,
    NEEDS_OWN_GEAR = 0x2000,
};

struct Item {
    uint32_t key, rules;
    TextId name;
    EPrefWindow pref;
    uint32_t icon;
};
constexpr uint32_t GEAR = NEEDS_CHARACTER | NEEDS_OWN_GEAR;
constexpr Item ITEMS[] = {
    {CONST_KEY_PANEL_ALL_BAGS, GEAR | LISTED_ON_DESKTOP, TEXT_DLG_INV_AGGREGATE,
     PREF_WINDOW_ICON_INV_AGGREGATE, 2},
    {CONST_KEY_PANEL_ATTRIBUTES, GEAR, TEXT_START_ATTRIBUTES, PREF_WINDOW_ICON_ATTRIBUTES, 0},
    {CONST_KEY_PANEL_SKILLS, NEEDS_CHARACTER, TEXT_START_SKILLS, PREF_WINDOW_ICON_DECK_BUILDER, 3},
    {CONST_KEY_GAME_MENU, 0, TEXT_START_GAME_MENU, PREF_WINDOW_ICON_GAME_MENU, 9},
    {CONST_KEY_PANEL_FRIENDS, 0, TEXT_START_FRIENDS, PREF_WINDOW_ICON_FRIENDS, 8},
    {CONST_KEY_PANEL_GUILD, 0, TEXT_START_GUILD, PREF_WINDOW_ICON_GUILD, 7},
    {CONST_KEY_PANEL_HELP, 0, TEXT_START_HELP, PREF_WINDOW_ICON_HELP_GUIDE, 17},
    {CONST_KEY_PANEL_INVENTORY, GEAR, TEXT_DLG_INVENTORY, PREF_WINDOW_ICON_INVENTORY, 1},
    {CONST_KEY_PANEL_WORLD_MAP, 0, TEXT_START_WORLD_MAP, PREF_WINDOW_ICON_WORLD_MAP, 6},
    {CONST_KEY_PANEL_MAP, NEEDS_MAP, TEXT_START_MAP_WINDOW, PREF_WINDOW_ICON_MAP_WINDOW, 12},
    {CONST_KEY_PANEL_OBSERVE, LISTED_PLAYING | NEEDS_OUTPOST, TEXT_START_OBSERVE, PREF_WINDOW_ICON_OBSERVE,
     14},
    {CONST_KEY_PANEL_OBSERVE, LISTED_OBSERVING, TEXT_START_LEAVE_OBSERVER, PREF_WINDOW_ICON_OBSERVE, 15},
    {CONST_KEY_PANEL_OPTIONS, 0, TEXT_START_OPTIONS, PREF_WINDOW_ICON_OPTIONS, 11},
    {CONST_KEY_PANEL_PARTY, LISTED_IN_GAME, TEXT_START_PARTY, PREF_WINDOW_ICON_PARTY, 13},
    {CONST_KEY_PANEL_PARTY, LISTED_IN_OUTPOST | NEEDS_PARTY_FORMING, TEXT_START_PARTY_SEARCH,
     PREF_WINDOW_ICON_PARTY, 13},
    {CONST_KEY_PANEL_QUESTS, NEEDS_CHARACTER, TEXT_START_QUESTS, PREF_WINDOW_ICON_QUEST, 5},
    {CONST_KEY_PANEL_SCORES, NEEDS_SCORES, TEXT_DLG_SCORE_CHART, PREF_WINDOW_ICON_SCORE_CHART, 10},
};
static_assert(std::size(ITEMS) == START_MENU_ITEMS, "Each item has one row, in its order.");

const Item& GetItem(EStartMenuItem item) {
    ASSERT(item < START_MENU_ITEMS);
    return ITEMS[item];
}

bool Holds(EStartMenuItem item, ERule rule, bool isMet) { return isMet || !(GetItem(item).rules & rule); }

struct Need {
    ERule rule;
    TextId refusal;
    bool (*isMet)();
};
constexpr Need NEEDS[] = {
    {NEEDS_OUTPOST, TEXT_START_NEEDS_OUTPOST, MissionCliIsInOutpost},
    {NEEDS_CHARACTER, TEXT_START_NEEDS_CHARACTER, [] { return !MissionCliIsObserver(); }},
    {NEEDS_MAP, TEXT_START_NEEDS_MAP, [] { return MissionCliGetMissionType() != MISSION_TYPE_GUILD_HALL; }},
    {NEEDS_PARTY_FORMING, TEXT_START_NEEDS_PARTY_FORMING,
     [] { return !(MissionCliGetMissionFlags() & MISSION_FLAG_NO_PARTY_FORMING); }},
    {NEEDS_SCORES, TEXT_START_NEEDS_SCORES,
     [] {
         return (MissionCliIsInGameMap() && MissionCliGetMissionFlags() & MISSION_FLAG_MATCH) ||
                !CharCliScoreGetTeams().IsEmpty();
     }},
    {NEEDS_OWN_GEAR, TEXT_START_NEEDS_OWN_GEAR,
     [] { return !MissionCliIsInGameMap() || !MissionCliIsChapter5Mission(); }},
};

}  // namespace

CodedView GmStartMenuGetItemName(EStartMenuItem item) {
    const bool hasNoAttributes = item == START_MENU_DECK_BUILDER && MissionCliIsChapter5Mission();
    return TextEncodeId(hasNoAttributes ? TEXT_START_SKILLS_ONLY.id : GetItem(item).name);
}

uint32_t GmStartMenuGetKey(EStartMenuItem item) { return GetItem(item).key; }
EPrefWindow GmStartMenuGetWindowPref(EStartMenuItem item) { return GetItem(item).pref; }
uint32_t GmStartMenuGetIcon(EStartMenuItem item) { return GetItem(item).icon; }

TArray<EStartMenuItem> GmStartMenuFindByKey(uint32_t key) {
    TArray<EStartMenuItem> items;
    for (uint32_t item = 0; item < START_MENU_ITEMS; ++item)
        if (ITEMS[item].key == key) items.Add(EStartMenuItem{item});
    return items;
}

bool GmStartMenuIsItemVisible(EStartMenuItem item) {
    return Holds(item, LISTED_IN_GAME, MissionCliIsInGameMap()) &&
           Holds(item, LISTED_IN_OUTPOST, MissionCliIsInOutpost()) &&
           Holds(item, LISTED_OBSERVING, MissionCliIsObserver()) &&
           Holds(item, LISTED_PLAYING, !MissionCliIsObserver()) &&
           Holds(item, LISTED_ON_DESKTOP, !NetGameClientPlatformIsSteamDeck());
}

std::optional<TextId> GmStartMenuGetRefusal(EStartMenuItem item) {
    for (const Need& need : NEEDS)
        if (GetItem(item).rules & need.rule && !need.isMet()) return need.refusal;
    return {};
}

bool GmStartMenuIsItemAvailable(EStartMenuItem item) {
    return GmStartMenuIsItemVisible(item) && GmStartMenuIsItemEnabled(item) &&
           (item != START_MENU_PARTY_SEARCH || PartyCliGetPartyId());
}

bool GmStartMenuIsItemPinned(EStartMenuItem item) {
    return !(PrefGetWindow(GetItem(item).pref).flags & PREF_WINDOW_UNPLACED);
}
