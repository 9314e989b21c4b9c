#include "Engine/Gr/Dx9/Dx9Driver.h"

#include "Engine/Gr/Dx9/Dx9Gpu.h"

// Never destroyed, because a device may go after everything else.
static CD3dMachine& GetThisMachine() {
    static auto& machine = *new CD3dMachine;
    return machine;
}

CDx9Driver::CDx9Driver() : m_machine(GetThisMachine()) {}

const Dx9Adapter* CDx9Driver::FindAdapter(uint32_t adapter) {
    if (m_binding.expired()) m_binding = m_unclaimed = Dx9Load(m_machine);
    const std::shared_ptr<Dx9Binding> binding = m_binding.lock();
    return binding && adapter < binding->adapters.Count() ? &binding->adapters[adapter] : nullptr;
}

std::optional<GrAdapterInfo> CDx9Driver::GetAdapter(uint32_t adapter) {
    const Dx9Adapter* found = FindAdapter(adapter);
    if (!found) return {};
    const bool isSoftware = !found->identifier.vendorId;
    return GrAdapterInfo{found->identifier.description, found->caps,
                         isSoftware ? DRV_SOFTWARE_VIDEO_MEMORY : found->videoMemory};
}

std::optional<GrDisplayMode> CDx9Driver::GetDisplayMode(uint32_t adapter, uint32_t index) {
    const Dx9Adapter* found = FindAdapter(adapter);
    if (!found) return {};
    const TArray<D3dDisplayMode> modes = m_binding.lock()->d3d->GetModes(found->ordinal, D3D_FORMAT_X8R8G8B8);
    if (index >= modes.Count()) return {};
    return GrDisplayMode{modes[index].size, Dx9IsTrueColor(modes[index].format) ? 24u : 16u,
                         modes[index].refreshRate};
}

std::unique_ptr<IDrvGpu> CDx9Driver::CreateGpu(const DrvDevice& device, IWindow* window) {
    const Dx9Adapter* adapter = FindAdapter(device.adapter);
    if (!adapter) return nullptr;
    auto gpu = std::make_unique<CDx9Gpu>(device, m_binding.lock(), *adapter, window);
    m_unclaimed.reset();
    return gpu;
}
