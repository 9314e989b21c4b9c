#include "Base/Rtl/Log.h"
#include "Engine/Model/Data/ModelCache.h"
#include "Engine/Model/Data/ModelFile.h"
#include "Engine/Model/Model.h"

namespace {

bool CanBeClustered(const ModelGeometryData& geometry) {
    if (geometry.geosets.Count() != 1 || geometry.materials.Count() != 1 || geometry.textureNames.IsEmpty())
        return false;
    if (geometry.geosets[0].groups.boneCounts.Count() > 1) return false;  // it would need its bones
    const ModelMaterial& material = geometry.materials[0];
    const auto isOwn = [](const ModelTextureRef& texture) { return texture.blitSlot != MODEL_BLIT_NONE; };
    if (material.isBinary) return std::ranges::none_of(material.textures, isOwn);
    const ModelLayer& first = material.layers[0];
    return std::ranges::none_of(material.layers, isOwn, &ModelLayer::texture) &&
           !(material.grFlags & ~GR_MATERIAL_DISABLE_CULLING) &&
           !(first.texture.flags & ~GR_TEXFLAG_OPAQUE) && first.op == GR_TEXOP_BLEND;
}

class CClusterBuilder {
public:
    ModelClusterInfo::Entry Add(CModelGeometry& geometry) {
        const ModelGeometryData& data = geometry.data;
        if (!data.SubmodelCount()) return {};
        const std::string name = geometry.name.GetDisplayName();
        const FilePath texture =
            CanBeClustered(data) ? FileResolveName(geometry.name, data.textureNames[0]) : FilePath();
        if (texture.IsEmpty()) {
            LogPrintf(LOG_ERROR, "Model: GetClusterInfo failed on '%s' %s", name, "(undefined)");
            return {};
        }
        const ModelMaterial& material = data.materials[0];
        if (!material.isBinary && !(material.grFlags & GR_MATERIAL_DISABLE_CULLING))
            LogPrintf(LOG_PERF, "ClusterModel '%s' doesn't use GR_MATERIAL_DISABLE_CULLING", name);

        const auto [known, isNew] = m_indices.try_emplace(texture.ToLower(), info.textures.Count());
        if (isNew) info.textures.Add(GrTextureCreateFromFile(texture, GR_TEXTURE_BLIT_SOURCE));
        return {geometry.GetGeosets(0)[0], known->second, (data.flags & MODEL_GEOMETRY_FLAG_SWAYS) != 0};
    }

    ModelClusterInfo info;

private:
    std::map<FilePath, uint32_t> m_indices;  // of the textures
};

}  // namespace

ModelClusterInfo ModelGetClusterInfo(std::span<const FilePath> fileNames) {
    // So that all are being read while the first is waited for.
    TArray<HFile> files;
    for (const FilePath& name : fileNames) files.Add(ModelFileOpen(name));

    CClusterBuilder builder;
    for (const FilePath& name : fileNames) {
        builder.info.entries.Add(builder.Add(*ModelFileLoadGeometry(name)));
        ModelPurgeGeometry(name);
    }
    return std::move(builder.info);
}
