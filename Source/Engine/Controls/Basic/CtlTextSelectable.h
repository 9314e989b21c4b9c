// A row of text, perhaps after a number, for a selecting frame list. It speaks the CTL_ITEM messages and
// notifications of Ctl.h: when pressed it asks its owner for the selection.
//
//     CtlFrameListSetSortHandler(list, CtlTextSelectableSortAfter);
//     CtlFrameListAddItem(list, CTL_TEXTSEL_STYLE_SINGLE_LINE, map.id, CtlTextSelectableProc(map.name));
#pragma once

#include "Engine/Controls/Ctl.h"

extern const TFrameProc<CodedString> CtlTextSelectableProc;

constexpr uint32_t CTL_TEXTSEL_STYLE_ACTIVATE_ON_RELEASE = 0x2000;
constexpr uint32_t CTL_TEXTSEL_STYLE_SINGLE_LINE = 0x4000;
constexpr uint32_t CTL_TEXTSEL_STYLE_SELECT_ON_HOVER = 0x8000;

inline constexpr TFrameNotify<FrameMsgMouse> CTL_TEXTSEL_NOTIFY_ACTIVATED;
inline constexpr TFrameNotify<> CTL_TEXTSEL_NOTIFY_DECODED;

struct CtlTextSelectableNumber {
    std::optional<int32_t> number;
    float columnWidth = 0;
};
inline constexpr TFrameMsg<FrameNothing, CtlTextSelectableNumber> CTL_TEXTSEL_MSG_GET_NUMBER;
inline constexpr TFrameMsg<FrameNothing, bool> CTL_TEXTSEL_MSG_IS_SELECTABLE;
inline constexpr TFrameMsg<FrameNothing, bool> CTL_TEXTSEL_MSG_IS_SELECTED;
inline constexpr TFrameMsg<FrameNothing, std::u16string> CTL_TEXTSEL_MSG_GET_TEXT;
inline constexpr TFrameMsg<CtlTextSelectableNumber> CTL_TEXTSEL_MSG_SET_NUMBER;
inline constexpr TFrameMsg<bool> CTL_TEXTSEL_MSG_SET_SELECTABLE;
inline constexpr TFrameMsg<CodedView> CTL_TEXTSEL_MSG_SET_CODED_TEXT;
inline constexpr TFrameMsg<std::u16string_view> CTL_TEXTSEL_MSG_SET_TEXT;
// For skins
inline constexpr CtlTextRequestMsg CTL_TEXTSEL_MSG_DRAW_TEXT;
inline constexpr CtlTextRequestMsg CTL_TEXTSEL_MSG_DRAW_NUMBER;
inline constexpr TFrameMsg<FrameMsgUpdateContent> CTL_TEXTSEL_MSG_DRAW_BACKGROUND;

inline CtlTextSelectableNumber CtlTextSelectableGetNumber(FrameId item) {
    return FrameSendMsg(item, CTL_TEXTSEL_MSG_GET_NUMBER);
}
inline bool CtlTextSelectableIsSelectable(FrameId item) {
    return FrameSendMsg(item, CTL_TEXTSEL_MSG_IS_SELECTABLE);
}
inline bool CtlTextSelectableIsSelected(FrameId item) {
    return FrameSendMsg(item, CTL_TEXTSEL_MSG_IS_SELECTED);
}
inline std::u16string CtlTextSelectableGetText(FrameId item) {
    return FrameSendMsg(item, CTL_TEXTSEL_MSG_GET_TEXT);
}
inline void CtlTextSelectableSetNumber(FrameId item, std::optional<int32_t> number, float columnWidth) {
    FrameSendMsg(item, CTL_TEXTSEL_MSG_SET_NUMBER, {number, columnWidth});
}
inline void CtlTextSelectableSetSelectable(FrameId item, bool isSelectable) {
    FrameSendMsg(item, CTL_TEXTSEL_MSG_SET_SELECTABLE, isSelectable);
}
inline void CtlTextSelectableSetText(FrameId item, std::u16string_view text) {
    FrameSendMsg(item, CTL_TEXTSEL_MSG_SET_TEXT, text);
}

// −1, 0 or 1, with "item10" after "item9". Numbers decide only at the next number or at the end, so this is
// no strict order, and not for std::sort.
int CtlTextSelectableCompare(std::u16string_view a, std::u16string_view b);
// A frame list's sort handler.
bool CtlTextSelectableSortAfter(FrameId a, FrameId b);
