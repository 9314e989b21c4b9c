#include "Engine/Model/Combine/ComboSet.h"

#include "Base/Rtl/Str.h"

namespace {

constexpr uint32_t GEOSET_VERTICES_MAX = 0xFFFF;
constexpr uint32_t NO_NAME = 0xFFFFFFFF;

std::u16string GetWholeName(const ModelPart& part, std::u16string_view name) {
    return FileResolveName(part.name, name).GetCoded();
}

uint32_t Intern(ModelNames& names, std::u16string name) {
    const auto found = std::ranges::find_if(names, [&](const auto& known) { return !StrCmpI(known, name); });
    return static_cast<uint32_t>(found != names.end() ? found - names.begin() : names.Add(std::move(name)));
}

uint32_t GetVisibilityTrack(const ModelGeometryData& part, ModelVisibleObject object) {
    const auto names = [&](ModelVisibleObject listed) {
        const EModelVisibleKind kind =
            listed.kind == MODEL_VISIBLE_SUBMODEL ? MODEL_VISIBLE_GEOSET : listed.kind;
        return kind == object.kind && listed.index == object.index;
    };
    auto track =
        static_cast<uint32_t>(std::min<size_t>(part.visibilityLists.Count(), MODEL_MAX_VISIBILITY_TRACKS));
    while (track && std::ranges::none_of(part.visibilityLists[track - 1], names)) --track;
    return track;
}

template <class Function>
void ForEachTexture(ModelMaterial& material, Function&& function) {
    for (ModelLayer& layer : material.layers) function(layer.texture);
    for (ModelTextureRef& texture : material.textures) function(texture);
}

bool CanTake(const ComboSet& set, const ModelGeoset& geoset) {
    return set.geosets.IsEmpty() ||
           (set.geosets[0]->fvf == geoset.fvf && set.vertexCount + geoset.vertexCount <= GEOSET_VERTICES_MAX);
}

}  // namespace

void CComboGatherer::Renumber(const ModelPart& part, ModelTextureRef& texture) {
    const ModelNames& names = part.geometry->textureNames;
    if (texture.pathIndex >= names.Count()) {
        texture.pathIndex = NO_NAME;
    } else if (texture.blitSlot == MODEL_BLIT_NONE) {
        texture.pathIndex = Intern(m_textureNames, GetWholeName(part, names[texture.pathIndex]));
    } else {
        std::optional<ModelTextureRef>& first = m_blitTextures[texture.blitSlot];
        if (!first) {
            // Not shared with equal names, since a second texture is known by standing next.
            first = texture;
            first->pathIndex = static_cast<uint32_t>(m_textureNames.Count());
            for (uint32_t i = 0; i <= texture.hasSecondTexture; ++i)
                m_textureNames.Add(GetWholeName(part, names[texture.pathIndex + i]));
        }
        texture.pathIndex = first->pathIndex;
        texture.hasSecondTexture = first->hasSecondTexture;
    }
}

ComboSet* CComboGatherer::Find(const ModelPart& part, uint32_t materialIndex, ModelVisibleObject object,
                               const ModelGeoset* geoset) {
    ModelMaterial material = part.geometry->materials[materialIndex];
    bool lacksTexture = false;
    ForEachTexture(material, [&](const ModelTextureRef& texture) {
        lacksTexture |=
            m_givenTextures && texture.blitSlot != MODEL_BLIT_NONE && !(*m_givenTextures)[texture.blitSlot];
    });
    if (lacksTexture) return nullptr;

    ForEachTexture(material, [&](ModelTextureRef& texture) { Renumber(part, texture); });
    if (material.isBinary)
        material.fileIndex =
            Intern(m_materialFiles, GetWholeName(part, part.geometry->materialFiles[material.fileIndex]));

    const uint32_t track = GetVisibilityTrack(*part.geometry, object);
    for (ComboSet& set : m_sets)
        if (set.visibilityTrack == track && set.material == material && (!geoset || CanTake(set, *geoset)))
            return &set;
    m_sets.Add({std::move(material), track});
    return &m_sets.Top();
}

void CComboGatherer::Add(const ModelPart& part) {
    const ModelGeometryData& geometry = *part.geometry;
    std::span<const GrCloudObstacle> obstacles = geometry.obstacles;
    for (uint32_t i = 0; i < geometry.clouds.Count(); ++i) {
        const ModelCloud& cloud = geometry.clouds[i];
        if (ComboSet* set = Find(part, cloud.material, {MODEL_VISIBLE_CLOUD, i}))
            set->clouds.Add({&geometry, i, obstacles.first(cloud.obstacleCount)});
        obstacles = obstacles.subspan(cloud.obstacleCount);
    }
    for (uint32_t i = 0; i < geometry.cloths.Count(); ++i)
        if (ComboSet* set = Find(part, geometry.cloths[i].material, {MODEL_VISIBLE_CLOTH, i}))
            set->cloths.Add(&geometry.cloths[i]);
    for (uint32_t i = 0; i < geometry.geosets.Count(); ++i) {
        const ModelGeoset& geoset = geometry.geosets[i];
        if (ComboSet* set = Find(part, geoset.material, {MODEL_VISIBLE_GEOSET, i}, &geoset)) {
            set->geosets.Add(&geoset);
            set->vertexCount += geoset.vertexCount;
        }
    }
}

TArray<ComboSet> CComboGatherer::Finish(ModelGeometryData& geometry) {
    geometry.textureNames = std::move(m_textureNames);
    geometry.materialFiles = std::move(m_materialFiles);
    std::ranges::stable_partition(m_sets, [](const ComboSet& set) { return !set.material.isBinary; });
    return std::move(m_sets);
}
