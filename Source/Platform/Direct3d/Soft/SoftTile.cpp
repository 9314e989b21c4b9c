#include "Platform/Direct3d/Soft/SoftTile.h"

#include "Platform/Direct3d/Soft/SoftMerge.h"
#include "Platform/Direct3d/Soft/SoftTranslator.h"

namespace {

constexpr uint32_t POSITION_VALUES = 4;  // stand before a vertex's varyings

// Groups of pixels that wait for their program. They may come from many triangles of one draw.
struct Batch {
    const SoftDraw* draw = nullptr;
    bool hasUniforms = false;
    bool mergesDepthLate = false;  // since the program has a say in it
    uint32_t count = 0;
    Coord2i places[SOFT_BATCH_GROUPS];
    alignas(sizeof(SimdInts)) SimdInts covered[SOFT_BATCH_GROUPS];
    alignas(sizeof(SimdInts)) SimdInts depths[SOFT_BATCH_GROUPS];
};

SOFT_KERNEL void Shade(const SoftPass& pass, Batch& batch, CSoftRegisters& registers) {
    const SoftPixelProgram& program = *batch.draw->pixelProgram;
    const uint32_t count = std::exchange(batch.count, 0);
    if (!std::exchange(batch.hasUniforms, true))
        SoftLoadUniforms(program, pass.uniforms.data() + batch.draw->pixelUniforms, registers);
    SoftRun(program, {batch.draw->samplers.data()}, registers, count);

    // Copies, which the compiler knows that no pixel overwrites.
    const SoftStates states = batch.draw->states;
    const SoftPlane colorPlane = pass.color.plane, depthPlane = pass.depth.plane;
    const auto read = [&](uint32_t output) { return registers.Read(program.outputs.data()[output]); };
    SoftStream red = read(0), green = read(1), blue = read(2), alpha = read(3);
    const SoftStream keep = read(SOFT_OUTPUT_KEEP), ownDepth = read(SOFT_OUTPUT_DEPTH);
    for (uint32_t group = 0; group < count; ++group) {
        SimdInts covered = batch.covered[group];
        if (program.dropsPixels) covered &= keep[group] != 0;
        if (batch.mergesDepthLate) {
            const SimdInts depth =
                program.makesDepth ? SoftQuantizeDepth(depthPlane, ownDepth[group]) : batch.depths[group];
            covered = SoftMergeDepth(states, depthPlane, batch.places[group], depth, covered);
        }
        SoftMergeColor(states, colorPlane, batch.places[group],
                       {{red.Next(), green.Next(), blue.Next(), alpha.Next()}}, covered);
    }
}

// A value across a triangle, by the weights of its second and third corner.
struct Gradient {
    float first, toSecond, toThird;

    SIMD_INLINE static Gradient Between(float a, float b, float c) { return {a, b - a, c - a}; }
    SIMD_INLINE SimdFloats At(const SimdFloats& second, const SimdFloats& third) const {
        return first + second * toSecond + third * toThird;
    }
};

// Which pixels of a group lie on the inner side of an edge, for one group after the other.
struct EdgeWalk {
    SimdInts rowStart, here;
    int32_t across, down;

    SIMD_INLINE EdgeWalk(const SoftEdge& edge, Coord2i start)
        : across(edge.perX * SOFT_GROUP_WIDTH), down(edge.perY * SOFT_GROUP_HEIGHT) {
        // From farther away than this it can't change its sign within a tile.
        constexpr int64_t FAR = 1 << 30;
        const auto first = static_cast<int32_t>(std::clamp(edge.At(start.x, start.y), -FAR, FAR));
        here = rowStart = first + SOFT_LANE_X * edge.perX + SOFT_LANE_Y * edge.perY;
    }
    SIMD_INLINE void NextColumn() { here += across; }
    SIMD_INLINE void NextRow() { here = rowStart += down; }
};

class CRasterizer {
public:
    SIMD_INLINE CRasterizer(const SoftPass& pass, uint32_t tile, CSoftRegisters& registers)
        : m_pass(pass),
          m_registers(registers),
          m_tile(SoftGetTileRect(pass, tile)),
          m_depth(pass.depth.plane) {}

    SIMD_INLINE void Draw(const SoftParcel& parcel, const SoftTriangle& triangle) {
        const SoftDraw& draw = m_pass.draws.data()[triangle.draw];
        if (&draw != m_batch.draw) Start(draw);
        const SoftVertex* vertices = parcel.vertices.data();
        const SoftVertex &a = vertices[triangle.vertices[0]], &b = vertices[triangle.vertices[1]],
                         &c = vertices[triangle.vertices[2]];
        const RectI bounds = SoftGetBounds(a.place, b.place, c.place, m_visible);
        const Coord2i start = {bounds.x0 & -SOFT_GROUP_WIDTH, bounds.y0 & -SOFT_GROUP_HEIGHT};
        EdgeWalk ab({a.place, b.place}, start), bc({b.place, c.place}, start), ca({c.place, a.place}, start);

        // The weights of b and c are the areas that a pixel spans with the sides across from them.
        const float scale = 1 / static_cast<float>(SoftGetArea(a.place, b.place, c.place));
        const auto scaled = [scale](int32_t length) { return static_cast<float>(length) * scale; };
        const Coord2f ofB = {scaled(c.place.y - a.place.y), scaled(a.place.x - c.place.x)};
        const Coord2f ofC = {scaled(a.place.y - b.place.y), scaled(b.place.x - a.place.x)};
        Gradient depth = Gradient::Between(a.depth, b.depth, c.depth);
        depth.first += m_states.depthBias;
        bool hasGradients = false;

        for (int32_t y = start.y; y < bounds.y1;
             y += SOFT_GROUP_HEIGHT, ab.NextRow(), bc.NextRow(), ca.NextRow()) {
            const SimdInts rows = y + SOFT_LANE_Y;
            const SimdInts rowsOutside = (rows - bounds.y0) | (bounds.y1 - 1 - rows);
            const SimdFloats fromAY = SimdToFloats(rows * SOFT_SUBPIXELS - a.place.y);
            for (int32_t x = start.x; x < bounds.x1;
                 x += SOFT_GROUP_WIDTH, ab.NextColumn(), bc.NextColumn(), ca.NextColumn()) {
                const SimdInts columns = x + SOFT_LANE_X;
                const SimdInts outside = ab.here | bc.here | ca.here | rowsOutside | (columns - bounds.x0) |
                                         (bounds.x1 - 1 - columns);
                if (!SoftAny(~outside)) continue;

                const SimdFloats fromAX = SimdToFloats(columns * SOFT_SUBPIXELS - a.place.x);
                const SimdFloats second = fromAX * ofB.x + fromAY * ofB.y,
                                 third = fromAX * ofC.x + fromAY * ofC.y;
                if (!Queue({x, y}, ~outside >> 31, depth.At(second, third))) continue;
                if (!std::exchange(hasGradients, true)) FindGradients(parcel.values.data(), a, b, c);
                const SimdFloats w =
                    1 / Gradient::Between(a.inverseW, b.inverseW, c.inverseW).At(second, third);
                Interpolate(second * b.inverseW * w, third * c.inverseW * w);
                if (m_varyings != m_inputs.size()) AddOwnInputs(columns, rows, triangle.isFront);
                if (++m_batch.count == SOFT_BATCH_GROUPS) Shade(m_pass, m_batch, m_registers);
            }
        }
    }

    SIMD_INLINE void Finish() {
        if (m_batch.count) Shade(m_pass, m_batch, m_registers);
    }

private:
    SIMD_INLINE void Start(const SoftDraw& draw) {
        Finish();
        const SoftPixelProgram& program = *draw.pixelProgram;
        m_states = draw.states;
        const RectI& viewport = m_states.viewport;
        m_visible = {std::max(m_tile.x0, viewport.x0), std::max(m_tile.y0, viewport.y0),
                     std::min(m_tile.x1, viewport.x1), std::min(m_tile.y1, viewport.y1)};
        m_registers.Reserve(program.rows);
        m_inputs = program.inputs;
        m_varyings = static_cast<uint32_t>(std::popcount(program.varyings));
        for (uint32_t i = 0; i < m_varyings; ++i) m_rows[i] = m_registers.Get(m_inputs[i].place);

        const bool usesDepth = m_states.writesDepth || m_states.stencilPass != D3D_STENCIL_KEEP ||
                               (m_states.depthOutcomes & m_states.stencilOutcomes) != SOFT_ANY_OUTCOME;
        m_batch.draw = &draw;
        m_batch.hasUniforms = false;
        m_batch.mergesDepthLate = usesDepth && (program.dropsPixels || program.makesDepth);
        m_mergesDepthEarly = usesDepth && !m_batch.mergesDepthLate;
        // While depth only comes nearer, what is hidden now stays so, whatever the batch will write.
        m_rejectsEarly =
            m_batch.mergesDepthLate && !program.makesDepth && !(m_states.depthOutcomes & SOFT_GREATER);
    }

    // Makes the group the batch's next, unless there is nothing to shade in it.
    SIMD_INLINE bool Queue(Coord2i at, const SimdInts& inside, const SimdFloats& exactDepth) {
        SimdInts covered = inside;
        const SimdInts depth = SoftQuantizeDepth(m_depth, exactDepth);
        if (m_mergesDepthEarly) {
            covered = SoftMergeDepth(m_states, m_depth, at, depth, covered);
            if (!m_states.colorMask) return false;
        } else if (m_rejectsEarly) {
            covered &= SoftTestDepth(m_states, SoftLoadGroup(m_depth, at), depth);
        }
        m_batch.places[m_batch.count] = at;
        m_batch.covered[m_batch.count] = covered;
        m_batch.depths[m_batch.count] = depth;
        return SoftAny(covered);
    }

    SIMD_INLINE void FindGradients(const float* values, const SoftVertex& a, const SoftVertex& b,
                                   const SoftVertex& c) {
        values += POSITION_VALUES;
        for (size_t i = 0; i < m_varyings; ++i)
            m_gradients[i] =
                Gradient::Between(values[a.values + i], values[b.values + i], values[c.values + i]);
    }

    SIMD_INLINE void Interpolate(const SimdFloats& second, const SimdFloats& third) {
        const uint32_t group = m_batch.count, varyings = m_varyings;
        for (uint32_t i = 0; i < varyings; ++i) m_rows[i][group] = m_gradients[i].At(second, third);
    }

    SIMD_INLINE void AddOwnInputs(const SimdInts& columns, const SimdInts& rows, bool isFront) {
        for (const auto& [id, place] : m_inputs.subspan(m_varyings))
            m_registers.Get(place)[m_batch.count] = id == SOFT_INPUT_FACE
                                                        ? SoftSplat(isFront ? 1.f : -1.f)
                                                        : SimdToFloats(id == SOFT_INPUT_X ? columns : rows);
    }

    const SoftPass& m_pass;
    CSoftRegisters& m_registers;
    const RectI m_tile;
    const SoftPlane m_depth;
    Batch m_batch;

    // Of the batch's draw.
    SoftStates m_states = {};
    RectI m_visible = {};
    bool m_mergesDepthEarly = false, m_rejectsEarly = false;
    std::span<const SoftProgram::Source> m_inputs;
    uint32_t m_varyings = 0;
    SimdFloats* m_rows[SOFT_VARYINGS];

    Gradient m_gradients[SOFT_VARYINGS];  // of the triangle
};

SOFT_KERNEL void DrawTile(const SoftPass& pass, std::span<const SoftParcel> parcels, uint32_t tile,
                          CSoftRegisters& registers) {
    CRasterizer rasterizer(pass, tile, registers);
    for (const SoftParcel& parcel : parcels) {
        const uint32_t* starts = parcel.binStarts.data() + tile;
        for (uint32_t i = starts[0]; i < starts[1]; ++i)
            rasterizer.Draw(parcel, parcel.triangles.data()[parcel.binned.data()[i]]);
    }
    rasterizer.Finish();
}

}  // namespace

RectI SoftGetTileRect(const SoftPass& pass, uint32_t tile) {
    const auto x = static_cast<int32_t>(tile % pass.tiles.x) * SOFT_TILE_SIZE;
    const auto y = static_cast<int32_t>(tile / pass.tiles.x) * SOFT_TILE_SIZE;
    return {x, y, x + SOFT_TILE_SIZE, y + SOFT_TILE_SIZE};
}

void SoftDrawTile(const SoftPass& pass, std::span<const SoftParcel> parcels, uint32_t tile,
                  CSoftRegisters& registers) {
    DrawTile(pass, parcels, tile, registers);
}
