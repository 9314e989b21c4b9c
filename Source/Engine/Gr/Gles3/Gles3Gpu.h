// Everything that one device has in its OpenGL ES context.
#pragma once

#include "Engine/Gr/Driver/DrvGpu.h"
#include "Engine/Gr/Gles3/Gles3Buffers.h"
#include "Engine/Gr/Gles3/Gles3Context.h"
#include "Engine/Gr/Gles3/Gles3Pipeline.h"
#include "Engine/Gr/Gles3/Gles3Presenter.h"
#include "Engine/Gr/Gles3/Gles3Targets.h"

bool Gles3IsSoftware(std::string_view renderer);
// The current context's limit; 1 when it has no anisotropic filter, or draws in software.
uint32_t Gles3GetMaxAnisotropy();
// False when the context has no error to report. Waits for the context's thread.
bool Gles3LogError();

class CGles3Gpu : public IDrvGpu {
public:
    CGles3Gpu(const DrvDevice& device, std::unique_ptr<CGles3Context> context)
        : m_context(std::move(context)), m_textures(device), m_targets(m_textures) {}
    ~CGles3Gpu() override;

    IDrvBuffers& GetBuffers() override { return m_buffers; }
    IDrvTextures& GetTextures() override { return m_textures; }
    IDrvPipeline& GetPipeline() override { return m_pipeline; }
    DrvLimits GetLimits() override;

    void MakeCurrent() override { m_context->MakeCurrent(); }
    EDrvChange SetBackBuffer(const DrvBackBuffer& backBuffer) override;
    EDdiResult SetTarget(const DdiCmdSetTarget& target, Coord2u& dims) override;
    void SetViewport(const TRect<uint32_t>& rect) override;
    void Clear(const DdiCmdClear& clear) override;
    EDdiResult CopyBackBuffer(uint32_t textureId) override { return m_targets.CopyBackBuffer(textureId); }
    EDdiResult ReadBack(const ImgView& dest) override;
    bool Present(const DrvPresent& present) override;

private:
    void ApplyViewport() const;

    std::unique_ptr<CGles3Context> m_context;  // goes last
    CGles3Pipeline m_pipeline;
    CGles3Buffers m_buffers;
    CGles3Textures m_textures;
    CGles3Targets m_targets;
    CGles3Presenter m_presenter;
    TRect<uint32_t> m_viewport{};
    uint32_t m_frame = 0;
};
