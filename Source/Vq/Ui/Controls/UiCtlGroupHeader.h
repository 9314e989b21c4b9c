// The heading of a group that the player opens and closes. Its owner shows and hides the group. On the
// interactive thread.
//
//     Create(HEADER, UiCtlGroupHeaderProc(TextEncodeId(TEXT_PRIMARY_QUESTS)));
//     notify.On(HEADER, UI_CTL_GROUP_HEADER_NOTIFY_OPEN, [&](bool isOpen) { FrameShow(Child(LIST), isOpen); });
#pragma once

#include "Engine/Controls/Ctl.h"

// The parameter is the group's name, and may be empty.
extern const TFrameProc<CodedString> UiCtlGroupHeaderProc;
enum : uint32_t { UI_CTL_GROUP_HEADER_CHECK, UI_CTL_GROUP_HEADER_NAME };  // child codes

constexpr uint32_t UI_CTL_GROUP_HEADER_STYLE_FIXED = 0x1000;
constexpr uint32_t UI_CTL_GROUP_HEADER_STYLE_INERT_NAME = 0x2000;  // the mouse goes through the name

inline constexpr TFrameNotify<bool> UI_CTL_GROUP_HEADER_NOTIFY_OPEN;  // by the player
inline constexpr TFrameNotify<> UI_CTL_GROUP_HEADER_NOTIFY_DECODED;

inline constexpr TFrameMsg<FrameNothing, bool> UI_CTL_GROUP_HEADER_MSG_IS_OPEN;
inline constexpr TFrameMsg<FrameNothing, std::u16string> UI_CTL_GROUP_HEADER_MSG_GET_NAME;
inline constexpr TFrameMsg<bool> UI_CTL_GROUP_HEADER_MSG_SET_OPEN;
inline constexpr TFrameMsg<CodedView> UI_CTL_GROUP_HEADER_MSG_SET_NAME;

inline std::u16string UiCtlGroupHeaderGetName(FrameId header) {
    return FrameSendMsg(header, UI_CTL_GROUP_HEADER_MSG_GET_NAME);
}
// Doesn't notify.
inline void UiCtlGroupHeaderSetOpen(FrameId header, bool isOpen) {
    FrameSendMsg(header, UI_CTL_GROUP_HEADER_MSG_SET_OPEN, isOpen);
}
inline void UiCtlGroupHeaderSetName(FrameId header, CodedView name) {
    FrameSendMsg(header, UI_CTL_GROUP_HEADER_MSG_SET_NAME, name);
}
