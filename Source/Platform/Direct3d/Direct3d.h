// A software renderer that replaces Direct3D 9, which this system doesn't have, with the functions that the
// driver calls. It has no fixed-function vertex processing, volume textures, strips, fans, clip planes or
// multisampling, and only one vertex stream and one render target. Devices may outlive this object. All calls
// come from one thread.
//
//     std::unique_ptr<CDirect3d> d3d = D3dCreate(machine);
//     auto [device, result] = d3d->CreateDevice(0, D3D_CREATE_HARDWARE_VERTICES, {window, {1280, 720}});
#pragma once

#include "Platform/Direct3d/D3dDevice.h"
#include "Platform/Direct3d/D3dMachine.h"

// Adapters are numbered from 0, and other numbers aren't allowed.
class CDirect3d {
public:
    explicit CDirect3d(CD3dMachine& machine) : m_machine(machine) {}

    uint32_t GetAdapterCount() const;
    const D3dIdentifier& GetIdentifier(uint32_t adapter) const;
    ED3dResult GetCaps(uint32_t adapter, D3dCaps& caps);
    ED3dResult GetDesktopMode(uint32_t adapter, D3dDisplayMode& mode);
    TArray<D3dDisplayMode> GetModes(uint32_t adapter, ED3dFormat format) const;

    // The Check functions return D3D_OK or D3D_NOT_AVAILABLE.
    ED3dResult CheckTextureFormat(uint32_t adapter, ED3dUsage usage, ED3dFormat format) const;
    ED3dResult CheckDepthMatch(uint32_t adapter, ED3dFormat target, ED3dFormat depth) const;
    ED3dResult CheckMultisample(uint32_t adapter, uint32_t type, uint32_t& qualities) const;

    // `behavior` has bits of ED3dBehavior.
    TD3dMade<ID3dDevice> CreateDevice(uint32_t adapter, uint32_t behavior,
                                      const D3dPresentation& presentation);

private:
    CD3dMachine& m_machine;
};

// Null if the machine fails D3D_CALL_CREATE.
std::unique_ptr<CDirect3d> D3dCreate(CD3dMachine& machine);
