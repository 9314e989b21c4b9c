// Converting, encoding, shrinking and scaling pixels, on an image with its whole chain.
#include <squish.h>

#include <cmath>
#include <cstring>

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#define STB_DXT_STATIC
#define STB_DXT_IMPLEMENTATION
#include <stb/stb_dxt.h>
#define STB_IMAGE_RESIZE_STATIC
#define STB_IMAGE_RESIZE_IMPLEMENTATION
#include <stb/stb_image_resize.h>
#pragma GCC diagnostic pop

#include "Benchmarks/Bench.h"
#include "Engine/Gr/Img/ImgBlt.h"
#include "Engine/Gr/Img/ImgMip.h"
#include "Engine/Gr/Img/ImgScale.h"
#include "Tests/Engine/Gr/Img/ImgTestTools.h"

namespace {

constexpr Coord2u DIMS{1024, 1024};

double CountMegapixels(const CImage& image) {
    double pixels = 0;
    for (uint32_t level = 0; level < image.GetLevels(); ++level)
        pixels += double(image.GetDims(level).x) * image.GetDims(level).y;
    return pixels / 1e6;
}

CImage MakeChain() {
    CImage chain(GR_FORMAT_ARGB8888, DIMS);
    ImgBlt(chain.GetView().Sub(0, 1), MakePicture(DIMS));
    ImgMipGenerate(chain, 1);
    return chain;
}

double BenchBlt(CImage& to, const CImage& from, uint32_t flags = 0) {
    return BenchSeconds([&] { ImgBlt(to, from, flags); });
}

double GetSignalToNoise(const CImage& a, const CImage& b) {
    double sum = 0;
    const auto first = a.GetBits(), second = b.GetBits();
    for (size_t i = 0; i < first.size(); ++i) {
        const int difference = static_cast<int>(first[i]) - static_cast<int>(second[i]);
        sum += i % 4 == 3 ? 0 : difference * difference;
    }
    return 10 * std::log10(255.0 * 255 * 0.75 * double(first.size()) / sum);
}

// Both others work on one block at a time, with bytes from red to alpha. Of the smallest levels they do whole
// blocks.
template <class Visit>
void ForEachBlock(const CImage& blocks, Visit&& visit) {
    for (uint32_t level = 0; level < blocks.GetLevels(); ++level) {
        const Coord2u dims = blocks.GetDims(level);
        const uint32_t blockBytes = ImgCalcStride(blocks.GetFormat(), 1);
        size_t at = 0;
        for (uint32_t y = 0; y < dims.y; y += 4)
            for (uint32_t x = 0; x < dims.x; x += 4, at += blockBytes) visit(level, x, y, at);
    }
}

double BenchStb(CImage& to, const CImage& from) {
    CImage rgba(GR_FORMAT_ABGR8888, DIMS);
    ImgBlt(rgba, from);
    const ImgConstView source = rgba;
    const ImgView dest = to;
    return BenchSeconds([&] {
        ForEachBlock(to, [&](uint32_t level, uint32_t x, uint32_t y, size_t at) {
            uint8_t pixels[4][16];
            for (uint32_t row = 0; row < 4; ++row)
                std::memcpy(pixels[row],
                            source.bits[level] +
                                std::min(y + row, (DIMS.y >> level) - 1) * source.strides[level] + x * 4,
                            std::min<size_t>(source.strides[level], 16));
            stb_compress_dxt_block(reinterpret_cast<uint8_t*>(dest.bits[level] + at), pixels[0], 0,
                                   STB_DXT_NORMAL);
        });
    });
}

double BenchSquish(const CImage& from, int format) {
    const ImgConstView source = from;
    std::vector<uint8_t> pixels(size_t(DIMS.x) * DIMS.y * 4);
    return BenchSeconds([&] {
        ForEachBlock(from, [&](uint32_t level, uint32_t x, uint32_t y, size_t at) {
            uint8_t block[4][16];
            squish::Decompress(block[0], source.bits[level] + at, format);
            for (uint32_t row = 0; row < 4; ++row)
                std::memcpy(&pixels[((y + row) * DIMS.x + x) * 4], block[row], 16);
        });
    });
}

}  // namespace

int main() {
    const CImage chain = MakeChain();
    const double megapixels = CountMegapixels(chain);
    CImage other(GR_FORMAT_ARGB8888, DIMS), decoded(GR_FORMAT_ARGB8888, DIMS);
    const double copy = BenchBlt(other, chain);
    BenchReport("Copy an image with its whole chain", megapixels / copy, "Mpixel/s");

    CImage blocks(GR_FORMAT_DXT1, DIMS);
    const double stb = BenchStb(blocks, chain);
    ImgBlt(decoded, blocks);
    const double theirQuality = GetSignalToNoise(chain, decoded);
    const double encoding = BenchBlt(blocks, chain);
    BenchReport("Encode DXT1", megapixels / encoding, "Mpixel/s", stb / encoding, "times stb_dxt");
    ImgBlt(decoded, blocks);
    const double ourQuality = GetSignalToNoise(chain, decoded);
    BenchReport("  its signal-to-noise", ourQuality, "dB", ourQuality / theirQuality, "of stb_dxt's in dB");

    const std::tuple<EGrFormat, int, const char*> formats[] = {
        {GR_FORMAT_DXT1, squish::kDxt1, "Decode DXT1"},
        {GR_FORMAT_DXT3, squish::kDxt3, "Decode DXT3"},
        {GR_FORMAT_DXT5, squish::kDxt5, "Decode DXT5"},
    };
    for (const auto& [format, theirFormat, name] : formats) {
        CImage source(format, DIMS);
        ImgBlt(source, chain);
        const double ours = BenchBlt(decoded, source);
        const double squish = BenchSquish(source, theirFormat);
        BenchReport(name, megapixels / ours, "Mpixel/s", squish / ours, "times squish");
    }

    CImage rgb565(GR_FORMAT_RGB565, DIMS), argb4444(GR_FORMAT_ARGB4444, DIMS);
    const auto reportBlt = [&](const char* name, double seconds) {
        BenchReport(name, megapixels / seconds, "Mpixel/s", copy / seconds, "of a copy's speed");
    };
    reportBlt("Convert ARGB 8888 to RGB 565, direct", BenchBlt(rgb565, chain));
    reportBlt("Convert RGB 565 to ARGB 4444, in two passes", BenchBlt(argb4444, rgb565));
    reportBlt("Blend ARGB 8888 over itself", BenchBlt(other, chain, GR_BLT_BLEND));
    reportBlt("Blend ARGB 8888 over DXT5", [&] {
        CImage dxt5(GR_FORMAT_DXT5, DIMS);
        ImgBlt(dxt5, chain);
        return BenchBlt(dxt5, chain, GR_BLT_BLEND);
    }());

    reportBlt("Make the smaller levels, ARGB 8888", BenchSeconds([&] { ImgMipGenerate(other, 1); }));
    reportBlt("Make the smaller levels, DXT1", BenchSeconds([&] { ImgMipGenerate(blocks, 1); }));

    for (const Coord2u dims : {Coord2u{700, 700}, Coord2u{2048, 2048}}) {
        CImage scaled(GR_FORMAT_ARGB8888, dims, 1);
        const double ours = BenchSeconds([&] { ImgScale(scaled, chain, 0.5f); });
        const double theirs = BenchSeconds([&] {
            stbir_resize_uint8_generic(reinterpret_cast<const uint8_t*>(chain.GetBits().data()), int(DIMS.x),
                                       int(DIMS.y), 0, reinterpret_cast<uint8_t*>(scaled.GetBits().data()),
                                       int(dims.x), int(dims.y), 0, 4, 3, 0, STBIR_EDGE_WRAP,
                                       STBIR_FILTER_CATMULLROM, STBIR_COLORSPACE_LINEAR, nullptr);
        });
        BenchReport(dims.x < DIMS.x ? "Scale down to 700 × 700" : "Scale up to 2048 × 2048",
                    dims.x * dims.y / ours / 1e6, "Mpixel/s", theirs / ours, "times stb_image_resize");
    }
}
