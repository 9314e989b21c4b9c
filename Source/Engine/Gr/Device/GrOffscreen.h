// Draws into a texture in the middle of whatever else is being drawn, and leaves that as it was. What was
// drawn so far is sent first.
//
//     const CGrOffscreenScope offscreen(texture);
//     GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH);
//     GrDeviceRenderModels(models);
//
// Within the scope there is no clip plane, no debug view and, unless asked for, no haze. On the interactive
// thread.
#pragma once

#include "Engine/Gr/Device/GrDevice.h"

enum EGrOffscreenHaze { GR_OFFSCREEN_NO_HAZE, GR_OFFSCREEN_KEEP_HAZE };

class CGrOffscreenScope {
public:
    explicit CGrOffscreenScope(const HGrTexture& target, EGrOffscreenHaze haze = GR_OFFSCREEN_NO_HAZE);
    ~CGrOffscreenScope();
    CGrOffscreenScope(const CGrOffscreenScope&) = delete;
    CGrOffscreenScope& operator=(const CGrOffscreenScope&) = delete;

private:
    std::optional<CGrHazeScope> m_haze;
    HGrTexture m_target, m_depthTarget;
    bool m_usedDepth;
    RectF m_viewport;
    bool m_wasViewportInUse;
    TArray<Plane> m_clipPlanes;
    EGrDebug m_debugMode;
};
