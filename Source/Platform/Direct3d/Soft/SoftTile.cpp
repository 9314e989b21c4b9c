#include "Platform/Direct3d/Soft/SoftTile.h"

namespace {

// A tile has 8 × 8 blocks, so that one row of blocks fits into a register.
constexpr int32_t BLOCK = SOFT_TILE_SIZE / SIMD_LANES;
constexpr SimdInts BLOCK_COLUMNS = {0, 1, 2, 3, 4, 5, 6, 7};

// The position of a group's pixels relative to an edge, while going from group to group. Positions are
// relative to the tile's corner.
class CEdgeWalk {
public:
    SimdInts here;  // negative outside

    SIMD_INLINE CEdgeWalk(const SoftEdge& edge, const RectI& tile) : m_perX(edge.perX), m_perY(edge.perY) {
        // An edge that is farther away can't cross the tile.
        constexpr int64_t FAR = 1 << 30;
        m_atCorner = static_cast<int32_t>(std::clamp(edge.At(tile.x0, tile.y0), -FAR, FAR));
    }
    // For each block of a row, the value of the pixel farthest inside the edge.
    SIMD_INLINE SimdInts GetInnermost(int32_t row) const {
        const int32_t first = m_atCorner + row * BLOCK * m_perY;
        const int32_t within = (BLOCK - 1) * (std::max(m_perX, 0) + std::max(m_perY, 0));
        return first + within + BLOCK_COLUMNS * (BLOCK * m_perX);
    }
    SIMD_INLINE void GoTo(Coord2i at) {
        here = m_rowStart =
            m_atCorner + at.x * m_perX + at.y * m_perY + SOFT_LANE_X * m_perX + SOFT_LANE_Y * m_perY;
    }
    SIMD_INLINE void NextColumn() { here += m_perX * SOFT_GROUP_WIDTH; }
    SIMD_INLINE void NextRow() { here = m_rowStart += m_perY * SOFT_GROUP_HEIGHT; }

private:
    int32_t m_perX, m_perY, m_atCorner;
    SimdInts m_rowStart;
};

// The change of depth across a triangle, per subpixel.
struct DepthSlope {
    float first, perX, perY;

    SIMD_INLINE DepthSlope(const SoftWeights& weights, const SoftCorners& corners, float bias)
        : first(corners.a.depth + bias) {
        const float toSecond = corners.b.depth - corners.a.depth, toThird = corners.c.depth - corners.a.depth;
        perX = weights.ofSecond.x * toSecond + weights.ofThird.x * toThird;
        perY = weights.ofSecond.y * toSecond + weights.ofThird.y * toThird;
    }
};

// The greatest depth in each block of a tile, for skipping triangles that are completely hidden. Depths only
// decrease, so old values stay valid, and only skip fewer triangles.
class CFarthest {
public:
    SIMD_INLINE CFarthest() { Forget(); }

    SIMD_INLINE void Forget() {
        for (SimdInts& row : m_rows) row = SoftSplat(INT32_MAX);
        m_triangles = 0;
    }
    // Call it after each drawn triangle. `start` is the tile's corner.
    SIMD_INLINE void Count(const SoftPlane& depth, Coord2i start) {
        constexpr uint32_t TRIANGLES = 32;
        if (++m_triangles == TRIANGLES) Measure(depth, start);
    }
    // `rect` is inside the tile, and relative to its corner.
    SIMD_INLINE bool IsBehind(int32_t nearest, const RectI& rect) const {
        SimdInts isBefore = {};
        for (int32_t row = rect.y0 / BLOCK; row <= (rect.y1 - 1) / BLOCK; ++row)
            isBefore |= GetBefore(nearest, row);
        return !SoftAny(isBefore & (BLOCK_COLUMNS >= rect.x0 / BLOCK) &
                        (BLOCK_COLUMNS <= (rect.x1 - 1) / BLOCK));
    }
    // The blocks of a row in which something with this depth may be visible.
    SIMD_INLINE SimdInts GetBefore(int32_t nearest, int32_t row) const { return m_rows[row] >= nearest; }

private:
    SIMD_INLINE void Measure(const SoftPlane& depth, Coord2i start) {
        m_triangles = 0;
        const int32_t width = std::min(static_cast<int32_t>(depth.size.x) - start.x, SOFT_TILE_SIZE),
                      height = std::min(static_cast<int32_t>(depth.size.y) - start.y, SOFT_TILE_SIZE);
        for (int32_t y = 0; y < height; y += BLOCK) {
            SimdInts& row = m_rows[y / BLOCK];
            for (int32_t x = 0; x < width; x += BLOCK) {
                SimdInts farthest = {};
                for (int32_t line = y; line < std::min(y + BLOCK, height); ++line) {
                    SoftWords held;
                    std::memcpy(&held, depth.GetRow(static_cast<uint32_t>(start.y + line)) + start.x + x,
                                sizeof(held));
                    farthest = SimdMax(farthest, SimdInts(held >> SOFT_STENCIL_BITS));
                }
                row[x / BLOCK] = SoftGetLargest(farthest);
            }
        }
    }

    SimdInts m_rows[SOFT_TILE_SIZE / BLOCK];  // in the plane's depth format
    uint32_t m_triangles;
};

// Whether the new colour completely replaces the old one, so that it can be computed later.
bool Replaces(const SoftStates& states, ESoftTexel kind) {
    const uint32_t all = kind == SOFT_TEXEL_OPAQUE ? 0x00FFFFFF : 0xFFFFFFFF;
    return states.sourceBlend == D3D_BLEND_ONE && states.destBlend == D3D_BLEND_ZERO &&
           (states.colorMask & all) == all;
}

class CRasterizer {
public:
    SIMD_INLINE CRasterizer(const SoftPass& pass, uint32_t tile, SoftTileRoom& room)
        : m_pass(pass),
          m_room(room),
          m_tile(SoftGetTileRect(pass, tile)),
          m_depth(pass.depth.plane),
          m_depthMax(SoftGetDepthMax(m_depth.kind)),
          m_batch(pass, room.registers, {m_tile.x0, m_tile.y0}, room.marks) {}

    SIMD_INLINE void Draw(const SoftParcel& parcel, const SoftTriangle& triangle) {
        const SoftDraw& draw = m_pass.draws.data()[triangle.draw];
        if (&draw != m_draw) Begin(draw);
        const SoftCorners corners(parcel, triangle);
        if (m_canBeBehind && IsBehind(corners)) return;
        if (m_way == WAY_PLAIN)
            MarkPlainly(corners);
        else if (m_way == WAY_MARK)
            Mark(corners);
        else
            Shade(corners);
        if (m_states.writesDepth) m_farthest.Count(m_depth, {m_tile.x0, m_tile.y0});
    }

    SIMD_INLINE void Finish() {
        m_batch.Finish();
        ShadeMarked();
    }

private:
    enum EWay {
        WAY_PLAIN,  // marks pixels, with the usual states
        WAY_MARK,   // marks pixels
        WAY_SHADE,  // runs the program, also to find the pixels to mark
    };

    SIMD_INLINE void Begin(const SoftDraw& draw) {
        const SoftPixelProgram& program = *draw.pixelProgram;
        m_draw = &draw;
        m_states = draw.states;
        const RectI& viewport = m_states.viewport;
        m_visible = {std::max(m_tile.x0, viewport.x0), std::max(m_tile.y0, viewport.y0),
                     std::min(m_tile.x1, viewport.x1), std::min(m_tile.y1, viewport.y1)};
        // Groups may extend past the target's last column and row, where planes have room for them.
        const Coord2u size = m_pass.color.plane.size;
        m_isCut = m_visible.x0 != m_tile.x0 || m_visible.y0 != m_tile.y0 ||
                  m_visible.x1 != std::min(m_tile.x1, static_cast<int32_t>(size.x)) ||
                  m_visible.y1 != std::min(m_tile.y1, static_cast<int32_t>(size.y));

        // If depths can increase, the known depths become invalid.
        const bool movesAway = m_states.depthOutcomes & SOFT_GREATER;
        if (movesAway && m_states.writesDepth) m_farthest.Forget();
        m_canBeBehind = !movesAway && !program.makesDepth;

        const bool hasSay = program.dropsPixels || program.makesDepth;
        const bool usesDepth = m_states.writesDepth || m_states.stencilPass != D3D_STENCIL_KEEP ||
                               (m_states.depthOutcomes & m_states.stencilOutcomes) != SOFT_ANY_OUTCOME;
        m_mergesDepthEarly = usesDepth && !hasSay;
        // If depths only decrease, hidden pixels stay hidden, whatever the batch writes.
        m_rejectsEarly =
            usesDepth && hasSay && !program.makesDepth && !(m_states.depthOutcomes & SOFT_GREATER);

        const bool replaces = Replaces(m_states, m_pass.color.plane.kind);
        m_marks = replaces && !program.makesDepth;
        if (m_marks && !program.dropsPixels) {
            const bool keepsStencil = m_states.stencilPass == D3D_STENCIL_KEEP;
            const bool isUsual = m_states.writesDepth && m_states.depthOutcomes == (SOFT_LESS | SOFT_EQUAL) &&
                                 m_states.stencilOutcomes == SOFT_ANY_OUTCOME &&
                                 (keepsStencil || m_states.stencilPass == D3D_STENCIL_REPLACE);
            m_keptStencil = keepsStencil ? SOFT_STENCIL_MAX : 0;
            m_newStencil = keepsStencil ? 0 : m_states.stencilReference;
            m_way = isUsual && !m_isCut ? WAY_PLAIN : WAY_MARK;
            // The draw's triangles may hide pixels that wait in the batch.
            m_batch.Finish();
            return;
        }
        m_way = WAY_SHADE;
        if (!replaces && m_states.colorMask) {
            m_batch.Finish();
            ShadeMarked();
        }
        m_batch.Begin(draw,
                      m_marks    ? SOFT_BATCH_MARKS
                      : replaces ? SOFT_BATCH_COLORS_AND_MARKS
                                 : SOFT_BATCH_COLORS,
                      usesDepth && hasSay);
    }

    SIMD_INLINE bool IsBehind(const SoftCorners& corners) const {
        const RectI bounds = GetBounds(corners);
        return bounds.x0 >= bounds.x1 || bounds.y0 >= bounds.y1 ||
               m_farthest.IsBehind(GetNearest(corners), bounds);
    }

    // Relative to the tile's corner.
    SIMD_INLINE RectI GetBounds(const SoftCorners& corners) const {
        const RectI bounds = SoftGetBounds(corners.a.place, corners.b.place, corners.c.place, m_visible);
        return {bounds.x0 - m_tile.x0, bounds.y0 - m_tile.y0, bounds.x1 - m_tile.x0, bounds.y1 - m_tile.y0};
    }

    SIMD_INLINE int32_t GetNearest(const SoftCorners& corners) const {
        constexpr float ROUNDING = 0x1p-20f;  // of interpolation between the corners
        const float nearest = std::min(corners.a.depth, std::min(corners.b.depth, corners.c.depth)) +
                              m_states.depthBias - ROUNDING;
        return static_cast<int32_t>(std::clamp(nearest, 0.f, 1.f) * m_depthMax);
    }

    // Calls function(at, inside, depth) for each group that the triangle touches, block by block.
    template <class Function>
    SIMD_INLINE void ForGroups(const SoftCorners& corners, const SoftWeights& weights,
                               Function function) const {
        const SoftVertex &a = corners.a, &b = corners.b, &c = corners.c;
        const RectI bounds = GetBounds(corners);
        CEdgeWalk ab({a.place, b.place}, m_tile), bc({b.place, c.place}, m_tile),
            ca({c.place, a.place}, m_tile);
        const DepthSlope slope(weights, corners, m_states.depthBias);
        const Coord2i fromA = Coord2i{m_tile.x0, m_tile.y0} * SOFT_SUBPIXELS - a.place;
        const int32_t nearest = m_canBeBehind ? GetNearest(corners) : 0;
        const SimdInts columns =
            (BLOCK_COLUMNS >= bounds.x0 / BLOCK) & (BLOCK_COLUMNS <= (bounds.x1 - 1) / BLOCK);

        for (int32_t row = bounds.y0 / BLOCK; row <= (bounds.y1 - 1) / BLOCK; ++row) {
            const SimdInts isOutside = ab.GetInnermost(row) | bc.GetInnermost(row) | ca.GetInnermost(row);
            const int32_t top = std::max(row * BLOCK, bounds.y0 & -SOFT_GROUP_HEIGHT),
                          bottom = std::min((row + 1) * BLOCK, bounds.y1);
            for (uint32_t blocks = SoftGetMask(columns & ~isOutside & m_farthest.GetBefore(nearest, row));
                 blocks; blocks &= blocks - 1) {
                const int32_t column = std::countr_zero(blocks);
                const int32_t left = std::max(column * BLOCK, bounds.x0 & -SOFT_GROUP_WIDTH),
                              right = std::min((column + 1) * BLOCK, bounds.x1);
                for (CEdgeWalk* edge : {&ab, &bc, &ca}) edge->GoTo({left, top});
                for (int32_t y = top; y < bottom;
                     y += SOFT_GROUP_HEIGHT, ab.NextRow(), bc.NextRow(), ca.NextRow()) {
                    for (int32_t x = left; x < right;
                         x += SOFT_GROUP_WIDTH, ab.NextColumn(), bc.NextColumn(), ca.NextColumn()) {
                        SimdInts outside = ab.here | bc.here | ca.here;
                        const SimdInts xs = x + SOFT_LANE_X, ys = y + SOFT_LANE_Y;
                        if (m_isCut)
                            outside |= (xs - bounds.x0) | (bounds.x1 - 1 - xs) | (ys - bounds.y0) |
                                       (bounds.y1 - 1 - ys);
                        if (!SoftAny(~outside)) continue;
                        const SimdFloats depth = slope.first +
                                                 SimdToFloats(ys * SOFT_SUBPIXELS + fromA.y) * slope.perY +
                                                 SimdToFloats(xs * SOFT_SUBPIXELS + fromA.x) * slope.perX;
                        function(Coord2i{m_tile.x0 + x, m_tile.y0 + y}, ~outside >> 31,
                                 SoftQuantizeDepth(m_depth, depth));
                    }
                }
            }
        }
    }

    SIMD_INLINE void Mark(const SoftCorners& corners) {
        const auto mark = static_cast<int32_t>(m_room.marked.Count() + 1);
        SimdInts seen = {};
        ForGroups(
            corners, SoftWeights(corners), [&](Coord2i at, const SimdInts& inside, const SimdInts& depth) {
                SimdInts covered = inside;
                if (m_mergesDepthEarly) covered = SoftMergeDepth(m_states, m_depth, at, depth, covered);
                SimdInts& marks =
                    m_room
                        .marks[(at.y - m_tile.y0) / SOFT_GROUP_HEIGHT][(at.x - m_tile.x0) / SOFT_GROUP_WIDTH];
                marks = covered ? mark : marks;
                seen |= covered;
            });
        if (SimdAny(seen)) m_room.marked.Add({&corners.parcel, &corners.triangle, 0});
    }

    // A faster version of Mark for the usual states.
    SIMD_INLINE void MarkPlainly(const SoftCorners& corners) {
        const SoftVertex &a = corners.a, &b = corners.b, &c = corners.c;
        const RectI bounds = SoftGetBounds(a.place, b.place, c.place, m_visible);
        const Coord2i start = {bounds.x0 & -SOFT_GROUP_WIDTH, bounds.y0 & -SOFT_GROUP_HEIGHT};
        CEdgeWalk ab({a.place, b.place}, m_tile), bc({b.place, c.place}, m_tile),
            ca({c.place, a.place}, m_tile);
        for (CEdgeWalk* edge : {&ab, &bc, &ca}) edge->GoTo({start.x - m_tile.x0, start.y - m_tile.y0});
        const DepthSlope slope(SoftWeights(corners), corners, m_states.depthBias);
        const SimdFloats firstX = SimdToFloats((start.x + SOFT_LANE_X) * SOFT_SUBPIXELS - a.place.x);
        SimdFloats fromAY = SimdToFloats((start.y + SOFT_LANE_Y) * SOFT_SUBPIXELS - a.place.y);
        const auto mark = static_cast<int32_t>(m_room.marked.Count() + 1);
        const int32_t columns = (bounds.x1 - start.x + SOFT_GROUP_WIDTH - 1) / SOFT_GROUP_WIDTH;
        SimdInts* marks =
            &m_room
                 .marks[(start.y - m_tile.y0) / SOFT_GROUP_HEIGHT][(start.x - m_tile.x0) / SOFT_GROUP_WIDTH];
        SimdInts seen = {};
        for (int32_t y = start.y; y < bounds.y1; y += SOFT_GROUP_HEIGHT) {
            const SimdFloats rowDepth = slope.first + fromAY * slope.perY;
            SimdFloats fromAX = firstX;
            float* upper = reinterpret_cast<float*>(m_depth.GetRow(static_cast<uint32_t>(y)) + start.x);
            float* lower = upper + m_depth.pitch;
            for (int32_t i = 0; i < columns; ++i) {
                const SimdInts outside = ab.here | bc.here | ca.here;
                if (SoftAny(~outside)) {
                    const SimdInts depth =
                        SimdToInts(SoftClamp(rowDepth + fromAX * slope.perX, 0, 1) * m_depthMax);
                    const auto held = SoftWords(SoftJoin(Load4(upper), Load4(lower)));
                    const SimdInts covered = ~outside >> 31 & (depth <= SimdInts(held >> SOFT_STENCIL_BITS));
                    const SoftWords merged =
                        SoftWords(depth) << SOFT_STENCIL_BITS | (held & m_keptStencil) | m_newStencil;
                    const auto kept = SimdFloats(covered ? merged : held);
                    Store4(upper, SoftLowHalf(kept));
                    Store4(lower, SoftHighHalf(kept));
                    marks[i] = covered ? mark : marks[i];
                    seen |= covered;
                }
                ab.NextColumn(), bc.NextColumn(), ca.NextColumn();
                fromAX += float{SOFT_GROUP_WIDTH * SOFT_SUBPIXELS};
                upper += SOFT_GROUP_WIDTH, lower += SOFT_GROUP_WIDTH;
            }
            ab.NextRow(), bc.NextRow(), ca.NextRow();
            fromAY += float{SOFT_GROUP_HEIGHT * SOFT_SUBPIXELS};
            marks += SOFT_TILE_SIZE / SOFT_GROUP_WIDTH;
        }
        if (SimdAny(seen)) m_room.marked.Add({&corners.parcel, &corners.triangle, 0});
    }

    SIMD_INLINE void Shade(const SoftCorners& corners) {
        const SoftWeights weights(corners);
        bool isSet = false;
        ForGroups(corners, weights, [&](Coord2i at, const SimdInts& inside, const SimdInts& depth) {
            SimdInts covered = inside;
            if (m_mergesDepthEarly) {
                covered = SoftMergeDepth(m_states, m_depth, at, depth, covered);
                if (!m_states.colorMask) return;
            } else if (m_rejectsEarly) {
                covered &= SoftTestDepth(m_states, SoftLoadGroup(m_depth, at), depth);
            }
            if (!SoftAny(covered)) return;
            if (!std::exchange(isSet, true)) {
                if (m_marks) m_room.marked.Add({&corners.parcel, &corners.triangle, 0});
                m_batch.SetTriangle(corners, m_marks ? static_cast<int32_t>(m_room.marked.Count()) : 0);
            }
            m_batch.Add(weights, at, covered, depth);
        });
    }

    // Finds the groups in which each marked triangle is visible, and runs its program for them.
    SIMD_INLINE void ShadeMarked() {
        if (m_room.marked.IsEmpty()) return;
        SimdInts* marks = m_room.marks[0];
        constexpr uint32_t groups = sizeof(SoftMarks) / sizeof(SimdInts);
        m_room.places.Clear();
        for (uint32_t group = 0; group < groups; ++group) {
            SimdInts rest = marks[group];
            while (SimdAny(rest)) {
                const int32_t mark = SoftGetLargest(rest);
                m_room.places.Add({static_cast<uint32_t>(mark - 1), group});
                ++m_room.marked.data()[mark - 1].groups;
                rest = rest == mark ? 0 : rest;
            }
        }

        // A counting sort by triangle.
        uint32_t end = 0;
        for (SoftTileRoom::Marked& each : m_room.marked) end = each.groups += end;
        m_room.sorted.SetCountRaw(end);
        for (const auto [mark, group] : m_room.places)
            m_room.sorted.data()[--m_room.marked.data()[mark].groups] = group;

        const SoftDraw* draw = nullptr;
        const uint32_t* group = m_room.sorted.data();
        const auto count = static_cast<uint32_t>(m_room.marked.Count());
        for (uint32_t i = 0; i < count; ++i) {
            const auto& [parcel, triangle, first] = m_room.marked.data()[i];
            const uint32_t* last =
                m_room.sorted.data() + (i + 1 < count ? m_room.marked.data()[i + 1].groups : end);
            if (group == last) continue;
            const SoftDraw& own = m_pass.draws.data()[triangle->draw];
            if (&own != draw) m_batch.Begin(*(draw = &own), SOFT_BATCH_COLORS, false);
            const SoftCorners corners(*parcel, *triangle);
            const SoftWeights weights(corners);
            m_batch.SetTriangle(corners);
            for (; group != last; ++group) {
                const auto index = static_cast<int32_t>(*group);
                constexpr int32_t across = SOFT_TILE_SIZE / SOFT_GROUP_WIDTH;
                m_batch.Add(weights,
                            {m_tile.x0 + index % across * SOFT_GROUP_WIDTH,
                             m_tile.y0 + index / across * SOFT_GROUP_HEIGHT},
                            marks[index] == static_cast<int32_t>(i + 1), SimdInts{});
            }
        }
        m_batch.Finish();
        std::fill_n(marks, groups, SimdInts{});
        m_room.marked.Clear();
    }

    const SoftPass& m_pass;
    SoftTileRoom& m_room;
    const RectI m_tile;
    const SoftPlane m_depth;
    const float m_depthMax;
    CFarthest m_farthest;
    CSoftBatch m_batch;

    const SoftDraw* m_draw = nullptr;
    SoftStates m_states = {};
    RectI m_visible = {};
    bool m_isCut = false;  // the viewport excludes a part of the tile
    bool m_canBeBehind = false;
    bool m_mergesDepthEarly = false, m_rejectsEarly = false;
    bool m_marks = false;  // marks pixels first, instead of computing colours
    uint32_t m_keptStencil = 0, m_newStencil = 0;
    EWay m_way = WAY_SHADE;
};

SOFT_KERNEL void DrawTile(const SoftPass& pass, uint32_t tile, SoftTileRoom& room) {
    CRasterizer rasterizer(pass, tile, room);
    for (const auto& each : pass.parcels) {
        const SoftParcel& parcel = *each;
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

void SoftDrawTile(const SoftPass& pass, uint32_t tile, SoftTileRoom& room) { DrawTile(pass, tile, room); }
