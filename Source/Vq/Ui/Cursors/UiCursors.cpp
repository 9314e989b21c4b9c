#include "Vq/Ui/Cursors/UiCursors.h"

#include "Engine/Frame/Input/FrameCursor.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Vq/Ui/Cursors/Assets.h"

void UiCursorsDefine() {
    constexpr Coord2u middle = {16, 16}, fingertip = {8, 0};
    FrameSetSystemCursorArt(FRAME_CURSOR_ARROW, PICTURE_CURSOR_ARROW, {0, 0});
    FrameSetSystemCursorArt(FRAME_CURSOR_HAND, PICTURE_CURSOR_HAND, fingertip);
    FrameSetSystemCursorArt(FRAME_CURSOR_SIZE_HORIZONTAL, PICTURE_CURSOR_SIZE_HORIZONTAL, middle);
    FrameSetSystemCursorArt(FRAME_CURSOR_SIZE_VERTICAL, PICTURE_CURSOR_SIZE_VERTICAL, middle);
    FrameSetSystemCursorArt(FRAME_CURSOR_SIZE_RISING, PICTURE_CURSOR_SIZE_RISING, middle);
    FrameSetSystemCursorArt(FRAME_CURSOR_SIZE_FALLING, PICTURE_CURSOR_SIZE_FALLING, middle);
}

void UiCursorsDefineGamepad(float diameter, float overlaySize) {
    const Coord2f size = {diameter, diameter};
    FrameSetGamepadCursorArt(PICTURE_CURSOR_GAMEPAD, size, size * 0.5f, overlaySize);
}
