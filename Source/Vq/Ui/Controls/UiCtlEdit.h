// The game's edit boxes. They speak CtlEdit.h, and bring their own scroll bar, Caps Lock notice and windows
// for input methods. On the interactive thread.
//
//     FrameSetFocus(Create(NAME, UiCtlEditProc(), CTL_EDIT_STYLE_ENABLE_IME));
//     Create(COUNT, UiCtlEditCaptionProc({CTL_EDIT_STYLE_NUMERIC, CodedString(TextEncodeId(TEXT_COUNT))}));
#pragma once

#include "Engine/Controls/Edit/CtlEditAutoComplete.h"

extern const TFrameProc<> UiCtlEditProc;
extern const TFrameProc<> UiCtlEditAutoProc;  // CtlEditAutoComplete.h
// What a modal window adds to its styles, so that it doesn't open by itself between a player and his typing.
uint32_t UiCtlEditGetGuardStyle();
// The look alone, to be put on top of any edit box.
extern const TFrameProc<> UiCtlEditBoxProc;

// The list of completions, and its items, which also work in any other selecting frame list.
extern const TFrameProc<CtlViewPart> UiCtlAutoListProc;
extern const TFrameProc<CodedString> UiCtlAutoListItemProc;

extern const TFrameProc<> UiCtlImeCandProc, UiCtlImeReadingProc;

// An edit box behind a caption. The frame answers the box's messages and passes on its notifications.
struct UiCtlEditCaption {
    uint32_t editStyles = 0;
    CodedString caption;
};
extern const TFrameProc<UiCtlEditCaption> UiCtlEditCaptionProc;
enum : uint32_t { UI_CTL_EDIT_CAPTION_BOX, UI_CTL_EDIT_CAPTION_TEXT };  // child codes

inline constexpr TFrameMsg<FrameNothing, Coord2f> UI_CTL_EDIT_CAPTION_MSG_GET_SIZE;
inline constexpr TFrameMsg<CodedView> UI_CTL_EDIT_CAPTION_MSG_SET_TEXT;
// The caption's size.
inline Coord2f UiCtlEditCaptionGetSize(FrameId edit) {
    return FrameSendMsg(edit, UI_CTL_EDIT_CAPTION_MSG_GET_SIZE);
}

// An edit box that shows the name of the key pressed in it. Backspace empties it. While it holds a name,
// Escape, Enter and Tab keep their usual meaning.
extern const TFrameProc<> UiKeyCaptureProc;
// Without a value when the box has been emptied.
inline constexpr TFrameNotify<std::optional<uint32_t>> UI_KEY_CAPTURE_NOTIFY_KEY;
