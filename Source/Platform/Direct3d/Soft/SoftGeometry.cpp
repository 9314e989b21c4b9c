#include "Platform/Direct3d/Soft/SoftGeometry.h"

#include <numeric>

namespace {

// Triangles are clipped only at this distance from the viewport's centre, in pixels: the limit of the
// rasterizer's integers.
constexpr float GUARD_BAND = 8000;

enum EPlane : uint32_t { NEAR, FAR, LEFT, RIGHT, BOTTOM, TOP, PLANES };
constexpr uint32_t UNUSABLE = 1 << PLANES;  // the position isn't finite

constexpr uint32_t POSITION_VALUES = 4;  // come before a vertex's varyings
constexpr uint32_t NOT_KEPT = UINT32_MAX;

template <class T>
T Load(const std::byte* from) {
    T value;
    std::memcpy(&value, from, sizeof(value));
    return value;
}

void FetchInput(const SoftDraw& draw, uint32_t id, std::span<const uint32_t> sources, float* lanes) {
    const uint32_t component = id % 4;
    const auto fetch = [&](uint32_t offset, auto read) {
        const std::byte* first = draw.vertices.get() + offset;
        const size_t stride = draw.stride;
        for (const uint32_t source : sources) *lanes++ = read(first + source * stride);
    };
    for (const D3dVertexElement& element : *draw.elements) {
        if (SoftMakeElementId(element.usage, element.index) != id - component) continue;
        if (element.type == D3D_ELEMENT_COLOR)
            return fetch(element.offset + (component == 3 ? 3 : 2 - component),
                         [](const std::byte* at) { return Load<uint8_t>(at) * (1.f / 255); });
        if (element.type == D3D_ELEMENT_BYTES) return fetch(element.offset + component, Load<uint8_t>);
        if (component < 2u + element.type - D3D_ELEMENT_FLOAT2)
            return fetch(element.offset + 4 * component, [](const std::byte* at) { return Load<float>(at); });
    }
    std::fill_n(lanes, sources.size(), component == 3 ? 1.f : 0.f);
}

int32_t Round(float value) { return _mm_cvt_ss2si(_mm_set_ss(value)); }

}  // namespace

void CSoftGeometry::Prepare(const SoftPass& pass, std::span<const SoftSlice> slices, SoftParcel& parcel) {
    m_parcel = &parcel;
    m_tiles = pass.tiles;
    m_touches.Clear();
    parcel.values.Clear();
    parcel.vertices.Clear();
    parcel.triangles.Clear();
    for (const SoftSlice& slice : slices) PrepareSlice(pass, slice);
    SortByTiles();
}

void CSoftGeometry::PrepareSlice(const SoftPass& pass, const SoftSlice& slice) {
    m_drawIndex = slice.draw;
    m_draw = &pass.draws[slice.draw];
    const RectI& viewport = m_draw->states.viewport;
    const Coord2f size = {static_cast<float>(viewport.Width()), static_cast<float>(viewport.Height())};
    m_halfSize = size * (SOFT_SUBPIXELS / 2);
    m_middle = Coord2f{static_cast<float>(viewport.x0), static_cast<float>(viewport.y0)} * SOFT_SUBPIXELS +
               m_halfSize;
    m_guardBand = {2 * GUARD_BAND / size.x, 2 * GUARD_BAND / size.y};

    const size_t firstTouch = m_touches.Count();
    FindVertices(slice);
    ShadeVertices(pass);
    const uint32_t* end = m_corners.data() + m_corners.Count();
    for (const uint32_t* corner = m_corners.data(); corner != end; corner += m_draw->corners) {
        if (m_draw->corners == 2) {
            ClipLine(corner[0], corner[1]);
            continue;
        }
        const Shaded* vertices = m_vertices.data();
        if (vertices[corner[0]].outside | vertices[corner[1]].outside | vertices[corner[2]].outside)
            ClipTriangle(corner[0], corner[1], corner[2]);
        else
            AddFace(corner[0], corner[1], corner[2]);
    }
    CopyKept();
    const SoftStates& states = m_draw->states;
    if (m_draw->pixelProgram->dropsPixels && states.writesDepth && !(states.depthOutcomes & SOFT_GREATER) &&
        states.sourceBlend == D3D_BLEND_ONE && states.destBlend == D3D_BLEND_ZERO)
        SortByDepth(std::span(m_touches).subspan(firstTouch));
}

// Sorts alpha-tested triangles, such as leaves, from near to far. They hide each other only once their
// programs have decided which pixels to keep, so this saves running programs for hidden pixels.
void CSoftGeometry::SortByDepth(std::span<Touch> touches) {
    m_distances.Clear();
    for (const Touch& touch : touches) {
        const auto getDepth = [&](uint32_t corner) {
            return m_parcel->vertices[m_parcel->triangles[touch.triangle].vertices[corner]].depth;
        };
        m_distances.Add({std::min(getDepth(0), std::min(getDepth(1), getDepth(2))), touch});
    }
    std::ranges::stable_sort(m_distances, {}, &Distance::nearest);
    std::ranges::transform(m_distances, touches.begin(), &Distance::touch);
}

void CSoftGeometry::FindVertices(const SoftSlice& slice) {
    const uint32_t corners = m_draw->corners, count = slice.primitives * corners;
    m_corners.SetCountRaw(count);
    m_sources.SetCountRaw(count);
    if (!m_draw->indices) {
        std::iota(m_sources.begin(), m_sources.end(), slice.firstPrimitive * corners);
        std::iota(m_corners.begin(), m_corners.end(), 0);
        return;
    }

    m_seen.SetCount(UINT16_MAX + 1);
    uint32_t *seen = m_seen.data(), *sources = m_sources.data(), *corner = m_corners.data();
    uint32_t found = 0;
    const uint16_t* indices = m_draw->indices.get() + slice.firstPrimitive * corners;
    for (const uint16_t* end = indices + count; indices != end; indices += corners) {
        if (std::max({indices[0], indices[1], indices[corners - 1]}) >= m_draw->vertexCount) continue;
        for (const uint16_t index : std::span(indices, corners)) {
            // Old values of earlier slices fail this check, so the array needn't be cleared.
            if (seen[index] >= found || sources[seen[index]] != index) sources[seen[index] = found++] = index;
            *corner++ = seen[index];
        }
    }
    m_sources.SetCountRaw(found);
    m_corners.SetCountRaw(static_cast<size_t>(corner - m_corners.data()));
}

void CSoftGeometry::ShadeVertices(const SoftPass& pass) {
    const SoftProgram& program = *m_draw->vertexProgram;
    SoftLoadUniforms(program, pass.uniforms.data() + m_draw->vertexUniforms, m_registers);
    SoftBindings bindings;
    if (program.looksUp) bindings.table = std::span(pass.tables).subspan(m_draw->table, D3D_VERTEX_CONSTANTS);

    const size_t stride = program.outputs.Count();
    m_values.SetCountRaw(m_sources.Count() * stride);
    m_vertices.SetCountRaw(m_sources.Count());
    size_t first = 0;
    Shaded* vertex = m_vertices.data();
    for (std::span<const uint32_t> rest = m_sources; !rest.empty();) {
        const auto batch = rest.first(std::min<size_t>(rest.size(), SOFT_BATCH_SIZE));
        rest = rest.subspan(batch.size());
        for (const SoftProgram::Source& input : program.inputs)
            FetchInput(*m_draw, input.id, batch, reinterpret_cast<float*>(m_registers.Get(input.place)));
        SoftRun(program.steps, bindings, m_registers,
                static_cast<uint32_t>(batch.size() + SIMD_LANES - 1) / SIMD_LANES);

        float* column = m_values.data() + first;
        for (const SoftPlace output : program.outputs) {
            const auto* lanes = reinterpret_cast<const float*>(m_registers.Get(output));
            for (size_t i = 0; i < batch.size(); ++i) column[i * stride] = lanes[output.isVarying ? i : 0];
            ++column;
        }
        for (size_t i = 0; i < batch.size(); ++i, first += stride)
            *vertex++ = Project(static_cast<uint32_t>(first));
    }
}

CSoftGeometry::Shaded CSoftGeometry::Project(uint32_t values) const {
    const float* position = m_values.data() + values;
    const float x = position[0], y = position[1], z = position[2], w = position[3];
    const float reachX = w * m_guardBand.x, reachY = w * m_guardBand.y, inverseW = 1 / w;
    const uint32_t outside = (z < 0) << NEAR | (z > w) << FAR | (x < -reachX) << LEFT |
                             (x > reachX) << RIGHT | (y < -reachY) << BOTTOM | (y > reachY) << TOP |
                             (std::isfinite(x + y + z + w) ? 0 : UNUSABLE);
    // Rounding can leave a clipped vertex slightly outside.
    const auto keepInside = [](float value, float reach) { return std::min(reach, std::max(-reach, value)); };
    return {{{Round(m_middle.x + keepInside(x * inverseW, m_guardBand.x) * m_halfSize.x),
              Round(m_middle.y - keepInside(y * inverseW, m_guardBand.y) * m_halfSize.y)},
             z * inverseW,
             inverseW,
             values},
            outside,
            NOT_KEPT};
}

// Negative on the outer side of the plane.
float CSoftGeometry::GetDistance(uint32_t vertex, uint32_t plane) const {
    const float* position = m_values.data() + m_vertices[vertex].vertex.values;
    const float x = position[0], y = position[1], z = position[2], w = position[3];
    const float distances[PLANES] = {
        z, w - z, w * m_guardBand.x + x, w * m_guardBand.x - x, w * m_guardBand.y + y, w * m_guardBand.y - y};
    return distances[plane];
}

// Always computed from the inner vertex, so that triangles with a common edge get the same new vertex.
uint32_t CSoftGeometry::Cut(uint32_t inside, uint32_t outside, uint32_t plane) {
    const float distance = GetDistance(inside, plane),
                share = distance / (distance - GetDistance(outside, plane));
    const auto first = static_cast<uint32_t>(m_values.Count());
    const uint32_t from = m_vertices[inside].vertex.values, to = m_vertices[outside].vertex.values;
    for (size_t i = 0; i < m_draw->vertexProgram->outputs.Count(); ++i)
        m_values.Add(m_values[from + i] + (m_values[to + i] - m_values[from + i]) * share);
    return static_cast<uint32_t>(m_vertices.Add(Project(first)));
}

void CSoftGeometry::ClipLine(uint32_t from, uint32_t to) {
    const uint32_t crossed = m_vertices[from].outside | m_vertices[to].outside;
    if (crossed & UNUSABLE) return;
    for (uint32_t plane = 0; crossed && plane < PLANES; ++plane) {
        const bool isFromOut = GetDistance(from, plane) < 0, isToOut = GetDistance(to, plane) < 0;
        if (isFromOut && isToOut) return;
        if (isFromOut) from = Cut(to, from, plane);
        if (isToOut) to = Cut(from, to, plane);
    }
    AddLine(from, to);
}

void CSoftGeometry::ClipTriangle(uint32_t a, uint32_t b, uint32_t c) {
    const auto outside = [this](uint32_t vertex) { return m_vertices[vertex].outside; };
    const uint32_t crossed = outside(a) | outside(b) | outside(c);
    if (outside(a) & outside(b) & outside(c) || crossed & UNUSABLE) return;

    // Each plane adds one corner. With rounding errors, at worst half as many as there are.
    std::array<uint32_t, 32> corners = {a, b, c}, kept;
    uint32_t count = 3;
    for (uint32_t plane = 0; plane < PLANES; ++plane) {
        // Positions behind the camera give wrong results for the side planes. So if the near plane cuts the
        // triangle, all planes are checked.
        if (!(crossed & (1 << plane | 1 << NEAR))) continue;
        uint32_t keptCount = 0;
        for (uint32_t i = 0; i < count; ++i) {
            const uint32_t from = corners[i], to = corners[(i + 1) % count];
            const bool isFromIn = GetDistance(from, plane) >= 0, isToIn = GetDistance(to, plane) >= 0;
            if (isFromIn) kept[keptCount++] = from;
            if (isFromIn != isToIn)
                kept[keptCount++] = isFromIn ? Cut(from, to, plane) : Cut(to, from, plane);
        }
        std::copy_n(kept.begin(), count = keptCount, corners.begin());
    }
    for (uint32_t i = 2; i < count; ++i) AddFace(corners[0], corners[i - 1], corners[i]);
}

// Draws a line as a band that covers one pixel in each column, or in each row if it is steep.
void CSoftGeometry::AddLine(uint32_t from, uint32_t to) {
    const auto getPlace = [this](uint32_t vertex) -> Coord2i& { return m_vertices[vertex].vertex.place; };
    const Coord2i way = getPlace(to) - getPlace(from);
    const bool isSteep = std::abs(way.y) > std::abs(way.x);
    const Coord2i aside = isSteep ? Coord2i{SOFT_SUBPIXELS / 2, 0} : Coord2i{0, SOFT_SUBPIXELS / 2};
    const auto first = static_cast<uint32_t>(m_vertices.Count());
    for (const auto& [end, shift] : {std::pair(from, -aside), {to, -aside}, {to, aside}, {from, aside}}) {
        Shaded corner = m_vertices[end];
        corner.vertex.place += shift;
        corner.kept = NOT_KEPT;
        m_vertices.Add(corner);
    }
    const int64_t area = SoftGetArea(getPlace(first), getPlace(first + 1), getPlace(first + 2));
    if (!area) return;
    AddTriangle(first, first + 1, first + 2, area > 0);
    AddTriangle(first, first + 2, first + 3, area > 0);
}

void CSoftGeometry::AddFace(uint32_t a, uint32_t b, uint32_t c) {
    const Shaded* vertices = m_vertices.data();
    const int64_t area =
        SoftGetArea(vertices[a].vertex.place, vertices[b].vertex.place, vertices[c].vertex.place);
    if (!area || m_draw->states.cull == (area > 0 ? D3D_CULL_CLOCKWISE : D3D_CULL_COUNTERCLOCKWISE)) return;
    if (!m_draw->states.isWireframe) return AddTriangle(a, b, c, area > 0);
    AddLine(a, b);
    AddLine(b, c);
    AddLine(c, a);
}

void CSoftGeometry::AddTriangle(uint32_t a, uint32_t b, uint32_t c, bool isClockwise) {
    if (!isClockwise) std::swap(b, c);
    const Shaded* vertices = m_vertices.data();
    const Coord2i corners[] = {vertices[a].vertex.place, vertices[b].vertex.place, vertices[c].vertex.place};
    const RectI bounds = SoftGetBounds(corners[0], corners[1], corners[2], m_draw->states.viewport);
    if (bounds.Width() <= 0 || bounds.Height() <= 0) return;

    const auto triangle = static_cast<uint32_t>(
        m_parcel->triangles.Add({{Keep(a), Keep(b), Keep(c)}, m_drawIndex, isClockwise}));
    const RectI tiles = {bounds.x0 / SOFT_TILE_SIZE, bounds.y0 / SOFT_TILE_SIZE,
                         (bounds.x1 - 1) / SOFT_TILE_SIZE, (bounds.y1 - 1) / SOFT_TILE_SIZE};
    const auto missesTile = [&](const SoftEdge& edge, int32_t x, int32_t y) {
        return edge.At(x * SOFT_TILE_SIZE + (edge.perX > 0 ? SOFT_TILE_SIZE - 1 : 0),
                       y * SOFT_TILE_SIZE + (edge.perY > 0 ? SOFT_TILE_SIZE - 1 : 0)) < 0;
    };
    const bool mayMiss = tiles.x0 != tiles.x1 && tiles.y0 != tiles.y1;
    for (int32_t y = tiles.y0; y <= tiles.y1; ++y) {
        for (int32_t x = tiles.x0; x <= tiles.x1; ++x) {
            if (mayMiss &&
                (missesTile({corners[0], corners[1]}, x, y) || missesTile({corners[1], corners[2]}, x, y) ||
                 missesTile({corners[2], corners[0]}, x, y)))
                continue;
            m_touches.Add({static_cast<uint32_t>(y) * m_tiles.x + static_cast<uint32_t>(x), triangle});
        }
    }
}

uint32_t CSoftGeometry::Keep(uint32_t vertex) {
    uint32_t& kept = m_vertices.data()[vertex].kept;
    if (kept == NOT_KEPT) kept = static_cast<uint32_t>(m_parcel->vertices.Count() + m_kept.Add(vertex));
    return kept;
}

void CSoftGeometry::CopyKept() {
    const auto varyings = static_cast<uint32_t>(m_draw->vertexProgram->outputs.Count()) - POSITION_VALUES;
    auto firstValue = static_cast<uint32_t>(m_parcel->values.Count());
    const size_t firstVertex = m_parcel->vertices.Count();
    m_parcel->values.SetCountRaw(firstValue + m_kept.Count() * varyings);
    m_parcel->vertices.SetCountRaw(firstVertex + m_kept.Count());
    float* values = m_parcel->values.data();
    SoftVertex* vertex = m_parcel->vertices.data() + firstVertex;
    for (const uint32_t kept : m_kept) {
        *vertex = m_vertices.data()[kept].vertex;
        std::copy_n(m_values.data() + vertex->values + POSITION_VALUES, varyings, values + firstValue);
        vertex++->values = firstValue;
        firstValue += varyings;
    }
    m_kept.Clear();
}

// A counting sort, which keeps the order within each tile.
void CSoftGeometry::SortByTiles() {
    TArray<uint32_t>& starts = m_parcel->binStarts;
    starts.Clear();
    starts.SetCount(m_tiles.x * m_tiles.y + 1);
    for (const Touch& touch : m_touches) ++starts[touch.tile];
    std::partial_sum(starts.begin(), starts.end(), starts.begin());
    m_parcel->binned.SetCountRaw(m_touches.Count());
    for (size_t i = m_touches.Count(); i--;)
        m_parcel->binned[--starts[m_touches[i].tile]] = m_touches[i].triangle;
}
