// The screen, and the three ways to measure it. UI units are what frames use: their number follows from the
// window's size, the display's DPI and the player's scale. Pixels are what looks sharp. Fractions, from 0 to
// 1, are what the mouse reports. All begin at the lower left, and are converted here alone.
//
// A frame's own coordinates are UI units from the lower left corner of its client area.
#pragma once

#include "Engine/Frame/Msg/FrameId.h"
#include "Engine/Gr/Scene/GrTransform.h"

Coord2f FrameGetScreenSize();
// UI units to a pixel.
float FrameGetPixelSize();
// Up to whole pixels.
float FrameSnapToPixel(float length);
RectF FrameSnapRectToPixels(const RectF& rect);
// To the nearest pixel.
Coord2f FrameSnapPointToPixel(Coord2f point);
// From UI units to fractions of the screen, and back.
Coord2f FrameNormalizePoint(Coord2f point);
Coord2f FrameDenormalizePoint(Coord2f fractions);

// No frame means the screen.
Coord2f FrameConvertPoint(FrameId from, Coord2f point, FrameId to);
// Normalised device coordinates go from −1 to 1 over the client area.
Coord2f FrameNdcToLocal(FrameId frame, Coord2f point);
Coord2f FrameLocalToNdc(FrameId frame, Coord2f point);
// Makes the current projection a perspective that fills the frame's clip rectangle. The field of view is the
// diagonal one of a 4:3 picture; the type says which direction keeps its share of it at other shapes.
void FrameSetProjection(FrameId frame, float fovRadians, float farDistance,
                        EGrPerspectiveType type = GR_PERSPECTIVE_DIAGONAL);

// Each of these lays all frames out anew.

// A DPI of 0 means the display's.
void FrameSetDpiScaling(bool enable, uint32_t dpi = 0);
// Size steps of the fonts, which all else follows.
void FrameSetUiScale(int32_t steps);
int32_t FrameGetUiScale();
// The screen's size in UI units if that scale were set.
Coord2f FrameGetScreenSizeAt(int32_t uiScale);
inline bool FrameIsUiScaleAuto() { return false; }

// Chooses the language's fonts, and has frames decode their texts again. The text module is told apart.
constexpr uint32_t FRAME_LANGUAGE_KEEP_FONTS = 0x1;
constexpr uint32_t FRAME_LANGUAGE_TEMPORARY = 0x2;
void FrameSetLanguage(uint32_t language, uint32_t flags = 0);

// The rest is for the engine.

struct Frame;

// Where the frame can be seen, and where its children can; on the screen, widened to whole pixels.
RectF IFrameRectVisibleArea(const Frame& frame);
RectF IFrameClipRectSnapped(const Frame& frame);
// A point of the screen as the frame's handlers get it: in its coordinates, or from −1 to 1 for a 3-D frame.
Coord2f IFrameScreenToHandler(const Frame& frame, Coord2f point);

// Takes the size that the event loop has seen last, and follows its events from now on.
void IFrameScreenStart();
void IFrameScreenStop();
// False while the window is minimised.
bool IFrameScreenHasSize();
// Whether the window's size or DPI has changed since the last call.
bool IFrameScreenTakeChange();
