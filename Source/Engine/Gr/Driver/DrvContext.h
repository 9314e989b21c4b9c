// One device of a driver: its window, its settings and its states, and the commands that concern them. What
// differs between the interfaces of the machine is in IDrvGpu.
//
// A device can be lost. Then states are still remembered, but nothing is drawn, and the end of each frame
// tries to get it back.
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

    // DdiCmdCreateContext comes first; when it fails, the context is of no use.
    EDdiResult Execute(const DdiCommand& command);

private:
    EDdiResult Run(const DdiCmdCreateContext& command);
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

    bool IsLost() const { return !m_gpu || m_gpu->IsLost(); }
    bool IsTargetTexture() const { return m_target.textureId != DDI_INVALID_ID; }

    // Everything that goes with the interface's context.
    bool CreateGpu();
    void DestroyGpu();
    void OnReset();
    EDdiResult ApplyTarget(const DdiCmdSetTarget& target);

    std::optional<uint32_t> GetMetric(EGrMetric metric) const;
    uint32_t GetMetric(EGrMetric metric, uint32_t otherwise) const {
        return GetMetric(metric).value_or(otherwise);
    }
    void TellMetric(EGrMetric metric, uint32_t value);
    void TellSize();
    void TellRefreshRate();
    void TellCaps();

    bool PlaceWindow(uint32_t settings);
    bool TryPlacement(EGrMode mode, uint32_t refreshRate, bool resetPosition);
    bool UndoModeSwitch(EGrMode before);
    DrvBackBuffer GetWantedBackBuffer() const;
    // Also gets a lost device back.
    bool UpdateBackBuffer();
    void ApplyDrawingSettings(uint32_t settings);
    void ApplyViewport();
    void ApplyCursor();

    void OnWindowMoved(Coord2i position) override;
    void OnWindowResized(Coord2u size) override;
    void OnWindowDisplayChanged() override;
    void OnWindowWantsFullScreen(bool fullScreen) override;

    static constexpr DdiCmdSetTarget BACK_BUFFER = {DDI_INVALID_ID, DDI_INVALID_ID, true};

    DrvDevice m_device;
    const uint32_t m_adapterCaps;
    uint32_t m_disabledCaps = 0;
    const uint32_t m_videoMemory;
    const GpuFactory m_createGpu;
    std::unique_ptr<IWindow> m_window;  // one that only remembers its place, where there is no screen
    bool m_isOnScreen = false;
    uint32_t m_monitor = 0;     // whose refresh rate was told
    EGrMode m_mode = GR_MODES;  // that the window is in
    uint32_t m_settingsAfterRestore = 0;
    bool m_isSwitchingMode = false;  // by the player's key

    std::unique_ptr<IDrvGpu> m_gpu;  // null when its context is gone
    std::unique_ptr<CDrvGeosets> m_geosets;
    std::unique_ptr<CDrvDraw> m_draw;
    bool m_isGpuReplaced = false;  // and the core hasn't been told
    bool m_isInBatch = false;

    Coord2u m_targetDims{};
    DdiCmdSetTarget m_target = BACK_BUFFER;
    RectF m_viewport{0, 0, 1, 1};
    DdiCmdSetCursor m_cursor{DDI_INVALID_ID, {}};
    FrameLimiter m_frameLimiter;
};
