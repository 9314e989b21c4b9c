#include "Engine/Model/Combine/ComboMesh.h"

#include <numeric>
#include <ranges>

#include "Base/Rtl/Log.h"
#include "Engine/Model/Format/ModelFvf.h"

namespace {

// Every vertex of a part begins with these.
struct VertexHead {
    Coord3f position;
    uint32_t group;
    Coord3f normal;
};

VertexHead ReadHead(const std::byte* vertex) {
    VertexHead head;
    std::memcpy(&head, vertex, sizeof(head));
    return head;
}

template <size_t N>
std::span<const uint32_t> GetBones(const std::array<uint32_t, N>& group) {
    return {group.begin(), std::ranges::find(group, MODEL_NO_BONE)};
}

template <class Group>
Group MakeGroup(std::span<const uint32_t> bones) {
    Group group;
    group.fill(MODEL_NO_BONE);
    std::ranges::partial_sort_copy(bones, group);
    return group;
}

}  // namespace

uint32_t CComboMeshes::Mesh::Intern(const Group& group) {
    const auto found = std::ranges::find(groups, group);
    return static_cast<uint32_t>(found != groups.end() ? found - groups.begin() : groups.Add(group));
}

CComboMeshes::CComboMeshes(std::span<const ComboSet> sets, std::span<uint8_t> usedBones)
    : m_sets(sets), m_usedBones(usedBones) {
    m_meshes.SetCount(sets.size());
    for (size_t set = 0; set < sets.size(); ++set) {
        m_meshes[set].vertices.Reserve(sets[set].vertexCount);
        m_meshes[set].places.Reserve(sets[set].vertexCount);
        for (const ModelGeoset* geoset : sets[set].geosets) AddGeoset(set, *geoset);
    }
    // Only now is it known which bones are in use.
    for (const Seam& seam : m_seams) Weld(seam);
}

void CComboMeshes::AddGeoset(size_t set, const ModelGeoset& geoset) {
    Mesh& mesh = m_meshes[set];
    TArray<uint32_t> groups;
    std::span<const uint32_t> bones = geoset.groups.bones;
    for (const uint32_t count : geoset.groups.boneCounts) {
        groups.Add(mesh.Intern(MakeGroup<Group>(bones.first(count))));
        bones = bones.subspan(count);
    }

    const size_t size = GrVertexSize(geoset.fvf);
    auto seam = geoset.seams.begin();
    std::optional<uint32_t> markedGroup;
    for (uint32_t i = 0; i < geoset.vertexCount; ++i) {
        const std::byte* const data = geoset.vertices.data() + i * size;
        const Vertex vertex = {data, groups[ReadHead(data).group], NO_SEAM};
        while (seam != geoset.seams.end() && seam->vertex < i) ++seam;
        if (seam != geoset.seams.end() && seam->vertex == i) {
            mesh.places.Add(AddSeamVertex(set, vertex, *seam));
            continue;
        }
        mesh.places.Add(static_cast<uint32_t>(mesh.vertices.Add(vertex)));
        if (std::exchange(markedGroup, vertex.group) != vertex.group)
            for (const uint32_t bone : GetBones(mesh.groups[vertex.group])) m_usedBones[bone] = true;
    }
}

uint32_t CComboMeshes::AddSeamVertex(size_t set, Vertex vertex, const ModelSeam& keys) {
    const auto [known, isNew] = m_seamsByKeys.try_emplace(uint64_t{keys.keys[0]} << 32 | keys.keys[1],
                                                          static_cast<uint32_t>(m_seams.Count()));
    if (isNew) m_seams.Add({vertex.data});
    vertex.seam = known->second;
    Seam& seam = m_seams[vertex.seam];
    Mesh& mesh = m_meshes[set];
    for (const uint32_t bone : GetBones(mesh.groups[vertex.group]))
        if (std::ranges::find(seam.bones, bone) == seam.bones.end()) seam.bones.Add(bone);

    const uint32_t fvf = m_sets[set].geosets[0]->fvf;
    for (const Seam::Copy& copy : seam.copies)
        if (copy.set == set && (!(fvf & GR_FVF_TEXCOORDS_MASK) ||
                                ModelFvfTexcoordsEqual(fvf, mesh.vertices[copy.vertex].data, vertex.data)))
            return copy.vertex;
    seam.copies.Add({set, static_cast<uint32_t>(mesh.vertices.Add(vertex))});
    return seam.copies.Top().vertex;
}

// A bone that moves nothing but seams belongs to a part that isn't worn, and mustn't pull at them.
void CComboMeshes::Weld(const Seam& seam) {
    const auto isUsed = [&](uint32_t bone) { return m_usedBones[bone] != 0; };
    if (std::ranges::none_of(seam.bones, isUsed))
        for (const uint32_t bone : seam.bones) m_usedBones[bone] = true;

    Group bones;
    size_t count = 0;
    for (const uint32_t bone : seam.bones | std::views::filter(isUsed)) {
        if (count < bones.size())
            bones[count++] = bone;
        else
            LogPrintf(LOG_ERROR, "too many seam groups for combine");
    }
    const auto group = MakeGroup<Group>(std::span(bones).first(count));
    for (const Seam::Copy& copy : seam.copies) {
        Mesh& mesh = m_meshes[copy.set];
        mesh.vertices[copy.vertex].group = mesh.Intern(group);
    }
}

ModelGeoset CComboMeshes::Write(size_t set, std::span<const uint32_t> slots) const {
    const Mesh& mesh = m_meshes[set];
    const TArray<const ModelGeoset*>& sources = m_sets[set].geosets;
    ModelGeoset geoset;
    geoset.material = static_cast<uint32_t>(set);
    geoset.fvf = sources[0]->fvf;
    geoset.vertexCount = static_cast<uint32_t>(mesh.vertices.Count());

    // Vertices stand in the order of their groups, and groups without any are left out.
    struct Run {
        uint32_t count, next, number;
    };
    TArray<Run> runs;
    runs.SetCount(mesh.groups.Count());
    for (const Vertex& vertex : mesh.vertices) ++runs[vertex.group].count;
    for (uint32_t group = 0, next = 0; group < runs.Count(); ++group) {
        Run& run = runs[group];
        if (!run.count) continue;
        run.next = std::exchange(next, next + run.count);
        const std::span<const uint32_t> bones = GetBones(mesh.groups[group]);
        run.number = static_cast<uint32_t>(geoset.groups.boneCounts.Add(static_cast<uint32_t>(bones.size())));
        for (const uint32_t bone : bones) geoset.groups.bones.Add(slots[bone]);
    }

    const size_t size = GrVertexSize(geoset.fvf);
    ByteArray vertices;
    vertices.SetCountRaw(geoset.vertexCount * size);
    TArray<uint16_t> numbers;
    numbers.Reserve(geoset.vertexCount);
    for (const Vertex& vertex : mesh.vertices) {
        Run& run = runs[vertex.group];
        numbers.Add(static_cast<uint16_t>(run.next));
        std::byte* const written = vertices.data() + run.next++ * size;
        VertexHead head = ReadHead(vertex.seam == NO_SEAM ? vertex.data : m_seams[vertex.seam].first);
        head.group = run.number;
        std::memcpy(written, vertex.data, size);
        std::memcpy(written, &head, sizeof(head));
    }
    geoset.vertices = vertices;

    for (uint32_t level = 0; level < MODEL_DETAIL_LEVELS; ++level) {
        TArray<uint16_t>& indices = geoset.indices[level];
        const uint32_t* places = mesh.places.data();
        for (const ModelGeoset* source : sources) {
            const size_t first = indices.Count();
            indices.SetCountRaw(first + source->indices[level].Count());
            std::ranges::transform(source->indices[level], indices.data() + first,
                                   [&](uint16_t index) { return numbers.data()[places[index]]; });
            places += source->vertexCount;
        }
    }
    return geoset;
}
