#include "Engine/Gr/Img/ImageConvert.h"

#include "Engine/Gr/Img/ImgBlt.h"
#include "Engine/Gr/Img/ImgScale.h"

void GrImageConvert(const ImgView& dest, const ImgConstView& source, float sharpness) {
    CImage sourcePixels;
    ImgConstView from = source.Sub(0, 1);
    if (from.format != GR_FORMAT_ARGB8888) {
        sourcePixels = CImage(GR_FORMAT_ARGB8888, source.dims, 1);
        ImgBlt(sourcePixels, from);
        from = sourcePixels;
    }
    if (dest.format == GR_FORMAT_ARGB8888) {
        ImgScale(dest, from, sharpness);
        return;
    }
    CImage destPixels(GR_FORMAT_ARGB8888, dest.dims, 1);
    ImgScale(destPixels, from, sharpness);
    ImgBlt(dest.Sub(0, 1), destPixels);
}

void GrImageGenerateMips(const ImgView& image, uint32_t levelsProvided, float sharpness) {
    ASSERT(levelsProvided);
    if (levelsProvided >= image.levels) return;
    CImage pixels;
    ImgView chain = image;
    if (image.format != GR_FORMAT_ARGB8888) {
        pixels = CImage(GR_FORMAT_ARGB8888, image.dims, image.levels);
        chain = pixels;
        ImgBlt(chain.Sub(0, levelsProvided), image.Sub(0, levelsProvided));
    }
    for (uint32_t level = levelsProvided; level < image.levels; ++level)
        ImgScale(chain.Sub(level, 1), chain.Sub(level - 1, 1), sharpness);
    if (pixels) ImgBlt(image.Sub(levelsProvided), chain.Sub(levelsProvided));
}
