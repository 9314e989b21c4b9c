#include "Engine/Gr/Driver/DrvTriangleSort.h"

#include <algorithm>
#include <bit>
#include <tuple>

#include "Engine/Gr/Ddi/DdiShader.h"
#include "Engine/Gr/Geom/GrFvf.h"

namespace {

// The camera's depth row for points before they are transformed.
Coord4f ToLocal(const Coord4f& row, const GrMatrix& m) {
    const auto column = [&](int i) { return row.x * m.m[0][i] + row.y * m.m[1][i] + row.z * m.m[2][i]; };
    return {column(0), column(1), column(2), column(3) + row.w};
}

// Falls as the value rises, with a place for whatever isn't a number, so that any data can be sorted.
uint32_t MakeKey(float depth) {
    const auto bits = std::bit_cast<uint32_t>(depth);
    return bits >> 31 ? bits : ~(bits | 0x80000000);
}

}  // namespace

std::span<const uint16_t> CDrvTriangleSort::Sort(const DdiDraw& draw) {
    const DdiGeoset& geoset = *draw.geoset;
    if (geoset.indices.size() < 6) return geoset.indices;

    m_rows.Clear();
    for (const GrMatrix& transform : draw.transforms) m_rows.Add(ToLocal(draw.camera->depthRow, transform));
    m_depths.SetCountRaw(geoset.usedVertexCount);
    GrFvfGetDepths(m_depths, geoset.vertices.data(), geoset.fvf, m_rows);

    const uint32_t sort = draw.materialFlags;
    m_triangles.SetCountRaw(geoset.indices.size() / 3);
    for (size_t i = 0; i < m_triangles.Count(); ++i) {
        const uint16_t* corners = &geoset.indices[i * 3];
        const float a = m_depths[corners[0]], b = m_depths[corners[1]], c = m_depths[corners[2]];
        const float depth = sort & GR_MATERIAL_SORT_NEAREST  ? std::min({a, b, c})
                            : sort & GR_MATERIAL_SORT_CENTER ? a + b + c
                                                             : std::max({a, b, c});
        m_triangles[i] = {MakeKey(depth), {corners[0], corners[1], corners[2]}};
    }
    std::ranges::sort(m_triangles, {}, [](const Triangle& t) {
        return std::tuple(t.key, t.indices[0], t.indices[1], t.indices[2]);
    });
    m_indices.Clear();
    for (const Triangle& triangle : m_triangles) m_indices.Append(triangle.indices);
    return m_indices;
}
