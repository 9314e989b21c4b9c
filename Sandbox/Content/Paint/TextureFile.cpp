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

using Pixel = std::array<uint8_t, 4>;  // its alpha is the last
std::span<Pixel> GetPixels(const ImgView& level) {
    return {reinterpret_cast<Pixel*>(level.bits[0]), size_t{level.dims.x} * level.dims.y};
}

}  // namespace

CImage TextureFileMakeChain(const CImage& pixels, EGrFormat format) {
    return Convert(MakeMipmaps(pixels), format);
}

ByteArray TextureFileMakeCutOut(const CImage& pixels, EGrFormat format) {
    constexpr int32_t CUT = 144;  // a little above the half, since filtering takes some away
    CImage chain = MakeMipmaps(pixels);
    const ImgView levels = chain.GetView();
    const std::span<Pixel> first = GetPixels(levels);
    const size_t covered = std::ranges::count_if(first, [](const Pixel& pixel) { return pixel[3] >= 128; });
    for (uint32_t level = 1; level < levels.levels; ++level) {
        const std::span<Pixel> texels = GetPixels(levels.Sub(level));
        TArray<int32_t> alphas;
        for (const Pixel& texel : texels) alphas.Add(texel[3]);
        std::ranges::sort(alphas, std::greater());
        const int32_t faintest = std::clamp(
            alphas[std::min(covered * texels.size() / first.size(), texels.size() - 1)], CUT / 3, CUT);
        for (Pixel& texel : texels) texel[3] = uint8_t(std::min(texel[3] * CUT / faintest, 255));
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
