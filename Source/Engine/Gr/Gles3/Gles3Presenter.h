// Shows the finished picture in the window: turned over, since its first row is the top one, and with the
// player's gamma.
#pragma once

#include "Engine/Gr/Gles3/Gles3Targets.h"

class CGles3Presenter {
public:
    CGles3Presenter() = default;
    ~CGles3Presenter();
    CGles3Presenter(const CGles3Presenter&) = delete;
    CGles3Presenter& operator=(const CGles3Presenter&) = delete;

    // Into framebuffer 0, which has this size. Leaves the viewport, the vertex array and, with a gamma, the
    // states behind as it needed them.
    void Show(CGles3Targets& targets, Coord2u surfaceDims, float gamma);

private:
    void ShowWithGamma(CGles3Targets& targets, Coord2u surfaceDims, float gamma);

    GLuint m_program = 0;
    GLint m_powerPlace = -1;
};
