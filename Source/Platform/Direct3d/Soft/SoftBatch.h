// Groups of pixels that wait for their shader program, so that each of its steps runs for many groups at
// once. They can come from several triangles of one draw.
#pragma once

#include "Platform/Direct3d/Soft/SoftMerge.h"
#include "Platform/Direct3d/Soft/SoftTranslator.h"

// A value that is interpolated across a triangle, using the weights of its second and third corner.
struct SoftGradient {
    float first, toSecond, toThird;

    SIMD_INLINE static SoftGradient Between(float a, float b, float c) { return {a, b - a, c - a}; }
    SIMD_INLINE SimdFloats At(const SimdFloats& second, const SimdFloats& third) const {
        return first + second * toSecond + third * toThird;
    }
};

struct SoftCorners {
    const SoftParcel& parcel;
    const SoftTriangle& triangle;
    const SoftVertex &a, &b, &c;

    SIMD_INLINE SoftCorners(const SoftParcel& parcel, const SoftTriangle& triangle)
        : parcel(parcel),
          triangle(triangle),
          a(parcel.vertices.data()[triangle.vertices[0]]),
          b(parcel.vertices.data()[triangle.vertices[1]]),
          c(parcel.vertices.data()[triangle.vertices[2]]) {}
};

// The barycentric weights of a triangle's second and third corner.
struct SoftWeights {
    Coord2i origin;  // the first corner, in subpixels
    Coord2f ofSecond, ofThird;

    SIMD_INLINE explicit SoftWeights(const SoftCorners& corners) : origin(corners.a.place) {
        const Coord2i a = origin, b = corners.b.place, c = corners.c.place;
        const float scale = 1 / static_cast<float>(SoftGetArea(a, b, c));
        const auto scaled = [scale](int32_t length) { return static_cast<float>(length) * scale; };
        ofSecond = {scaled(c.y - a.y), scaled(a.x - c.x)};
        ofThird = {scaled(a.y - b.y), scaled(b.x - a.x)};
    }
};

// The triangle that is visible in each pixel of a tile, if its colour has yet to be computed. 0 stands for
// none.
using SoftMarks = SimdInts[SOFT_TILE_SIZE / SOFT_GROUP_HEIGHT][SOFT_TILE_SIZE / SOFT_GROUP_WIDTH];

enum ESoftBatchKind {
    SOFT_BATCH_COLORS,            // for pixels that no later triangle can cover
    SOFT_BATCH_COLORS_AND_MARKS,  // the same, and removes the marks of covered pixels
    SOFT_BATCH_MARKS,             // only finds the pixels that aren't dropped, and marks them
};

class CSoftBatch {
public:
    // `marks` belong to the tile that begins at `tileStart`.
    SIMD_INLINE CSoftBatch(const SoftPass& pass, CSoftRegisters& registers, Coord2i tileStart,
                           SoftMarks& marks)
        : m_pass(pass), m_registers(registers), m_tileStart(tileStart), m_marks(marks) {}

    SIMD_INLINE void Begin(const SoftDraw& draw, ESoftBatchKind kind, bool mergesDepth) {
        Finish();
        const SoftPixelProgram& program = *draw.pixelProgram;
        m_draw = &draw;
        m_kind = kind;
        m_program = kind == SOFT_BATCH_MARKS ? &program.keep : &program;
        m_hasUniforms = false;
        m_mergesDepth = mergesDepth;
        m_registers.Reserve(m_program->rows);
        m_inputs = m_program->inputs;
        m_isEven = false;
        for (m_varyings = 0; m_varyings < m_inputs.size(); ++m_varyings) {
            const auto& [id, place, isOnlyPlace] = m_inputs[m_varyings];
            if (id >= SOFT_VARYINGS) break;
            const uint64_t before = program.varyings & ((uint64_t{1} << id) - 1);
            m_values[m_varyings] = static_cast<uint32_t>(std::popcount(before));
            m_rows[m_varyings] = m_registers.Get(place);
        }
        m_canBeEven = m_varyings == m_inputs.size() && !program.dropsPixels && !program.makesDepth &&
                      ReadsOnlySolids(draw);
    }

    // Sets the triangle of the next groups.
    SIMD_INLINE void SetTriangle(const SoftCorners& corners, int32_t mark = 0) {
        const auto& [parcel, triangle, a, b, c] = corners;
        if (m_isEven) Finish();
        m_mark = mark;
        m_isFront = triangle.isFront;
        m_inverseW = SoftGradient::Between(a.inverseW, b.inverseW, c.inverseW);
        m_secondW = b.inverseW, m_thirdW = c.inverseW;
        for (uint32_t i = 0; i < m_varyings; ++i) {
            const float* values = parcel.values.data() + m_values[i];
            m_gradients[i] = SoftGradient::Between(values[a.values], values[b.values], values[c.values]);
        }
        if (!m_canBeEven) return;
        const bool isEven = IsEven();
        if (isEven) Finish();
        m_isEven = isEven;
    }

    SIMD_INLINE void Add(const SoftWeights& weights, Coord2i at, const SimdInts& covered,
                         const SimdInts& depth) {
        if (!m_isEven) Interpolate(weights, at);
        const uint32_t group = m_count;
        m_places[group] = at;
        m_covered[group] = covered;
        m_depths[group] = depth;
        m_newMarks[group] = m_mark;
        if (++m_count == SOFT_BATCH_GROUPS) Shade();
    }

    SIMD_INLINE void Finish() {
        if (m_count) Shade();
    }

private:
    static bool ReadsOnlySolids(const SoftDraw& draw);

    SIMD_INLINE bool IsEven() const {
        for (uint32_t i = 0; i < m_varyings; ++i)
            if (!m_inputs[i].isOnlyPlace && (m_gradients[i].toSecond != 0 || m_gradients[i].toThird != 0))
                return false;
        return true;
    }

    SIMD_INLINE void Interpolate(const SoftWeights& weights, Coord2i at) {
        const SimdInts columns = at.x + SOFT_LANE_X, rows = at.y + SOFT_LANE_Y;
        const SimdFloats x = SimdToFloats(columns * SOFT_SUBPIXELS - weights.origin.x),
                         y = SimdToFloats(rows * SOFT_SUBPIXELS - weights.origin.y);
        const SimdFloats second = x * weights.ofSecond.x + y * weights.ofSecond.y,
                         third = x * weights.ofThird.x + y * weights.ofThird.y;
        const SimdFloats w = 1 / m_inverseW.At(second, third);
        const SimdFloats trueSecond = second * m_secondW * w, trueThird = third * m_thirdW * w;

        const uint32_t group = m_count, varyings = m_varyings;
        for (uint32_t i = 0; i < varyings; ++i) m_rows[i][group] = m_gradients[i].At(trueSecond, trueThird);
        for (const SoftProgram::Source& input : m_inputs.subspan(varyings))
            m_registers.Get(input.place)[group] =
                input.id == SOFT_INPUT_FACE ? SoftSplat(m_isFront ? 1.f : -1.f)
                                            : SimdToFloats(input.id == SOFT_INPUT_X ? columns : rows);
    }

    void Shade();
    // Returns the number of remaining groups.
    uint32_t DropPixels(uint32_t count);

    const SoftPass& m_pass;
    CSoftRegisters& m_registers;
    const Coord2i m_tileStart;
    SoftMarks& m_marks;

    const SoftDraw* m_draw = nullptr;
    const SoftProgram* m_program = nullptr;
    ESoftBatchKind m_kind = SOFT_BATCH_COLORS;
    bool m_hasUniforms = false;
    bool m_mergesDepth = false;  // after the program, which can drop pixels or set the depth
    bool m_canBeEven = false;    // all its textures have a single colour
    std::span<const SoftProgram::Source> m_inputs;
    uint32_t m_varyings = 0;
    SimdFloats* m_rows[SOFT_VARYINGS];
    uint32_t m_values[SOFT_VARYINGS];  // their positions among a vertex's values

    // The current triangle
    int32_t m_mark = 0;
    bool m_isEven = false;  // the whole triangle has one colour, which is computed once
    bool m_isFront = false;
    SoftGradient m_inverseW = {};
    float m_secondW = 0, m_thirdW = 0;
    SoftGradient m_gradients[SOFT_VARYINGS];

    uint32_t m_count = 0;
    Coord2i m_places[SOFT_BATCH_GROUPS];
    SimdInts m_covered[SOFT_BATCH_GROUPS], m_depths[SOFT_BATCH_GROUPS];
    int32_t m_newMarks[SOFT_BATCH_GROUPS];
};
