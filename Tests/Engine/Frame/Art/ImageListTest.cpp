#include <gtest/gtest.h>

#include "Base/Rtl/Prop.h"
#include "Engine/Frame/Art/FrameImageList.h"
#include "Engine/Gr/Texture/IGrTexture.h"

namespace {

class ImageList : public testing::Test {
protected:
    ImageList() { GrTextureLimitUpdates(false); }
    ~ImageList() override { GrTextureLimitUpdates(true); }

    static HGrTexture Filled(uint32_t color) {
        CImage image(GR_FORMAT_ARGB8888, {32, 32}, 1);
        for (size_t i = 0; i < image.GetBits().size(); i += 4) std::memcpy(&image.GetBits()[i], &color, 4);
        return GrTextureCreate(image, GR_TEXTURE_BLIT_SOURCE | GR_TEXTURE_NO_MIPS);
    }
    static uint32_t GetPixel(const HGrTexture& texture, size_t x) {
        uint32_t pixel;
        std::memcpy(&pixel, IGrTextureGetServices().GetImage(IGrTextureGetDdiId(texture)).bits[0] + x * 4, 4);
        return pixel;
    }

    PropContext m_context{true};
    CPropScope m_scope{&m_context};
};

}  // namespace

TEST_F(ImageList, ImagesLieInRowsHalfATexelInside) {
    const HFrameImageList art =
        FrameImageListCreateFromArt({}, {32, 32}, {256, 128}, FilePath::FromDisk("/none.tga"), 32);
    const FrameImage image = FrameImageListGetImage(art, 9);
    EXPECT_EQ(image.texPosition, (Coord2f{32.5f / 256, 32.5f / 128}));
    EXPECT_EQ(image.texSize, (Coord2f{31.0f / 256, 31.0f / 128}));
    EXPECT_EQ(image.material, FrameImageListGetImage(art, 31).material);

    FrameImageListFreeIndex(art, 3);
    FrameImageListFreeIndex(art, 7);
    for (const uint32_t expected : {7, 3, 32}) EXPECT_EQ(FrameImageListAllocIndex(art), expected);

    const HFrameImageList large = FrameImageListCreate({}, {600, 20});
    EXPECT_EQ(FrameImageListGetImage(large, FrameImageListAllocIndex(large)).texSize.x, 599.0f / 1024);
}

TEST_F(ImageList, LayersAreFilledApartAndBlendedIntoATexture) {
    constexpr uint32_t red = 0xFFFF0000, blue = 0xFF0000FF;
    const HFrameImageList list = FrameImageListCreate({}, {24, 24});
    FrameImageListAddLayer(list, {});
    const uint32_t first = FrameImageListAllocIndex(list), second = FrameImageListAllocIndex(list);
    FrameImageListSetImage(list, first, Filled(red));
    FrameImageListCopyImage(list, second, list, first);
    const HGrMaterial oneLayer = FrameImageListGetImage(list, second).material;
    FrameImageListBlt(list, second, {8, 0}, Filled(blue), {0, 0, 4, 4}, 0, FRAME_IMAGE_SECOND_LAYER);
    EXPECT_NE(FrameImageListGetImage(list, second).material, oneLayer);

    const HGrTexture texture = FrameImageListCreateTexture(list, second).texture;
    EXPECT_EQ(GetPixel(texture, 7), red);
    EXPECT_EQ(GetPixel(texture, 8), blue);
    EXPECT_EQ(GetPixel(texture, 24), 0u);
}
