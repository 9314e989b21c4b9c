// The OpenGL ES 3 driver. The program registers it at start-up:
//
//     static CGles3Driver s_driver;
//     DdiDriverRegister(GR_INTERFACE_GLES3, &s_driver);
#pragma once

#include "Engine/Gr/Driver/DrvDriver.h"

// The bytes that automatic settings go by. `toldBytes` is what the system says, or 0.
uint64_t Gles3GetVideoMemory(std::string_view renderer, uint64_t toldBytes);

class CGles3Driver final : public CDrvDriver {
public:
    std::optional<GrAdapterInfo> GetAdapter(uint32_t adapter) override;
    std::optional<GrDisplayMode> GetDisplayMode(uint32_t adapter, uint32_t index) override;

protected:
    std::unique_ptr<IDrvGpu> CreateGpu(const DrvDevice& device, IWindow* window) override;

private:
    std::optional<GrAdapterInfo> m_adapter;  // asked for once
};
