// A model-effects file with its textures: what an effect key does to a material. The model module keeps one
// for models from the archive and one for those on disk. On the interactive thread.
//
//     s_effects = CModelEffects::Load(0x325AF);
//     const auto replacement = s_effects.FindReplacement(key, materialFile, ownTextures, modelFile);
#pragma once

#include "Engine/Gr/Material/GrMaterial.h"
#include "Engine/Model/Hmet/Hmet.h"

// The keys of the variants that every model has; effects with these ids are the same thing.
constexpr uint32_t MODEL_EFFECT_KEY_FADE = 1;
constexpr uint32_t MODEL_EFFECT_KEY_ALPHA_PASS = 2;

struct ModelEffectConstant {
    uint32_t id;  // see GrMaterialConstantGetId
    Coord4f value;
};
struct ModelReplacement {
    FilePath material;
    TArray<HGrTexture> textures;
    TArray<ModelEffectConstant> constants;
    TArray<uint32_t> animatedConstants;  // counted from the replaced material's first; may be too large
};

class CModelEffects {
public:
    // Empty, with a line in the log, when the file can't be read.
    static CModelEffects Load(const FilePath& path);

    bool IsLoaded() const { return m_isLoaded; }
    // Null when there is no such key.
    const HmetEffect* Find(uint32_t key) const;

    // Appends as many of the effect's layers as a material has room for. Projected ones take that slot.
    void MergeLayers(const HmetEffect& effect, uint32_t projectionSlot, TArray<GrLayer>& layers) const;

    // For a binary material, by the full path of its file and with its textures. Nothing, with a line in the
    // log, when the table doesn't say: the fallback material is drawn then. `model` is only for that line.
    std::optional<ModelReplacement> FindReplacement(uint32_t key, const FilePath& material,
                                                    std::span<const HGrTexture> textures,
                                                    const FilePath& model) const;

private:
    FilePath Locate(const FilePath& name) const;
    const HmetReplacement* FindEntry(const HmetEffect& effect, const FilePath& material,
                                     const FilePath& model) const;

    bool m_isLoaded = false;
    HmetFile m_file;
    std::string m_artRoot;
    TArray<HGrTexture> m_textures, m_colorTextures;
};
