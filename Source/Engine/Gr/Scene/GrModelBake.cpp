// Bakes many placed geosets into one model: few large draws instead of many small ones.

#include <cstring>

#include "Engine/Gr/Scene/GrModel.h"
#include "Engine/Gr/Scene/IGrGeoset.h"

namespace {

constexpr size_t BAKED_VERTICES_MAX = 0x10000;  // that an index can name

class Baker {
public:
    Baker(const HGrMaterial& material, std::span<const EGrModelTexCoords> texCoords)
        : m_material(material),
          m_texCoords(texCoords),
          m_fvf(GR_FVF_POSITION | GR_FVF_NORMAL |
                GR_FVF_TEXCOORDS(std::min(
                    std::max(GrMaterialGetTextureCount(material), static_cast<uint32_t>(texCoords.size())),
                    GR_FVF_TEXCOORDS_MAX))),
          m_size(GrVertexSize(m_fvf)) {}

    // So much is about to be added.
    void Reserve(std::span<const GrModelInstance> instances) {
        size_t vertices = 0, indices = 0;
        for (const GrModelInstance& instance : instances) {
            ASSERT(instance.geoset);
            const DdiGeoset& data = HandleGetObject(instance.geoset)->GetData();
            vertices += data.usedVertexCount;
            indices += data.indices.size();
        }
        m_vertices.Reserve(std::min(vertices, BAKED_VERTICES_MAX) * m_size);
        m_indices.Reserve(indices);
    }

    void Add(const GrModelInstance& instance) {
        const CGrGeoset& geoset = *HandleGetObject(instance.geoset);
        ASSERT(geoset.GetGroupCount() <= 1);
        const DdiGeoset& data = geoset.GetData();
        if (m_vertices.Count() / m_size + data.usedVertexCount > BAKED_VERTICES_MAX) EndSubmodel();

        const size_t start = m_vertices.Count();
        m_vertices.SetCount(start + size_t{data.usedVertexCount} * m_size);
        std::byte* vertices = m_vertices.data() + start;
        GrFvfConvert(vertices, m_fvf, data.vertices.data(), data.fvf, data.usedVertexCount,
                     {&instance.world, 1});
        if (GR_FVF_TEXCOORD_COUNT(m_fvf))
            GrFvfTransformTexCoords(vertices, m_fvf, data.usedVertexCount, 0, instance.texture);
        FillTexCoords(vertices, data, instance.world.GetTranslation());
        for (const uint16_t index : data.indices)
            m_indices.Add(static_cast<uint16_t>(index + start / m_size));
    }

    HGrModel Finish() {
        EndSubmodel();
        return m_submodels.IsEmpty() ? HGrModel() : GrModelCreate(m_submodels);
    }

private:
    void EndSubmodel() {
        if (!m_indices.IsEmpty())
            m_submodels.Add({.geometry = GrGeosetCreate({.fvf = m_fvf,
                                                         .vertices = std::exchange(m_vertices, {}),
                                                         .indices = std::exchange(m_indices, {}),
                                                         .groupTransformCounts = {},
                                                         .transformIndices = {}}),
                             .material = m_material});
    }
    // Sets that the geoset lacks.
    void FillTexCoords(std::byte* vertices, const DdiGeoset& data, const Coord3f& position) const {
        for (uint32_t set = GR_FVF_TEXCOORD_COUNT(data.fvf); set < m_texCoords.size(); ++set) {
            if (m_texCoords[set] == GR_MODEL_TEXCOORDS_KEEP) continue;
            const bool isZero = m_texCoords[set] == GR_MODEL_TEXCOORDS_ZERO;
            const Coord2f value = isZero ? Coord2f{} : Coord2f{position.x, position.y};
            const size_t offset = GrFvfGetOffset(m_fvf, 0x100u << set);
            for (uint32_t i = 0; i < data.usedVertexCount; ++i)
                std::memcpy(vertices + i * m_size + offset, &value, sizeof(value));
        }
    }

    const HGrMaterial& m_material;
    const std::span<const EGrModelTexCoords> m_texCoords;
    const uint32_t m_fvf;
    const size_t m_size;
    ByteArray m_vertices;
    TArray<uint16_t> m_indices;
    TArray<GrSubmodelDesc> m_submodels;
};

}  // namespace

HGrModel GrModelCreateTransformed(std::span<const GrModelInstance> instances, const HGrMaterial& material,
                                  std::span<const EGrModelTexCoords> texCoords) {
    ASSERT(!instances.empty());
    Baker baker(material, texCoords);
    baker.Reserve(instances);
    for (const GrModelInstance& instance : instances) baker.Add(instance);
    return baker.Finish();
}
