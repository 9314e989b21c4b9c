// The game's four kinds of bars. All speak CtlProgress.h. A bar that is taller than wide is vertical. On the
// interactive thread.
//
//     const FrameId health = Create(HEALTH, UiCtlProgressStatProc(), CTL_PROGRESS_STYLE_TEXT_COUNT);
//     UiCtlProgressStatSetSkin(health, UI_STAT_SKIN_HEALTH);
//     UiCtlProgressSetRate(health, -3);
#pragma once

#include "Engine/Controls/Value/CtlProgress.h"

// Shows a number of arrows in a fill bar or a stat bar. Below 0 they point to the left.
inline constexpr TFrameMsg<int32_t> UI_CTL_PROGRESS_MSG_SET_RATE;
inline void UiCtlProgressSetRate(FrameId bar, int32_t arrows) {
    FrameSendMsg(bar, UI_CTL_PROGRESS_MSG_SET_RATE, arrows);
}

// The action bar shows how far an action has come, with a glowing edge. It needs a skin.

extern const TFrameProc<> UiCtlProgressActionProc;

enum EUiActionSkin : uint32_t {
    UI_ACTION_SKIN_RED,
    UI_ACTION_SKIN_TURQUOISE,
    UI_ACTION_SKIN_AMBER,
    UI_ACTION_SKIN_VIOLET,
    UI_CTL_PROGRESS_ACTION_SKINS,  // none
};
inline constexpr TFrameMsg<> UI_CTL_PROGRESS_ACTION_MSG_FLASH_FAILED;
inline constexpr TFrameMsg<> UI_CTL_PROGRESS_ACTION_MSG_FLASH_DONE;
inline constexpr TFrameMsg<EUiActionSkin> UI_CTL_PROGRESS_ACTION_MSG_SET_SKIN;
inline void UiCtlProgressActionSetSkin(FrameId bar, EUiActionSkin skin) {
    FrameSendMsg(bar, UI_CTL_PROGRESS_ACTION_MSG_SET_SKIN, skin);
}

// The fill bar. Its fill and border fade to any colours (ARGB).

extern const TFrameProc<> UiCtlProgressFillProc;

inline constexpr TFrameMsg<uint32_t> UI_CTL_PROGRESS_FILL_MSG_SET_BORDER_COLOR;
inline constexpr TFrameMsg<uint32_t> UI_CTL_PROGRESS_FILL_MSG_SET_COLOR;

// The rectangle bar: three pixels high, for the names over heads.

extern const TFrameProc<> UiCtlProgressRectProc;

inline constexpr TFrameMsg<> UI_CTL_PROGRESS_RECT_MSG_FLASH;
inline constexpr TFrameMsg<uint32_t> UI_CTL_PROGRESS_RECT_MSG_SET_COLOR;

// The stat bar, for health, energy and the like. It needs a skin.

extern const TFrameProc<> UiCtlProgressStatProc;

constexpr uint32_t UI_CTL_PROGRESS_STAT_STYLE_ALWAYS_TEXT = 0x8000;  // even where it doesn't fit
constexpr uint32_t UI_CTL_PROGRESS_STAT_STYLE_THIN_FRAME = 0x1'0000;
constexpr uint32_t UI_CTL_PROGRESS_STAT_STYLE_FAINT = 0x2'0000;
// The frame has no cap at this end, where another bar joins it.
constexpr uint32_t UI_CTL_PROGRESS_STAT_STYLE_OPEN_RIGHT = 0x4'0000;
constexpr uint32_t UI_CTL_PROGRESS_STAT_STYLE_OPEN_LEFT = 0x8'0000;

enum EUiStatSkin : uint32_t {
    UI_STAT_SKIN_BLEEDING,
    UI_STAT_SKIN_HEXED,
    UI_STAT_SKIN_DISABLED,
    UI_STAT_SKIN_ENERGY,
    UI_STAT_SKIN_EXPERIENCE,
    UI_STAT_SKIN_HEALTH,
    UI_STAT_SKIN_STANDING,
    UI_STAT_SKIN_POISONED,
    UI_STAT_SKIN_BLANK,
    UI_CTL_PROGRESS_STAT_SKINS,  // none
};
inline constexpr TFrameMsg<bool> UI_CTL_PROGRESS_STAT_MSG_SET_HOVERED;
// Values beyond the limit can't be reached, and are shown in another pattern.
inline constexpr TFrameMsg<std::optional<uint32_t>> UI_CTL_PROGRESS_STAT_MSG_SET_LIMIT;
inline constexpr TFrameMsg<bool> UI_CTL_PROGRESS_STAT_MSG_SET_SELECTED;
inline constexpr TFrameMsg<EUiStatSkin> UI_CTL_PROGRESS_STAT_MSG_SET_SKIN;
// Shows UI_STAT_SKIN_HEALTH in a team's colour (ConstColor.h).
inline constexpr TFrameMsg<std::optional<uint32_t>> UI_CTL_PROGRESS_STAT_MSG_SET_TEAM;
inline void UiCtlProgressStatSetSkin(FrameId bar, EUiStatSkin skin) {
    FrameSendMsg(bar, UI_CTL_PROGRESS_STAT_MSG_SET_SKIN, skin);
}
