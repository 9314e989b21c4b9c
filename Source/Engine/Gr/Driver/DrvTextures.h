// The driver's textures, as drawing binds them.
#pragma once

#include <cstdint>
#include <span>

class IDrvTextures {
public:
    // Binds them to the units from the first on, and makes those that are missing. DDI_INVALID_ID and
    // textures without storage read as black. `depth` is the smallest at which the material is drawn: distant
    // textures give up their detail first. Bit i of the answer is set when texture i is a cube map.
    virtual uint32_t Bind(std::span<const uint32_t> textureIds, float depth) = 0;
    // After a batch, so that any texture can become the target.
    virtual void UnbindAll() = 0;

protected:
    ~IDrvTextures() = default;
};
