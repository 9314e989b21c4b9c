// A toggle, which is a small switch drawn by its owner, and the menu that drops down from one. A menu has
// entries only while it is open: its owner adds them each time. On the interactive thread.
//
//     Create(SORT, UiCtlDropMenuProc(SortToggleProc()));
//     notify.On(SORT, UI_CTL_DROP_MENU_NOTIFY_FILL, [&] {
//         UiCtlDropMenuAdd(Child(SORT), {.value = BY_NAME, .text = CodedString(TextEncodeId(TEXT_BY_NAME))});
//     });
//     notify.On(SORT, UI_CTL_DROP_MENU_NOTIFY_CHOSEN, [&](uint32_t value) { SortBy(value); });
#pragma once

#include "Engine/Controls/Ctl.h"

// The toggle. The parameter is its value.

extern const TFrameProc<uint32_t> UiCtlToggleProc;

constexpr uint32_t UI_CTL_TOGGLE_STYLE_DISPLAY = 0x1000;  // draws no ground, and lets the mouse through

// The player has switched the toggle.
inline constexpr TFrameNotify<FrameMsgMouse> UI_CTL_TOGGLE_NOTIFY_OFF;
inline constexpr TFrameNotify<FrameMsgMouse> UI_CTL_TOGGLE_NOTIFY_ON;

inline constexpr TFrameMsg<bool> UI_CTL_TOGGLE_MSG_SET_HOVER;
inline constexpr TFrameMsg<uint32_t> UI_CTL_TOGGLE_MSG_SET_VALUE;
inline constexpr TFrameMsg<bool> UI_CTL_TOGGLE_MSG_SET_ON;
inline void UiCtlToggleSetValue(FrameId toggle, uint32_t value) {
    FrameSendMsg(toggle, UI_CTL_TOGGLE_MSG_SET_VALUE, value);
}
inline void UiCtlToggleSetOn(FrameId toggle, bool isOn) {
    FrameSendMsg(toggle, UI_CTL_TOGGLE_MSG_SET_ON, isOn);
}

// Elements that the toggle asks its classes to draw. A sign's state is the toggle's value.
enum : uint32_t {
    UI_CTL_TOGGLE_ELEMENT_GROUND_ON = 1,
    UI_CTL_TOGGLE_ELEMENT_GROUND_OFF,
    UI_CTL_TOGGLE_ELEMENT_HOVER,
    UI_CTL_TOGGLE_ELEMENT_SIGN_ON,
    UI_CTL_TOGGLE_ELEMENT_SIGN_OFF,
};

// The menu. The parameter is the recipe of its toggle.

extern const TFrameProc<FrameRecipe> UiCtlDropMenuProc;
enum : uint32_t { UI_CTL_DROP_MENU_BUTTON, CTL_LIST_ENTRIES };  // child codes

inline constexpr TFrameNotify<> UI_CTL_DROP_MENU_NOTIFY_FILL;
inline constexpr TFrameNotify<uint32_t> UI_CTL_DROP_MENU_NOTIFY_CHOSEN;

struct UiCtlDropMenuEntry {
    uint32_t value = 0;
    const TFrameProc<UiCtlDropMenuEntry>* proc = nullptr;  // instead of UiCtlDropMenuEntryProc
    FrameRecipe icon = {};  // mostly a toggle; gets UI_CTL_TOGGLE_STYLE_DISPLAY
    CodedString text = {};
};
extern const TFrameProc<UiCtlDropMenuEntry> UiCtlDropMenuEntryProc;
inline constexpr TFrameNotify<> UI_CTL_DROP_MENU_ENTRY_NOTIFY_CHOSEN;

inline constexpr TFrameMsg<UiCtlDropMenuEntry> UI_CTL_DROP_MENU_MSG_ADD;
inline constexpr TFrameMsg<UiCtlDropMenuEntry> UI_CTL_DROP_MENU_MSG_ADD_DISABLED;
inline constexpr TFrameMsg<FrameRecipe> UI_CTL_DROP_MENU_MSG_ADD_SEPARATOR;
inline constexpr TFrameMsg<FrameNothing, FrameId> UI_CTL_DROP_MENU_MSG_GET_BUTTON;
inline constexpr TFrameMsg<> UI_CTL_DROP_MENU_MSG_REFILL;
inline constexpr TFrameMsg<uint32_t> UI_CTL_DROP_MENU_MSG_SET_VALUE;

// Entries and separators can be added only while the menu is open.
inline void UiCtlDropMenuAdd(FrameId menu, const UiCtlDropMenuEntry& entry) {
    FrameSendMsg(menu, UI_CTL_DROP_MENU_MSG_ADD, entry);
}
inline void UiCtlDropMenuAddDisabled(FrameId menu, const UiCtlDropMenuEntry& entry) {
    FrameSendMsg(menu, UI_CTL_DROP_MENU_MSG_ADD_DISABLED, entry);
}
// Adds a line, or any other frame that can't be chosen.
inline void UiCtlDropMenuAddSeparator(FrameId menu, const FrameRecipe& recipe = {}) {
    FrameSendMsg(menu, UI_CTL_DROP_MENU_MSG_ADD_SEPARATOR, recipe);
}
inline FrameId UiCtlDropMenuGetButton(FrameId menu) {
    return FrameSendMsg(menu, UI_CTL_DROP_MENU_MSG_GET_BUTTON);
}
// An open menu drops its entries, and notifies UI_CTL_DROP_MENU_NOTIFY_FILL again.
inline void UiCtlDropMenuRefill(FrameId menu) { FrameSendMsg(menu, UI_CTL_DROP_MENU_MSG_REFILL); }
// Sets the value of the menu's toggle.
inline void UiCtlDropMenuSetValue(FrameId menu, uint32_t value) {
    FrameSendMsg(menu, UI_CTL_DROP_MENU_MSG_SET_VALUE, value);
}
