// The numbers that the game view and its panels use for each other: child codes, floating dialogs, items of
// the start menu, and pages of the touch menu.
#pragma once

#include <cstdint>

// Child codes of the game view.
enum EGmControl : uint32_t {
    CONTROL_ANIM_MONITOR,  // also used by labels and the match panel
    CONTROL_CINEMATIC_EFFECTS,
    CONTROL_CREDITS,
    CONTROL_CREDITS_DIALOG,
    CONTROL_ERROR_TEXT,
    CONTROL_PARTY_REFUSAL = 6,
    CONTROL_PERF,
    CONTROL_REWARD,
    CONTROL_SCREEN_FLASH,
    CONTROL_BOOK,    // hidden by a cinematic, like all from here on
    CONTROL_BUNDLE,  // hidden by the world map too, like all from here on
    CONTROL_CAMERA_SWIPE_ZONE,
    CONTROL_CHAT,
    CONTROL_COMPASS,
    CONTROL_DAMAGE_MONITOR,
    CONTROL_CLOCK,
    CONTROL_DEV_SOUND,
    CONTROL_DEV_TEXT,
    CONTROL_DIALOG_FIRST,  // plus an EGmDialog, up to DLG_VOTE
    CONTROL_EFFECTS = 77,
    CONTROL_DISTRICT,
    CONTROL_DOWNLOAD_STATUS,
    CONTROL_TARGET_GLYPH,
    CONTROL_PROXIMITY_GLYPH,
    CONTROL_INPUT_GUIDE,
    CONTROL_JOYSTICK = 84,
    CONTROL_LEVEL_PROGRESS,
    CONTROL_MISSION_PROGRESS = 90,
    CONTROL_MISSION_STATUS,
    CONTROL_MOBILE_MENU,
    CONTROL_ACTION_CLUSTER,
    CONTROL_TOUCH_BUTTON,
    CONTROL_TOUCH_PAD,
    CONTROL_OBSERVE_AUTO,
    CONTROL_CONFIRM_LEAVE_OBSERVER,
    CONTROL_OBSERVED_PARTIES,
    CONTROL_PARTY_MAIN,
    CONTROL_PARTY_REDIRECT,
    CONTROL_CONFIRM_DROP,
    CONTROL_PROXIMITY,
    CONTROL_NPC_DIALOGUE_1,
    CONTROL_NPC_DIALOGUE_2,
    CONTROL_BLURB,
    CONTROL_HINT,
    CONTROL_NOTIFY_TEXT,
    CONTROL_UNLOCK_BLURB,
    CONTROL_CONFIRM_SALVAGE,
    CONTROL_CONFIRM_SALVAGE_MORE,
    CONTROL_SCORE_SUMMARY,
    CONTROL_SKILL_BAR,
    CONTROL_SKILL_MONITOR,
    CONTROL_SKILL_UPKEEP,
    CONTROL_SKILL_WARMUP,
    CONTROL_DROP_GOLD,
    CONTROL_DROP_QUANTITY,
    CONTROL_MOVE_QUANTITY,
    CONTROL_ENERGY,
    CONTROL_HEALTH,
    CONTROL_START_MENU,
    CONTROL_TARGET,
    CONTROL_TASK_TRACKER,
    CONTROL_TRADE_BUTTON,
    CONTROL_WEAPON_BAR,
    CONTROL_START_MENU_ICON_FIRST,  // plus an EStartMenuItem
    CONTROL_WORLD_MAP = 145,
    CONTROL_DIRECTLY_MAPPED_TERM,

    // There may be several children with each of these codes.
    CONTROL_PARTY_SPAWNED = CONTROL_DIRECTLY_MAPPED_TERM,
    CONTROL_CUSTOMIZE_FIRST,  // the frames of the dialog that arranges the HUD
    CONTROL_PROMOTION = 294,
    CONTROL_LATER_DIALOG_FIRST,        // plus an EGmDialog behind DLG_VOTE
    CONTROL_FLOAT_FIRST = 0x100'0000,  // plus an agent
    CONTROL_MONOLOG_FIRST = 0x200'0000,
    CONTROL_NAME_FIRST = 0x300'0000,
    CONTROL_PARTY_LABEL_FIRST = 0x400'0000,
};

// The floating dialogs, each with the record that it may be opened with. A new one comes last, and needs its
// row in GmDialogTable.cpp.
enum EGmDialog : uint32_t {
    DLG_AGENT_COMMANDER_FIRST,
    DLG_AGENT_COMMANDERS = 7,
    DLG_ANNOUNCEMENT = DLG_AGENT_COMMANDERS,  // CodedString
    DLG_ATTRIBUTES,
    DLG_AUTO_TOURN,    // AgentId
    DLG_DECK_BUILDER,  // GmDeckBuilderParams
    DLG_DYE,           // UiDyeOpen
    DLG_FEAT_BOARD,
    DLG_FRIENDS,
    DLG_GUILD,
    DLG_HAIR_STYLE,
    DLG_HELP_GUIDE,
    DLG_INVENTORY,      // bool: whether it goes together with all bags, on a handheld
    DLG_INV_ACCOUNT,    // UiOpenStorage
    DLG_INV_AGGREGATE,  // the same bool as for DLG_INVENTORY
    DLG_INV_AUXILIARY,
    DLG_INV_EQUIP_SET,
    DLG_INV_UPGRADE,  // GmUpgrade
    DLG_MAP_WINDOW,
    DLG_MERCENARY_ROSTER,
    DLG_NPC_INTERACT,  // UiNpcInteract
    DLG_OBSERVE_SELECT,
    DLG_PARTY_BATTLE,
    DLG_PARTY_CONTEXT_MENU,  // GmPartyContext
    DLG_PARTY_MINIONS,
    DLG_PARTY_SEARCH,
    DLG_PET_COMMANDER_PLAYER,  // AgentId, also for the seven pets' dialogs below
    DLG_PET_COMMANDER_HERO_FIRST,
    DLG_PVP_ITEM_CREATE = DLG_PET_COMMANDER_HERO_FIRST + DLG_AGENT_COMMANDERS,
    DLG_QUEST,
    DLG_SALVAGE,  // GmSalvage
    DLG_SCORE_CHART,
    DLG_SELECT_MISSION,        // const PartyMissionChoice*
    DLG_SKILL_CAPTURE,         // UiSkillCapture
    DLG_SKILL_PLACE,           // UiSkillOffer
    DLG_SKILL_TOME,            // UiTomeOpen
    DLG_TEMPLATES_CODE_EQUIP,  // TemplatesCodeCreateParam, then the records of ETemplatesDialog
    DLG_TEMPLATES_CODE_SKILL,
    DLG_TEMPLATES_LOAD_EQUIP,
    DLG_TEMPLATES_LOAD_SKILL,
    DLG_TEMPLATES_MANAGE,
    DLG_TEMPLATES_SAVE_EQUIP,
    DLG_TEMPLATES_SAVE_SKILL,
    DLG_TRADE,  // UiTradeStart
    DLG_MERCHANT,
    DLG_MERCHANT_TALK,  // a service that looks like a conversation
    DLG_VOTE,           // UiOpenReport
    DLGS,
};

static_assert(uint32_t{CONTROL_DIALOG_FIRST} + DLG_VOTE < CONTROL_EFFECTS);

// The child code of a floating dialog or of any other child.
struct GmChildCode {
    constexpr GmChildCode(uint32_t itsCode) : code(itsCode) {}
    constexpr GmChildCode(EGmDialog dialog)
        : code(uint32_t{dialog <= DLG_VOTE ? CONTROL_DIALOG_FIRST : CONTROL_LATER_DIALOG_FIRST} + dialog) {}
    constexpr operator uint32_t() const { return code; }

    uint32_t code;
};

enum EStartMenuItem : uint32_t {
    START_MENU_ALL_BAGS,
    START_MENU_ATTRIBUTES,
    START_MENU_DECK_BUILDER,
    START_MENU_GAME_MENU,
    START_MENU_FRIENDS,
    START_MENU_GUILD,
    START_MENU_HELP_GUIDE,
    START_MENU_INVENTORY,
    START_MENU_WORLD_MAP,
    START_MENU_MAP_WINDOW,
    START_MENU_OBSERVE,
    START_MENU_LEAVE_OBSERVER,
    START_MENU_OPTIONS,
    START_MENU_PARTY,
    START_MENU_PARTY_SEARCH,
    START_MENU_QUEST,
    START_MENU_SCORE_CHART,
    START_MENU_ITEMS,  // also: none
};
static_assert(uint32_t{CONTROL_START_MENU_ICON_FIRST} + START_MENU_ITEMS <= CONTROL_WORLD_MAP);

enum EMobilePage : uint32_t {
    MOBILE_PAGE_NONE,
    MOBILE_PAGE_FRIENDS,
    MOBILE_PAGE_GUILD,
    MOBILE_PAGE_HELP_GUIDE,
    MOBILE_PAGE_ATTRIBUTES,
    MOBILE_PAGE_INVENTORY,
    MOBILE_PAGE_INV_ACCOUNT,
    MOBILE_PAGE_INV_AUXILIARY,
    MOBILE_PAGE_MAP_WINDOW,
    MOBILE_PAGE_OBSERVE_SELECT,
    MOBILE_PAGE_OPTIONS,
    MOBILE_PAGE_PARTY_SEARCH,
    MOBILE_PAGE_PVP_ITEM_CREATE,
    MOBILE_PAGE_QUEST,
    MOBILE_PAGE_SCORE_CHART,
    MOBILE_PAGE_DECK_BUILDER,
    MOBILE_PAGE_TRADE,
    MOBILE_PAGES,
};
