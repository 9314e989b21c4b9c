#include "Sandbox/Content/Shape/Occlusion.h"

#include <numbers>

namespace {

constexpr uint32_t VIEWS = 96;
constexpr float PIXELS_PER_VIEW = 200 * 200;

}  // namespace

COcclusion::COcclusion(const Mesh& mesh, const Mesh& others, float fineness) {
    const auto count = static_cast<uint32_t>(VIEWS * fineness);
    // A Fibonacci spiral spreads the directions evenly.
    for (uint32_t i = 0; i < count; ++i) {
        const float z = 1 - (2 * float(i) + 1) / float(count), radius = std::sqrt(1 - z * z);
        const float radians = 2 * MATH_PI * std::numbers::phi_v<float> * float(i);
        m_views.Add(Frame(mesh, {radius * std::cos(radians), radius * std::sin(radians), z},
                          PIXELS_PER_VIEW * fineness * fineness));
        Draw(mesh, m_views.Top());
        Draw(others, m_views.Top());
    }
}

COcclusion::View COcclusion::Frame(const Mesh& mesh, const Coord3f& toward, float pixels) {
    constexpr float MARGIN = 4;
    const Coord3f right = MathNormalize(MathCross(toward, AXIS_UP)), down = MathCross(toward, right);
    RectF rect = MATH_RECT_NONE;
    for (const MeshVertex& vertex : mesh.vertices)
        rect = MathRectUnion(rect, Coord2f{MathDot(vertex.position, right), MathDot(vertex.position, down)});
    const float pixelSize =
        std::max(std::sqrt(rect.Width() * rect.Height() / pixels), (rect.Width() + rect.Height()) / 1000);
    const float scale = 1 / pixelSize;
    const Coord2u dims = {uint32_t(rect.Width() * scale + 2 * MARGIN),
                          uint32_t(rect.Height() * scale + 2 * MARGIN)};
    return {toward,
            right * scale,
            down * scale,
            {rect.x0 * scale - MARGIN, rect.y0 * scale - MARGIN},
            dims,
            pixelSize,
            std::vector<float>(size_t{dims.x} * dims.y, -INFINITY)};
}

void COcclusion::Draw(const Mesh& mesh, View& view) {
    for (size_t first = 0; first < mesh.indices.Count(); first += 3) {
        const auto corner = [&](size_t i) { return mesh.vertices[mesh.indices[first + i]].position; };
        const Coord3f a = corner(0), b = corner(1), c = corner(2);
        const Coord3f heights = {MathDot(a, view.toward), MathDot(b, view.toward), MathDot(c, view.toward)};
        RasterTriangle(view.Project(a), view.Project(b), view.Project(c), view.dims,
                       [&](size_t index, const Coord3f& weights) {
                           view.heights[index] = std::max(view.heights[index], MathDot(heights, weights));
                       });
    }
}

float COcclusion::GetOpenness(const Coord3f& position, const Coord3f& normal) const {
    // Avoids self-shadowing of flat triangles with smooth normals at grazing angles.
    constexpr float GRAZING = 0.15f, LIFT_PIXELS = 1.5f;
    float seen = 0, all = 0;
    for (const View& view : m_views) {
        const float weight = MathDot(normal, view.toward) - GRAZING;
        if (weight <= 0) continue;
        const Coord3f lifted = position + normal * (LIFT_PIXELS * view.pixelSize);
        const Coord2f pixel = view.Project(lifted);
        const float height = view.heights[size_t(pixel.y) * view.dims.x + size_t(pixel.x)];
        if (height <= MathDot(lifted, view.toward) + view.pixelSize) seen += weight;
        all += weight;
    }
    return all > 0 ? seen / all : 1;
}
