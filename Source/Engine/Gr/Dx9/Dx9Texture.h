// One texture in Direct3D, and how the textures of a frame are kept within the video memory.
#pragma once

#include <limits>

#include "Engine/Gr/Driver/DrvTextures.h"
#include "Platform/Direct3d/D3dResources.h"

struct Dx9Texture {
    std::shared_ptr<ID3dTexture> object;  // null: it has no storage
    DdiTextureInfo info{};                // with the format and the levels that it is kept in
    uint32_t leftOutLevels = 0;           // of the core's image, by the player's setting
    uint32_t skippedLevels = 0;           // of its own, for lack of video memory
    uint32_t lastFrame = 0;               // that used it
    float nearestUse = std::numeric_limits<float>::infinity();  // in that frame

    bool IsRenderTarget() const { return info.flags & DDI_TEXTURE_RENDER_TARGET; }
    uint64_t GetBytes() const { return DrvGetTextureBytes(info, skippedLevels); }
    void SetDetail(uint32_t skipped) {
        if (object && skipped != skippedLevels) object->SetDetail(skippedLevels = skipped);
    }
};

// Far textures lose their largest levels first, a few in each frame. They regain them slowly, and only long
// after the last loss, so that detail doesn't come and go.
class CDx9TextureBudget {
public:
    explicit CDx9TextureBudget(uint64_t bytes) : m_bytes(bytes) {}

    // Once for each frame, with the textures that it has used, which change their order. `totalBytes` are
    // theirs and the screen's.
    void Keep(std::span<Dx9Texture*> used, uint64_t screenBytes, uint64_t totalBytes);

private:
    void Reduce(std::span<Dx9Texture*> used, uint64_t totalBytes) const;
    void Restore(std::span<Dx9Texture*> used, uint64_t totalBytes) const;

    const uint64_t m_bytes;
    uint32_t m_framesWithin = 0;
};
