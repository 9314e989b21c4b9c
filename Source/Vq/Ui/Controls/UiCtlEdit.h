// The game's edit boxes. They speak CtlEdit.h, and bring their own scroll bar, Caps Lock notice and windows
// for input methods. On the interactive thread.
//
//     FrameSetFocus(Create(NAME, UiCtlEditProc(), CTL_EDIT_STYLE_ENABLE_IME));
//     Create(COUNT, UiCtlEditCaptionProc({CTL_EDIT_STYLE_NUMERIC, CodedString(TextEncodeId(TEXT_COUNT))}));
#pragma once

#include "Engine/Controls/Edit/CtlEditAutoComplete.h"

extern const TFrameProc<> UiCtlEditProc;
extern const TFrameProc<> UiCtlEditAutoProc;  // CtlEditAutoComplete.h
// The look alone, on top of any edit box.
extern const TFrameProc<> UiCtlEditBoxProc;

// The list of completions, and its items, which serve in any selecting frame list.
extern const TFrameProc<CtlViewPart> UiCtlAutoListProc;
extern const TFrameProc<CodedString> UiCtlAutoListItemProc;

extern const TFrameProc<> UiCtlImeCandProc, UiCtlImeReadingProc;

// An edit box behind a caption. It stands in for the box.
struct UiCtlEditCaption {
    uint32_t editStyles = 0;
    CodedString caption;
};
extern const TFrameProc<UiCtlEditCaption> UiCtlEditCaptionProc;
enum : uint32_t { UI_CTL_EDIT_CAPTION_BOX, UI_CTL_EDIT_CAPTION_TEXT };  // child codes

inline constexpr TFrameMsg<FrameNothing, Coord2f> UI_CTL_EDIT_CAPTION_MSG_GET_SIZE{96};
inline constexpr TFrameMsg<CodedView> UI_CTL_EDIT_CAPTION_MSG_SET_TEXT{97};
// Of the caption.
inline Coord2f UiCtlEditCaptionGetSize(FrameId edit) {
    return FrameSendMsg(edit, UI_CTL_EDIT_CAPTION_MSG_GET_SIZE);
}

// Shows the name of the key that is pressed into it. Backspace empties it; Escape, Enter and Tab do what they
// always do, unless it is empty.
extern const TFrameProc<> UiKeyCaptureProc;
inline constexpr TFrameNotify<std::optional<uint32_t>> UI_KEY_CAPTURE_NOTIFY_KEY{13};  // none: it was emptied
