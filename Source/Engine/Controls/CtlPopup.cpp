#include "Engine/Controls/CtlPopup.h"

#include <algorithm>

#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"

void CtlPopupPlace(FrameId popup, const RectF& ownerRect, const CtlPopupOffsets& offsets, float maxHeight) {
    if (!popup) return;
    const float top = ownerRect.y0 + offsets.below, bottom = ownerRect.y1 + offsets.above;
    const float ownerOnScreen = FrameConvertPoint(FrameGetParent(popup), {}, {}).y;
    const float roomBelow = ownerOnScreen + top;
    const float roomAbove = FrameGetScreenSize().y - ownerOnScreen - bottom;

    // A length of 0 would mean no limit.
    const float width = std::max(ownerRect.Width() - offsets.left + offsets.right, 1.0f);
    const float room = std::max(std::min(maxHeight, std::max(roomBelow, roomAbove)), 1.0f);
    const float height = std::min(FrameMeasure(popup, {width, room}).y, room);
    FrameSetPosSize(popup, {ownerRect.x0 + offsets.left, height <= roomBelow ? top - height : bottom},
                    {width, height});
}
