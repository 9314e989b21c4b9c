// The game's buttons. All speak the messages and notifications of CtlBtn.h. On the interactive thread.
//
//     Create(CONFIRM, UiCtlBtnProc(TextEncodeId(TEXT_OK)), UI_CTL_BTN_STYLE_FACE | CTL_BTN_STYLE_DEFAULT);
//     Create(REMEMBER, UiCtlBtnProc(TextEncodeId(TEXT_REMEMBER)), CTL_BTN_STYLE_CHECK);
#pragma once

#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Frame/Layout/FrameMargins.h"

extern const TFrameProc<CodedString> UiCtlBtnProc;

// Gives the button a face; otherwise it is only its mark, image and caption. CTL_BTN_STYLE_DEFAULT and
// CTL_BTN_STYLE_KEYS change the face to that of a window's main choice.
constexpr uint32_t UI_CTL_BTN_STYLE_FACE = CTL_BTN_STYLE_PUSH_LIKE;
constexpr uint32_t UI_CTL_BTN_STYLE_FESTIVE = 0x8000;  // a golden face, for offers

// Class flags
constexpr uint32_t UI_CTL_BTN_SMALL = 0x1;
constexpr uint32_t UI_CTL_BTN_MIN_WIDTH_100 = 0x2;
constexpr uint32_t UI_CTL_BTN_MIN_WIDTH_120 = 0x4;

// Places a dialog's buttons from right to left along the bottom of `margins`, which lose the row and a gap
// above it, by default the one between the buttons. Hidden buttons take no room. Returns the rest of the row.
CFrameMargins UiCtlBtnPlaceRow(CFrameMargins& margins, std::initializer_list<FrameId> fromRight, float gap,
                               FrameLength width = {}, std::optional<float> gapAbove = {});

// A check box that shows whether a group is open.
extern const TFrameProc<CodedString> UiCtlBtnExpandProc;
// A small button with a plus.
extern const TFrameProc<> UiCtlExpandPlusProc;
// A button with a face only under the pointer. As a check box it has a large mark.
extern const TFrameProc<CodedString> UiCtlBtnArrowProc;
// To be put on top of a tab's button (CtlPage.h).
extern const TFrameProc<> UiCtlTabBtnProc;
// A small button in a floating box. It answers the messages of CtlBtn.h, and passes its styles from 0x1000 up
// to the button.
extern const TFrameProc<CodedString> UiCtlBtnHolderProc;

// A button with a slanted edge, beyond which it doesn't take the mouse. A class above answers
// UI_CTL_BTN_MSG_GET_CORNER.
extern const TFrameProc<> UiCtlBtnCornerProc;
enum EUiCtlBtnCorner : uint8_t {
    UI_CTL_CORNER_TOP_LEFT,
    UI_CTL_CORNER_TOP_RIGHT,
    UI_CTL_CORNER_BOTTOM_LEFT,
    UI_CTL_CORNER_BOTTOM_RIGHT,
};
struct UiCtlBtnCorner {
    EUiCtlBtnCorner corner = UI_CTL_CORNER_TOP_LEFT;
    float fraction = 0.5f;  // 0.5 makes the edge a square's diagonal
};
inline constexpr TFrameMsg<FrameNothing, UiCtlBtnCorner> UI_CTL_BTN_MSG_GET_CORNER;
