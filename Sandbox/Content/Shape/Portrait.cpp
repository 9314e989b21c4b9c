#include "Sandbox/Content/Shape/Portrait.h"

#include "Sandbox/Content/Shape/Occlusion.h"

namespace {

constexpr int32_t FINE = 4;                  // samples per pixel and axis
constexpr int32_t OUTLINE = 5, MARGIN = 10;  // in samples

struct PortraitSample {
    float nearness = -INFINITY;
    PaintTexel texel;

    bool IsCovered() const { return nearness > -INFINITY; }
};

std::vector<PortraitSample> Render(const Mesh& mesh, const CCanvas& texture, Coord2u dims,
                                   const RectF& place) {
    const auto [low, high] = mesh.GetBox();
    const Coord3f middle = (low + high) * 0.5f, toLight = MathNormalize(At(0.5f, 0.6f, 0.6f));
    const float scale = std::min((place.Width() - 2 * MARGIN) / (high.x - low.x),
                                 (place.Height() - 2 * MARGIN) / (high.z - low.z));
    const auto project = [&](const MeshVertex& v) {
        return Coord2f{(place.x0 + place.x1) / 2 - (v.position.x - middle.x) * scale,
                       (place.y0 + place.y1) / 2 + (v.position.z - middle.z) * scale};
    };
    std::vector<PortraitSample> samples(size_t{dims.x} * dims.y);
    for (size_t triangle = 0; triangle < mesh.indices.Count() / 3; ++triangle) {
        const MeshTriangle corners = mesh.GetTriangle(triangle);
        RasterTriangle(project(corners.a), project(corners.b), project(corners.c), dims,
                       [&](size_t index, const Coord3f& weights) {
                           const MeshVertex here = corners.At(weights);
                           if (here.position.y < samples[index].nearness) return;
                           PaintTexel texel = texture.At(int32_t(here.uv.x * float(texture.GetDims().x)),
                                                         int32_t(here.uv.y * float(texture.GetDims().y)));
                           texel.color = PaintLit(texel.color, 0.6f * MathDot(here.normal, toLight) - 0.05f);
                           samples[index] = {here.position.y, texel};
                       });
    }
    return samples;
}

Portrait Paint(const Mesh& mesh, const CCanvas& texture, Coord2u dims, const RectF& place) {
    const Coord2u fineDims = dims * FINE;
    std::vector<PortraitSample> samples =
        Render(mesh, texture, fineDims, {place.x0 * FINE, place.y0 * FINE, place.x1 * FINE, place.y1 * FINE});
    std::vector<bool> isInked(samples.size());
    const auto width = static_cast<int32_t>(fineDims.x);
    const auto isCovered = [&](int32_t i) { return samples[i].IsCovered(); };
    for (int32_t i = 0; i < std::ssize(samples); ++i) {
        if (!isCovered(i)) continue;
        const bool isInner =
            isCovered(i - 1) && isCovered(i + 1) && isCovered(i - width) && isCovered(i + width);
        const int32_t reach = isInner ? 0 : OUTLINE;
        for (int32_t y = -reach; y <= reach; ++y)
            for (int32_t x = -reach; x <= reach; ++x)
                if (x * x + y * y <= OUTLINE * OUTLINE) isInked.at(i + y * width + x) = true;
    }

    Portrait portrait = {CCanvas(dims), CCanvas(dims)};
    for (int32_t pixel = 0; pixel < int32_t(dims.x * dims.y); ++pixel) {
        const int32_t x = pixel % int32_t(dims.x), y = pixel / int32_t(dims.x);
        PaintColor sum{};
        float count = 0, masked = 0;
        for (int32_t i = 0; i < FINE * FINE; ++i) {
            const int32_t index = (y * FINE + i / FINE) * width + x * FINE + i % FINE;
            if (!isInked[index]) continue;
            ++count;
            sum += samples[index].IsCovered() ? samples[index].texel.color : PAINT_INK;
            masked += samples[index].IsCovered() ? samples[index].texel.alpha : 0;
        }
        if (count) portrait.picture.At(x, y) = {sum * (1 / count), count / (FINE * FINE)};
        portrait.mask.At(x, y) = {PAINT_WHITE, masked / (FINE * FINE)};
    }
    return portrait;
}

}  // namespace

Portrait PortraitPaint(const Mesh& mesh, const CCanvas& texture, Coord2u dims) {
    return Paint(mesh, texture, dims, {0, 0, float(dims.x), float(dims.y)});
}

Portrait PortraitPaintItem(const Mesh& mesh, const CCanvas& texture) {
    return Paint(mesh, texture, {64, 64}, {0, 7, 47, 63});
}
