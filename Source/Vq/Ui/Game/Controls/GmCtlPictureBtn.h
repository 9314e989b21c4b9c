// A button that is a picture: a cell of a sheet for each state, and a glow under the pointer where no cell
// shows that. It takes the styles and messages of CtlBtn.h, so it can be a check box or a radio button. Where
// the server decides which of several buttons is chosen, CtlBtnSetChecked marks buttons without those styles.
// On the interactive thread.
//
//     for (const uint32_t mode : {GUARD, FIGHT, AVOID})
//         FrameSetTip(Create(mode, GmCtlPictureBtnProc({{.sheet = PICTURE_MODES, .checked = 1, .first = 2 * mode}}),
//                            CTL_BTN_STYLE_CLICK_ON_PRESS),
//                     0, UiTipTextProc(TextEncodeId(TIPS[mode])));
#pragma once

#include "Engine/Controls/Basic/CtlBtn.h"
#include "Vq/Ui/Game/Controls/GmPictureCells.h"

struct GmCtlPictureBtn {
    GmPictureCells cells;
    Coord2f size = {};        // the size that the button asks for, if not a cell's
    FrameInsets margin = {};  // by which the picture is larger than the frame
};
extern const TFrameProc<GmCtlPictureBtn> GmCtlPictureBtnProc;

inline constexpr TFrameMsg<GmPictureCells> GM_CTL_PICTURE_BTN_MSG_SET_CELLS;
inline void GmCtlPictureBtnSetCells(FrameId button, const GmPictureCells& cells) {
    FrameSendMsg(button, GM_CTL_PICTURE_BTN_MSG_SET_CELLS, cells);
}
