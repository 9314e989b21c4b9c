#include "Platform/Direct3d/Direct3d.h"

#include "Base/Os/Window/Window.h"
#include "Platform/Direct3d/D3dFormat.h"
#include "Platform/Direct3d/D3dSoftDevice.h"

namespace {

constexpr D3dDisplayMode NO_DESKTOP = {{1024, 768}};

ED3dResult Answer(bool isAvailable) { return isAvailable ? D3D_OK : D3D_NOT_AVAILABLE; }

}  // namespace

bool D3dAdapterServes(const D3dAdapter& adapter, ED3dFormat format, ED3dUsage usage) {
    return D3dFormatServes(format, usage) && !adapter.refusedFormats[format] &&
           (usage == D3D_USAGE_PLAIN || !adapter.refusedTargets[format]);
}

uint32_t D3dAdapterGetQualities(const D3dAdapter& adapter, uint32_t type) {
    if (type == D3D_MULTISAMPLE_NONMASKABLE) return adapter.nonmaskableQualities;
    return type == D3D_MULTISAMPLE_NONE || (type < 32 && adapter.sampleCounts >> type & 1);
}

D3dDisplayMode D3dAdapterGetDesktopMode(const D3dAdapter& adapter) {
    if (!adapter.modes.IsEmpty()) return adapter.modes[0];
    const TArray<WindowMonitor> monitors = WindowGetMonitors();
    if (monitors.IsEmpty()) return NO_DESKTOP;
    const RectI& area = monitors[0].area;
    return {{static_cast<uint32_t>(area.Width()), static_cast<uint32_t>(area.Height())},
            monitors[0].refreshRate};
}

uint32_t CDirect3d::GetAdapterCount() const { return static_cast<uint32_t>(m_machine.adapters.Count()); }

const D3dIdentifier& CDirect3d::GetIdentifier(uint32_t adapter) const {
    return m_machine.adapters[adapter].identifier;
}

ED3dResult CDirect3d::GetCaps(uint32_t adapter, D3dCaps& caps) {
    D3D_TRY(m_machine.Enter({D3D_CALL_GET_CAPS, {adapter}}));
    caps = m_machine.adapters[adapter].caps;
    return D3D_OK;
}

ED3dResult CDirect3d::GetDesktopMode(uint32_t adapter, D3dDisplayMode& mode) {
    D3D_TRY(m_machine.Enter({D3D_CALL_GET_DESKTOP_MODE, {adapter}}));
    mode = D3dAdapterGetDesktopMode(m_machine.adapters[adapter]);
    return D3D_OK;
}

TArray<D3dDisplayMode> CDirect3d::GetModes(uint32_t adapter, ED3dFormat format) const {
    TArray<D3dDisplayMode> modes = m_machine.adapters[adapter].modes;
    if (modes.IsEmpty())
        for (const WindowDisplayMode& mode : WindowGetDisplayModes(0))
            modes.Add(
                {mode.size, mode.refreshRate, mode.colorBits > 16 ? D3D_FORMAT_X8R8G8B8 : D3D_FORMAT_R5G6B5});
    modes.RemoveIf([format](const D3dDisplayMode& mode) { return mode.format != format; });
    return modes;
}

ED3dResult CDirect3d::CheckTextureFormat(uint32_t adapter, ED3dUsage usage, ED3dFormat format) const {
    return Answer(D3dAdapterServes(m_machine.adapters[adapter], format, usage) &&
                  (usage != D3D_USAGE_DEPTH_STENCIL || format == D3D_FORMAT_INTZ));
}

ED3dResult CDirect3d::CheckDepthMatch(uint32_t adapter, ED3dFormat target, ED3dFormat depth) const {
    return Answer(D3dAdapterServes(m_machine.adapters[adapter], target, D3D_USAGE_RENDER_TARGET) &&
                  D3dAdapterServes(m_machine.adapters[adapter], depth, D3D_USAGE_DEPTH_STENCIL));
}

ED3dResult CDirect3d::CheckMultisample(uint32_t adapter, uint32_t type, uint32_t& qualities) const {
    qualities = D3dAdapterGetQualities(m_machine.adapters[adapter], type);
    return Answer(qualities);
}

TD3dMade<ID3dDevice> CDirect3d::CreateDevice(uint32_t adapter, uint32_t behavior,
                                             const D3dPresentation& presentation) {
    D3D_TRY(m_machine.Enter({D3D_CALL_CREATE_DEVICE,
                             {presentation.size.x, presentation.size.y, presentation.depthFormat,
                              presentation.multisample.type, behavior}}));
    if (behavior & D3D_CREATE_HARDWARE_VERTICES && !m_machine.adapters[adapter].caps.hasHardwareTransform)
        return D3D_INVALID_CALL;
    const auto device = std::make_shared<CD3dSoftDevice>(m_machine, adapter, behavior);
    D3D_TRY(device->Start(presentation));
    return std::shared_ptr<ID3dDevice>(device);
}

std::unique_ptr<CDirect3d> D3dCreate(CD3dMachine& machine) {
    return machine.Enter({D3D_CALL_CREATE}) == D3D_OK ? std::make_unique<CDirect3d>(machine) : nullptr;
}
