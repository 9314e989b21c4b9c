// Recolours images in place with one matrix, which is put together from simple changes:
//
//     ImgAdjMatrix matrix;                                  // changes nothing yet
//     matrix.AddHueSaturation(hueRadians, 1, 1);
//     matrix.AddBrightnessContrast(0.1f, 1.2f);             // after the hue
//     ImgAdjust(image, matrix);
#pragma once

#include "Engine/Gr/Img/Image.h"

// Each row makes one new channel from the old blue, green and red, and an offset in the same units (0 to
// 255).
struct ImgAdjMatrix {
    // The rows are blue, green and red.
    float rows[3][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}};

    void AddScale(float blue, float green, float red);
    // Brightness 0 and contrast 1 change nothing. Contrast spreads colours from the middle grey.
    void AddBrightnessContrast(float brightness, float contrast) {
        AddBrightnessContrast(brightness, brightness, brightness, contrast);
    }
    void AddBrightnessContrast(float blue, float green, float red, float contrast);
    // Turns colours around the grey axis; saturation scales their distance from it, and value the grey.
    void AddHueSaturation(float hueRadians, float saturation, float value);
    // `next` applies to the result of what is there.
    void Add(const ImgAdjMatrix& next);
};

// Formats with colour or luminance, except for palettes, floats, depth and the reversed ones.
bool ImgAdjustIsPossible(EGrFormat format);
void ImgAdjust(const ImgView& image, const ImgAdjMatrix& matrix);
