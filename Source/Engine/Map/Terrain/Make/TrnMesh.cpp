#include "Engine/Map/Terrain/Make/TrnMesh.h"

namespace {

// In each function, `half` is half the side of the squares that it is about.

// The columns in which these squares have their middles.
constexpr uint64_t GetMiddleColumns(int32_t half) {
    uint64_t columns = 0;
    for (int32_t x = half; x < CHUNK_SIZE; x += 2 * half) columns |= uint64_t{1} << x;
    return columns;
}

void AddSidesOfSplitBoxes(TrnMesh& mesh, int32_t half) {
    const uint64_t columns = GetMiddleColumns(half);
    auto& rows = mesh.vertices.rows;
    for (int32_t y = half; y < CHUNK_SIZE; y += 2 * half) {
        const uint64_t middles = mesh.splitBoxes.rows[y] & columns;
        rows[y - half] |= middles;
        rows[y] |= middles << half | middles >> half;
        rows[y + half] |= middles;
    }
}

void AddMiddlesAndCorners(TrnMesh& mesh, int32_t half) {
    const uint64_t columns = GetMiddleColumns(half);
    auto& rows = mesh.vertices.rows;
    for (int32_t y = half; y < CHUNK_SIZE; y += 2 * half) {
        const uint64_t middles =
            (rows[y - half] | rows[y + half] | rows[y] << half | rows[y] >> half) & columns;
        const uint64_t corners = middles << half | middles >> half;
        rows[y - half] |= corners;
        rows[y] |= middles;
        rows[y + half] |= corners;
    }
}

void ShareColumn(TrnMesh& west, TrnMesh& east, int32_t half) {
    for (int32_t y = half; y < CHUNK_SIZE; y += 2 * half) {
        west.vertices.rows[y] |= (east.vertices.rows[y] & 1) << CHUNK_SIZE;
        east.vertices.rows[y] |= west.vertices.rows[y] >> CHUNK_SIZE;
    }
}

void ShareRow(TrnMesh& north, TrnMesh& south) {
    north.vertices.rows.back() = south.vertices.rows.front() |= north.vertices.rows.back();
}

constexpr auto VERTEX_INDICES = [] {
    std::array<std::array<uint16_t, TRN_CHUNK_SAMPLES>, TRN_CHUNK_SAMPLES> indices{};
    uint16_t count = 0;
    for (const Coord2i corner : {Coord2i{0, 1}, {0, 0}, {1, 0}, {1, 1}})
        indices[corner.y * CHUNK_SIZE][corner.x * CHUNK_SIZE] = count++;
    for (int32_t half = CHUNK_SIZE / 2; half; half /= 2)
        for (const int32_t oddSides : {2, 1})  // the squares' middles, then those of their sides
            for (int32_t y = 0; y <= CHUNK_SIZE; y += half)
                for (int32_t x = 0; x <= CHUNK_SIZE; x += half)
                    if (x / half % 2 + y / half % 2 == oddSides) indices[y][x] = count++;
    return indices;
}();

}  // namespace

uint32_t TrnSampleSet::Count() const {
    uint32_t count = 0;
    for (const uint64_t row : rows) count += std::popcount(row);
    return count;
}

TrnSampleSet TrnGetAllBoxes() {
    TrnSampleSet boxes;
    for (int32_t y = 1; y < CHUNK_SIZE; ++y) boxes.rows[y] = GetMiddleColumns(y & -y);
    return boxes;
}

TrnMesh::TrnMesh(const TrnSampleSet& splitBoxes) : splitBoxes(splitBoxes) {
    for (int32_t half = 1; half < CHUNK_SIZE; half *= 2) {
        AddSidesOfSplitBoxes(*this, half);
        AddMiddlesAndCorners(*this, half);
    }
}

void TrnMeshStitch(std::span<TrnMesh* const> meshes, size_t width) {
    for (int32_t half = 1; half < CHUNK_SIZE; half *= 2) {
        for (size_t i = 0; i < meshes.size(); ++i) {
            if (!meshes[i]) continue;
            if (i % width && meshes[i - 1]) ShareColumn(*meshes[i - 1], *meshes[i], half);
            if (i >= width && meshes[i - width]) ShareRow(*meshes[i - width], *meshes[i]);
        }
        for (TrnMesh* mesh : meshes)
            if (mesh) AddMiddlesAndCorners(*mesh, half);
    }
}

uint16_t TrnGetVertexIndex(Coord2i sample) { return VERTEX_INDICES[sample.y][sample.x]; }

TArray<uint16_t> TrnMeshBuildIndices(const TrnMesh& mesh) {
    TArray<uint16_t> indices;
    indices.Reserve(6 * (mesh.vertices.Count() + 1));  // there are fewer than two triangles for a vertex
    mesh.Walk([](const TrnBox&) { return true; },
              [&](const TrnMeshTriangle& triangle) {
                  for (const Coord2i corner : triangle) indices.Add(TrnGetVertexIndex(corner));
              });
    return indices;
}
