// Everything that one device has in Direct3D. Shaders, declarations and the images of textures outlast a
// reset; buffers and render targets don't.
#pragma once

#include "Engine/Gr/Dx9/Dx9Buffers.h"
#include "Engine/Gr/Dx9/Dx9Pipeline.h"
#include "Engine/Gr/Dx9/Dx9Targets.h"

class CDx9Gpu final : public IDrvGpu {
public:
    CDx9Gpu(const DrvDevice& core, std::shared_ptr<Dx9Binding> binding, const Dx9Adapter& adapter,
            IWindow* window)
        : m_core(core), m_device(std::move(binding), adapter, window) {}

    IDrvBuffers& GetBuffers() override { return m_buffers; }
    IDrvTextures& GetTextures() override { return m_textures; }
    IDrvPipeline& GetPipeline() override { return m_pipeline; }
    DrvLimits GetLimits() override;

    bool IsLost() const override { return m_device.IsLost(); }
    bool HasDriverError() const override { return m_device.HasDriverError(); }
    void AskForReset() override;
    void MakeCurrent() override {}

    EDrvChange SetBackBuffer(const DrvBackBuffer& backBuffer) override;
    EDdiResult SetTarget(const DdiCmdSetTarget& target, Coord2u& dims) override {
        return m_targets.SetTarget(target, dims);
    }
    void SetViewport(const TRect<uint32_t>& rect) override { m_targets.SetViewport(rect); }
    void Clear(const DdiCmdClear& clear) override { m_targets.Clear(clear); }
    EDdiResult CopyBackBuffer(uint32_t textureId) override { return m_targets.CopyBackBuffer(textureId); }
    EDdiResult ReadBack(const ImgView& dest) override { return m_targets.ReadBack(dest); }
    bool Present(const DrvPresent& present) override;

private:
    const DrvDevice& m_core;
    CDx9Device m_device;  // goes last
    CDx9States m_states{m_device};
    CDx9Pipeline m_pipeline{m_device, m_states};
    CDx9Buffers m_buffers{m_device, m_states};
    CDx9Textures m_textures{m_core, m_device, m_states};
    CDx9Targets m_targets{m_device, m_textures};
    std::optional<DrvBackBuffer> m_backBuffer;  // that the device has; none when a reset is due
};
