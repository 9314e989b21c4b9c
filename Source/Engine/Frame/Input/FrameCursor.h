// The mouse cursor: that of the frame with the mouse focus, if it has one, else a system cursor. Pictures
// have 32 × 32 pixels, and hot spots are measured from their top left corner. On the interactive thread.
//
//     FrameSetSystemCursorArt(FRAME_CURSOR_ARROW, ART_CURSOR_ARROW, {0, 0});
//     FrameSetCursor(m_frame, FRAME_CURSOR_SIZE_HORIZONTAL);
#pragma once

#include "Engine/Frame/Msg/FrameId.h"
#include "Engine/Gr/Texture/GrTexture.h"

// All are a plain arrow until they get their art.
enum EFrameCursor : uint8_t {
    FRAME_CURSOR_ARROW,
    FRAME_CURSOR_HAND,
    FRAME_CURSOR_SIZE_HORIZONTAL,
    FRAME_CURSOR_SIZE_VERTICAL,
    FRAME_CURSOR_SIZE_RISING,   // between the bottom left and the top right
    FRAME_CURSOR_SIZE_FALLING,  // between the top left and the bottom right
    FRAME_CURSORS,
};
void FrameSetSystemCursorArt(EFrameCursor cursor, const FilePath& art, Coord2u hotSpot);

void FrameSetCursor(FrameId frame, EFrameCursor cursor);
// Shows the art at once, wherever the pointer is.
void FrameSetCursorArt(FrameId frame, const FilePath& art, Coord2u hotSpot);
// Blends a picture over the frame's cursor, or over the arrow.
void FrameAddCursorOverlay(FrameId frame, const FilePath& art);
void FrameAddCursorOverlayTexture(FrameId frame, const HGrTexture& texture);
void FrameClearCursor(FrameId frame);

// Each hiding needs a showing of its own. Returns whether the cursor was shown before.
bool FrameShowCursor(bool show);
bool FrameIsCursorShown();
