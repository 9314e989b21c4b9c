// The few kinds of frames that the interface's scenes are made of, in the sample skin.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

// A popup that can be moved, resized and closed. Its child 0 fills it.
extern const TFrameProc<std::u16string> SampleWindowProc;
// Wrapped to its width.
extern const TFrameProc<std::u16string> SampleTextProc;
extern const TFrameProc<std::u16string> SampleButtonProc;
// A sunken field; with a text in it, it serves as a tip.
extern const TFrameProc<> SampleWellProc;
extern const TFrameProc<std::u16string> SampleTipProc;

// An icon, a name and a bar.
struct SampleRow {
    uint32_t icon;
    std::u16string name;
    float filled;
};
extern const TFrameProc<SampleRow> SampleRowProc;
constexpr float SAMPLE_ROW_HEIGHT = 36;

// Waits for the skin's pictures, so that the first step has them, and puts a sky behind everything.
void SampleFramesStart();
