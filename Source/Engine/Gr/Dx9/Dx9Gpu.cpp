#include "Engine/Gr/Dx9/Dx9Gpu.h"

DrvLimits CDx9Gpu::GetLimits() {
    DrvLimits limits = m_device.GetAdapter().limits;
    limits.caps = m_device.GetFormats().GetCaps();
    if (m_device.IsMade() && m_device.HasStencil()) limits.caps |= GR_CAPS_STENCIL;
    return limits;
}

void CDx9Gpu::AskForReset() {
    if (!m_device.GetAdapter().Has(COMPAT_NO_TIDYING_RESET)) m_backBuffer.reset();
}

EDrvChange CDx9Gpu::SetBackBuffer(const DrvBackBuffer& backBuffer) {
    if (!m_device.IsLost() && backBuffer == m_backBuffer) return DRV_CHANGE_DONE;
    if (!m_device.CanReset()) return DRV_CHANGE_FAILED;

    const bool isFirst = !m_device.IsMade();
    m_core.releaseBuffers();
    m_targets.Release();
    m_textures.ReleaseTargets();
    if (!m_device.Reset(backBuffer)) return DRV_CHANGE_FAILED;
    m_backBuffer = backBuffer;
    m_states.Reset();
    m_targets.Restore();
    m_textures.Restore();
    return isFirst ? DRV_CHANGE_DONE : DRV_CHANGE_RESET;
}

bool CDx9Gpu::Present(const DrvPresent& present) {
    m_device.Present(present);
    m_textures.EndFrame();
    return true;
}
