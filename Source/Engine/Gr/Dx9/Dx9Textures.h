// Textures in Direct3D. Each is made when it is first needed. Images go into the managed pool, which survives
// a reset; render targets are made anew after one.
#pragma once

#include "Engine/Gr/Dx9/Dx9States.h"
#include "Engine/Gr/Dx9/Dx9Texture.h"

class CDx9Textures final : public IDrvTextures {
public:
    CDx9Textures(const DrvDevice& core, CDx9Device& device, CDx9States& states)
        : m_core(core), m_device(device), m_states(states), m_budget(device.GetAdapter().videoMemory) {}

    uint32_t Bind(std::span<const uint32_t> textureIds, float depth) override;
    void UnbindAll() override { Bind({}, 0); }
    void Use(uint32_t textureId) override { Get(textureId); }
    void Update(uint32_t textureId, const TRect<uint32_t>& rect) override;
    void Destroy(uint32_t textureId) override;
    void SetDetail(uint32_t skippedLevels) override;

    // The texture counts as used in this frame, and stays where it is until it is destroyed.
    Dx9Texture& Get(uint32_t textureId);
    // Counts what the frame has used, and keeps the next one within the video memory.
    void EndFrame();

    // Before a reset, and after it. Then those that had no storage try again, too.
    void ReleaseTargets();
    void Restore();

private:
    void Create(Dx9Texture& texture, uint32_t textureId);
    void CreateTarget(Dx9Texture& texture, std::optional<EGrFormat> format);
    void CreatePlaceholder(Dx9Texture& texture);
    void Upload(const Dx9Texture& texture, uint32_t textureId);

    const DrvDevice& m_core;
    CDx9Device& m_device;
    CDx9States& m_states;
    CDx9TextureBudget m_budget;

    TArray<std::unique_ptr<Dx9Texture>> m_textures;  // by id
    TArray<Dx9Texture*> m_used;                      // in this frame
    uint32_t m_frame = 1;
    uint32_t m_boundCount = 0;
    uint32_t m_detail = 0;  // GR_METRIC_TEXTURE_DETAIL
};
