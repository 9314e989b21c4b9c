// The Direct3D 9 driver. It draws what the OpenGL ES driver draws, so each checks the other. The program
// registers it at start-up:
//
//     static CDx9Driver s_driver;
//     DdiDriverRegister(GR_INTERFACE_DX9, &s_driver);
#pragma once

#include "Engine/Gr/Driver/DrvDriver.h"

class CD3dMachine;
struct Dx9Adapter;
struct Dx9Binding;

class CDx9Driver final : public CDrvDriver {
public:
    CDx9Driver();
    // A test's own, which outlives the driver.
    explicit CDx9Driver(CD3dMachine& machine) : m_machine(machine) {}

    std::optional<GrAdapterInfo> GetAdapter(uint32_t adapter) override;
    std::optional<GrDisplayMode> GetDisplayMode(uint32_t adapter, uint32_t index) override;

protected:
    std::unique_ptr<IDrvGpu> CreateGpu(const DrvDevice& device, IWindow* window) override;

private:
    // Loads Direct3D when it isn't there.
    const Dx9Adapter* FindAdapter(uint32_t adapter);

    CD3dMachine& m_machine;
    // Direct3D is loaded at the first question, and unloaded with the last device.
    std::shared_ptr<Dx9Binding> m_unclaimed;
    std::weak_ptr<Dx9Binding> m_binding;
};
