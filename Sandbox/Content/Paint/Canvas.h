// A picture that is being painted. Materials are filled texel by texel; emblems and icons are drawn with
// shapes.
//
//     CCanvas canvas({256, 256});
//     canvas.Fill([](Coord2f at) { return PaintTexel{PAINT_STONE, 1, NoiseLayered(at, {8, 8}, 1)}; });
//     canvas.Brush().Draw(SdfStar(5, 0.8f, 0.35f), PAINT_GOLD);
//     return TextureFileMake(canvas.Finish(), GR_FORMAT_DXT1);
#pragma once

#include "Base/Rtl/Array.h"
#include "Engine/Gr/Img/Image.h"
#include "Sandbox/Content/Paint/Color.h"
#include "Sandbox/Content/Paint/Sdf.h"

struct PaintTexel {
    PaintColor color;
    float alpha = 1;
    float height = 0;  // relief, which is lit from the upper left

    // Blends a colour over the texel.
    void Cover(const PaintColor& over, float overAlpha);
};

class CBrush;

// Initially transparent. y points down.
class CCanvas {
public:
    explicit CCanvas(Coord2u dims, Coord2u cells = {1, 1}, uint32_t density = 1);

    Coord2u GetDims() const { return m_dims; }
    Coord2u GetCells() const { return m_cells; }
    // Texels per unit of the interface.
    uint32_t GetDensity() const { return m_density; }
    // Coordinates wrap around, so that shapes across an edge make a seamless tile.
    PaintTexel& At(int32_t x, int32_t y) { return m_texels[GetIndex(x, y)]; }
    const PaintTexel& At(int32_t x, int32_t y) const { return m_texels[GetIndex(x, y)]; }
    // Sets each texel to `function`(position from 0 to 1).
    template <class Function>
    void Fill(Function&& function) {
        const auto place = [](uint32_t v, uint32_t count) {
            return (static_cast<float>(v) + 0.5f) / static_cast<float>(count);
        };
        for (uint32_t i = 0; i < m_texels.Count(); ++i)
            m_texels[i] = function(Coord2f{place(i % m_dims.x, m_dims.x), place(i / m_dims.x, m_dims.y)});
    }
    // A brush for one of the cells, counted row by row, or for any rectangle.
    CBrush Brush(uint32_t cell = 0);
    CBrush Brush(const RectI& pixels);

    // Returns an ARGB 8888 image with one level and the relief lit.
    CImage Finish() const;

private:
    size_t GetIndex(int32_t x, int32_t y) const {
        const auto wrap = [](int32_t v, uint32_t count) {
            const auto period = static_cast<int32_t>(count);
            return static_cast<size_t>(static_cast<uint32_t>(v) < count ? v : (v % period + period) % period);
        };
        return wrap(y, m_dims.y) * m_dims.x + wrap(x, m_dims.x);
    }

    Coord2u m_dims;
    Coord2u m_cells;
    uint32_t m_density;
    TArray<PaintTexel> m_texels;
};

// Paints antialiased shapes into a rectangle of a canvas. The origin is its centre, and its shorter side goes
// from −1 to 1.
class CBrush {
public:
    CBrush(CCanvas& canvas, const RectI& pixels);

    float GetPixelSize() const { return m_pixel; }

    // Rounded like metal or fruit, lit from the upper left, with a dark outline.
    CBrush& Draw(const Sdf& shape, const PaintColor& color, float outline = 0.07f, float bevel = 0.16f);
    // A flat mark, without outline.
    CBrush& Mark(const Sdf& shape, const PaintColor& color, float strength = 1);
    // Fades outwards from the shape's edge: for a glow, or in a dark colour and shifted, a drop shadow.
    CBrush& Glow(const Sdf& shape, const PaintColor& color, float reach, float strength = 1);
    // Calls `function`(position, texel) for each texel.
    template <class Function>
    CBrush& Each(Function&& function) {
        for (int32_t y = m_pixels.y0; y < m_pixels.y1; ++y)
            for (int32_t x = m_pixels.x0; x < m_pixels.x1; ++x)
                function(
                    Coord2f{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f} * m_pixel - m_middle,
                    m_canvas.At(x, y));
        return *this;
    }

private:
    CCanvas& m_canvas;
    RectI m_pixels;
    float m_pixel;
    Coord2f m_middle;
};
