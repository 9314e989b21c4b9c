#include "Sandbox/Content/Paint/TextureFile.h"

#include "Base/Rtl/ByteCursor.h"
#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Img/ImgBlt.h"
#include "Engine/Gr/Img/ImgMip.h"

CImage TextureFileMakeChain(const CImage& pixels, EGrFormat format) {
    CImage chain(GR_FORMAT_ARGB8888, pixels.GetDims());
    ImgBlt(chain.GetView().Sub(0, 1), pixels);
    ImgMipGenerate(chain, 1);
    CImage texture(format, pixels.GetDims());
    ImgBlt(texture, chain);
    return texture;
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
