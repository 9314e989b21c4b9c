#include "Vq/Ui/Game/ItemParts/GmItemCursor.h"

#include "Engine/Frame/Input/FrameCursor.h"
#include "Vq/Ui/Game/ItemParts/Assets.h"
#include "Vq/Ui/Game/Panels/Assets.h"

void GmItemShowTakeable(FrameId frame, bool canBeTaken) {
    constexpr Coord2u palm = {7, 14};
    canBeTaken ? FrameSetCursorArt(frame, PICTURE_CURSOR_TAKE, palm) : FrameClearCursor(frame);
}

std::function<void(int32_t)> GmItemGetAnswerCursors(FrameId source) {
    return [source](int32_t answer) {
        if (answer) return FrameSetCursorArt(source, PICTURE_CURSOR_INTERACT, {0, 0});
        FrameClearCursor(source);
        FrameAddCursorOverlay(source, PICTURE_CURSOR_REFUSED);
    };
}
