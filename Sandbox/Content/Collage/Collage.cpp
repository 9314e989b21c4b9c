#include "Sandbox/Content/Collage/Collage.h"

#include "Base/Rtl/Math.h"
#include "Engine/Gr/Img/ImgScale.h"
#include "Sandbox/Content/Font/FontContent.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Paint/Photo.h"
#include "Sandbox/Content/Photos/Photos.h"

namespace {

// The position of a man in a cut-out of Tests/Gallery/Studio.cpp.
constexpr float MAN_HEIGHT = 0.74f, MAN_FEET = 0.955f;
// The studio has the light of the world, which is dim compared with the interface's colours.
constexpr float EXPOSURE = 1.15f;

// A part of a photo, scaled to its size in the collage.
class CPrint {
public:
    CPrint(const ImgConstView& part, Coord2f size)
        : m_image(GR_FORMAT_ARGB8888, {uint32_t(std::ceil(size.x)), uint32_t(std::ceil(size.y))}, 1) {
        // ImgScale's filter is too small to reduce by much more than half at once.
        if (part.dims.x < 1.5f * size.x) {
            ImgScale(m_image, part, 0.6f);
        } else {
            const Coord2f between = {std::max(1.4f * size.x, float(part.dims.x) / 2),
                                     std::max(1.4f * size.y, float(part.dims.y) / 2)};
            CImage larger(GR_FORMAT_ARGB8888, {uint32_t(between.x), uint32_t(between.y)}, 1);
            ImgScale(larger, part, 0);
            *this = CPrint(larger, size);
        }
    }

    // Coordinates are from 0 to 1. Filtered bilinearly.
    PaintColor At(Coord2f at) const {
        const Coord2u dims = m_image.GetDims();
        const float x = std::clamp(at.x * float(dims.x) - 0.5f, 0.0f, float(dims.x) - 1.001f),
                    y = std::clamp(at.y * float(dims.y) - 0.5f, 0.0f, float(dims.y) - 1.001f);
        const auto row = [&](uint32_t top) {
            return PaintMix(GetTexel(uint32_t(x), top), GetTexel(uint32_t(x) + 1, top), x - std::floor(x));
        };
        return PaintMix(row(uint32_t(y)), row(uint32_t(y) + 1), y - std::floor(y));
    }

private:
    PaintColor GetTexel(uint32_t x, uint32_t y) const {
        uint32_t color;
        std::memcpy(&color, &m_image.GetBits()[(y * m_image.GetDims().x + x) * sizeof(color)], sizeof(color));
        return PaintRgb(color);
    }

    CImage m_image;
};

CImage ReadPhoto(std::string_view kind, std::string_view name) {
    return *PhotoRead(PhotosFind(std::string(kind).append(name)));
}

bool IsInUnitSquare(Coord2f at) { return at.x > 0 && at.x < 1 && at.y > 0 && at.y < 1; }

// The distance from the centre to the edge, in ems.
float MeasureHalfWidth(const Sdf& letters) {
    float x = 12;
    while (x > 0 && std::min({letters({x, -0.05f}), letters({x, -0.3f}), letters({x, -0.6f})}) > 0.03f)
        x -= 0.04f;
    return x;
}

}  // namespace

CCollage& CCollage::Clip(Sdf shape) {
    m_clip = std::move(shape);
    return *this;
}

CCollage& CCollage::View(std::string_view name, const RectF& place, Coord2f focus, float zoom) {
    const CImage photo = ReadPhoto("View", name);
    const Coord2f size = place.Size(), whole = {float(photo.GetDims().x), float(photo.GetDims().y)};
    const Coord2f kept = size * (std::min(whole.x / size.x, whole.y / size.y) / zoom);
    const Coord2u corner = {uint32_t((whole.x - kept.x) * focus.x), uint32_t((whole.y - kept.y) * focus.y)};
    const CPrint print(
        photo.GetView().Crop({corner.x, corner.y, corner.x + uint32_t(kept.x), corner.y + uint32_t(kept.y)}),
        size);
    m_skin.Each([&](Coord2f at, PaintTexel& texel) {
        const Coord2f inside = {(at.x - place.x0) / size.x, (at.y - place.y0) / size.y};
        if (IsInUnitSquare(inside)) texel.Cover(print.At(inside), GetCover(at));
    });
    return *this;
}

CCollage& CCollage::Sunburst(Coord2f middle, float radius, const PaintColor& glaze) {
    constexpr float TILE = 7.5f, TURN = 2 * MATH_PI, RAYS = 12;
    m_skin.Each([&](Coord2f at, PaintTexel& texel) {
        const float cover = GetCover(at);
        if (cover <= 0) return;
        const Coord2f from = at - middle;
        const float rings = MathLength(from) / TILE, ring = std::floor(rings);
        const float count = 2 * RAYS * std::max(std::round(ring * TURN / (2 * RAYS)), 0.5f);
        const float round = (std::atan2(from.x, from.y) / TURN + 0.5f) * count, tile = std::floor(round);
        const float joint = TILE * std::min(0.5f - std::abs(rings - ring - 0.5f),
                                            (0.5f - std::abs(round - tile - 0.5f)) * rings * TURN / count);
        const float ray = std::cos((tile + 0.5f) / count * TURN * RAYS);
        const float light = 0.75f - 1.75f * ring * TILE / radius + 0.17f * ray +
                            0.24f * (NoiseHash(int32_t(ring), int32_t(tile), 7) - 0.5f);
        texel.Cover(
            PaintLit(glaze, std::clamp(light, -1.0f, 1.0f)) * PaintMix(0.62f, 1, PaintStep(0, 0.9f, joint)),
            cover);
    });
    return *this;
}

CCollage& CCollage::Wash(const PaintColor& color, const std::function<float(Coord2f)>& strength) {
    m_skin.Each([&](Coord2f at, PaintTexel& texel) {
        if (const float alpha = strength(at); alpha > 0) texel.Cover(color, alpha * GetCover(at));
    });
    return *this;
}

CCollage& CCollage::Glow(Coord2f middle, float radius, const PaintColor& color, float strength) {
    return Wash(color, [=](Coord2f at) { return strength * PaintStep(radius, 0, MathLength(at - middle)); });
}

CCollage& CCollage::Figure(std::string_view name, Coord2f feet, float height, const Pose& pose) {
    const float size = height / MAN_HEIGHT;
    Wash(SKIN_NIGHT, [&](Coord2f at) {
        return 0.7f *
               PaintStep(height / 4, height / 12, MathLength(Coord2f{at.x - feet.x, (at.y - feet.y) * 6}));
    });
    return Thing(name, {feet.x, feet.y - (MAN_FEET - 0.5f) * size}, size, pose);
}

CCollage& CCollage::Thing(std::string_view name, Coord2f middle, float size, const Pose& pose) {
    const CImage photo = ReadPhoto("Cut", name);
    const uint32_t side = photo.GetDims().y;
    const ImgConstView matte = photo.GetView().Crop({side, 0, 2 * side, side});
    const CPrint colors(photo.GetView().Crop({0, 0, side, side}), {size, size}), alphas(matte, {size, size}),
        shadow(matte, {size / 7, size / 7});
    const Coord2f across = Coord2f{std::cos(pose.radians), std::sin(pose.radians)} * (1 / size);
    const auto place = [&](Coord2f at) {
        const Coord2f from = at - middle;
        return Coord2f{0.5f + MathDot(from, across) * (pose.isMirrored ? -1 : 1),
                       0.5f + MathDot(from, Coord2f{-across.y, across.x})};
    };
    m_skin.Each([&](Coord2f at, PaintTexel& texel) {
        if (!IsInUnitSquare(place(at))) return;
        const float cover = GetCover(at);
        texel.Cover(SKIN_NIGHT,
                    0.6f * cover * PaintStep(0.02f, 0.8f, shadow.At(place(at - Coord2f{2, 2})).y));
        // The colours were taken in front of black, so they are premultiplied.
        const float alpha = std::clamp(alphas.At(place(at)).y * 1.08f - 0.04f, 0.0f, 1.0f);
        if (alpha > 0)
            texel.Cover(
                PaintMix(SKIN_SLATE, colors.At(place(at)) * (EXPOSURE / std::max(alpha, 0.2f)), pose.light),
                alpha * cover);
    });
    return *this;
}

CCollage& CCollage::Title(std::u16string_view words, Coord2f at, float size, float width,
                          const SkinMetal& metal) {
    if (words.empty()) return *this;
    const Sdf letters = FontContentLetter(words, FONT_FACE_SERIF, 0.03f);
    const float halfWidth = MeasureHalfWidth(letters);
    size = std::min(size, width / 2 / halfWidth);
    // Most texels are far from the title, and needn't evaluate its shape.
    const Sdf title = [=, placed = SdfPlaced(letters, at, size)](Coord2f point) {
        const float away = std::max(std::abs(point.y - at.y + size / 3) - size / 2,
                                    std::abs(point.x - at.x) - halfWidth * size);
        return away > size / 4 ? away : placed(point);
    };
    m_skin.Shadow(title, size / 9, 0.9f)
        .Fill(SdfGrown(title, size / 28), SKIN_NIGHT, 0.85f)
        .Emblem(SdfGrown(title, 0.25f), metal, size / 28);
    return *this;
}
