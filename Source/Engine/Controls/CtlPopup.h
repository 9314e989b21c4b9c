// The list that a drop list or a completing edit box opens: a popup child that hangs below its owner, or
// stands above it where the screen ends.
//
//     void OnFrameLayout(const FrameMsgLayout& layout) override {
//         CtlPopupPlace(Child(LIST), layout.frameRect, {}, maxHeight);
//     }
#pragma once

#include "Base/Rtl/Coord.h"
#include "Engine/Frame/Frame.h"

constexpr uint32_t CTL_POPUP_STYLES = FRAME_STYLE_EPHEMERAL | FRAME_STYLE_POPUP | FRAME_STYLE_PARENT_LAYOUT;

// How a skin moves its edges from those of the owner: to the right, and up.
struct CtlPopupOffsets {
    float left = 0;
    float right = 0;
    float below = 0;  // of its top, when it hangs below
    float above = 0;  // of its bottom, when it stands above
};

// Gives the popup the height that it wants, above or below its owner, as far as there is room. Null does
// nothing.
void CtlPopupPlace(FrameId popup, const RectF& ownerRect, const CtlPopupOffsets& offsets, float maxHeight);
