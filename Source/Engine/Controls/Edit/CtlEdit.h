// The edit box: one line of text or several, with a selection, the clipboard, a filter of characters and
// input methods. Positions and lengths count UTF-16 units.
//
//     const FrameId name = Create(NAME, CtlEditProc(), CTL_EDIT_STYLE_ALPHA | CTL_EDIT_STYLE_MULTIWORD);
//     CtlEditSetMaxLength(name, 20);                                                    19 characters
//     notify.On(NAME, CTL_EDIT_NOTIFY_ENTER, [&] { Rename(CtlEditGetText(Child(NAME))); });
#pragma once

#include "Base/Crypt/Secret.h"
#include "Engine/Controls/Ctl.h"
#include "Engine/Controls/Edit/CtlEditStyle.h"

extern const TFrameProc<> CtlEditProc;

// Child codes.
enum : uint32_t { CTL_EDIT_SCROLL, CTL_EDIT_CANDIDATES, CTL_EDIT_READING, CTL_EDIT_CAPS_WARNING };

inline constexpr TFrameNotify<> CTL_EDIT_NOTIFY_CHANGED;  // by the player; now and then for nothing
inline constexpr TFrameNotify<> CTL_EDIT_NOTIFY_FOCUS;
inline constexpr TFrameNotify<> CTL_EDIT_NOTIFY_BLUR;
inline constexpr TFrameNotify<> CTL_EDIT_NOTIFY_ENTER;
inline constexpr TFrameNotify<> CTL_EDIT_NOTIFY_ESCAPE;
inline constexpr TFrameNotify<> CTL_EDIT_NOTIFY_TAB;

// What lies between the two is selected.
struct CtlEditSelection {
    size_t cursor, anchor;
};
inline constexpr TFrameMsg<FrameNothing, bool> CTL_EDIT_MSG_IS_READ_ONLY;
// The reply is the box's own text, good until that changes.
inline constexpr TFrameMsg<FrameNothing, std::u16string_view> CTL_EDIT_MSG_GET_TEXT;
inline constexpr TFrameMsg<FrameNothing, size_t> CTL_EDIT_MSG_GET_TEXT_LENGTH;
inline constexpr TFrameMsg<std::span<const uint32_t>> CTL_EDIT_MSG_SET_CHAR_ATTRIBUTES;
inline constexpr TFrameMsg<size_t> CTL_EDIT_MSG_SET_MAX_LENGTH;
inline constexpr TFrameMsg<bool> CTL_EDIT_MSG_SET_READ_ONLY;
inline constexpr TFrameMsg<CodedView> CTL_EDIT_MSG_SET_HINT;
inline constexpr TFrameMsg<CtlEditSelection> CTL_EDIT_MSG_SET_SELECTION;
inline constexpr TFrameMsg<std::u16string_view> CTL_EDIT_MSG_SET_TEXT;

inline bool CtlEditIsReadOnly(FrameId edit) { return FrameSendMsg(edit, CTL_EDIT_MSG_IS_READ_ONLY); }
// With CTL_EDIT_STYLE_MULTIWORD these three leave out a blank at the end.
inline std::u16string CtlEditGetText(FrameId edit) {
    return std::u16string(FrameSendMsg(edit, CTL_EDIT_MSG_GET_TEXT));
}
inline size_t CtlEditGetTextLength(FrameId edit) { return FrameSendMsg(edit, CTL_EDIT_MSG_GET_TEXT_LENGTH); }
// For passwords: it leaves no copy behind.
inline CSecret CtlEditGetSecret(FrameId edit) { return CSecret(FrameSendMsg(edit, CTL_EDIT_MSG_GET_TEXT)); }
// A mark for each character, such as 1 for a wrong one; 0 is none. They don't move with edits.
inline void CtlEditSetCharAttributes(FrameId edit, std::span<const uint32_t> marks) {
    FrameSendMsg(edit, CTL_EDIT_MSG_SET_CHAR_ATTRIBUTES, marks);
}
// The size of the record's field that will hold the text, so one more than the text may have.
inline void CtlEditSetMaxLength(FrameId edit, size_t count) {
    FrameSendMsg(edit, CTL_EDIT_MSG_SET_MAX_LENGTH, count);
}
inline void CtlEditSetReadOnly(FrameId edit, bool isReadOnly) {
    FrameSendMsg(edit, CTL_EDIT_MSG_SET_READ_ONLY, isReadOnly);
}
// Shown while the box is empty.
inline void CtlEditSetHint(FrameId edit, CodedView hint) { FrameSendMsg(edit, CTL_EDIT_MSG_SET_HINT, hint); }
// What lies beyond the text means its end.
inline void CtlEditSetSelection(FrameId edit, size_t cursor, size_t anchor) {
    FrameSendMsg(edit, CTL_EDIT_MSG_SET_SELECTION, {cursor, anchor});
}
// The text is filtered and cut, without a notification. The cursor goes to the end of a single line, or the
// start of several.
inline void CtlEditSetText(FrameId edit, std::u16string_view text) {
    FrameSendMsg(edit, CTL_EDIT_MSG_SET_TEXT, text);
}

// Whether boxes ask the system for its keyboard when they get the focus. Off at first.
void CtlEditEnableOnScreenKeyboard(bool enable);

// For skins, besides FRAME_ELEMENT_BACKGROUND and FRAME_MSG_GET_INSETS

constexpr uint32_t CTL_EDIT_ELEMENT_CARET = 1;
constexpr uint32_t CTL_EDIT_ELEMENT_MARK = 2;         // plus the mark
constexpr uint32_t CTL_EDIT_ELEMENT_COMPOSITION = 5;  // plus the EImeAttribute
constexpr uint32_t CTL_EDIT_ELEMENT_IME_MODE = 12;
constexpr uint32_t CTL_EDIT_ELEMENT_SELECTION = 13;

// The part that can be seen; of a password, asterisks.
inline constexpr CtlTextRequestMsg CTL_EDIT_MSG_DRAW_TEXT;

// Beside a password box while Caps Lock is on. Without a text there is none.
struct CtlEditCapsWarning {
    CodedString text;
    FrameRecipe skin;  // is put on top of the label
};
inline constexpr TFrameMsg<FrameNothing, CtlEditCapsWarning> CTL_EDIT_MSG_GET_CAPS_WARNING;
inline CtlEditCapsWarning CtlEditGetCapsWarning(FrameId edit) {
    return FrameSendMsg(edit, CTL_EDIT_MSG_GET_CAPS_WARNING);
}

// The reply starts as the plain ones.
struct CtlEditChildClasses {
    FrameRecipe candidates, reading, scroll;
};
inline constexpr TFrameMsg<FrameNothing, CtlEditChildClasses> CTL_EDIT_MSG_GET_CHILD_CLASSES;
CtlEditChildClasses CtlEditGetChildClasses(FrameId edit);
