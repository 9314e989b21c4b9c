// The face of a small menu, and of its entries: a ground, and on it the sign of a value. From its look and
// that value. On the interactive thread.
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

// Both are checked while the menu is open. The ground's cell for the pointer goes over everything; without
// one it glows.
struct GmCtlMenuLook {
    GmPictureCells ground = {};
    GmPictureCells signs = {};  // of the value 0
    uint32_t signStep = 1;      // how many cells the next value's are further
    Coord2f size = {24, 24};
    float margin = 0;  // The pictures are so much larger on each side.
};
struct GmCtlMenuFace {
    GmCtlMenuLook look;
    uint32_t value = 0;
};
// A toggle (UiCtlDropMenu.h).
extern const TFrameProc<GmCtlMenuFace> GmCtlMenuFaceProc;
