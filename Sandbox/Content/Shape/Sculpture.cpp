#include "Sandbox/Content/Shape/Sculpture.h"

#include <map>

#include "Engine/Services/MeshReduce/MeshEdgeTable.h"
#include "Sandbox/Content/Shape/Occlusion.h"

CSculpture& CSculpture::Add(Mesh mesh, Finish finish, float detail) {
    m_pieces.Add({std::move(mesh), std::move(finish), detail});
    return *this;
}

CSculpture& CSculpture::AddOccluder(const Mesh& mesh) {
    m_occluders += mesh;
    return *this;
}

Mesh CSculpture::GetMesh() const {
    Mesh all;
    for (const Mesh& mesh : Pack()) all += mesh;
    return all;
}

// Packing

namespace {

constexpr float GUTTER = 2;  // texels around each chart

struct Chart {
    size_t piece;
    uint32_t number;
    RectF form;
    bool isTurned;  // rotated so that its long side is horizontal
    Coord2f size;   // after the rotation, multiplied by its detail
    RectF texels = {};
};

// Puts each chart at the lowest free position above the previous ones. Charts that are too long for the
// texture are compressed.
bool PlaceCharts(std::span<Chart> charts, Coord2u dims, float texelsPerUnit) {
    std::vector<uint32_t> skyline(dims.x);
    for (Chart& chart : charts) {
        const auto texels = [&](float size) {
            return static_cast<uint32_t>(std::max(size * texelsPerUnit, 2.0f) + 2 * GUTTER);
        };
        const uint32_t width = std::min(texels(chart.size.x), dims.x), height = texels(chart.size.y);
        Coord2u best = {0, UINT32_MAX};
        for (uint32_t x = 0; x + width <= dims.x; ++x) {
            if (x && skyline[x] == skyline[x - 1]) continue;
            const uint32_t y = *std::max_element(&skyline[x], &skyline[x] + width);
            if (y < best.y) best = {x, y};
        }
        if (best.y + height > dims.y) return false;
        std::fill_n(&skyline[best.x], width, best.y + height);
        chart.texels = {float(best.x) + GUTTER, float(best.y) + GUTTER, float(best.x + width) - GUTTER,
                        float(best.y + height) - GUTTER};
    }
    return true;
}

}  // namespace

TArray<Mesh> CSculpture::Pack() const {
    TArray<Mesh> meshes;
    TArray<Chart> charts;
    float area = 0;
    for (const auto& [mesh, finish, detail] : m_pieces) {
        const size_t piece = meshes.Add(mesh);
        const TArray<RectF> rects = detail > 0 ? MeshGetChartRects(mesh) : TArray<RectF>();
        for (uint32_t i = 0; i < rects.Count(); ++i) {
            if (MathRectIsEmpty(rects[i])) continue;
            const float width = rects[i].Width() * detail, height = rects[i].Height() * detail;
            charts.Add(
                {piece, i, rects[i], height > width, {std::max(width, height), std::min(width, height)}});
            area += width * height;
        }
    }
    if (charts.IsEmpty()) return meshes;

    std::ranges::stable_sort(charts, std::greater(),
                             [](const Chart& chart) { return chart.size.y * std::sqrt(chart.size.x); });
    for (float density = std::sqrt(float(m_dims.x * m_dims.y) / area); !PlaceCharts(charts, m_dims, density);
         density *= 0.97f)
        ASSERT(density * std::sqrt(area) > 1);  // fails if the texture is too small for so many charts

    for (const Chart& chart : charts)
        for (MeshVertex& vertex : meshes[chart.piece].vertices) {
            if (vertex.chart != chart.number) continue;
            Coord2f at = {(vertex.form.x - chart.form.x0) / chart.form.Width(),
                          (vertex.form.y - chart.form.y0) / chart.form.Height()};
            if (chart.isTurned) std::swap(at.x, at.y);
            vertex.uv = {(chart.texels.x0 + at.x * chart.texels.Width()) / float(m_dims.x),
                         (chart.texels.y0 + at.y * chart.texels.Height()) / float(m_dims.y)};
        }
    return meshes;
}

// Baking

namespace {

// The sharp edges of a mesh, found from the triangles that touch them.
class CCreases {
public:
    explicit CCreases(const Mesh& mesh)
        : m_mesh(mesh), m_places(mesh.FindPlaces()), m_creasesAt(mesh.vertices.Count()) {
        std::map<std::pair<uint32_t, uint32_t>, size_t> corners;
        for (size_t corner = 0; corner < mesh.indices.Count(); ++corner) {
            const uint32_t from = PlaceOf(corner), to = PlaceOf(MeshNextCorner(corner));
            corners[{from, to}] = corner;
            if (const auto other = corners.find({to, from}); other != corners.end())
                Add(corner, other->second);
        }
    }

    float GetEdge(size_t triangle, const Coord3f& position, float reach) const {
        float edge = 0;
        for (size_t corner = 3 * triangle; corner < 3 * triangle + 3; ++corner)
            for (const auto& [start, way, sharpness] : m_creasesAt[PlaceOf(corner)]) {
                const float along =
                    std::clamp(MathDot(position - start, way) / MathLengthSq(way), 0.0f, 1.0f);
                const float here =
                    sharpness * (1 - PaintStep(0, reach, MathLength(start + way * along - position)));
                if (std::abs(here) > std::abs(edge)) edge = here;
            }
        return edge;
    }

private:
    struct Crease {
        Coord3f start, way;
        float sharpness;  // negative in a hollow
    };

    uint32_t PlaceOf(size_t corner) const { return m_places[m_mesh.indices[corner]]; }
    const MeshVertex& VertexAt(size_t corner) const { return m_mesh.vertices[m_mesh.indices[corner]]; }

    // An edge is sharp if the normals on both sides differ.
    void Add(size_t corner, size_t opposite) {
        const Coord3f start = VertexAt(corner).position, way = VertexAt(opposite).position - start;
        const float cosine =
            std::min(MathDot(VertexAt(corner).normal, VertexAt(MeshNextCorner(opposite)).normal),
                     MathDot(VertexAt(MeshNextCorner(corner)).normal, VertexAt(opposite).normal));
        const float sharpness = PaintStep(0.02f, 0.3f, 1 - cosine);
        if (sharpness == 0) return;
        const bool isHollow = MathDot(m_mesh.GetFaceNormal(corner / 3),
                                      VertexAt(MeshPreviousCorner(opposite)).position - start) > 0;
        for (const size_t end : {corner, opposite})
            m_creasesAt[PlaceOf(end)].Add({start, way, isHollow ? -sharpness : sharpness});
    }

    const Mesh& m_mesh;
    TArray<uint32_t> m_places;
    std::vector<TArray<Crease>> m_creasesAt;
};

struct Sample {
    SurfacePoint point;
    const Finish* finish = nullptr;  // null: no triangle covers the texel
};

void SampleMesh(const Mesh& mesh, const Finish& finish, Coord2u dims, std::span<Sample> samples) {
    constexpr float EDGE_TEXELS = 2.5f;
    const CCreases creases(mesh);
    const TArray<RectF> charts = MeshGetChartRects(mesh);
    for (size_t triangle = 0; triangle < mesh.indices.Count() / 3; ++triangle) {
        const MeshTriangle corners = mesh.GetTriangle(triangle);
        const auto& [a, b, c] = corners;
        const auto texel = [&](const MeshVertex& v) {
            return Coord2f{v.uv.x * float(dims.x), v.uv.y * float(dims.y)};
        };
        const float texelArea = std::abs(MathCross(texel(b) - texel(a), texel(c) - texel(a)));
        const float texelSize = std::sqrt(MathLength(mesh.GetFaceNormal(triangle)) / texelArea);
        const RectF& chart = charts[a.chart];
        RasterTriangle(texel(a), texel(b), texel(c), dims, [&](size_t index, const Coord3f& weights) {
            const MeshVertex here = corners.At(weights);
            const Coord2f fraction = {(here.form.x - chart.x0) / chart.Width(),
                                      (here.form.y - chart.y0) / chart.Height()};
            const float edge = creases.GetEdge(triangle, here.position, EDGE_TEXELS * texelSize);
            samples[index] = {{here.position, here.normal, here.form, fraction, edge, 1, texelSize}, &finish};
        });
    }
}

PaintTexel Shade(const SurfacePoint& point, const Finish& finish, const BakeStyle& style) {
    const float shade = 1.1f * style.occlusion * (1 - PaintStep(0.1f, 1, point.openness));
    const float sky = 0.16f * style.skyLight * MathDot(point.normal, AXIS_UP);
    const float edge = 0.5f * style.edges * point.edge * (point.edge > 0 ? point.openness : 1);
    PaintTexel texel = finish(point);
    texel.color = PaintLit(texel.color, std::clamp(sky + edge - shade, -1.0f, 1.0f));
    if (!style.keepsAlpha) texel.alpha = 1;
    return texel;
}

// Extends painted texels outwards, ring by ring.
void Spread(CCanvas& canvas, std::span<const Sample> samples) {
    const auto [width, height] = canvas.GetDims();
    std::vector<bool> isPainted(samples.size());
    TArray<Coord2i> queue;
    for (uint32_t i = 0; i < samples.size(); ++i)
        if ((isPainted[i] = samples[i].finish)) queue.Add({int32_t(i % width), int32_t(i / width)});
    for (size_t next = 0; next < queue.Count(); ++next)
        for (const Coord2i step : {Coord2i{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
            const Coord2i from = queue[next], to = from + step;
            if (uint32_t(to.x) >= width || uint32_t(to.y) >= height || isPainted[to.y * width + to.x])
                continue;
            isPainted[to.y * width + to.x] = true;
            canvas.At(to.x, to.y) = canvas.At(from.x, from.y);
            queue.Add(to);
        }
}

}  // namespace

CCanvas CSculpture::Bake(const BakeStyle& style) const {
    const TArray<Mesh> meshes = Pack();
    std::vector<Sample> samples(size_t{m_dims.x} * m_dims.y);
    Mesh whole;
    for (size_t i = 0; i < meshes.Count(); ++i) {
        SampleMesh(meshes[i], m_pieces[i].finish, m_dims, samples);
        whole += meshes[i];
    }
    const COcclusion occlusion(whole, m_occluders, style.fineness);

    CCanvas canvas(m_dims);
    for (uint32_t i = 0; i < samples.size(); ++i) {
        auto& [point, finish] = samples[i];
        if (!finish) continue;
        point.openness = occlusion.GetOpenness(point.position, point.normal);
        canvas.At(int32_t(i % m_dims.x), int32_t(i / m_dims.x)) = Shade(point, *finish, style);
    }
    Spread(canvas, samples);
    return canvas;
}
