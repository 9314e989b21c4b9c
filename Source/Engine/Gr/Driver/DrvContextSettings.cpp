// How a device's settings reach its window and what draws in it.

#include <algorithm>
#include <tuple>

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Driver/DrvContext.h"
#include "Engine/Gr/Img/ImgBlt.h"

namespace {

constexpr Coord2u CURSOR_DIMS = {32, 32};
constexpr uint32_t PLACEMENT_SETTINGS =
    DDI_SETTING_COLOR_BITS | DDI_SETTING_METRIC_1 | DDI_SETTING_DIALOG_BOX | DDI_SETTING_ALL_STATES |
    DDI_SETTING_WINDOW_POSITION | DDI_SETTING_REFRESH_RATE | DDI_SETTING_SIZE | DDI_SETTING_WINDOW_STYLE;

EWindowMode GetWindowMode(EGrMode mode, uint32_t style) {
    if (mode == GR_MODE_HIDDEN) return WINDOW_HIDDEN;
    if (mode == GR_MODE_FULLSCREEN) return WINDOW_FULL_SCREEN;
    return style == GR_WINDOW_WORK_AREA ? WINDOW_WORK_AREA
           : style == GR_WINDOW_MONITOR ? WINDOW_MONITOR
                                        : WINDOW_FRAMED;
}

}  // namespace

std::optional<uint32_t> CDrvContext::GetMetric(EGrMetric metric) const {
    return m_device.services.devices.GetMetric(m_device.deviceId, metric);
}

// What the driver did is no change that it would have to apply. It concerns the mode that the window is in,
// which isn't the wanted one as long as settings wait.
void CDrvContext::TellMetric(EGrMetric metric, uint32_t value) {
    if (m_mode < GR_MODES)
        m_device.services.devices.SetMetric(m_device.deviceId, m_mode, metric, value, false);
}

void CDrvContext::TellSize() {
    const Coord2u dims = GetWantedBackBuffer().dims;
    TellMetric(GR_METRIC_WIDTH, dims.x);
    TellMetric(GR_METRIC_HEIGHT, dims.y);
}

void CDrvContext::TellRefreshRate() {
    m_monitor = m_window->GetMonitor();
    const TArray<WindowMonitor> monitors = m_isOnScreen ? WindowGetMonitors() : TArray<WindowMonitor>();
    if (m_monitor < monitors.Count())
        TellMetric(GR_METRIC_DESKTOP_REFRESH_RATE, monitors[m_monitor].refreshRate);
}

void CDrvContext::TellCaps() {
    const DrvLimits& limits = m_device.limits;
    for (const EGrMode mode : {GR_MODE_FULLSCREEN, GR_MODE_HIDDEN, GR_MODE_WINDOWED}) {
        const auto tell = [&](EGrMetric metric, uint32_t value) {
            m_device.services.devices.SetMetric(m_device.deviceId, mode, metric, value, false);
        };
        tell(GR_METRIC_CAPS, (m_adapterCaps | limits.caps) & ~m_disabledCaps);
        tell(GR_METRIC_ADAPTER_DEVICE, limits.modelId);
        tell(GR_METRIC_ADAPTER_VENDOR, limits.vendorId);
        tell(GR_METRIC_ADAPTER_FAMILY_A, limits.familyLevels[0]);
        tell(GR_METRIC_ADAPTER_FAMILY_B, limits.familyLevels[1]);
        tell(GR_METRIC_VIDEO_MEMORY, m_videoMemory);
        tell(GR_METRIC_TEXTURE_MAX_CX, limits.textureSize);
        tell(GR_METRIC_TEXTURE_MAX_CY, limits.textureSize);
    }
}

EDdiResult CDrvContext::Run(const DdiCmdDisableCaps& command) {
    m_disabledCaps |= command.caps;
    if (command.caps & GR_CAPS_VERTEX_SHADER_1_1) m_disabledCaps |= GR_CAPS_VERTEX_SHADERS_USABLE;
    TellCaps();
    return DDI_RESULT_OK;
}

EDdiResult CDrvContext::Run(const DdiCmdApplySettings& command) {
    const uint32_t settings = command.settings | std::exchange(m_settingsAfterRestore, 0);
    if (settings & DDI_SETTING_TITLE)
        m_window->SetTitle(m_device.services.devices.GetTitle(m_device.deviceId));
    const EGrMode before = m_mode;
    const bool isSwitchingMode = std::exchange(m_isSwitchingMode, false);
    if (m_window->IsMinimized()) {
        // The window stays minimized, and the device as it is, until the player comes back.
        m_settingsAfterRestore = settings;
        if (!IsLost()) ApplyDrawingSettings(settings);
        return DDI_RESULT_OK;
    }
    if (settings & PLACEMENT_SETTINGS && !PlaceWindow(settings)) return DDI_RESULT_NOT_APPLIED;
    if (!UpdateBackBuffer() && !(isSwitchingMode && UndoModeSwitch(before)))
        return IsLost() ? DDI_RESULT_NOT_APPLIED : DDI_RESULT_OUT_OF_MEMORY;
    // Also when nothing was placed: the player may have given the window another size while it was minimized
    // or the device lost.
    TellSize();
    ApplyDrawingSettings(settings);
    return DDI_RESULT_OK;
}

// The device refuses the mode that the player's key asked for. Perhaps only the refresh rate is wrong.
bool CDrvContext::UndoModeSwitch(EGrMode before) {
    if (const uint32_t refreshRate = GetMetric(GR_METRIC_REFRESH_RATE, 0)) {
        TellMetric(GR_METRIC_REFRESH_RATE, 0);
        if (PlaceWindow(0) && UpdateBackBuffer()) return true;
        TellMetric(GR_METRIC_REFRESH_RATE, refreshRate);
    }
    if (before >= GR_MODES) return false;
    m_device.services.devices.SetMode(m_device.deviceId, before, false);
    return PlaceWindow(0) && UpdateBackBuffer();
}

bool CDrvContext::PlaceWindow(uint32_t settings) {
    EGrMode mode = m_device.services.devices.GetMode(m_device.deviceId);
    if (mode >= GR_MODES) return true;  // nobody wants to see anything yet
    if (mode == GR_MODE_WINDOWED && !m_device.limits.drawsInWindows)
        m_device.services.devices.SetMode(m_device.deviceId, mode = GR_MODE_FULLSCREEN, false);
    const uint32_t refreshRate = GetMetric(GR_METRIC_REFRESH_RATE, 0);
    const bool resetPosition = settings & DDI_SETTING_WINDOW_STYLE;
    bool isPlaced = TryPlacement(mode, refreshRate, resetPosition);
    if (!isPlaced && refreshRate) isPlaced = TryPlacement(mode, 0, resetPosition);
    if (!isPlaced) {
        // Back to where the player can see something.
        mode = m_mode < GR_MODES && m_mode != mode ? m_mode : GR_MODE_WINDOWED;
        m_device.services.devices.SetMode(m_device.deviceId, mode, false);
        isPlaced = TryPlacement(mode, 0, false);
    }
    if (!isPlaced) return false;
    m_mode = mode;
    m_window->Show();
    TellRefreshRate();
    const WindowPlacement placement = m_window->GetPlacement();
    if (mode == GR_MODE_WINDOWED) {
        TellMetric(GR_METRIC_WINDOW_X, static_cast<uint32_t>(placement.position.x));
        TellMetric(GR_METRIC_WINDOW_Y, static_cast<uint32_t>(placement.position.y));
    }
    if (mode == GR_MODE_FULLSCREEN)
        TellMetric(GR_METRIC_COLOR_BITS, GetMetric(GR_METRIC_COLOR_BITS, 32) < 24 ? 16 : 32);
    return true;
}

bool CDrvContext::TryPlacement(EGrMode mode, uint32_t refreshRate, bool resetPosition) {
    WindowPlacement placement = m_window->GetPlacement();
    placement.mode = GetWindowMode(mode, GetMetric(GR_METRIC_WINDOW_STYLE, GR_WINDOW_FRAMED));
    placement.size.x = GetMetric(GR_METRIC_WIDTH, placement.size.x);
    placement.size.y = GetMetric(GR_METRIC_HEIGHT, placement.size.y);
    if (mode == GR_MODE_WINDOWED) {
        const auto [x, y] = placement.position;
        placement.position.x = static_cast<int32_t>(GetMetric(GR_METRIC_WINDOW_X, static_cast<uint32_t>(x)));
        placement.position.y = static_cast<int32_t>(GetMetric(GR_METRIC_WINDOW_Y, static_cast<uint32_t>(y)));
    }
    placement.refreshRate = refreshRate;
    placement.resetPosition = resetPosition;
    const Result<void> result = m_window->SetPlacement(placement);
    if (!result) LogPrintf(LOG_ERROR, "%s", result.Error());
    return static_cast<bool>(result);
}

DrvBackBuffer CDrvContext::GetWantedBackBuffer() const {
    // A hidden window has no size, and a device without one draws at the size that it is told. So does full
    // screen: between it and the panel a window passes through other sizes than the display mode's.
    Coord2u dims = m_window->GetSize();
    if (!m_isOnScreen || m_mode != GR_MODE_WINDOWED || !dims.x || !dims.y)
        dims = {GetMetric(GR_METRIC_WIDTH, dims.x), GetMetric(GR_METRIC_HEIGHT, dims.y)};
    const uint32_t most = m_device.limits.textureSize;
    const std::optional<uint32_t> vsync = GetMetric(GR_METRIC_VSYNC);
    const bool isFullScreen = m_mode == GR_MODE_FULLSCREEN;
    return {.dims = {std::clamp(dims.x, 1u, most), std::clamp(dims.y, 1u, most)},
            .antialias = GetMetric(GR_METRIC_ANTIALIAS, 0),
            .waitsForScreen = vsync ? std::optional(*vsync != 0) : std::nullopt,
            .showsDialogs = GetMetric(GR_METRIC_DIALOG_BOX, 0) != 0,
            .isFullScreen = isFullScreen,
            .colorBits = isFullScreen ? GetMetric(GR_METRIC_COLOR_BITS, 0) : 0,
            .refreshRate = isFullScreen ? GetMetric(GR_METRIC_REFRESH_RATE, 0) : 0};
}

bool CDrvContext::UpdateBackBuffer() {
    const bool wasLost = IsLost();
    if (!m_gpu && !CreateGpu()) return false;
    const DrvBackBuffer wanted = GetWantedBackBuffer();
    const EDrvChange change = m_gpu->SetBackBuffer(wanted);
    if (change == DRV_CHANGE_FAILED) return false;
    if (!IsTargetTexture()) m_targetDims = wanted.dims;

    const bool isReset = std::exchange(m_isGpuReplaced, false) || change == DRV_CHANGE_RESET;
    if (!isReset && !wasLost) return true;
    m_device.limits = m_gpu->GetLimits();
    if (ApplyTarget(m_target) != DDI_RESULT_OK) ApplyTarget(BACK_BUFFER);
    ApplyDrawingSettings(DDI_SETTINGS_NEW_MODE);
    if (isReset) OnReset();
    return true;
}

void CDrvContext::ApplyDrawingSettings(uint32_t settings) {
    const auto getShaderSettings = [this] {
        return std::tuple(m_device.shaderDetail, m_device.hasBestFilter, m_device.blendsMips);
    };
    const auto before = getShaderSettings();
    m_device.shaderDetail = GetMetric(GR_METRIC_DETAIL, 3);
    m_device.hasBestFilter = GetMetric(GR_METRIC_TEXTURE_FILTER, 0) != 0;
    m_device.blendsMips = GetMetric(GR_METRIC_MIP_FILTER, 0) != 0 && m_device.limits.blendsMips;
    if (getShaderSettings() != before) m_draw->ExpireShaders();
    if (settings & DDI_SETTING_TEXTURE_DETAIL)
        m_gpu->GetTextures().SetDetail(GetMetric(GR_METRIC_TEXTURE_DETAIL, 0));
    if (settings & DDI_SETTING_ALL_STATES) {
        TellCaps();
        ApplyCursor();
    }
    if (!IsTargetTexture()) ApplyViewport();
}

// The window

EDdiResult CDrvContext::Run(const DdiCmdGetWindow& command) {
    *command.window = m_isOnScreen ? m_window.get() : nullptr;
    return DDI_RESULT_OK;
}

EDdiResult CDrvContext::Run(const DdiCmdSetCursor& command) {
    m_cursor = command;
    if (m_cursor.textureId == DDI_INVALID_ID)
        m_window->HideCursor();
    else
        ApplyCursor();
    return DDI_RESULT_OK;
}

void CDrvContext::ApplyCursor() {
    // Hidden, or the desktop's as long as nobody set one.
    if (m_cursor.textureId == DDI_INVALID_ID) return;
    const ImgConstView image = m_device.services.textures.GetImage(m_cursor.textureId);
    // The image is missing, damaged or not there yet.
    if (!image.levels || image.dims != CURSOR_DIMS) return m_window->SetDesktopCursor();
    WindowCursor cursor{.pixels = {},
                        .size = CURSOR_DIMS,
                        .hotSpot = {static_cast<uint32_t>(std::max(m_cursor.hotspot.x, 0)),
                                    static_cast<uint32_t>(std::max(m_cursor.hotspot.y, 0))}};
    cursor.pixels.SetCount(CURSOR_DIMS.x * CURSOR_DIMS.y);
    ImgBlt(ImgView(GR_FORMAT_ARGB8888, CURSOR_DIMS, reinterpret_cast<std::byte*>(cursor.pixels.data())),
           image.Sub(0, 1));
    // Cursors are cut out sharply.
    for (uint32_t& pixel : cursor.pixels) pixel = pixel >> 31 ? pixel | 0xFF000000 : 0;
    m_window->SetCursor(cursor);
}

void CDrvContext::OnWindowMoved(Coord2i position) {
    if (m_mode != GR_MODE_WINDOWED) return;
    TellMetric(GR_METRIC_WINDOW_X, static_cast<uint32_t>(position.x));
    TellMetric(GR_METRIC_WINDOW_Y, static_cast<uint32_t>(position.y));
    // The window isn't placed anew, since the player may still be holding it.
    if (m_window->GetMonitor() != m_monitor) TellRefreshRate();
}

void CDrvContext::OnWindowResized(Coord2u) {
    // What was set meanwhile comes first, and full screen has the size of its display mode.
    if (IsLost() || m_window->IsMinimized() || m_settingsAfterRestore || m_mode != GR_MODE_WINDOWED) return;
    m_gpu->MakeCurrent();
    if (!UpdateBackBuffer()) return;
    TellSize();
    if (!IsTargetTexture()) ApplyViewport();
}

void CDrvContext::OnWindowDisplayChanged() {
    if (m_mode != GR_MODE_WINDOWED) return TellRefreshRate();
    if (IsLost()) return;
    m_gpu->MakeCurrent();
    Run(DdiCmdApplySettings{DDI_SETTING_SIZE});
}

void CDrvContext::OnWindowWantsFullScreen(bool fullScreen) {
    if (m_mode == GR_MODE_WINDOWED) {
        const WindowPlacement placement = m_window->GetPlacement();
        TellMetric(GR_METRIC_WINDOW_X, static_cast<uint32_t>(placement.position.x));
        TellMetric(GR_METRIC_WINDOW_Y, static_cast<uint32_t>(placement.position.y));
        TellMetric(GR_METRIC_WIDTH, placement.size.x);
        TellMetric(GR_METRIC_HEIGHT, placement.size.y);
    }
    // The core applies it with the next frame.
    m_isSwitchingMode = true;
    m_device.services.devices.SetMode(m_device.deviceId, fullScreen ? GR_MODE_FULLSCREEN : GR_MODE_WINDOWED,
                                      true);
}
