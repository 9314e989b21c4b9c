// What a GPU interface does for one device, beside drawing. All of it goes with the interface's
// context. Some interfaces lose that, and get another one; others keep it, but can't draw until they are
// reset.
#pragma once

#include "Engine/Gr/Ddi/DdiDriver.h"
#include "Engine/Gr/Ddi/DdiPerf.h"
#include "Engine/Gr/Driver/DrvBufferPool.h"
#include "Engine/Gr/Driver/DrvDevice.h"
#include "Engine/Gr/Driver/DrvPipeline.h"
#include "Engine/Gr/Driver/DrvTextures.h"
#include "Engine/Gr/Img/ImgBlt.h"

struct DrvPresent {
    bool isShown;  // else the frame only ends
    bool waitsForScreen;
    float gamma;
};

struct DrvBackBuffer {
    Coord2u dims;
    uint32_t antialias;  // GR_METRIC_ANTIALIAS
    std::optional<bool> waitsForScreen;
    bool showsDialogs;
    bool isFullScreen;
    uint32_t colorBits, refreshRate;  // in full screen; 0: the desktop's

    // One: no smoothing.
    uint32_t GetSamples() const { return antialias < 4 ? antialias + 1 : 8; }
    bool operator==(const DrvBackBuffer&) const = default;
};

enum EDrvChange {
    DRV_CHANGE_FAILED,
    DRV_CHANGE_DONE,
    DRV_CHANGE_RESET,  // done, but render targets have lost their contents, and the back buffer is the target
};

// Bytes of the textures that a frame has used, and of what it was drawn into.
inline void DrvCountMemory(uint64_t textureBytes, uint64_t screenBytes) {
    GrPerfCounterAdd(GR_COUNTER_VIDMEM_RESOURCES, static_cast<uint32_t>(textureBytes));
    GrPerfCounterAdd(GR_COUNTER_VIDMEM_TOTAL, static_cast<uint32_t>(textureBytes + screenBytes));
}

// Hands a picture over. Its size may have changed since the receiver asked for it.
inline void DrvCopyPicture(const ImgView& dest, const ImgConstView& source) {
    const TRect<uint32_t> both = {0, 0, std::min(dest.dims.x, source.dims.x),
                                  std::min(dest.dims.y, source.dims.y)};
    ImgBlt(dest.Crop(both), source.Crop(both));
}

class IDrvGpu {
public:
    virtual ~IDrvGpu() = default;

    virtual IDrvBuffers& GetBuffers() = 0;
    virtual IDrvTextures& GetTextures() = 0;
    virtual IDrvPipeline& GetPipeline() = 0;
    // The limits may change with the back buffer.
    virtual DrvLimits GetLimits() = 0;

    // While the device is lost, only SetBackBuffer, which may end it, Present and the destroying of objects
    // are called.
    virtual bool IsLost() const { return false; }
    // The interface has failed within itself. That lasts until the next present.
    virtual bool HasDriverError() const { return false; }
    // The next SetBackBuffer is to start afresh, where that tidies the video memory.
    virtual void AskForReset() {}

    // Before anything else is called, since several devices may take turns.
    virtual void MakeCurrent() = 0;

    virtual EDrvChange SetBackBuffer(const DrvBackBuffer& backBuffer) = 0;
    // Where drawing, clearing and reading go. Tells the target's size. A failure changes nothing.
    virtual EDdiResult SetTarget(const DdiCmdSetTarget& target, Coord2u& dims) = 0;
    // Rows count from the top.
    virtual void SetViewport(const TRect<uint32_t>& rect) = 0;
    virtual void Clear(const DdiCmdClear& clear) = 0;

    virtual EDdiResult CopyBackBuffer(uint32_t textureId) = 0;
    virtual EDdiResult ReadBack(const ImgView& dest) = 0;
    // Counts the video memory that the frame has used. False when the context is gone.
    virtual bool Present(const DrvPresent& present) = 0;
};
