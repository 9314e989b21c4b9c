// An edit box for a new name. It marks wrong characters, and shows each rule in a line with a tick or a
// cross. On the interactive thread.
//
//     FrameSetFocus(Create(NAME, UiNameCreatorProc(NAME_CREATOR_CHARACTER)));
//     notify.On(NAME, UI_NAME_CREATOR_NOTIFY_CHANGED, [&] { FrameEnable(Child(OK), UiNameCreatorIsValid(Child(NAME))); });
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Engine/Text/CodedString.h"

enum ENameCreatorType : uint8_t {
    NAME_CREATOR_CHARACTER,
    NAME_CREATOR_GUILD,
    NAME_CREATOR_GUILD_TAG,
    NAME_CREATOR_TYPES,
};
extern const TFrameProc<ENameCreatorType> UiNameCreatorProc;

inline constexpr TFrameNotify<> UI_NAME_CREATOR_NOTIFY_CHANGED;

inline constexpr TFrameMsg<FrameNothing, std::u16string> UI_NAME_CREATOR_MSG_GET_NAME;
inline constexpr TFrameMsg<FrameNothing, bool> UI_NAME_CREATOR_MSG_IS_VALID;
inline constexpr TFrameMsg<> UI_NAME_CREATOR_MSG_DROP_FOCUS;

// Without a space at the end.
inline std::u16string UiNameCreatorGetName(FrameId creator) {
    return FrameSendMsg(creator, UI_NAME_CREATOR_MSG_GET_NAME);
}
inline bool UiNameCreatorIsValid(FrameId creator) {
    return FrameSendMsg(creator, UI_NAME_CREATOR_MSG_IS_VALID);
}

// A rule's line, for dialogs with rules of their own.
extern const TFrameProc<> UiNameRuleLineProc;
struct UiNameRule {
    CodedView text;
    bool isKept;
};
inline constexpr TFrameMsg<UiNameRule> UI_NAME_RULE_MSG_SET;
