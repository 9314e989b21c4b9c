// The GPU's copies of the core's textures.
#pragma once

#include <cstdint>
#include <optional>
#include <span>

#include "Engine/Gr/Ddi/DdiTexture.h"

// How many of its largest levels a texture leaves out when the setting (GR_METRIC_TEXTURE_DETAIL) says so
// many.
uint32_t DrvGetSkippedLevels(const DdiTextureInfo& info, uint32_t setting);
// About the video memory that it takes without those.
uint64_t DrvGetTextureBytes(const DdiTextureInfo& info, uint32_t skippedLevels);
// What a change to this rectangle of the first level touches in another one.
std::optional<TRect<uint32_t>> DrvGetLevelRect(const TRect<uint32_t>& rect, Coord2u dims, uint32_t level);

class IDrvTextures {
public:
    // Binds them to the units from the first on, and makes those that are missing. DDI_INVALID_ID and
    // textures without storage read as black. `depth` is the smallest at which the material is drawn. Bit i
    // of the answer is set when texture i is a cube map.
    virtual uint32_t Bind(std::span<const uint32_t> textureIds, float depth) = 0;
    // After a batch, so that any texture can become the target.
    virtual void UnbindAll() = 0;

    // Makes it now, so that drawing doesn't wait for it.
    virtual void Use(uint32_t textureId) = 0;
    // Part of the image has changed; the rectangle lies in the first level.
    virtual void Update(uint32_t textureId, const TRect<uint32_t>& rect) = 0;
    virtual void Destroy(uint32_t textureId) = 0;
    // How many of the largest levels to leave out (GR_METRIC_TEXTURE_DETAIL).
    virtual void SetDetail(uint32_t skippedLevels) = 0;

protected:
    ~IDrvTextures() = default;
};
