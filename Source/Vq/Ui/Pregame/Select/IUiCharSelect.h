// The panels and dialogs of the character selection. For this folder alone.
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Mission/MsnSummary.h"
#include "Vq/Ui/Pregame/Select/UiCharSelect.h"

// Describes the selected character.
extern const TFrameProc<> UiChInfoProc;
// Nothing when the character's summary can't be used.
inline constexpr TFrameMsg<FrameNothing, std::optional<CharacterSummary>> UI_CH_INFO_MSG_GET_SUMMARY;
inline constexpr TFrameMsg<std::u16string_view> UI_CH_INFO_MSG_SHOW;

// The cards, with their portraits.
extern const TFrameProc<> UiChSelectorProc;
inline constexpr TFrameMsg<UiChCard> UI_CH_SELECTOR_MSG_ADD;
inline constexpr TFrameMsg<> UI_CH_SELECTOR_MSG_CLEAR;
inline constexpr TFrameMsg<std::u16string_view> UI_CH_SELECTOR_MSG_SELECT;
inline constexpr TFrameMsg<FrameNothing, std::optional<uint32_t>> UI_CH_SELECTOR_MSG_GET_SELECTION;
inline constexpr TFrameMsg<UiChRenamed> UI_CH_SELECTOR_MSG_RENAME;
struct UiChChoice {
    std::u16string name;  // empty for a free slot
    bool isActivated;
};
inline constexpr TFrameNotify<UiChChoice> UI_CH_SELECTOR_NOTIFY_CHOSEN;

// Dialogs about the character with the given name. Each destroys itself after its notification.

// UiChRename replaces a name that the server refuses, UiChPaidRename uses a change of name that the player
// has bought.
extern const TFrameProc<std::u16string> UiChRenameProc, UiChPaidRenameProc;
inline constexpr TFrameNotify<UiChRenamed> UI_CH_RENAME_NOTIFY_RENAMED;
inline constexpr TFrameNotify<> UI_CH_RENAME_NOTIFY_CANCELED;
uint32_t UiChGetPaidRenamesLeft();
