// The textures that a geometry names. Base textures serve all of its models; of those for the blit slots each
// model gets a copy, to paint in. Each is loaded when a material first needs it. On the interactive thread.
#pragma once

#include "Engine/Gr/Texture/GrTexture.h"
#include "Engine/Model/Format/ModelGeometry.h"

using ModelBlitTextures = std::array<HGrTexture, MODEL_NUM_TEX_BLITIDS>;

class CModelTextures {
public:
    // Borrows both.
    CModelTextures(const FilePath& name, const ModelGeometryData& data);

    // Loads what the materials need, and fills those of a model's empty slots that they use. `blitFlags` are
    // EGrTextureFlags for the textures of slots.
    void Load(ModelBlitTextures& slots, uint32_t blitFlags);
    // Whether all that were asked for have arrived.
    bool AreReady() const;

    // After Load, with these slots.
    const HGrTexture& Get(const ModelTextureRef& texture, const ModelBlitTextures& slots) const;
    // The file's own, with a colour for each level after the first.
    const HGrTexture& GetMipColored(const ModelTextureRef& texture);

    // Null where the geometry has none, or no model has needed it.
    const HGrTexture& GetBlitSource(uint32_t slot) const { return m_blitSources[slot]; }
    const HGrTexture& GetBlitMask(uint32_t slot) const { return m_blitMasks[slot]; }

private:
    void Load(const ModelTextureRef& texture, uint32_t flags, ModelBlitTextures& slots, uint32_t blitFlags);
    HGrTexture LoadFile(uint32_t pathIndex, bool isCube, uint32_t flags) const;

    const FilePath& m_name;
    const ModelGeometryData& m_data;
    TArray<HGrTexture> m_baseTexs, m_mipColored;  // one for each name
    ModelBlitTextures m_blitSources, m_blitMasks;
};

// White, with a line in the log, where the file is no DXT image with sides that are powers of two.
HGrTexture IModelTexLoadMipColored(const FilePath& path);
