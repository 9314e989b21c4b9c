// An item of the start menu. That of a dialog is its `menu` (GmDialog.h). A window of another kind has a
// constant, which GmPanels::menu lists, and whose choice the view's features hear as GM_VIEW_MSG_TOGGLE.
//
//     inline constexpr GmMenuItem START_MENU_WORLD_MAP = {
//         .place = 34, .name = TEXT_START_WORLD_MAP, .key = CONST_KEY_PANEL_WORLD_MAP, .icon = 6};
#pragma once

#include "Vq/Const/ConstKey.h"
#include "Vq/Pref/PrefIds.h"

enum EGmMenuRules : uint32_t {
    // The item is listed only
    GM_MENU_IN_GAME = 0x1,
    GM_MENU_IN_OUTPOST = 0x2,
    GM_MENU_OBSERVING = 0x4,
    GM_MENU_PLAYING = 0x8,
    GM_MENU_ON_DESKTOP = 0x10,
    // The item is grey unless
    GM_MENU_NEEDS_OUTPOST = 0x100,
    GM_MENU_NEEDS_CHARACTER = 0x200,
    GM_MENU_NEEDS_MAP = 0x400,
    GM_MENU_NEEDS_PARTY_FORMING = 0x800,
    GM_MENU_NEEDS_SCORES = 0x1000,
    GM_MENU_NEEDS_OWN_GEAR = 0x2000,
};

constexpr uint32_t GM_MENU_PLACES = 100;

struct GmMenuItem {
    uint32_t place = 0;  // its own, from the bottom; at 10, 20 … are the lines, and 0 isn't in the menu
    TextId name = TEXT_ID_NONE;
    uint32_t key = CONST_KEY_NONE;    // the command that opens it
    uint32_t icon = 0;                // in PICTURE_START_ICONS
    EPrefWindow pref = PREF_WINDOWS;  // keeps the place of the icon, once the player has dragged it out
    uint32_t rules = 0;
};
