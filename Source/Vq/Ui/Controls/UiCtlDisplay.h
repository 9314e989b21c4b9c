// Small controls that show one thing. On the interactive thread.
//
//     Create(RULE, UiCtlSeparatorProc());
//     Create(PICTURE, UiCtlImageFitProc({UI_IMAGE_FIT_CONTAIN, {m_pictures, index}}));
#pragma once

#include "Engine/Controls/Basic/CtlImage.h"

// The badge of a mode of play.
enum EUiModeIcon : uint32_t {
    UI_MODE_ICON_FIRST_RULE,  // the two that a new character can choose
    UI_MODE_ICON_LAUREL,
    UI_MODE_ICON_BLADES,
    UI_MODE_ICON_SECOND_RULE,
    UI_MODE_ICONS,  // also stands for none
};
extern const TFrameProc<EUiModeIcon> UiCtlModeIconProc;
inline constexpr TFrameMsg<EUiModeIcon> UI_CTL_MODE_ICON_MSG_SET_ICON;
inline constexpr TFrameMsg<bool> UI_CTL_MODE_ICON_MSG_ENABLE_TIP;

// Lights that run around the frame's edge.
extern const TFrameProc<> UiCtlAnimSelectionProc;
constexpr uint32_t UI_CTL_ANIM_SELECTION_STYLE_LARGE = 0x1000;  // for a large frame: narrower and slower

// A list entry's bullet; lit at first.
extern const TFrameProc<> UiCtlBulletProc;
inline constexpr TFrameMsg<bool> UI_CTL_BULLET_MSG_SET_LIT;

// An image that takes all the room there is. It speaks CtlImage.h.
enum EUiImageFit : uint8_t {
    UI_IMAGE_FIT_NONE,
    UI_IMAGE_FIT_STRETCH,
    UI_IMAGE_FIT_COVER,    // enlarged until it covers the frame
    UI_IMAGE_FIT_CONTAIN,  // reduced until it fits
};
struct UiCtlImageFit {
    EUiImageFit fit = UI_IMAGE_FIT_NONE;
    CtlImage image = {};
};
extern const TFrameProc<UiCtlImageFit> UiCtlImageFitProc;

// A line between the parts of a panel.
extern const TFrameProc<> UiCtlSeparatorProc;
constexpr uint32_t UI_CTL_SEPARATOR_STYLE_BRIGHT = 0x1000;
constexpr uint32_t UI_CTL_SEPARATOR_STYLE_BEAM = 0x2000;  // reaches from one edge of a window to the other
constexpr uint32_t UI_CTL_SEPARATOR_STYLE_VERTICAL = 0x4000;

// A base for panels that fade while the pointer is elsewhere.
extern const TFrameProc<> UiCtlFadePanelProc;
// A base for the inventory's bags, with the frame's title on a strip at the top.
extern const TFrameProc<> UiCtlBagFrameProc;
