// What a GPU interface does for one device, beside drawing. All of it goes with the interface's
// context, and is made anew when that was lost.
#pragma once

#include "Engine/Gr/Ddi/DdiDriver.h"
#include "Engine/Gr/Driver/DrvBufferPool.h"
#include "Engine/Gr/Driver/DrvPipeline.h"
#include "Engine/Gr/Driver/DrvTextures.h"

struct DrvPresent {
    bool isShown;  // else the frame only ends
    bool waitsForScreen;
    float gamma;
};

class IDrvGpu {
public:
    virtual ~IDrvGpu() = default;

    virtual IDrvBuffers& GetBuffers() = 0;
    virtual IDrvTextures& GetTextures() = 0;
    virtual IDrvPipeline& GetPipeline() = 0;
    virtual uint32_t GetMaxAnisotropy() = 0;
    virtual uint32_t GetMaxTextureSize() = 0;

    // Before anything else is called, since several devices may take turns.
    virtual void MakeCurrent() = 0;

    // False when there is no memory for it. One sample: no smoothing.
    virtual bool SetBackBuffer(Coord2u dims, uint32_t samples) = 0;
    // Where drawing, clearing and reading go. Tells the target's size.
    virtual EDdiResult SetTarget(const DdiCmdSetTarget& target, Coord2u& dims) = 0;
    // Rows count from the top.
    virtual void SetViewport(const TRect<uint32_t>& rect) = 0;
    virtual void Clear(const DdiCmdClear& clear) = 0;

    virtual EDdiResult CopyBackBuffer(uint32_t textureId) = 0;
    virtual EDdiResult ReadBack(const ImgView& dest) = 0;
    // False when the context is lost.
    virtual bool Present(const DrvPresent& present) = 0;
};
