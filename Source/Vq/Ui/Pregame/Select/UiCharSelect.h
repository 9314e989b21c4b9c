// The character selection: the account's characters as cards, a description of the selected one, and the
// buttons. The parent shows the figures, and is notified of every change to the cards. On the interactive
// thread.
//
//     Create(SELECTION, UiCharSelectProc(), FRAME_STYLE_FILL_PARENT);
//     m_stage.OnSelectionNotify(notify);
//     notify.On(SELECTION, UI_CHAR_SELECT_NOTIFY_PLAY, [&](const UiPlay& play) { ... });
#pragma once

#include "Vq/Ui/Figure/UiChModel.h"
#include "Vq/Ui/Screen/UiScreens.h"

// With an account without characters, it notifies CREATE at once, in FRAME_MSG_POST_CREATE.
extern const TFrameProc<> UiCharSelectProc;

inline constexpr TFrameMsg<FrameNothing, uint32_t> UI_CHAR_SELECT_MSG_GET_CARD;
inline constexpr TFrameMsg<std::u16string_view> UI_CHAR_SELECT_MSG_PLAY;
inline constexpr TFrameMsg<std::u16string_view> UI_CHAR_SELECT_MSG_SELECT;  // empty for none

// What the player asks for
inline constexpr TFrameNotify<> UI_CHAR_SELECT_NOTIFY_EDIT_ACCOUNT;
inline constexpr TFrameNotify<uint32_t> UI_CHAR_SELECT_NOTIFY_CREATE;  // on this card
inline constexpr TFrameNotify<> UI_CHAR_SELECT_NOTIFY_LOG_OUT;
inline constexpr TFrameNotify<UiStoreParams> UI_CHAR_SELECT_NOTIFY_STORE;  // no button leads to the store
inline constexpr TFrameNotify<UiPlay> UI_CHAR_SELECT_NOTIFY_PLAY;

// What happens to the cards
struct UiChCard {
    NetCharacterInfo character = {};
    UiChModelPtr model = {};  // null for a free slot; the parent creates its composite
};
struct UiChRenamed {
    std::u16string oldName, newName;
};
inline constexpr TFrameNotify<UiChCard> UI_CHAR_SELECT_NOTIFY_CARD_ADDED;
inline constexpr TFrameNotify<> UI_CHAR_SELECT_NOTIFY_CARDS_CLEARED;
inline constexpr TFrameNotify<std::u16string_view> UI_CHAR_SELECT_NOTIFY_DELETED;
inline constexpr TFrameNotify<UiChRenamed> UI_CHAR_SELECT_NOTIFY_RENAMED;
inline constexpr TFrameNotify<std::u16string_view> UI_CHAR_SELECT_NOTIFY_SELECTED;  // empty for none
