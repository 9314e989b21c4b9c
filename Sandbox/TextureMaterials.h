// The pictures behind TextureContent.h. All are ARGB 8888 of TEXTURE_CONTENT_SIDE.
#pragma once

#include "Engine/Gr/Img/Image.h"
#include "Sandbox/TextureContent.h"

// A square picture in the making, with colours from 0 to 1.
struct TextureTexel {
    Coord3f color;
    float alpha = 1;
    float height = 0;  // of its relief, which light from the upper left shows
};
class CTextureCanvas {
public:
    CTextureCanvas() { m_texels.SetCount(size_t(TEXTURE_CONTENT_SIDE) * TEXTURE_CONTENT_SIDE); }

    // Coordinates wrap around.
    TextureTexel& At(int32_t x, int32_t y) {
        constexpr uint32_t mask = TEXTURE_CONTENT_SIDE - 1;
        return m_texels[(static_cast<uint32_t>(y) & mask) * TEXTURE_CONTENT_SIDE +
                        (static_cast<uint32_t>(x) & mask)];
    }
    // Calls `function`(position from 0 to 1) for each texel.
    template <class Function>
    void Fill(Function&& function) {
        for (uint32_t i = 0; i < m_texels.Count(); ++i) {
            const auto coord = [](uint32_t v) {
                return (static_cast<float>(v) + 0.5f) / TEXTURE_CONTENT_SIDE;
            };
            m_texels[i] = function(Coord2f{coord(i % TEXTURE_CONTENT_SIDE), coord(i / TEXTURE_CONTENT_SIDE)});
        }
    }
    CImage Finish();

private:
    TArray<TextureTexel> m_texels;
};

CImage TextureDrawChecker();
CImage TextureDrawStone();
CImage TextureDrawWood();
CImage TextureDrawGrass();
CImage TextureDrawGlass();
CImage TextureDrawIcons();

uint32_t TexturePackColor(const Coord3f& color, float alpha);
