// Records and messages for bags, weapons and books, and for actions with items.
//
//     FrameNotify(m_frame, SPLIT_NOTIFY_CHOSEN, {m_item, quantity});
#pragma once

#include <optional>

#include "Engine/Frame/FrameNotify.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

enum EGmCtlItemType : uint32_t {
    GM_CTL_ITEM_TYPE_ITEM,    // of the item client
    GM_CTL_ITEM_TYPE_PVP,     // a row of ConstItemPvpGetItem
    GM_CTL_ITEM_TYPE_UNLOCK,  // a row of ConstItemPvpGetUnlock
};
struct GmCtlItem {
    uint32_t id = 0;  // 0 for none
    EGmCtlItemType type = GM_CTL_ITEM_TYPE_ITEM;
    uint16_t dye = 0;  // of a PvP item
};
// What a picture shows. Its item exists when the tip is set, but may have gone when the tip opens.
struct GmItemTip {
    GmCtlItem item;
    std::optional<uint32_t> count = {};  // replaces the item's own count
};

inline constexpr TFrameMsg<uint32_t> WEAPON_BAR_MSG_SELECT;
inline constexpr TFrameMsg<bool> WEAPON_BAR_MSG_STEP;  // whether to step forwards

inline constexpr TFrameMsg<> INV_MSG_ALL_BAGS_OPENED;
inline constexpr TFrameMsg<> INV_MSG_ALL_BAGS_CLOSED;
inline constexpr TFrameMsg<uint32_t> INV_MSG_SHOW_BAG;
inline constexpr TFrameNotify<> INV_NOTIFY_CLOSE_ALL_BAGS;
inline constexpr TFrameNotify<FrameNothing, bool> INV_NOTIFY_ARE_ALL_BAGS_OPEN;
inline constexpr TFrameNotify<> INV_NOTIFY_TOGGLE_EQUIP_SETS;
inline constexpr TFrameNotify<> INV_NOTIFY_TOGGLE_PVP_ITEMS;

struct GmSalvage {
    UiItemOffer offer;
    UiSalvageTarget use;
};
struct GmUpgrade {
    UiUpgradeRequest request;
    ItemId preview;
};

// Asks for a quantity of the item or, without one, for an amount of gold.
struct GmSplit {
    ItemId item = 0;
    TextId question = {}, button = {};
};
struct GmSplitResult {
    ItemId item;
    uint32_t quantity;
};
inline constexpr TFrameNotify<GmSplitResult> SPLIT_NOTIFY_CHOSEN;

inline constexpr TFrameMsg<UiBookOpen> BOOK_MSG_OPEN;

// Whether it opens together with all bags, on a handheld.
inline constexpr GmDialog<bool> DLG_INVENTORY({
    .name = u"Inventory",
    .windowFlags = GM_DIALOG_FIXED,
    .place = {556, 52, 0, 0, FRAME_FORM_RIGHT | FRAME_FORM_TOP},
    .options = DLG_OPTION_REMEMBERED | DLG_OPTION_PAGE,
    .key = CONST_KEY_PANEL_INVENTORY,
    .menu = {.place = 44,
             .name = TEXT_DLG_INVENTORY,
             .icon = 1,
             .pref = PREF_WINDOW_ICON_INVENTORY,
             .rules = GM_MENU_NEEDS_CHARACTER | GM_MENU_NEEDS_OWN_GEAR},
    .pref = PREF_WINDOW_INVENTORY,
});
inline constexpr GmDialog<bool> DLG_INV_AGGREGATE({
    .name = u"InvAggregate",
    .title = TEXT_DLG_INV_AGGREGATE,
    .place = {256, 398, 300, 250, FRAME_FORM_RIGHT | FRAME_FORM_TOP},
    .options = DLG_OPTION_REMEMBERED,
    .key = CONST_KEY_PANEL_ALL_BAGS,
    .menu = {.place = 43,
             .name = TEXT_DLG_INV_AGGREGATE,
             .icon = 2,
             .pref = PREF_WINDOW_ICON_INV_AGGREGATE,
             .rules = GM_MENU_NEEDS_CHARACTER | GM_MENU_NEEDS_OWN_GEAR | GM_MENU_ON_DESKTOP},
    .pref = PREF_WINDOW_INV_AGGREGATE,
});
inline constexpr GmDialog<UiOpenStorage> DLG_INV_ACCOUNT(
    {
        .name = u"InvAccount",
        .title = TEXT_DLG_INV_ACCOUNT,
        .windowFlags = GM_DIALOG_FIXED,
        .place = {252, 52, 0, 0, FRAME_FORM_RIGHT | FRAME_FORM_TOP},
        .options = DLG_OPTION_PAGE,
        .pref = PREF_WINDOW_INV_ACCOUNT,
    },
    &UI_MSG_OPEN_ACCOUNT_INVENTORY);
inline constexpr GmDialog<> DLG_INV_AUXILIARY({
    .name = u"InvAuxiliary",
    .title = TEXT_DLG_INV_AUXILIARY,
    .windowFlags = GM_DIALOG_FIXED,
    .styles = 0,
    .place = {-230, -40},
    .options = DLG_OPTION_PAGE,
    .pref = PREF_WINDOW_INV_AUXILIARY,
});
inline constexpr GmDialog<> DLG_PVP_ITEM_CREATE({
    .name = u"PvpItemCreate",
    .title = TEXT_DLG_PVP_ITEMS,
    .place = {-348, 52, 620, 500, FRAME_FORM_RIGHT | FRAME_FORM_TOP, {600, 400}},
    .options = DLG_OPTION_PAGE | DLG_OPTION_OWN_KEY,
    .key = CONST_KEY_PANEL_PVP_EQUIPMENT,
    .pref = PREF_WINDOW_PVP_ITEM_CREATE,
});
