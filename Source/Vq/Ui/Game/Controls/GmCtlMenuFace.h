// The face of a small drop menu, and of its entries: a ground, and on it the sign of a value. On the
// interactive thread.
//
//     constexpr GmCtlMenuLook SORT_LOOK = {.ground = {.sheet = PICTURE_GROUNDS, .checked = 1},
//                                          .signs = {.sheet = PICTURE_SORT_SIGNS}};
//     Create(SORT, UiCtlDropMenuProc(GmCtlMenuFaceProc({SORT_LOOK, m_order})));
//     notify.On(SORT, UI_CTL_DROP_MENU_NOTIFY_FILL, [&] {
//         UiCtlDropMenuAdd(Child(SORT), {.value = BY_NAME,
//                                        .icon = GmCtlMenuFaceProc({SORT_LOOK, BY_NAME}),
//                                        .text = CodedString(TextEncodeId(TEXT_BY_NAME))});
//     });
#pragma once

#include "Vq/Ui/Controls/UiCtlDropMenu.h"
#include "Vq/Ui/Game/Controls/GmPictureCells.h"

// While the menu is open, the ground and the sign show their checked cells. Under the pointer the ground's
// hovered cell is drawn over both or, without such a cell, a glow.
struct GmCtlMenuLook {
    GmPictureCells ground = {};
    GmPictureCells signs = {};  // for the value 0
    uint32_t signStep = 1;      // how many cells the signs of two neighbouring values are apart
    Coord2f size = {24, 24};
    float margin = 0;  // The pictures are larger than the frame by this on each side.
};
struct GmCtlMenuFace {
    GmCtlMenuLook look;
    uint32_t value = 0;
};
// A toggle for UiCtlDropMenu.h.
extern const TFrameProc<GmCtlMenuFace> GmCtlMenuFaceProc;
