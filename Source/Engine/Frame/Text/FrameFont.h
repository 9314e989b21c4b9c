// The interface's fonts. The client defines them at start-up; each is made when a text first needs it. Which
// definition a font index means depends on the language's font set and on the size step, which is the sum of
// what the display, the interface's scale and the player's text size ask for. On the interactive thread.
//
//     FrameDefineFont(TEXT_LANGUAGE_ENGLISH, 0, FONT_BODY, {.cellSize = {16, 16}, .files = ranges});
#pragma once

#include "Engine/Gr/Fnt/GrFont.h"

struct FrameFontFile {
    char16_t first, end;
    FilePath path;  // empty when the font lacks the range
};
struct FrameFontDesc {
    uint32_t flags = 0;  // EGrFontFlags of every text in this font
    Coord2u cellSize = {};
    TArray<FrameFontFile> files = {};  // none: the built-in font
    int32_t baselineOffset = 0;        // pixels upwards
};
// Once for each slot; definitions last until the frame engine stops. A set without any uses set 0, and an
// index without one the nearest below it.
void FrameDefineFont(uint32_t set, uint32_t sizeStep, uint32_t fontIndex, FrameFontDesc desc);

// Pixels to a UI unit that the display and the interface's scale ask for. The text size has no part in it.
float FrameGetFontScale();

// The rest is for the frame engine.

struct FrameFont {
    HGrFont handle;
    uint32_t flags = 0;
    float height = 0;  // of a line
    float baselineOffset = 0;
};
// In UI units, of which a pixel has `pixelSize`.
FrameFont IFrameFontGet(uint32_t fontIndex, float pixelSize);

// What FrameGetFontScale would give with that step.
float IFrameFontGetScale(int32_t uiScaleStep);
void IFrameFontSetSet(uint32_t set);
void IFrameFontSetUiScaleStep(int32_t step);
void IFrameFontSetTextSizeStep(int32_t step);
// Takes the size step that comes nearest to the display's scale.
void IFrameChooseDpiFontStep(float displayScale);
void IFrameFontShutdown();
