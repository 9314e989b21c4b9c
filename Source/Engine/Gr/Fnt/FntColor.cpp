#include "Engine/Gr/Fnt/FntColor.h"

#include <algorithm>

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Fnt/GrFont.h"
#include "Engine/Gr/Img/ImgBlt.h"

namespace {

constexpr uint32_t RAMP_AGE_MAX = 6000;
constexpr uint32_t EFFECTS = GR_FONT_FLAG_BOLD | GR_FONT_FLAG_INVERSE | GR_FONT_FLAG_OUTLINE |
                             GR_FONT_FLAG_SHADOW | GR_FONT_FLAG_SHADOW_UP | GR_FONT_FLAG_GLOW;

using Color = std::array<uint32_t, 3>;  // blue, green, red

uint32_t Blend(uint32_t a, uint32_t b, uint32_t at, uint32_t first, uint32_t last) {
    return (a * (last - at) + b * (at - first)) / (last - first);
}
Color Blend(const Color& a, const Color& b, uint32_t at, uint32_t first, uint32_t last) {
    Color blended;
    for (size_t i = 0; i < 3; ++i) blended[i] = Blend(a[i], b[i], at, first, last);
    return blended;
}

// The pixels of one colour before they are packed
class CShades {
public:
    CShades(uint32_t color, const FntLevels& levels) : m_levels(levels), m_alpha(color >> 24) {
        ASSERT(levels.base);
        for (size_t i = 0; i < 3; ++i) m_base[i] = color >> 8 * i & 0xFF;
        for (size_t i = 0; i < 3; ++i) {
            const uint32_t other = std::max(m_base[(i + 1) % 3], m_base[(i + 2) % 3]);
            m_bright[i] = std::min((other + 5 * m_base[i]) / 3, 255u);
            m_dim[i] = m_base[i] * std::min(levels.opaque, levels.base) / levels.base;
        }
    }

    uint32_t GetPlain(uint32_t coverage) const { return Join(GetAlpha(coverage), GetColor(coverage)); }
    // Over black with the alpha of `shadow`.
    uint32_t GetShadowed(uint32_t coverage, uint32_t shadow) const {
        const uint32_t alpha = GetAlpha(coverage);
        const uint32_t total = 255 - (255 - GetAlpha(shadow)) * (255 - alpha) / 255;
        Color color = GetColor(coverage);
        if (total)
            for (uint32_t& channel : color) channel = channel * alpha / total;
        return Join(total, color);
    }

private:
    static uint32_t Join(uint32_t alpha, const Color& color) {
        return alpha << 24 | color[2] << 16 | color[1] << 8 | color[0];
    }
    uint32_t GetAlpha(uint32_t coverage) const {
        if (coverage <= m_levels.black) return 0;
        if (coverage >= m_levels.opaque) return m_alpha;
        return Blend(0, m_alpha, coverage, m_levels.black, m_levels.opaque);
    }
    Color GetColor(uint32_t coverage) const {
        const auto& [black, opaque, base, bright] = m_levels;
        if (coverage <= opaque) return m_dim;
        if (coverage <= base) return Blend(m_dim, m_base, coverage, opaque, base);
        return coverage < bright ? Blend(m_base, m_bright, coverage, base, bright) : m_bright;
    }

    const FntLevels m_levels;
    const uint32_t m_alpha;
    Color m_base, m_bright, m_dim;
};

// Sums the square around each pixel of a row.
template <int REACH, class Function>
void ForEachSum(const uint8_t* source, ptrdiff_t stride, uint32_t width, Function&& function) {
    uint16_t columns[FNT_CONVERT_WIDTH_MAX + 2 * REACH];
    for (uint32_t x = 0; x < width + 2 * REACH; ++x) {
        columns[x] = 0;
        for (int y = -REACH; y <= REACH; ++y) columns[x] += source[y * stride + x - REACH];
    }
    for (uint32_t x = 0; x < width; ++x) {
        uint32_t sum = 0;
        for (int i = 0; i <= 2 * REACH; ++i) sum += columns[x + i];
        function(x, sum);
    }
}

void ConvertRow(FntPixel* dest, const uint8_t* source, ptrdiff_t stride, uint32_t width, uint32_t effect,
                const FntRamp& ramp) {
    const auto shadow = [&](ptrdiff_t from) {
        for (uint32_t x = 0; x < width; ++x) dest[x] = ramp.shadowed[source[x + from] / 16][source[x]];
    };
    switch (effect) {
        case 0:
            for (uint32_t x = 0; x < width; ++x) dest[x] = ramp.plain[source[x]];
            break;
        case GR_FONT_FLAG_BOLD:
            for (uint32_t x = 0; x < width; ++x)
                dest[x] = ramp.plain[std::max(source[x], source[static_cast<ptrdiff_t>(x) - 1])];
            break;
        case GR_FONT_FLAG_INVERSE:
            for (uint32_t x = 0; x < width; ++x) dest[x] = ramp.plain[255 - source[x]];
            break;
        case GR_FONT_FLAG_SHADOW: shadow(-stride - 1); break;
        case GR_FONT_FLAG_SHADOW_UP: shadow(stride + 1); break;
        case GR_FONT_FLAG_OUTLINE:
            ForEachSum<1>(source, stride, width, [&](uint32_t x, uint32_t sum) {
                dest[x] = ramp.shadowed[std::min(sum / 32, 15u)][source[x]];
            });
            break;
        case GR_FONT_FLAG_GLOW:
            ForEachSum<2>(source, stride, width, [&](uint32_t x, uint32_t sum) {
                dest[x] = ramp.shadowed[std::min(sum / 12 / 16, 15u)][source[x]];
            });
            break;
        default: ASSERT_NO_CASE(effect);
    }
}

}  // namespace

FntRamp::FntRamp(uint32_t color, const FntLevels& levels) {
    const CShades shades(color, levels);
    std::array<uint32_t, 17 * 256> pixels;
    for (uint32_t coverage = 0; coverage < 256; ++coverage) {
        pixels[coverage] = shades.GetPlain(coverage);
        for (uint32_t row = 0; row < 16; ++row)
            pixels[(row + 1) * 256 + coverage] = shades.GetShadowed(coverage, row * 16);
    }
    static_assert(sizeof(FntRamp) == sizeof(pixels) / 2);
    ImgBlt(ImgView(GR_FORMAT_ARGB4444, {256, 17}, reinterpret_cast<std::byte*>(this)),
           ImgConstView(GR_FORMAT_ARGB8888, {256, 17}, reinterpret_cast<const std::byte*>(pixels.data())));
}

const FntRamp& CFntRamps::Get(uint32_t color, const FntLevels& levels) {
    for (Cached& cached : m_ramps) {
        if (cached.color != color || cached.levels != levels) continue;
        cached.age = 0;
        return *cached.ramp;
    }
    return *m_ramps.Emplace(Cached{color, levels, 0, std::make_unique<FntRamp>(color, levels)}).ramp;
}

void CFntRamps::EndFrame() {
    m_ramps.RemoveIf([](Cached& cached) { return ++cached.age > RAMP_AGE_MAX; });
}

void FntConvert(FntPixel* dest, size_t destStride, const FntCoverage& source, Coord2u dims, uint32_t flags,
                const FntRamp& ramp) {
    ASSERT(dims.x <= FNT_CONVERT_WIDTH_MAX && dims.x <= destStride);
    uint32_t effect = flags & EFFECTS;
    if (effect & (effect - 1)) {
        LogPrintfThrottled(LOG_ERROR, "FontConvert(): No converter available for effects 0x%x", effect);
        effect = 0;
    }
    for (uint32_t y = 0; y < dims.y; ++y)
        ConvertRow(dest + y * destStride, source.bits + y * source.stride,
                   static_cast<ptrdiff_t>(source.stride), dims.x, effect, ramp);
}
