// Where the core of the engine calls on the modules for input, text and forms.
#pragma once

#include "Engine/Frame/IFrame.h"

// When the root is there, and when it has gone.
void IFrameInputStart();
void IFrameInputStop();

// A new frame's styles are final; none of its classes takes messages yet.
void IFrameInputOnCreate(Frame& frame);
// Some of its state's bits have changed.
void IFrameInputOnStateChange(Frame& frame, uint32_t changed);
// Once for each frame, when it is dead and out of the tree; also for one that died in its creation, before
// IFrameInputOnCreate.
void IFrameInputOnDestroy(Frame& frame);

// In each drawn step: after the layout, before the frames are drawn, and after.
void IFrameInputUpdate(uint32_t elapsedMs);
void IFrameCursorUpload();
void IFrameCursorDraw();

// What lies under the pointer may be another frame now.
void IFrameMouseInvalidateFocus();
void IFrameCursorOnScreenChange();
void IFrameNonclientOnLanguageChange();
void IFrameNonclientGetElements(const Frame& frame, uint32_t& clickElement, uint32_t& trackElement);
void IFrameKeySetFocus(Frame& frame);
// Tells a popup that it is in front now, and whether it may take the focus.
void IFrameKeyActivate(Frame& front, bool offersFocus);

// The reference size of the form that was applied to the frame; zeros without one.
Coord2f IFrameFormGetDefaultSize(const Frame& frame);
// What its parent's form says of the frame; zeros and nothing where it is silent. The position is measured
// down from the parent's upper left corner, which `parentCorner` gives in the same way on the screen.
Coord2f IFrameFormGetSize(const Frame& frame, Coord2f parentSize);
std::optional<Coord2f> IFrameFormGetPosition(const Frame& frame, Coord2f parentCorner, Coord2f parentSize,
                                             Coord2f size);
Coord2f IFrameFormGetMaxSize(const Frame& frame);
