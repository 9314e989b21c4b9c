// One item in its slot: the icon, a count and the label of a key. It is about four fifths as wide as it is
// high, whatever its frame's width. Until the icon's file has come a placeholder covers it. On the
// interactive thread.
//
//     const FrameId slot = Create(SLOT, GmCtlItemImageProc({GM_CTL_ITEM_STYLE_COUNT}));
//     FrameSendMsg(slot, GM_CTL_ITEM_MSG_SET_ITEM, {itemId});
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"

// Unlike frame styles, these may change later.
enum EGmCtlItemStyle : uint32_t {
    GM_CTL_ITEM_STYLE_NO_BACKGROUND = 0x3,  // both bits mean the same
    GM_CTL_ITEM_STYLE_ALT_BACKGROUND = 0x4,
    GM_CTL_ITEM_STYLE_DIMMED = 0x8,  // the tip is missing too
    GM_CTL_ITEM_STYLE_COUNT = 0x20,
    GM_CTL_ITEM_STYLE_MARK_B = 0x40,
    GM_CTL_ITEM_STYLE_MARK_A = 0x80,  // hides GM_CTL_ITEM_STYLE_MARK_B
    GM_CTL_ITEM_STYLE_TIP_SIDE = 0x100,
    GM_CTL_ITEM_STYLE_PLACEHOLDER_ICON = 0x200,
    GM_CTL_ITEM_STYLE_NO_TIP = 0x400,
    GM_CTL_ITEM_STYLE_FRAME_1 = 0x800,
    GM_CTL_ITEM_STYLE_BACKGROUND_2 = 0x1000,
};

struct GmCtlItemImageParams {
    uint32_t style = 0;  // EGmCtlItemStyle
    GmCtlItem item = {};
};
extern const TFrameProc<GmCtlItemImageParams> GmCtlItemImageProc;

inline constexpr TFrameMsg<FrameNothing, uint32_t> GM_CTL_ITEM_MSG_GET_ID;
inline constexpr TFrameMsg<FrameNothing, uint32_t> GM_CTL_ITEM_MSG_GET_COUNT;
inline constexpr TFrameMsg<std::optional<uint32_t>> GM_CTL_ITEM_MSG_SET_COUNT;  // none: the item's own
inline constexpr TFrameMsg<uint32_t> GM_CTL_ITEM_MSG_SET_STYLE;
inline constexpr TFrameMsg<uint32_t> GM_CTL_ITEM_MSG_SET_LABEL;  // a digit's or function key's EKey
inline constexpr TFrameMsg<GmCtlItem> GM_CTL_ITEM_MSG_SET_ITEM;
inline constexpr TFrameMsg<Coord2f> GM_CTL_ITEM_MSG_SET_SIZE;  // the size that the control asks for
