#include <numeric>

#include "Sandbox/Content/Model/ModelPlan.h"

namespace {

// Returns the mesh with its vertices sorted by a key.
template <class Key>
Mesh Sorted(const Mesh& mesh, Key&& key) {
    std::vector<uint32_t> order(mesh.vertices.Count()), numbers(order.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(order, {}, [&](uint32_t i) { return key(mesh.vertices[i]); });
    Mesh sorted;
    for (const uint32_t i : order) numbers[i] = static_cast<uint32_t>(sorted.vertices.Add(mesh.vertices[i]));
    for (const uint32_t index : mesh.indices) sorted.indices.Add(numbers[index]);
    return sorted;
}

// The groups, in order of their first use by a vertex.
struct Groups {
    TArray<uint32_t> ofVertex, boneCounts, slots;

    Groups(const ModelPlan& plan, const Mesh& mesh) {
        TArray<MeshBones> groups;
        for (const MeshVertex& vertex : mesh.vertices) ofVertex.Add(ModelIntern(groups, vertex.bones));
        for (const MeshBones& group : groups) {
            boneCounts.Add(group.count);
            for (const uint8_t bone : group.Get()) slots.Add(plan.slots[bone]);
        }
    }
};

uint16_t ToFraction(float value, uint16_t whole) {
    return static_cast<uint16_t>(std::lround(std::clamp(value, 0.0f, 1.0f) * whole));
}

void WriteDirection(ByteWriter& out, const Coord3f& direction) {
    constexpr uint16_t NEGATIVE_Z = 0x8000;
    out.Write(ToFraction((direction.x + 1) / 2, UINT16_MAX));
    out.Write<uint16_t>(ToFraction((direction.y + 1) / 2, INT16_MAX) | (direction.z < 0 ? NEGATIVE_Z : 0));
}

// The directions in which u or v increases on the surface.
void WriteTextureAxis(ByteWriter& out, const Mesh& mesh, bool isV) {
    std::vector<Coord3f> sums(mesh.vertices.Count());
    for (size_t first = 0; first < mesh.indices.Count(); first += 3) {
        const std::span corners = std::span(mesh.indices).subspan(first, 3);
        const MeshVertex &a = mesh.vertices[corners[0]], &b = mesh.vertices[corners[1]],
                         &c = mesh.vertices[corners[2]];
        const Coord2f toB = b.uv - a.uv, toC = c.uv - a.uv;
        const Coord2f weights = isV ? Coord2f{-toC.x, toB.x} : Coord2f{toC.y, -toB.y};
        const Coord3f axis = (b.position - a.position) * weights.x + (c.position - a.position) * weights.y;
        for (const uint32_t corner : corners) sums[corner] += MathCross(toB, toC) < 0 ? -axis : axis;
    }
    for (size_t i = 0; i < sums.size(); ++i) {
        const Coord3f& normal = mesh.vertices[i].normal;
        WriteDirection(out, MathNormalize(sums[i] - normal * MathDot(sums[i], normal)));
    }
}

// One coordinate of all vertices, stored as runs with the same integer part, and a fraction for each.
struct Runs {
    TArray<uint16_t> lengths, fractions;
    TArray<int16_t> bases;

    Runs(std::span<const Coord2f> coords, float Coord2f::*axis) {
        for (const Coord2f coord : coords) {
            const float value = coord.*axis;
            if (bases.IsEmpty() || value < bases.Top() || value > float(bases.Top() + 1) ||
                lengths.Top() == UINT16_MAX) {
                bases.Add(ModelNarrow<int16_t>(MathFloorToInt(value)));
                lengths.Add(0);
            }
            ++lengths.Top();
            fractions.Add(ToFraction(value - bases.Top(), UINT16_MAX));
        }
    }
};

void WriteTexCoords(ByteWriter& out, const Mesh& mesh, bool hasSecondSet) {
    TArray<Coord2f> coords;
    for (const MeshVertex& vertex : mesh.vertices) coords.Add(vertex.uv);
    if (hasSecondSet)
        for (const MeshVertex& vertex : mesh.vertices) coords.Add(vertex.secondUv);
    const Runs u(coords, &Coord2f::x), v(coords, &Coord2f::y);
    out.Write(ModelNarrow<uint16_t>(u.bases.Count()));
    out.Write(ModelNarrow<uint16_t>(v.bases.Count()));
    ModelWriteArrays(out, u.lengths, v.lengths, u.bases, v.bases);
    for (size_t i = 0; i < coords.Count(); ++i) out.Write(TCoord2<uint16_t>{u.fractions[i], v.fractions[i]});
}

}  // namespace

void ModelWriteIndices(const Mesh& mesh, ByteWriter& out) {
    for (const uint32_t index : mesh.indices) out.Write(ModelNarrow<uint16_t>(index));
}

void ModelWriteGeoset(const ModelPlan& plan, const ModelMeshDesc& desc, ByteWriter& out) {
    const Mesh mesh = Sorted(desc.mesh, [](const MeshVertex& vertex) { return vertex.bones; });
    const Groups groups(plan, mesh);
    TArray<uint16_t> groupSizes;
    groupSizes.SetCount(groups.boneCounts.Count());
    TArray<ModelSeam> seams;
    for (size_t i = 0; i < mesh.vertices.Count(); ++i) {
        ++groupSizes[groups.ofVertex[i]];
        if (mesh.vertices[i].seam) seams.Add({ModelNarrow<uint16_t>(i), 0, {mesh.vertices[i].seam, 0}});
    }

    const bool hasSecondSet = plan.model.geometryClass & MODEL_CLASS_SWAYS ||
                              std::ranges::count(desc.look.layers, 1, &ModelLayerDesc::texArray);
    out.Write(ModelCompactGeosetHead{desc.flags, plan.FindLook(desc.look), ModelCount(mesh.indices),
                                     ModelCount(mesh.vertices), hasSecondSet ? 2u : 1u,
                                     ModelCount(groupSizes), ModelCount(groups.slots), ModelCount(seams)});
    ModelWriteIndices(mesh, out);
    for (const MeshVertex& vertex : mesh.vertices) out.Write(vertex.position);
    for (const MeshVertex& vertex : mesh.vertices) WriteDirection(out, vertex.normal);
    if (desc.flags & MDLEXP_GEOSET_TANGENTS) WriteTextureAxis(out, mesh, false);
    if (desc.flags & MDLEXP_GEOSET_BITANGENTS) WriteTextureAxis(out, mesh, true);
    WriteTexCoords(out, mesh, hasSecondSet);
    ModelWriteArrays(out, groupSizes);
    for (const auto* numbers : {&groups.boneCounts, &groups.slots})
        for (const uint32_t number : *numbers) out.Write(ModelNarrow<uint8_t>(number));
    ModelWriteArrays(out, seams);
}

void ModelWriteCloth(const ModelPlan& plan, const ModelClothDesc& desc, ByteWriter& out) {
    const Mesh mesh = Sorted(desc.mesh, [&](const MeshVertex& vertex) { return desc.hold(vertex) < 1; });
    Groups groups(plan, mesh);
    uint16_t lockedCount = 0;
    TArray<ModelCompactSoftLock> softLocks;
    for (size_t i = 0; i < mesh.vertices.Count(); ++i) {
        const float hold = desc.hold(mesh.vertices[i]);
        if (hold >= 1) ++lockedCount;
        if (hold > 0 && hold < 1)
            softLocks.Add({ModelNarrow<uint16_t>(i), static_cast<uint8_t>(ToFraction(hold, UINT8_MAX))});
    }
    uint8_t flags = desc.look.bits & MDLEXP_MTL_TWO_SIDED ? 0 : MODEL_CLOTH_DOUBLE_SIDED;
    if (softLocks.IsEmpty())
        groups.ofVertex.SetCount(lockedCount);
    else
        flags |= MODEL_CLOTH_SOFT_LOCKED;

    out.Write(ModelCompactClothHeader{
        {ModelCount(groups.boneCounts), ModelCount(groups.slots), plan.FindLook(desc.look), flags,
         desc.weight, desc.rigidness, desc.resistsBending, 1, ModelNarrow<uint16_t>(mesh.vertices.Count()),
         ModelCount(mesh.indices)},
        lockedCount,
        ModelNarrow<uint8_t>(desc.colliders.Count()),
        ModelNarrow<uint16_t>(softLocks.Count())});
    ModelWriteArrays(out, groups.boneCounts, groups.slots, groups.ofVertex);
    for (const MeshVertex& vertex : mesh.vertices) {
        out.Write(vertex.position);
        out.Write(vertex.uv);
    }
    ModelWriteIndices(mesh, out);
    for (GrClothCollider collider : desc.colliders) {
        collider.transformIndex = plan.slots[collider.transformIndex];
        out.Write(collider);
    }
    ModelWriteArrays(out, softLocks);
}
