#include "Engine/Gr/Geom/GrFvf.h"

#include <algorithm>
#include <array>
#include <cstring>

#include "Base/Rtl/Assert.h"
#include "Base/Rtl/Float4.h"

namespace {

constexpr uint32_t VECTORS = GR_FVF_NORMAL | GR_FVF_TANGENT | GR_FVF_BITANGENT;
constexpr uint32_t GROUPS_MAX = 256;
constexpr uint32_t TEXCOORD_SIZE = 8;

// A matrix by columns, as vertices are multiplied with it.
struct Columns {
    Float4 c[4];
};

Columns ToColumns(const GrMatrix& m) {
    Columns columns;
    for (int i = 0; i < 4; ++i) columns.c[i] = Float4{m.m[0][i], m.m[1][i], m.m[2][i], 0};
    return columns;
}

// Three floats of a vertex; the fourth lane is anything. Where the vertex goes on behind them, reading and
// writing one more is quicker.
inline Float4 Load3(const std::byte* at, bool hasRoom) {
    Float4 v{};
    if (hasRoom)
        std::memcpy(&v, at, 16);
    else
        std::memcpy(&v, at, 12);
    return v;
}
inline void Store3(std::byte* at, Float4 v, bool hasRoom) {
    if (hasRoom)
        std::memcpy(at, &v, 16);
    else
        std::memcpy(at, &v, 12);
}

inline Float4 Direction(const Columns& m, Float4 v) {
    return m.c[0] * __builtin_shufflevector(v, v, 0, 0, 0, 0) +
           m.c[1] * __builtin_shufflevector(v, v, 1, 1, 1, 1) +
           m.c[2] * __builtin_shufflevector(v, v, 2, 2, 2, 2);
}

inline uint32_t Pack(Float4 v) { return GrFvfPackVector({v[0], v[1], v[2]}); }

// Formats that are known when compiling make a straight loop out of the conversion below.
template <uint32_t DEST, uint32_t SOURCE, bool TRANSFORM>
struct FixedFormats {
    static constexpr uint32_t dest = DEST, source = SOURCE;
    static constexpr bool transform = TRANSFORM;
};
struct AnyFormats {
    uint32_t dest, source;
    bool transform;
};

template <class Formats>
[[gnu::always_inline]] inline void ConvertAll(const Formats f, std::byte* dest, const std::byte* source,
                                              size_t count, std::span<const GrMatrix> matrices) {
    const uint32_t destSize = GrVertexSize(f.dest), sourceSize = GrVertexSize(f.source);
    const bool hasGroup = f.source & GR_FVF_GROUP;
    // Texture coordinates end the vertex.
    const uint32_t wantedCoords = GR_FVF_TEXCOORD_COUNT(f.dest) * TEXCOORD_SIZE,
                   givenCoords = GR_FVF_TEXCOORD_COUNT(f.source) * TEXCOORD_SIZE,
                   copiedCoords = std::min(wantedCoords, givenCoords);
    Columns matrix{};
    uint32_t group = GROUPS_MAX;  // whose matrix that is; vertices stand in the order of their groups
    if (f.transform && !hasGroup) matrix = ToColumns(matrices[0]);

    for (; count; --count, dest += destSize, source += sourceSize) {
        if (f.transform && hasGroup) {
            const auto next = static_cast<uint8_t>(source[GrFvfGetOffset(f.source, GR_FVF_GROUP)]);
            if (next != group) {
                ASSERT(next < matrices.size());
                matrix = ToColumns(matrices[next]);
                group = next;
            }
        }
        const auto copyOrZero = [&](uint32_t component, uint32_t size) {
            if (!(f.dest & component)) return;
            std::byte* to = dest + GrFvfGetOffset(f.dest, component);
            if (f.source & component)
                std::memcpy(to, source + GrFvfGetOffset(f.source, component), size);
            else
                std::memset(to, 0, size);
        };
        const auto load = [&](uint32_t component) {
            const uint32_t offset = GrFvfGetOffset(f.source, component);
            const Float4 v = Load3(source + offset, offset + 16 <= sourceSize);
            if (!f.transform) return v;
            return component == GR_FVF_POSITION ? Direction(matrix, v) + matrix.c[3] : Direction(matrix, v);
        };
        const auto vector = [&](uint32_t component) {
            if (!(f.dest & component)) return;
            const uint32_t offset = GrFvfGetOffset(f.dest, component);
            const Float4 v = f.source & component ? load(component) : Float4{};
            Store3(dest + offset, v, offset + 16 <= destSize);
        };
        // In the order of the vertex, since each may write over the start of the next.
        vector(GR_FVF_POSITION);
        copyOrZero(GR_FVF_GROUP, 4);
        vector(GR_FVF_NORMAL);
        copyOrZero(GR_FVF_DIFFUSE, 4);
        vector(GR_FVF_TANGENT);
        vector(GR_FVF_BITANGENT);
        if (f.dest & GR_FVF_TANGENT_FRAME && !(f.source & GR_FVF_TANGENT_FRAME) &&
            (f.source & VECTORS) == VECTORS) {
            const uint32_t frame[3] = {Pack(load(GR_FVF_NORMAL)), Pack(load(GR_FVF_TANGENT)),
                                       Pack(load(GR_FVF_BITANGENT))};
            std::memcpy(dest + GrFvfGetOffset(f.dest, GR_FVF_TANGENT_FRAME), frame, sizeof(frame));
        } else {
            copyOrZero(GR_FVF_TANGENT_FRAME, 12);
        }
        std::memcpy(dest + destSize - wantedCoords, source + sourceSize - givenCoords, copiedCoords);
        std::memset(dest + destSize - wantedCoords + copiedCoords, 0, wantedCoords - copiedCoords);
    }
}

using ConvertFunction = void (*)(std::byte* dest, const std::byte* source, size_t count,
                                 std::span<const GrMatrix> matrices);
struct Fast {
    uint32_t dest, source;
    bool transform;
    ConvertFunction convert;
};
template <uint32_t DEST, uint32_t SOURCE, bool TRANSFORM>
constexpr Fast MakeFast() {
    return {DEST, SOURCE, TRANSFORM,
            [](std::byte* dest, const std::byte* source, size_t count, std::span<const GrMatrix> matrices) {
                ConvertAll(FixedFormats<DEST, SOURCE, TRANSFORM>(), dest, source, count, matrices);
            }};
}

// What models, geosets and drivers convert most.
constexpr uint32_t P = GR_FVF_POSITION, G = GR_FVF_GROUP, N = GR_FVF_NORMAL, F = GR_FVF_TANGENT_FRAME;
constexpr uint32_t NTB = VECTORS;
template <uint32_t UV>
constexpr auto s_everySet = std::array{
    MakeFast<P | UV, P | N | UV, false>(),          MakeFast<P | N | UV, P | UV, false>(),
    MakeFast<P | N | UV, P | N | UV, true>(),       MakeFast<P | N | UV, P | G | N | UV, true>(),
    MakeFast<P | UV, P | G | UV, true>(),           MakeFast<P | N, P | N | UV, false>(),
    MakeFast<P | N, P | G | N | UV, true>(),        MakeFast<P | F | UV, P | NTB | UV, false>(),
    MakeFast<P | F | UV, P | G | NTB | UV, true>(), MakeFast<P | G | F | UV, P | G | NTB | UV, false>(),
};
constexpr uint32_t UV1 = GR_FVF_TEXCOORDS(1), UV2 = GR_FVF_TEXCOORDS(2), UV3 = GR_FVF_TEXCOORDS(3),
                   UV4 = GR_FVF_TEXCOORDS(4);
constexpr auto s_others = std::array{
    MakeFast<P, P | N, false>(),
    MakeFast<P | N, P, false>(),
    MakeFast<P | N, P | G | N, true>(),
    MakeFast<P | N | UV3, P | N | UV1, false>(),
    MakeFast<P | N | UV3, P | N | UV1, true>(),
    MakeFast<P | N | UV3, P | N | UV2, false>(),
    MakeFast<P | N | UV3, P | N | UV2, true>(),
    MakeFast<P | N | UV1, P | N | UV2, false>(),
    MakeFast<P | N | UV1, P | N | UV2, true>(),
};

ConvertFunction FindFast(uint32_t dest, uint32_t source, bool transform) {
    const auto find = [&](std::span<const Fast> table) -> ConvertFunction {
        for (const Fast& fast : table)
            if (fast.dest == dest && fast.source == source && fast.transform == transform)
                return fast.convert;
        return nullptr;
    };
    switch (GR_FVF_TEXCOORD_COUNT(source | dest)) {
        case 1:
            if (const auto found = find(s_everySet<UV1>)) return found;
            break;
        case 2:
            if (const auto found = find(s_everySet<UV2>)) return found;
            break;
        case 3:
            if (const auto found = find(s_everySet<UV3>)) return found;
            break;
        case 4:
            if (const auto found = find(s_everySet<UV4>)) return found;
            break;
    }
    return find(s_others);
}

}  // namespace

uint32_t GrFvfPackVector(const Coord3f& v) {
    // The byte is the top of the mantissa of a number from 1 to below 2.
    constexpr float half = 1048575.0f / 2097152.0f;
    const auto byte = [](float x) { return std::bit_cast<uint32_t>(1.5f + half * x) >> 15 & 0xFF; };
    return byte(v.x) << 16 | byte(v.y) << 8 | byte(v.z);
}

void GrFvfConvert(std::byte* dest, uint32_t destFvf, const std::byte* source, uint32_t sourceFvf,
                  size_t count, std::span<const GrMatrix> matrices) {
    const bool losesGroup = sourceFvf & GR_FVF_GROUP && !(destFvf & GR_FVF_GROUP);
    const bool transform = !matrices.empty() || losesGroup;
    if (!transform && destFvf == sourceFvf) {
        if (count) std::memcpy(dest, source, count * GrVertexSize(destFvf));
        return;
    }
    ASSERT(!transform || !(destFvf & GR_FVF_GROUP));
    if (const ConvertFunction convert = FindFast(destFvf, sourceFvf, transform))
        convert(dest, source, count, matrices);
    else
        ConvertAll(AnyFormats{destFvf, sourceFvf, transform}, dest, source, count, matrices);
}

void GrFvfGetDepths(std::span<float> depths, const std::byte* vertices, uint32_t fvf,
                    std::span<const Coord4f> rows) {
    ASSERT(fvf & GR_FVF_POSITION);
    const uint32_t size = GrVertexSize(fvf);
    for (float& depth : depths) {
        Coord3f p;
        std::memcpy(&p, vertices, sizeof(p));
        uint32_t group = 0;
        if (fvf & GR_FVF_GROUP)
            std::memcpy(&group, vertices + GrFvfGetOffset(fvf, GR_FVF_GROUP), sizeof(group));
        ASSERT(group < rows.size());
        const Coord4f& row = rows[group];
        depth = row.x * p.x + row.y * p.y + row.z * p.z + row.w;
        vertices += size;
    }
}

void GrFvfTransformTexCoords(std::byte* vertices, uint32_t fvf, size_t count, uint32_t texCoord,
                             const GrMatrix& matrix) {
    ASSERT(texCoord < GR_FVF_TEXCOORD_COUNT(fvf));
    const float(&m)[3][4] = matrix.m;
    if (!matrix.flags && m[0][3] == 0 && m[1][3] == 0) return;
    const uint32_t size = GrVertexSize(fvf);
    vertices += GrFvfGetOffset(fvf, 0x100u << texCoord);
    for (; count; --count, vertices += size) {
        Coord2f uv;
        std::memcpy(&uv, vertices, sizeof(uv));
        if (!matrix.flags)
            uv = {uv.x + m[0][3], uv.y + m[1][3]};
        else if (matrix.flags == GR_MATRIX_SCALE)
            uv = {m[0][0] * uv.x + m[0][3], m[1][1] * uv.y + m[1][3]};
        else
            uv = {m[0][0] * uv.x + m[0][1] * uv.y + m[0][3], m[1][0] * uv.x + m[1][1] * uv.y + m[1][3]};
        std::memcpy(vertices, &uv, sizeof(uv));
    }
}
