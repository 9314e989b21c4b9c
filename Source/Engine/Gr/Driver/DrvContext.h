// One device of a driver: its window, its settings and its states, and the commands that concern them. What
// differs between the interfaces of the machine is in IDrvGpu.
#pragma once

#include <functional>

#include "Base/Os/FrameLimiter.h"
#include "Base/Os/Window/Window.h"
#include "Engine/Gr/Driver/DrvDraw.h"
#include "Engine/Gr/Driver/DrvGeosets.h"
#include "Engine/Gr/Driver/DrvGpu.h"

class CDrvContext final : private IWindowOwner {
public:
    // The window is null when the device draws in memory. Returns null when the interface doesn't work.
    using GpuFactory = std::function<std::unique_ptr<IDrvGpu>(const DrvDevice& device, IWindow* window)>;

    CDrvContext(uint32_t deviceId, const DdiServices& services, const GrAdapterInfo& adapter,
                GpuFactory createGpu);
    ~CDrvContext();

    EDdiResult Run(const DdiCmdCreateContext&);  // first; when it fails, the context is of no use
    EDdiResult Run(const DdiCmdDestroyContext&) { return DDI_RESULT_OK; }
    EDdiResult Run(const DdiCmdReset&);
    EDdiResult Run(const DdiCmdApplySettings& command);
    EDdiResult Run(const DdiCmdDisableCaps& command);
    EDdiResult Run(const DdiCmdSetViewport& command);
    EDdiResult Run(const DdiCmdSetClipPlanes& command);
    EDdiResult Run(const DdiCmdSetHaze& command);
    EDdiResult Run(const DdiCmdSetHazeRange& command);
    EDdiResult Run(const DdiCmdSetLight& command);
    EDdiResult Run(const DdiCmdClear& command);
    EDdiResult Run(const DdiCmdSetTarget& command);
    EDdiResult Run(const DdiCmdDrawBatch& command);
    EDdiResult Run(const DdiCmdPresent& command);
    EDdiResult Run(const DdiCmdBindShader& command);
    EDdiResult Run(const DdiCmdCopyBackBuffer& command);
    EDdiResult Run(const DdiCmdReadBack& command);
    EDdiResult Run(const DdiCmdGetWindow& command);
    EDdiResult Run(const DdiCmdSetCursor& command);
    EDdiResult Run(const DdiCmdDestroyObject& command);
    EDdiResult Run(const DdiCmdUseTextures& command);
    EDdiResult Run(const DdiCmdUpdateTexture& command);
    // The overlay with performance graphs is another driver's.
    EDdiResult Run(const DdiCmdPerfEnable&) { return DDI_RESULT_OK; }
    EDdiResult Run(const DdiCmdPerfDraw&) { return DDI_RESULT_OK; }

    // False when the interface's context was lost and can't be had again. Then nothing else may be called.
    bool MakeCurrent() {
        if (m_gpu) m_gpu->MakeCurrent();
        return m_gpu != nullptr;
    }

private:
    // Everything that goes with the interface's context.
    bool CreateGpu();
    EDdiResult ReplaceGpu();

    std::optional<uint32_t> GetMetric(EGrMetric metric) const;
    uint32_t GetMetric(EGrMetric metric, uint32_t otherwise) const {
        return GetMetric(metric).value_or(otherwise);
    }
    void TellMetric(EGrMetric metric, uint32_t value);
    void TellCaps();

    bool PlaceWindow(uint32_t settings);
    bool TryPlacement(EGrMode mode, uint32_t refreshRate, bool resetPosition);
    bool UpdateBackBuffer();
    void ApplyDrawingSettings(uint32_t settings);
    void ApplyViewport();
    void ApplyCursor();

    void OnWindowMoved(Coord2i position) override;
    void OnWindowResized(Coord2u size) override;
    void OnWindowDisplayChanged() override;
    void OnWindowWantsFullScreen(bool fullScreen) override;

    DrvDevice m_device;
    uint32_t m_caps;
    const uint32_t m_videoMemory;
    const GpuFactory m_createGpu;
    std::unique_ptr<IWindow> m_window;  // one that only remembers its place, where there is no screen
    bool m_isOnScreen = false;
    EGrMode m_mode = GR_MODES;  // that the window is in
    uint32_t m_settingsAfterRestore = 0;

    std::unique_ptr<IDrvGpu> m_gpu;
    std::unique_ptr<CDrvGeosets> m_geosets;
    std::unique_ptr<CDrvDraw> m_draw;

    Coord2u m_backBufferDims{};
    Coord2u m_targetDims{};
    bool m_isTargetTexture = false;
    RectF m_viewport{0, 0, 1, 1};
    DdiCmdSetCursor m_cursor{DDI_INVALID_ID, {}};
    FrameLimiter m_frameLimiter;
};
