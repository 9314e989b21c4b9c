#include "Engine/Model/Recipe/ModelEffects.h"

#include <cstdlib>

#include "Base/File/File.h"
#include "Base/Os/Exe.h"
#include "Base/Os/Path.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Model/Format/ModelRecords.h"
#include "Engine/Model/Recipe/ModelBuiltIn.h"

namespace {

std::string GetArtRoot() {
    const char* const setting = std::getenv("ArtRoot");
    return PathFromString(setting && *setting ? setting : PathCombine(InGetUserDataPath(), "art"));
}

Result<HmetFile> ReadFile(const FilePath& path) {
    HmetFile file = TRY(HmetRead(TRY(FileRead(path))));
    if (path.IsArchive() && !file.usesFileIds) return Fail("an archive file names files on disk");
    return file;
}

}  // namespace

CModelEffects CModelEffects::Load(const FilePath& path) {
    CModelEffects effects;
    auto file = ReadFile(path);
    if (!file) {
        LogPrintf(LOG_ERROR, "ModelEffectsInitialize() failed on file '%s'", path.GetDisplayName());
        return effects;
    }
    effects.m_isLoaded = true;
    effects.m_file = std::move(*file);
    effects.m_artRoot = GetArtRoot();
    for (const FilePath& name : effects.m_file.textures)
        effects.m_textures.Add(GrTextureCreateFromFile(effects.Locate(name)));
    for (const uint32_t color : effects.m_file.colors)
        effects.m_colorTextures.Add(GrBuildColorTexture(color));
    return effects;
}

FilePath CModelEffects::Locate(const FilePath& name) const {
    return name.IsArchive() ? name : FilePath::FromDisk(PathFromString(name.GetDiskPath(), m_artRoot));
}

const HmetEffect* CModelEffects::Find(uint32_t key) const {
    const auto found = std::ranges::find(m_file.effects, key, &HmetEffect::key);
    return found == m_file.effects.end() ? nullptr : &*found;
}

void CModelEffects::MergeLayers(const HmetEffect& effect, uint32_t projectionSlot,
                                TArray<GrLayer>& layers) const {
    const auto slot = static_cast<int32_t>(effect.flags & HMET_EFFECT_PROJECTION ? projectionSlot : 0);
    for (const auto& [texture, op, flags, texArray] : effect.layers) {
        if (layers.Count() >= MDLEXP_MAX_MTL_SHADERS) break;
        // The core wants a texture even where a layer is only its argument.
        const HGrTexture handle = texture.type == HMET_TEXTURE_COLOR  ? m_colorTextures[texture.index]
                                  : texture.type == HMET_TEXTURE_FILE ? m_textures[texture.index]
                                                                      : ModelGetBuiltIn(MODEL_TEXTURE_WHITE);
        layers.Add({handle, op, flags, texArray, slot});
    }
}

const HmetReplacement* CModelEffects::FindEntry(const HmetEffect& effect, const FilePath& material,
                                                const FilePath& model) const {
    FilePath name = material.GetFileId();
    if (!m_file.usesFileIds) {
        if (material.IsArchive()) {
            LogPrintf(LOG_PERF, "unable to create effect key for model %s", model.GetDisplayName());
            return nullptr;
        }
        name = FilePath::FromDisk(PathMakeRelative(m_artRoot, material.GetDiskPath())).ToLower();
    }
    const size_t index = std::ranges::find(m_file.materials, name) - m_file.materials.begin();
    if (index < effect.replacements.Count() && !effect.replacements[index].material.IsEmpty())
        return &effect.replacements[index];
    if (m_file.usesFileIds)
        LogPrintf(LOG_PERF, "binary material 0x%x lacks effect entry for for 0x%x", name.GetFileId(),
                  effect.key);
    else
        LogPrintf(LOG_PERF, "binary material '%s' lacks effect entry for 0x%x", name.GetDiskPath(),
                  effect.key);
    return nullptr;
}

std::optional<ModelReplacement> CModelEffects::FindReplacement(uint32_t key, const FilePath& material,
                                                               std::span<const HGrTexture> textures,
                                                               const FilePath& model) const {
    const HmetEffect* const effect = Find(key);
    if (!effect) LogPrintf(LOG_ERROR, "no effect found for 0x%x", key);
    const HmetReplacement* const entry = effect ? FindEntry(*effect, material, model) : nullptr;
    if (!entry) return {};

    ModelReplacement replacement = {Locate(entry->material), {}, {}, entry->animatedConstants};
    for (const auto& [type, index] : entry->textures) {
        if (type == HMET_TEXTURE_FILE)
            replacement.textures.Add(m_textures[index]);
        else
            replacement.textures.Add(index < textures.size() ? textures[index]
                                                             : ModelGetBuiltIn(MODEL_TEXTURE_MISSING));
    }
    for (const auto& [name, value] : entry->constants)
        replacement.constants.Add({GrMaterialConstantGetId(name), value});
    return replacement;
}
