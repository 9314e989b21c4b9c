// What stands in the place of Direct3D 9, which this system doesn't have: a software renderer in the shape
// that the driver calls. It has no fixed-function vertex processing, volume textures, strips, fans, clip
// planes or multisampling, and one vertex stream and one target. Devices may outlive this. One thread makes
// all calls.
//
//     std::unique_ptr<CDirect3d> d3d = D3dCreate(machine);
//     auto [device, result] = d3d->CreateDevice(0, D3D_CREATE_HARDWARE_VERTICES, {window, {1280, 720}});
#pragma once

#include "Platform/Direct3d/D3dDevice.h"
#include "Platform/Direct3d/D3dMachine.h"

// Adapters are counted from 0; asking about another is a mistake. All are of the type D3D_DEVICE_HARDWARE.
class CDirect3d {
public:
    explicit CDirect3d(CD3dMachine& machine) : m_machine(machine) {}

    uint32_t GetAdapterCount() const;
    const D3dIdentifier& GetIdentifier(uint32_t adapter) const;
    ED3dResult GetCaps(uint32_t adapter, D3dCaps& caps);
    ED3dResult GetDesktopMode(uint32_t adapter, D3dDisplayMode& mode);
    TArray<D3dDisplayMode> GetModes(uint32_t adapter, ED3dFormat format) const;

    // These answer D3D_OK or D3D_NOT_AVAILABLE.
    ED3dResult CheckTextureFormat(uint32_t adapter, ED3dUsage usage, ED3dFormat format) const;
    ED3dResult CheckDepthMatch(uint32_t adapter, ED3dFormat target, ED3dFormat depth) const;
    ED3dResult CheckMultisample(uint32_t adapter, uint32_t type, uint32_t& qualities) const;

    // `behavior` is of ED3dBehavior.
    TD3dMade<ID3dDevice> CreateDevice(uint32_t adapter, uint32_t behavior,
                                      const D3dPresentation& presentation);

private:
    CD3dMachine& m_machine;
};

// Null when the machine fails D3D_CALL_CREATE.
std::unique_ptr<CDirect3d> D3dCreate(CD3dMachine& machine);
