#include "Engine/Gr/Dx9/Dx9Device.h"

#include <cmath>

#include "Base/Os/Crash.h"
#include "Base/Rtl/Log.h"

bool CDx9Device::Note(ED3dResult result) {
    if (result == D3D_DEVICE_LOST || result == D3D_DEVICE_NOT_RESET) m_isLost = true;
    if (result == D3D_DRIVER_ERROR) m_hasDriverError = true;
    return result == D3D_OK;
}

bool CDx9Device::Check(ED3dResult result) {
    if (Note(result)) return true;
    if (IsWorking()) LogPrintf(LOG_ERROR, "!FAILED(result), result = 0x%x", result);
    ASSERT(!IsWorking());
    return false;
}

bool CDx9Device::CanReset() {
    if (!m_device) return true;
    const ED3dResult result = m_device->TestCooperativeLevel();
    Note(result);
    return result != D3D_DEVICE_LOST;
}

D3dPresentation CDx9Device::MakePresentation(const DrvBackBuffer& backBuffer) const {
    D3dDisplayMode desktop;
    if (m_binding->d3d->GetDesktopMode(m_adapter.ordinal, desktop) != D3D_OK) desktop = {};
    ED3dFormat format = desktop.format;
    if (backBuffer.isFullScreen) {
        const bool isTrueColor = backBuffer.colorBits ? backBuffer.colorBits > 16 : Dx9IsTrueColor(format);
        format = isTrueColor ? D3D_FORMAT_X8R8G8B8 : D3D_FORMAT_R5G6B5;
    }
    const bool wantsStencil = backBuffer.isFullScreen || !m_adapter.Has(COMPAT_NO_WINDOWED_STENCIL);
    // A back buffer that can be locked has one sample.
    const size_t level = backBuffer.showsDialogs
                             ? 0
                             : std::min<size_t>(backBuffer.antialias, m_adapter.multisamples.size() - 1);
    return {.window = m_window,
            .size = backBuffer.dims,
            .format = format,
            .depthFormat = wantsStencil ? D3D_FORMAT_D24S8 : D3D_FORMAT_D16,
            .multisample = m_adapter.multisamples[level],
            .isWindowed = !backBuffer.isFullScreen,
            .isLockable = backBuffer.showsDialogs,
            .refreshRate = backBuffer.refreshRate,
            .interval = !backBuffer.waitsForScreen   ? D3D_INTERVAL_DEFAULT
                        : *backBuffer.waitsForScreen ? D3D_INTERVAL_ONE
                                                     : D3D_INTERVAL_IMMEDIATE};
}

ED3dResult CDx9Device::Create(const D3dPresentation& presentation) {
    const bool canTransform = m_adapter.caps & GR_CAPS_VERTEX_SHADER_1_1 &&
                              !m_adapter.Has(COMPAT_DISABLE_HARDWARE_VERTEX_PROCESSING);
    const uint32_t best = canTransform ? D3D_CREATE_HARDWARE_VERTICES : D3D_CREATE_SOFTWARE_VERTICES;
    ED3dResult result = D3D_OK;
    for (const uint32_t behavior : {best | D3D_CREATE_PURE, best, uint32_t{D3D_CREATE_SOFTWARE_VERTICES}}) {
        auto made = m_binding->d3d->CreateDevice(m_adapter.ordinal, behavior, presentation);
        m_device = std::move(made.object);
        m_hasSoftwareVertices = behavior & D3D_CREATE_SOFTWARE_VERTICES;
        result = made.result;
        if (m_device || result == D3D_DEVICE_LOST) break;
    }
    if (m_device) EdPrintSection("DirectX Device Info", Dx9Describe(m_adapter));
    return result;
}

bool CDx9Device::Reset(const DrvBackBuffer& backBuffer) {
    EndScene();
    D3dPresentation presentation = MakePresentation(backBuffer);
    const auto attempt = [&] { return m_device ? m_device->Reset(presentation) : Create(presentation); };
    ED3dResult result = attempt();
    // A loss says nothing against the stencil.
    if (result != D3D_OK && result != D3D_DEVICE_LOST && presentation.depthFormat != D3D_FORMAT_D16) {
        presentation.depthFormat = D3D_FORMAT_D16;
        result = attempt();
    }
    m_isLost = result != D3D_OK;
    if (m_isLost) {
        LogPrintfThrottled(LOG_DEBUG, "No Direct3D device of %u x %u: 0x%x", presentation.size.x,
                           presentation.size.y, result);
        return false;
    }

    m_presentation = presentation;
    if (backBuffer.isFullScreen) m_device->SetDialogBoxMode(backBuffer.showsDialogs);
    m_displayMode = m_device->GetDisplayMode();
    m_formats = CDx9Formats(*m_binding->d3d, m_adapter, m_displayMode.format, presentation.depthFormat);
    m_gamma.reset();
    return true;
}

void CDx9Device::EndScene() {
    if (std::exchange(m_isInScene, false)) Note(m_device->EndScene());
}

void CDx9Device::Present(const DrvPresent& present) {
    EndScene();
    m_hasDriverError = false;
    if (m_isLost) return;
    if (m_adapter.caps & GR_CAPS_GAMMA && present.gamma != m_gamma) SetGamma(present.gamma);
    // A device that shows nothing can be lost as well.
    Note(present.isShown ? m_device->Present() : m_device->TestCooperativeLevel());
}

void CDx9Device::SetGamma(float gamma) {
    m_gamma = gamma;
    D3dGammaRamp ramp;
    for (size_t i = 0; i < ramp.red.size(); ++i)
        ramp.red[i] = static_cast<uint16_t>(std::pow(static_cast<double>(i) / 255, 1.0 / gamma) * 0xFFFF);
    ramp.green = ramp.blue = ramp.red;
    // Drivers skip a ramp that they think they have, although another program may have changed the screen's.
    if (ramp == m_device->GetGammaRamp()) ramp.green.back() = ramp.blue.back() = ramp.red.back() ^= 1;
    m_device->SetGammaRamp(ramp);
}

uint64_t CDx9Device::GetScreenBytes() const {
    const uint64_t pixels = uint64_t{m_displayMode.size.x} * m_displayMode.size.y;
    return pixels * (Dx9IsTrueColor(m_displayMode.format) ? 4 : 2) +
           Dx9GetSurfaceBytes(m_presentation.size, m_presentation.format);
}
