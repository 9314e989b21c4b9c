#include "Engine/Model/Expand/IMdlDecomp.h"
#include "Engine/Model/Format/ModelFvf.h"
#include "Engine/Services/MeshReduce/MeshReduce.h"

namespace {

using Levels = std::array<TArray<uint16_t>, MODEL_DETAIL_LEVELS>;
using WordPair = TCoord2<uint16_t>;

// Two components; the third follows from them, but for its sign.
TArray<Coord3f> IMdlDecompNormals(CModelCursor& in, size_t count) {
    constexpr uint16_t NEGATIVE_Z = 0x8000;
    TArray<Coord3f> vectors;
    for (const WordPair packed : in.ReadArray<WordPair>(count)) {
        const float x = float(packed.x) * (2.0f / UINT16_MAX) - 1;
        const float y = float(packed.y & ~NEGATIVE_Z) * (2.0f / INT16_MAX) - 1;
        const float z = std::sqrt(1 - std::min(x * x + y * y, 1.0f));
        vectors.Add({x, y, packed.y & NEGATIVE_Z ? -z : z});
    }
    return vectors;
}

// Fractions, and runs of the whole numbers that are added to them.
TArray<Coord2f> ReadTexCoords(CModelCursor& in, size_t count) {
    const auto runCounts = in.Read<WordPair>();
    const auto uLengths = in.ReadArray<uint16_t>(runCounts.x), vLengths = in.ReadArray<uint16_t>(runCounts.y);
    const auto uBases = in.ReadArray<int16_t>(runCounts.x), vBases = in.ReadArray<int16_t>(runCounts.y);
    TArray<Coord2f> coords;
    for (const WordPair fraction : in.ReadArray<WordPair>(count))
        coords.Add(Coord2f{float(fraction.x), float(fraction.y)} * (1.0f / UINT16_MAX));

    const auto addBases = [&](float Coord2f::*axis, std::span<const uint16_t> lengths,
                              std::span<const int16_t> bases) {
        if (!in.Require(ModelSum(lengths) >= count)) return;
        for (size_t run = 0, at = 0; at < count; ++run)
            for (const size_t end = std::min(at + lengths[run], count); at < end; ++at)
                coords[at].*axis += bases[run];
    };
    addBases(&Coord2f::x, uLengths, uBases);
    addBases(&Coord2f::y, vLengths, vBases);
    return coords;
}

// Fills the reduced levels. One that would save little repeats the level before it.
void IMdlDecompGeosetLods(const ReduceMesh& mesh, std::span<const float> limits,
                          std::span<const ModelSeam> seams, Levels& levels) {
    constexpr size_t MDLEXP_GEOSET_MAX_TRIS = 65535;  // indices, in spite of its name
    levels[1] = levels[2] = levels[0];
    if (limits[0] == 0 && limits[1] == 0) return;

    TArray<uint16_t> pinned;
    for (const ModelSeam& seam : seams) pinned.Add(seam.vertex);
    auto reduced =
        MeshReduceToError(mesh, MeshReduceBuildAdjacency(mesh, MDL_WELD_DISTANCE), {pinned}, limits);
    for (size_t level = 1; level < MODEL_DETAIL_LEVELS; ++level) {
        const size_t count = reduced[level - 1].Count();
        const bool isWorthIt = limits[level - 1] != 0 && 10 * count < 9 * levels[0].Count();
        // Nothing at all can't be drawn.
        const bool isTaken = isWorthIt && count && count < MDLEXP_GEOSET_MAX_TRIS;
        levels[level] = isTaken ? std::move(reduced[level - 1]) : levels[level - 1];
    }
}

}  // namespace

void IMdlDecompGeoset(CModelCursor& in, const ModelCompactGeometryHeader& header, ByteWriter& out) {
    const auto head = in.Read<ModelCompactGeosetHead>();
    const size_t count = head.vertexCount;
    in.Require(head.indexCount && count && count <= MODEL_MAX_VERTICES &&
               head.texCoordCount <= GR_FVF_TEXCOORDS_MAX);
    Levels levels = {in.ReadArray<uint16_t>(head.indexCount)};
    const ModelVertexComponents components = {
        in.ReadArray<Coord3f>(count),
        IMdlDecompNormals(in, count),
        IMdlDecompNormals(in, head.flags & MDLEXP_GEOSET_TANGENTS ? count : 0),
        IMdlDecompNormals(in, head.flags & MDLEXP_GEOSET_BITANGENTS ? count : 0),
        ReadTexCoords(in, head.texCoordCount * count),
        in.ReadArray<uint16_t>(head.groupCount)};
    const auto groups = in.ReadArray<uint8_t>(uint64_t{head.groupCount} + head.groupBoneCount);
    const auto seams = in.ReadArray<ModelSeam>(head.seamCount);
    for (const ModelSeam& seam : seams) in.Require(seam.vertex < count);
    const float limits[] = {head.flags & MDLEXP_GEOSET_NO_FIRST_REDUCTION ? 0 : header.costLimits[0],
                            head.flags & MDLEXP_GEOSET_NO_SECOND_REDUCTION ? 0 : header.costLimits[1]};
    in.RequireFinite(components.positions);
    if (!in.Require(ModelAreTriangles(levels[0], count) && !std::isnan(limits[0]) && !std::isnan(limits[1])))
        return;

    const uint32_t format = ModelFvfMake(components, header.sections & MODEL_SECTION_ALWAYS_GROUPS);
    const ByteArray vertices = ModelFvfWriteVertices(ModelFvfToGrFvf(format), components);
    IMdlDecompGeosetLods({ModelFvfToGrFvf(format), vertices, levels[0]}, limits, seams, levels);

    out.Write(ModelGeosetHead{static_cast<uint16_t>(head.material),
                              head.flags & MDLEXP_GEOSET_FINE_DETAIL ? MODEL_GEOSET_FINE_DETAIL : uint16_t{0},
                              {head.indexCount, uint32_t(levels[1].Count()), uint32_t(levels[2].Count())},
                              head.vertexCount,
                              format,
                              head.groupCount,
                              head.groupBoneCount,
                              head.seamCount});
    for (size_t level = 0; level < MODEL_DETAIL_LEVELS; ++level)
        if (!level || levels[level].Count() != levels[level - 1].Count())
            ModelWriteArrays(out, levels[level]);
    out.WriteBytes(vertices);
    for (const uint32_t widened : groups) out.Write(widened);
    ModelWriteArrays(out, seams);
}
