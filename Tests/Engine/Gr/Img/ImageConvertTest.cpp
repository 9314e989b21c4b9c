#include "Engine/Gr/Img/ImageConvert.h"

#include <gtest/gtest.h>

#include "Engine/Gr/Img/ImgBlt.h"
#include "Engine/Gr/Img/ImgScale.h"
#include "Tests/Engine/Gr/Img/ImgTestTools.h"

namespace {

constexpr EGrFormat ALL_FORMATS[] = {GR_FORMAT_ARGB8888, GR_FORMAT_RGB888, GR_FORMAT_RGB565, GR_FORMAT_DXT1,
                                     GR_FORMAT_DXT5};

CImage DecodeImage(const ImgConstView& image) {
    CImage pixels(GR_FORMAT_ARGB8888, image.dims, image.levels);
    ImgBlt(pixels, image);
    return pixels;
}

// In a channel, on average. What formats lose is small beside any other picture.
double GetDifference(const ImgConstView& a, const ImgConstView& b) {
    EXPECT_EQ(a.dims, b.dims);
    double sum = 0;
    for (uint32_t y = 0; y < a.dims.y; ++y)
        for (uint32_t x = 0; x < a.dims.x; ++x)
            for (uint32_t c = 0; c < 4; ++c)
                sum += std::abs(GetChannel(GetPixel(a, x, y), c) - GetChannel(GetPixel(b, x, y), c));
    return sum / (4.0 * a.dims.x * a.dims.y);
}

}  // namespace

TEST(ImageConvert, ChangesSizeAndFormatAtOnce) {
    const CImage picture = MakePicture({60, 36});
    for (const EGrFormat from : ALL_FORMATS) {
        CImage source(from, {60, 36}, 1);
        ImgBlt(source, picture);
        for (const EGrFormat to : ALL_FORMATS) {
            CImage dest(to, {100, 27}, 1), expected(GR_FORMAT_ARGB8888, {100, 27}, 1);
            GrImageConvert(dest, source, 1);
            ImgScale(expected, picture, 1);
            EXPECT_LT(GetDifference(DecodeImage(dest), expected), 4) << ImgFmtGetName(to) << " from " << from;
        }
    }
}

TEST(ImageConvert, CompletesChainsOfAnySize) {
    const CImage picture = MakePicture({300, 44});
    for (const EGrFormat format : ALL_FORMATS) {
        CImage image = MakeRandomImage(format, {300, 44});
        ImgBlt(image, picture);
        // The second level is there too, and unlike the first: what follows shows which one it was made from.
        FillRandom(image.GetBits(1), 5);
        const ByteArray first(image.GetBits(0)), second(image.GetBits(1));
        GrImageGenerateMips(image, 2, 0);
        EXPECT_EQ(ByteArray(image.GetBits(0)), first);
        EXPECT_EQ(ByteArray(image.GetBits(1)), second);

        const CImage pixels = DecodeImage(image);
        CImage expected(GR_FORMAT_ARGB8888, {300, 44});
        ImgBlt(expected.GetView().Sub(1, 1), pixels.GetView().Sub(1, 1));
        for (uint32_t level = 2; level < image.GetLevels(); ++level) {
            const ImgView made = expected.GetView().Sub(level, 1);
            ImgScale(made, expected.GetView().Sub(level - 1, 1), 0);
            CImage stored(format, made.dims, 1);
            ImgBlt(stored, made);
            EXPECT_LT(GetDifference(pixels.GetView().Sub(level, 1), DecodeImage(stored)), 0.01)
                << ImgFmtGetName(format) << " level " << level;
        }
    }
}
