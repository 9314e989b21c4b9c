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

inline constexpr TFrameMsg<FrameNothing, uint32_t> UI_CHAR_SELECT_MSG_GET_CARD{84};
inline constexpr TFrameMsg<std::u16string_view> UI_CHAR_SELECT_MSG_PLAY{85};
inline constexpr TFrameMsg<std::u16string_view> UI_CHAR_SELECT_MSG_SELECT{86};  // empty for none

// What the player asks for
inline constexpr TFrameNotify<> UI_CHAR_SELECT_NOTIFY_EDIT_ACCOUNT{7};
inline constexpr TFrameNotify<uint32_t> UI_CHAR_SELECT_NOTIFY_CREATE{9};  // on this card
inline constexpr TFrameNotify<> UI_CHAR_SELECT_NOTIFY_LOG_OUT{12};
inline constexpr TFrameNotify<UiStoreParams> UI_CHAR_SELECT_NOTIFY_STORE{13};  // no button leads to the store
inline constexpr TFrameNotify<UiPlay> UI_CHAR_SELECT_NOTIFY_PLAY{15};

// What happens to the cards
struct UiChCard {
    NetCharacterInfo character = {};
    UiChModelPtr model = {};  // null for a free slot; the parent creates its composite
};
struct UiChRenamed {
    std::u16string oldName, newName;
};
inline constexpr TFrameNotify<UiChCard> UI_CHAR_SELECT_NOTIFY_CARD_ADDED{8};
inline constexpr TFrameNotify<> UI_CHAR_SELECT_NOTIFY_CARDS_CLEARED{10};
inline constexpr TFrameNotify<std::u16string_view> UI_CHAR_SELECT_NOTIFY_DELETED{11};
inline constexpr TFrameNotify<UiChRenamed> UI_CHAR_SELECT_NOTIFY_RENAMED{14};
inline constexpr TFrameNotify<std::u16string_view> UI_CHAR_SELECT_NOTIFY_SELECTED{16};  // empty for none
