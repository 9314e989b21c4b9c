// For tests that every driver must pass.
#pragma once

#include "Engine/Gr/Dx9/Dx9Driver.h"
#include "Engine/Gr/Gles3/Gles3Driver.h"
#include "Platform/Direct3d/D3dMachine.h"
#include "Tests/Engine/Gr/Driver/DeviceTest.h"

inline CD3dMachine s_d3dMachine;

inline IDdiDriver& GetDriver(EGrInterface interface) {
    static CGles3Driver s_gles3;
    static CDx9Driver s_dx9(s_d3dMachine);
    return interface == GR_INTERFACE_DX9 ? static_cast<IDdiDriver&>(s_dx9) : s_gles3;
}

class Drivers : public MemoryDeviceTest, public testing::WithParamInterface<EGrInterface> {
protected:
    Drivers() { Create(GetParam(), GetDriver(GetParam())); }
    static bool IsDx9() { return GetParam() == GR_INTERFACE_DX9; }
};

#define INSTANTIATE_FOR_DRIVERS(Suite)                                  \
    INSTANTIATE_TEST_SUITE_P(                                           \
        , Suite, testing::Values(GR_INTERFACE_GLES3, GR_INTERFACE_DX9), \
        [](const auto& info) { return info.param == GR_INTERFACE_DX9 ? "Dx9" : "Gles3"; })
