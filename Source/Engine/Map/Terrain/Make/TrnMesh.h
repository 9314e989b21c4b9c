// Which triangles a chunk is drawn with. A quadtree cuts the chunk into boxes. Each box is two triangles, cut
// from north-east to south-west, and a triangle is halved again wherever the middle of its long side is a
// vertex. So two sets of samples say it all: the middles of the boxes that are split, and the vertices.
//
// There is no crack as long as the vertices keep two rules, here and across the chunk's edges: the middle of
// a square's side needs the middles of the squares on both sides of it, and a square's middle needs its
// corners. Both lead only from finer vertices to coarser ones, so one sweep from fine to coarse settles
// everything.
//
//     TrnMesh mesh(TrnSelectBoxes(ground, chunk, errors, camera, 1));
//     TrnMeshStitch(meshesOfAllChunks, chunkRect.Width());
//     GrGeosetSetIndices(geoset, TrnMeshBuildIndices(mesh), ...);
#pragma once

#include <array>

#include "Engine/Map/Base/CellWindow.h"
#include "Engine/Map/Base/MapParams.h"

constexpr int32_t TRN_CHUNK_SAMPLES = CHUNK_SIZE + 1;  // a side
constexpr size_t TRN_CHUNK_VERTICES = TRN_CHUNK_SAMPLES * TRN_CHUNK_SAMPLES;

// Samples count from the chunk's north-west corner.
struct TrnSampleSet {
    std::array<uint64_t, TRN_CHUNK_SAMPLES> rows{};

    bool Test(Coord2i sample) const { return rows[sample.y] >> sample.x & 1; }
    void Add(Coord2i sample) { rows[sample.y] |= uint64_t{1} << sample.x; }
    uint32_t Count() const;
    bool operator==(const TrnSampleSet&) const = default;
};

// A square of the quadtree. Box 0 is the chunk, and the children of box b are 4b + 1 to 4b + 4.
struct TrnBox {
    uint32_t index = 0;
    Coord2i origin{};
    int32_t size = CHUNK_SIZE;

    Coord2i GetMiddle() const { return origin + Coord2i{size / 2, size / 2}; }
    // North-west, north-east, south-west, south-east.
    TrnBox GetChild(int32_t child) const {
        return {4 * index + 1 + child, origin + Coord2i{child & 1, child >> 1} * (size / 2), size / 2};
    }
};
constexpr size_t TRN_SPLITTABLE_BOXES = 341;  // those of more than one tile

// Every box split: the ground's own triangles.
TrnSampleSet TrnGetAllBoxes();

// Clockwise as seen from above, with the right angle first.
using TrnMeshTriangle = std::array<Coord2i, 3>;

struct TrnMesh {
    TrnMesh() = default;
    // With the vertices that these boxes need, whatever the neighbours are like.
    explicit TrnMesh(const TrnSampleSet& splitBoxes);

    TrnSampleSet splitBoxes;
    TrnSampleSet vertices;

    bool operator==(const TrnMesh&) const = default;

    // Visits the triangles of the boxes for which isWanted(box) is true, as it must be for their parents.
    template <class Filter, class Visitor>
    void Walk(Filter&& isWanted, Visitor&& visit, const TrnBox& box = {}) const {
        if (!isWanted(box)) return;
        if (box.size > 1 && splitBoxes.Test(box.GetMiddle())) {
            for (int32_t child = 0; child < 4; ++child) Walk(isWanted, visit, box.GetChild(child));
            return;
        }
        const Coord2i northEast = box.origin + Coord2i{box.size, 0},
                      southWest = box.origin + Coord2i{0, box.size};
        WalkTriangle({box.origin, northEast, southWest}, visit);
        WalkTriangle({box.origin + Coord2i{box.size, box.size}, southWest, northEast}, visit);
    }

private:
    template <class Visitor>
    void WalkTriangle(const TrnMeshTriangle& triangle, Visitor& visit) const {
        const auto [apex, left, right] = triangle;
        const Coord2i sum = left + right, middle = {sum.x / 2, sum.y / 2};
        if (sum.x % 2 || !vertices.Test(middle)) {
            visit(triangle);
            return;
        }
        WalkTriangle({middle, apex, left}, visit);
        WalkTriangle({middle, right, apex}, visit);
    }
};

// Gives a rectangle of chunks, row by row, the vertices that they need to meet each other, and no more. A
// null mesh asks nothing of its neighbours.
void TrnMeshStitch(std::span<TrnMesh* const> meshes, size_t width);

// Where a sample stands among a chunk's vertices. Coarse ones come first, so that a coarse mesh uses few.
uint16_t TrnGetVertexIndex(Coord2i sample);
TArray<uint16_t> TrnMeshBuildIndices(const TrnMesh& mesh);
