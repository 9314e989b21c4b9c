#include "Sandbox/Content/Shape/Mesh.h"

#include <map>

#include "Sandbox/Content/Paint/Noise.h"

MeshBones::MeshBones(std::initializer_list<uint32_t> bones) : count(static_cast<uint8_t>(bones.size())) {
    ASSERT(count && count <= ids.size() && std::max(bones) <= UINT8_MAX);
    std::ranges::partial_sort_copy(bones, ids);
}

void Mesh::AddTriangle(uint32_t a, uint32_t b, uint32_t c) {
    const Coord3f& origin = vertices[a].position;
    if (MathLength(MathCross(vertices[b].position - origin, vertices[c].position - origin)) > 1e-6f)
        indices.Append({{a, b, c}});
}

MeshVertex MeshTriangle::At(const Coord3f& weights) const {
    const auto mix = [&](auto member) {
        return a.*member * weights.x + b.*member * weights.y + c.*member * weights.z;
    };
    return {mix(&MeshVertex::position), MathNormalize(mix(&MeshVertex::normal)),
            mix(&MeshVertex::form),     a.chart,
            mix(&MeshVertex::uv),       a.bones};
}

MeshTriangle Mesh::GetTriangle(size_t triangle) const {
    return {vertices[indices[3 * triangle]], vertices[indices[3 * triangle + 1]],
            vertices[indices[3 * triangle + 2]]};
}

Coord3f Mesh::GetFaceNormal(size_t triangle) const {
    const auto [a, b, c] = GetTriangle(triangle);
    return MathCross(b.position - a.position, c.position - a.position);
}

MeshBox Mesh::GetBox() const {
    MeshBox box = {{INFINITY, INFINITY, INFINITY}, {-INFINITY, -INFINITY, -INFINITY}};
    for (const MeshVertex& vertex : vertices)
        for (const auto axis : {&Coord3f::x, &Coord3f::y, &Coord3f::z}) {
            box.low.*axis = std::min(box.low.*axis, vertex.position.*axis);
            box.high.*axis = std::max(box.high.*axis, vertex.position.*axis);
        }
    return box;
}

uint32_t Mesh::GetChartCount() const {
    return vertices.IsEmpty() ? 0 : std::ranges::max(vertices, {}, &MeshVertex::chart).chart + 1;
}

TArray<uint32_t> Mesh::FindPlaces() const {
    constexpr float NEAR = 0.002f;
    std::multimap<float, uint32_t> seen;  // sorted along a direction that isn't parallel to any shape's faces
    TArray<uint32_t> places;
    for (uint32_t i = 0; i < vertices.Count(); ++i) {
        const Coord3f& position = vertices[i].position;
        const float key = MathDot(position, {0.43f, 0.59f, 0.68f});
        const auto end = seen.upper_bound(key + NEAR);
        const auto found = std::find_if(seen.lower_bound(key - NEAR), end, [&](const auto& other) {
            return MathLength(vertices[other.second].position - position) < NEAR;
        });
        places.Add(found == end ? seen.emplace(key, i)->second : found->second);
    }
    return places;
}

Mesh& Mesh::operator+=(const Mesh& other) {
    const uint32_t firstVertex = static_cast<uint32_t>(vertices.Count()), firstChart = GetChartCount();
    const Mesh added = other.Changed([&](MeshVertex& vertex) { vertex.chart += firstChart; });
    vertices.Append(added.vertices);
    for (const uint32_t index : added.indices) indices.Add(firstVertex + index);
    return *this;
}

Mesh Mesh::Changed(const std::function<void(MeshVertex&)>& change) const {
    Mesh mesh = *this;
    std::ranges::for_each(mesh.vertices, change);
    return mesh;
}

Mesh Mesh::Moved(const Coord3f& by) const {
    return Changed([&](MeshVertex& vertex) { vertex.position += by; });
}

Mesh Mesh::Turned(const Turn& turn) const {
    return Changed([&](MeshVertex& vertex) {
        vertex.position = turn.Apply(vertex.position);
        vertex.normal = turn.Apply(vertex.normal);
    });
}

Mesh Mesh::Scaled(const Coord3f& by) const {
    const float volume = by.x * by.y * by.z;
    const Mesh scaled = Changed([&](MeshVertex& v) {
        v.position = {v.position.x * by.x, v.position.y * by.y, v.position.z * by.z};
        v.normal = MathNormalize(Coord3f{v.normal.x / by.x, v.normal.y / by.y, v.normal.z / by.z} * volume);
        v.form *= std::cbrt(std::abs(volume));
    });
    return volume < 0 ? scaled.InsideOut() : scaled;
}

Mesh Mesh::InsideOut() const {
    Mesh mesh = Changed([](MeshVertex& vertex) { vertex.normal = -vertex.normal; });
    for (size_t first = 0; first < indices.Count(); first += 3)
        std::swap(mesh.indices[first], mesh.indices[first + 1]);
    return mesh;
}

Mesh Mesh::Around(const Coord3f& axis, uint32_t count) const {
    Mesh all;
    for (uint32_t i = 0; i < count; ++i) all += Turned(axis, 2 * MATH_PI * float(i) / float(count));
    return all;
}

Mesh Mesh::Warped(const std::function<Coord3f(const Coord3f&)>& warp) const {
    constexpr float STEP = 0.05f;
    return Changed([&](MeshVertex& vertex) {
        const Turn frame = TurnBetween({0, 0, 1}, vertex.normal);
        const auto along = [&](const Coord3f& axis) {
            const Coord3f step = frame.Apply(axis * STEP);
            return warp(vertex.position + step) - warp(vertex.position - step);
        };
        vertex.normal = MathNormalize(MathCross(along({1, 0, 0}), along({0, 1, 0})));
        vertex.position = warp(vertex.position);
    });
}

Mesh Mesh::Roughened(float width, float height, uint32_t seed) const {
    return Warped([&](const Coord3f& p) {
        const auto noise = [&](uint32_t axis) {
            return 2 * NoiseSolid(p * (1 / width), 3 * seed + axis, 2) - 1;
        };
        return p + Coord3f{noise(0), noise(1), noise(2)} * (2 * height);
    });
}

Mesh Mesh::Refined(float longestEdge) const {
    Mesh mesh = {vertices, {}};
    std::map<std::pair<uint32_t, uint32_t>, uint32_t> middles;
    const auto split = [&](const auto& self, std::array<uint32_t, 3> corners) -> void {
        const auto getLength = [&](size_t i) {
            return MathLength(mesh.vertices[corners[i]].position -
                              mesh.vertices[corners[(i + 1) % 3]].position);
        };
        const size_t longest = std::ranges::max({0, 1, 2}, {}, getLength);
        if (getLength(longest) <= longestEdge) return void(mesh.indices.Append(corners));
        std::ranges::rotate(corners, corners.begin() + longest);
        const auto [a, b, c] = corners;
        const auto [middle, isNew] = middles.emplace(std::minmax(a, b), mesh.vertices.Count());
        if (isNew)
            mesh.vertices.Add(
                MeshTriangle{mesh.vertices[a], mesh.vertices[b], mesh.vertices[c]}.At({0.5f, 0.5f, 0}));
        self(self, {a, middle->second, c});
        self(self, {middle->second, b, c});
    };
    for (size_t i = 0; i < indices.Count(); i += 3)
        split(split, {indices[i], indices[i + 1], indices[i + 2]});
    return mesh;
}

// Keeps the triangles for whose corners `keep` returns true, with their vertices.
template <class Function>
static Mesh Select(const Mesh& mesh, Function&& keep) {
    Mesh kept;
    std::map<uint32_t, uint32_t> numbers;
    for (size_t first = 0; first < mesh.indices.Count(); first += 3) {
        const std::span corners = std::span(mesh.indices).subspan(first, 3);
        if (!keep(mesh.vertices[corners[0]], mesh.vertices[corners[1]], mesh.vertices[corners[2]])) continue;
        for (const uint32_t corner : corners) {
            const auto [entry, isNew] = numbers.emplace(corner, numbers.size());
            if (isNew) kept.vertices.Add(mesh.vertices[corner]);
            kept.indices.Add(entry->second);
        }
    }
    return kept;
}

Mesh Mesh::Where(const std::function<bool(const Coord3f&)>& keep) const {
    return Select(*this, [&](const MeshVertex& a, const MeshVertex& b, const MeshVertex& c) {
        return keep((a.position + b.position + c.position) * (1.0f / 3));
    });
}

Mesh Mesh::GetChart(uint32_t chart) const {
    return Select(*this, [&](const MeshVertex& corner, const auto&...) { return corner.chart == chart; });
}

Mesh Mesh::OnBones(const MeshBones& bones) const {
    return Changed([&](MeshVertex& vertex) { vertex.bones = bones; });
}

TArray<RectF> MeshGetChartRects(const Mesh& mesh) {
    TArray<RectF> rects;
    for (uint32_t count = mesh.GetChartCount(); rects.Count() < count;) rects.Add(MATH_RECT_NONE);
    for (const MeshVertex& vertex : mesh.vertices)
        rects[vertex.chart] = MathRectUnion(rects[vertex.chart], vertex.form);
    return rects;
}

Mesh Mesh::Mapped(const RectF& uv) const {
    const TArray<RectF> charts = MeshGetChartRects(*this);
    return Changed([&](MeshVertex& vertex) {
        const RectF& chart = charts[vertex.chart];
        vertex.uv = {uv.x0 + uv.Width() * (vertex.form.x - chart.x0) / chart.Width(),
                     uv.y0 + uv.Height() * (vertex.form.y - chart.y0) / chart.Height()};
    });
}

Mesh Mesh::Tiled(float size) const {
    return Changed([&](MeshVertex& vertex) { vertex.uv = vertex.form * (1 / size); });
}
