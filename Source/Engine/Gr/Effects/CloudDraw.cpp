#include <array>
#include <cstddef>

#include "Base/Rtl/Float4.h"
#include "Engine/Gr/Effects/CloudObject.h"

namespace {

constexpr uint32_t TURNS = 16;  // in which flat particles lie

// A particle's corners are a quarter turn apart, and have their places in the texture's cell.
struct Corner {
    uint32_t turn;
    Coord2f uv;
};
constexpr Corner QUAD[] = {{0, {0, 0}}, {4, {1, 0}}, {8, {1, 1}}, {12, {0, 1}}};
constexpr uint8_t QUAD_INDICES[] = {0, 1, 3, 3, 1, 2};
constexpr Corner LOOSE_QUAD[] = {QUAD[0], QUAD[1], QUAD[3], QUAD[3], QUAD[1], QUAD[2]};
// The texture fills a square in the middle.
constexpr Corner TRIANGLE[] = {{0, {0.5f, -1}}, {4, {1.5f, 1}}, {8, {-0.5f, 1}}};

// Indices for as many quads as 16 bits can name.
TArray<uint16_t> MakeQuadIndices() {
    TArray<uint16_t> indices;
    for (uint32_t first = 0; first < EFFECT_VERTICES_MAX; first += std::size(QUAD))
        for (const uint32_t corner : QUAD_INDICES) indices.Add(static_cast<uint16_t>(first + corner));
    return indices;
}

using Offsets = std::array<Float4, TURNS>;

Float4 ToFloat4(const Coord3f& v) { return Float4{v.x, v.y, v.z, 0}; }
Float4 GetColumn(const GrMatrix& m, int column) {
    return Float4{m.m[0][column], m.m[1][column], m.m[2][column], 0};
}

Offsets GetFlatOffsets(float size) {
    Offsets offsets;
    for (uint32_t i = 0; i < TURNS; ++i) {
        const float angle = static_cast<float>(i) * -2 * MATH_PI / TURNS;
        offsets[i] = Float4{std::cos(angle), std::sin(angle), 0, 0} * (size / 2);
    }
    return offsets;
}

// In the space of the view, turned into the world.
Offsets GetFacingOffsets(bool isQuad, float size, const GrMatrix& view) {
    constexpr Coord3f quad[] = {{-0.5f, 0.5f, 0}, {0.5f, 0.5f, 0}, {0.5f, -0.5f, 0}, {-0.5f, -0.5f, 0}};
    constexpr Coord3f triangle[] = {{0, 1.5f, 0}, {1, -0.5f, 0}, {-1, -0.5f, 0}};
    Offsets offsets{};
    uint32_t turn = 0;
    for (const Coord3f& corner : isQuad ? std::span<const Coord3f>(quad) : triangle) {
        offsets[turn] = ToFloat4(GrMatrixInverseDirection(view, corner * size));
        turn += TURNS / 4;
    }
    return offsets;
}

// Falls as the depth rises.
uint32_t MakeKey(float depth) {
    const auto bits = std::bit_cast<uint32_t>(depth);
    return bits >> 31 ? bits : ~bits & 0x7FFFFFFF;
}

struct SortKey {
    uint32_t key;
    uint32_t particle;
};
// A radix sort, by the keys' bytes from the lowest to the highest. The result is in the first array again.
void SortKeys(TArray<SortKey>& keys, TArray<SortKey>& scratch) {
    uint32_t starts[4][256] = {};
    for (const SortKey& key : keys)
        for (int byte = 0; byte < 4; ++byte) ++starts[byte][key.key >> byte * 8 & 0xFF];
    scratch.SetCountRaw(keys.Count());
    for (int byte = 0; byte < 4; ++byte) {
        uint32_t start = 0;
        for (uint32_t& place : starts[byte]) start += std::exchange(place, start);
        SortKey* const sorted = scratch.data();
        for (const SortKey& key : keys) sorted[starts[byte][key.key >> byte * 8 & 0xFF]++] = key;
        std::swap(keys, scratch);
    }
}

}  // namespace

uint32_t CGrCloud::GetVertexCount() const {
    const size_t corners = !HasQuads()    ? std::size(TRIANGLE)
                           : HasIndices() ? std::size(QUAD)
                                          : std::size(LOOSE_QUAD);
    return static_cast<uint32_t>(m_particles.Count() * corners);
}

uint32_t CGrCloud::GetIndexCount() const {
    return HasIndices() ? static_cast<uint32_t>(m_particles.Count() * std::size(QUAD_INDICES)) : 0;
}

// From far to near. The particles keep their new order, so that nothing changes while no sorting is wanted.
void CGrCloud::Sort(const Coord3f& away) {
    static TArray<SortKey> s_keys, s_scratch;
    static TArray<Particle> s_particles;
    s_keys.SetCountRaw(m_particles.Count());
    for (uint32_t i = 0; i < m_particles.Count(); ++i)
        s_keys.data()[i] = {MakeKey(MathDot(m_particles.data()[i].position, away)), i};
    SortKeys(s_keys, s_scratch);
    s_particles.SetCountRaw(m_particles.Count());
    Particle* sorted = s_particles.data();
    for (const SortKey& key : s_keys) *sorted++ = m_particles.data()[key.particle];
    std::copy(s_particles.begin(), s_particles.end(), m_particles.begin());
}

bool CGrCloud::Output(const DdiDynamicOutput& output) {
    const GrMatrix& transform = output.transforms[0];
    const GrMatrix& view = output.camera.view;
    if (output.flags & GR_MATERIAL_SORT_MASK && m_particles.Count() > 1) {
        const auto getDepth = [&](int column) {
            return view.m[2][0] * transform.m[0][column] + view.m[2][1] * transform.m[1][column] +
                   view.m[2][2] * transform.m[2][column];
        };
        Sort({getDepth(0), getDepth(1), getDepth(2)});
    }

    const float size = MathLength(Coord3f{transform.m[0][0], transform.m[0][1], transform.m[0][2]});
    const bool isFlat = m_flags & GR_CLOUD_FLAT;
    const Offsets offsets = isFlat ? GetFlatOffsets(size) : GetFacingOffsets(HasQuads(), size, view);
    const std::span<const Corner> corners = !HasQuads()    ? std::span<const Corner>(TRIANGLE)
                                            : HasIndices() ? std::span<const Corner>(QUAD)
                                                           : LOOSE_QUAD;
    const Float4 x = GetColumn(transform, 0), y = GetColumn(transform, 1), z = GetColumn(transform, 2),
                 origin = GetColumn(transform, 3);
    // The compiler can't know that writing vertices doesn't change members.
    const CEffectTimeline timeline = m_timeline;
    const auto colors = m_colors.GetView();
    const auto scales = m_scales.GetView();
    const std::span<const Coord2f> frames = m_frames;
    const Coord2f cellSize = m_cellSize;
    const float framesPerSecond = m_framesPerSecond;
    const uint32_t flags = output.flags;

    EffectVertex* vertex = EffectGetVertices(output, GetVertexCount());
    for (const Particle& particle : m_particles) {
        const uint32_t entry = timeline.GetIndex(particle.age);
        const auto color = std::bit_cast<float>(EffectGetColor(colors[entry], flags));
        const float scale = scales[entry];
        const Coord3f& p = particle.position;
        const Float4 center = origin + x * p.x + y * p.y + z * p.z;
        const uint32_t turn = isFlat ? static_cast<uint32_t>(particle.variant) : 0;
        Coord2f cell = frames[0];
        if (frames.size() > 1)
            cell = frames[static_cast<uint32_t>(framesPerSecond * particle.age + 0.5f) % frames.size()];
        for (const Corner& corner : corners) {
            Float4 place = center + offsets[(turn + corner.turn) % TURNS] * scale;
            static_assert(offsetof(EffectVertex, color) == 12);
            place[3] = color;
            Store4(vertex, place);
            vertex->uv = {cell.x + corner.uv.x * cellSize.x, cell.y + corner.uv.y * cellSize.y};
            ++vertex;
        }
    }

    ASSERT(output.indices.size() == GetIndexCount());
    static const TArray<uint16_t> s_quadIndices = MakeQuadIndices();
    std::copy_n(s_quadIndices.begin(), output.indices.size(), output.indices.begin());
    return true;
}
