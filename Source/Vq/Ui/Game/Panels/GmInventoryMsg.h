// Records and messages for bags, weapons and books, and for actions with items.
//
//     FrameNotify(m_frame, SPLIT_NOTIFY_CHOSEN, {m_item, quantity});
#pragma once

#include <optional>

#include "Engine/Frame/FrameNotify.h"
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

inline constexpr TFrameMsg<uint32_t> WEAPON_BAR_MSG_SELECT{84};
inline constexpr TFrameMsg<bool> WEAPON_BAR_MSG_STEP{85};  // whether to step forwards

inline constexpr TFrameMsg<> INV_MSG_ALL_BAGS_OPENED{84};
inline constexpr TFrameMsg<> INV_MSG_ALL_BAGS_CLOSED{85};
inline constexpr TFrameMsg<uint32_t> INV_MSG_SHOW_BAG{86};
inline constexpr TFrameNotify<> INV_NOTIFY_CLOSE_ALL_BAGS{8};
inline constexpr TFrameNotify<FrameNothing, bool> INV_NOTIFY_ARE_ALL_BAGS_OPEN{9};
inline constexpr TFrameNotify<> INV_NOTIFY_TOGGLE_EQUIP_SETS{10};
inline constexpr TFrameNotify<> INV_NOTIFY_TOGGLE_PVP_ITEMS{11};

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
inline constexpr TFrameNotify<GmSplitResult> SPLIT_NOTIFY_CHOSEN{7};

inline constexpr TFrameMsg<UiBookOpen> BOOK_MSG_OPEN{84};
