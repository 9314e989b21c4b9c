#include "Sandbox/Content/Paint/TextureFile.h"

#include "Base/Rtl/ByteCursor.h"
#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Img/ImgBlt.h"
#include "Engine/Gr/Img/ImgMip.h"

namespace {

CImage MakeMipmaps(const CImage& pixels) {
    CImage chain(GR_FORMAT_ARGB8888, pixels.GetDims());
    ImgBlt(chain.GetView().Sub(0, 1), pixels);
    ImgMipGenerate(chain, 1);
    return chain;
}

CImage Convert(const CImage& chain, EGrFormat format) {
    CImage texture(format, chain.GetDims());
    ImgBlt(texture, chain);
    return texture;
}

using Pixel = std::array<uint8_t, 4>;  // blue, green, red and alpha
std::span<Pixel> GetPixels(const ImgView& level) {
    return {reinterpret_cast<Pixel*>(level.bits[0]), size_t{level.dims.x} * level.dims.y};
}

// Returns the texels of one of `cells` cells side by side.
TArray<Pixel*> GetCell(const ImgView& level, uint32_t cell, uint32_t cells) {
    const uint32_t width = level.dims.x / cells;
    TArray<Pixel*> texels;
    for (size_t i = 0; Pixel & texel : GetPixels(level))
        if (const size_t x = i++ % level.dims.x; x / std::max(width, 1u) == cell && width > 0)
            texels.Add(&texel);
    return texels;
}

}  // namespace

CImage TextureFileMakeChain(const CImage& pixels, EGrFormat format) {
    return Convert(MakeMipmaps(pixels), format);
}

ByteArray TextureFileMakeCutOut(const CImage& pixels, EGrFormat format, uint32_t cells) {
    constexpr int32_t CUT = 144;  // slightly above one half, since filtering reduces the covered area
    CImage chain = MakeMipmaps(pixels);
    const ImgView levels = chain.GetView();
    for (uint32_t cell = 0; cell < cells; ++cell) {
        double covered = 0;
        for (uint32_t level = 0; level < levels.levels; ++level) {
            const TArray<Pixel*> texels = GetCell(levels.Sub(level), cell, cells);
            if (texels.IsEmpty()) break;  // in smaller levels, cells have merged
            if (level == 0) {
                covered =
                    double(std::ranges::count_if(texels, [](Pixel* texel) { return (*texel)[3] >= 128; })) /
                    double(texels.Count());
                continue;
            }
            TArray<int32_t> alphas;
            for (const Pixel* texel : texels) alphas.Add((*texel)[3]);
            std::ranges::sort(alphas, std::greater());
            const size_t last = std::min(size_t(covered * double(alphas.Count())), alphas.Count() - 1);
            const int32_t faintest = std::clamp(alphas[last], CUT / 3, 255);
            for (Pixel* texel : texels) (*texel)[3] = uint8_t(std::min((*texel)[3] * CUT / faintest, 255));
        }
    }
    return *GrImageWriteMemory("htex", Convert(chain, format));
}

ByteArray TextureFileMake(const CImage& pixels, EGrFormat format, std::string_view extension) {
    if (extension.empty()) extension = ImgFmtGetBlockDims(format).x > 1 ? "htex" : "dds";
    return *GrImageWriteMemory(extension, TextureFileMakeChain(pixels, format));
}

ByteArray TextureFileMakeCube(std::span<const CImage, 6> faces, EGrFormat format) {
    constexpr size_t DDS_HEADER_BYTES = 128, DDS_CUBE_FLAGS_AT = 112;
    constexpr uint32_t DDS_CUBE_WITH_ALL_FACES = 0xFE00;
    ByteWriter cube;
    for (const CImage& face : faces) {
        const ByteArray file = TextureFileMake(face, format, "dds");
        cube.WriteBytes(std::span(file).subspan(cube.Position() ? DDS_HEADER_BYTES : 0));
    }
    cube.Patch(DDS_CUBE_FLAGS_AT, DDS_CUBE_WITH_ALL_FACES);
    return cube.Take();
}
