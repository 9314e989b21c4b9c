#include "Engine/Gr/Device/GrOffscreen.h"

#include "Engine/Gr/Device/GrDeviceObject.h"

CGrOffscreenScope::CGrOffscreenScope(const HGrTexture& target, EGrOffscreenHaze haze) {
    const CGrDevice& device = GrDeviceResolve({});
    m_target = device.target;
    m_depthTarget = device.depthTarget;
    m_usedDepth = device.usesDepth;
    m_viewport = device.viewport;
    m_wasViewportInUse = device.isViewportInUse;
    m_clipPlanes = device.clipPlanes;
    m_debugMode = device.debugMode;

    GrDeviceEndSubFrame();
    if (m_debugMode > GR_DEBUG_PERF) GrDeviceSetDebugMode(GR_DEBUG_NONE);
    GrDeviceSetRenderTarget(target);
    GrDeviceSetClipPlanes({});
    if (haze == GR_OFFSCREEN_KEEP_HAZE) return;
    m_haze.emplace();
    GrDeviceSetHaze(0, 0, 0);
    GrDeviceSetHazeRange(0, 0);
}

CGrOffscreenScope::~CGrOffscreenScope() {
    GrDeviceEndSubFrame();
    m_haze.reset();
    GrDeviceSetClipPlanes(m_clipPlanes);
    GrDeviceSetViewport(m_viewport);
    GrDeviceSetRenderTarget(m_target, m_usedDepth, m_depthTarget);
    if (m_target && m_wasViewportInUse) GrDeviceSetViewport(m_viewport);
    GrDeviceEndSubFrame();
    if (m_debugMode > GR_DEBUG_PERF) GrDeviceSetDebugMode(m_debugMode);
}
