// What the scenes with sheets of controls share.
#pragma once

#include <thread>

#include "Engine/Controls/Ctl.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Tests/Gallery/Gallery.h"

inline CodedView Literal(TextParam text) { return TextEncodeId(TEXT_ID_LITERAL, text); }

// Runs one of the steps in each frame, and none before what the last asked for has been loaded.
inline GalleryScene Play(TArray<std::function<void()>> steps = {}) {
    constexpr uint32_t settling = 3;
    return {.frames = static_cast<uint32_t>(steps.Count()) + 2 * settling,
            .draw = [=, frame = size_t{0}]() mutable {
                GrTextureFinishLoads();
                for (; TextCacheIsLoading(); TextCacheAdvance(1))
                    std::this_thread::sleep_for(std::chrono::milliseconds(1));
                if (const size_t step = frame++ - settling; step < steps.Count()) steps[step]();
            }};
}

// From the top left of a parent that is so high.
inline FrameId Put(FrameId parent, float height, Coord2f corner, Coord2f size, const FrameRecipe& recipe,
                   uint32_t styles = 0) {
    const FrameId frame = FrameCreate(parent, styles, 0, recipe);
    FrameSetPosSize(frame, {corner.x, height - corner.y - size.y}, size);
    return frame;
}
