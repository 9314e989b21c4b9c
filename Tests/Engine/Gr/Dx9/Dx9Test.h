// A device of the Direct3D driver on a machine that the test makes as poor or as faulty as it likes.
#pragma once

#include "Engine/Gr/Dx9/Dx9Driver.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Platform/Direct3d/D3dMachine.h"
#include "Tests/Engine/Gr/Driver/DeviceTest.h"

class Dx9Test : public MemoryDeviceTest {
protected:
    Dx9Test() {
        m_machine.threads = 1;
        m_machine.records = true;
        m_adapter.modes = {{{640, 480}, 60}};
    }
    ~Dx9Test() override {
        m_models.clear();
        m_device.Close();
        DdiDriverRegister(GR_INTERFACE_DX9, nullptr);
        EXPECT_EQ(m_machine.GetUsedVideoMemory(), 0u);
    }

    // Once the machine is as the test wants it.
    bool Start() {
        m_models.clear();
        m_device.Close();
        Create(GR_INTERFACE_DX9, m_driver);
        return GrDeviceValidate();
    }
    // The calls of one kind since the last question.
    TArray<D3dCall> TakeCalls(ED3dCall kind) {
        TArray<D3dCall> calls = std::exchange(m_machine.calls, {});
        calls.RemoveIf([kind](const D3dCall& call) { return call.call != kind; });
        return calls;
    }
    bool TakeLog(std::string_view text) { return std::exchange(m_log, {}).find(text) != std::string::npos; }

    static HGrMaterial Plain(uint32_t color) {
        return GrMaterialCreate({{.texture = GrBuildColorTexture(color)}}, GR_MATERIAL_INTERFACE);
    }
    // What a blue screen shows when the material is drawn over it.
    uint32_t Show(const HGrMaterial& material) {
        GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLUE);
        DrawRect({0, 0, 8, 4}, material);
        const uint32_t pixel = Pixel(ReadBack(), 4, 2);
        EndFrame();
        return pixel;
    }
    void EndFrame() {
        GrDeviceEndFrame();
        m_models.clear();
    }

    CD3dMachine m_machine;
    D3dAdapter& m_adapter = m_machine.adapters[0];
    CDx9Driver m_driver{m_machine};
};
