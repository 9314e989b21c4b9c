// Tools for painting the interface's pictures. Look.md describes the style. Lengths are in UI units from the
// top left corner of the picture or its cell, and each stroke covers those before it.
//
//     void PaintPlaque(CCanvas& canvas) {
//         CSkin skin(canvas);
//         const Sdf plate = SkinCutBox(skin.Inside(4), 3);
//         skin.Shadow(plate, 4).Enamel(plate, SKIN_LAPIS).Rim(plate).Emblem(skin.Center(SkinTick(), 8));
//     }
#pragma once

#include <string_view>

#include "Sandbox/Content/Paint/Canvas.h"

// The palette

constexpr PaintColor SKIN_NIGHT = PaintRgb(0x05080F);  // shadows and outlines
constexpr PaintColor SKIN_SLATE = PaintRgb(0x162238), SKIN_SLATE_LIGHT = PaintRgb(0x2B4166);
constexpr PaintColor SKIN_LAPIS = PaintRgb(0x2A4F94), SKIN_TURQUOISE = PaintRgb(0x1F9C9A);
constexpr PaintColor SKIN_GARNET = PaintRgb(0xB02A2C), SKIN_AMBER = PaintRgb(0xE09A26);
constexpr PaintColor SKIN_JADE = PaintRgb(0x4C9A3A), SKIN_AMETHYST = PaintRgb(0x8248B8);
constexpr PaintColor SKIN_IVORY = PaintRgb(0xF4EBD0), SKIN_ASH = PaintRgb(0x3A404C);
constexpr PaintColor SKIN_CANDLE = PaintRgb(0xFFD680);  // the glow of focus and selection

struct SkinMetal {
    PaintColor dark, middle, light;
};
constexpr SkinMetal SKIN_BRASS = {PaintRgb(0x3E2A12), PaintRgb(0xAE8742), PaintRgb(0xFFEDB4)};
constexpr SkinMetal SKIN_GOLD = {PaintRgb(0x80500F), PaintRgb(0xF2C254), PaintRgb(0xFFFBE0)};    // lit
constexpr SkinMetal SKIN_BRONZE = {PaintRgb(0x261C10), PaintRgb(0x6C5835), PaintRgb(0xB89E68)};  // quiet
constexpr SkinMetal SKIN_PEWTER = {PaintRgb(0x22252C), PaintRgb(0x565C68), PaintRgb(0x8E95A2)};  // disabled
constexpr SkinMetal SKIN_SILVER = {PaintRgb(0x585E6A), PaintRgb(0xCDD2DA),
                                   PaintRgb(0xFFFFFF)};  // takes a tint
// Coloured metal. `shade` is the brightness of its dark parts, and `light` the paleness of its highlights.
inline SkinMetal SkinTinted(const PaintColor& color, float shade = 0.3f, float light = 0.65f) {
    return {color * shade, color, PaintMix(color, PAINT_WHITE, light)};
}

// Shapes

// A box with its corners cut off, like a mosaic stone.
Sdf SkinCutBox(const RectF& rect, float cut);
Sdf SkinLozenge(Coord2f middle, Coord2f radii);
// Signs extend from −1 to 1. CSkin::Center and SdfPlaced put them in place.
Sdf SkinTick();
Sdf SkinCross();
enum ESkinDirection : uint8_t { SKIN_UP, SKIN_RIGHT, SKIN_DOWN, SKIN_LEFT };
Sdf SkinArrow(ESkinDirection direction);
Sdf SkinChevron(ESkinDirection direction);
// Digits and capitals as engraved strokes, 2 high and centred at the origin.
Sdf SkinLetters(std::string_view text, float weight = 0.17f);

class CSkin {
public:
    explicit CSkin(CCanvas& canvas, uint32_t cell = 0);

    Coord2f GetSize() const { return m_size; }
    Coord2f GetMiddle() const { return m_size * 0.5f; }
    RectF Inside(float margin) const { return Inside(margin, margin, margin, margin); }
    RectF Inside(float left, float top, float right, float bottom) const {
        return {left, top, m_size.x - right, m_size.y - bottom};
    }
    Sdf Center(const Sdf& sign, float radius) const { return SdfPlaced(sign, GetMiddle(), radius); }
    // Adds the mirror image in the other half of the picture, or in the other three quarters.
    Sdf BothSides(const Sdf& shape) const;
    Sdf AllCorners(const Sdf& shape) const;

    // Grounds

    CSkin& Fill(const Sdf& shape, const PaintColor& color, float alpha = 1);
    // The background of windows: slightly translucent, and darker at the bottom and the edges.
    CSkin& Slate(const Sdf& shape, const PaintColor& color = SKIN_SLATE, float alpha = 0.95f);
    // For buttons: domed and glossy, or pressed in.
    CSkin& Enamel(const Sdf& shape, const PaintColor& color, bool isPressed = false);
    // For fields and slots: sunken and dark.
    CSkin& Well(const Sdf& shape, float alpha = 0.85f);
    // Small tiles in many colours. `strength` returns the opacity at a tile's centre.
    CSkin& Mosaic(const Sdf& shape, float tileSize, const std::function<float(Coord2f)>& strength,
                  bool isDiagonal = true);

    // Metal and stones

    // A wire along the inner side of the edge.
    CSkin& Rim(const Sdf& shape, const SkinMetal& metal = SKIN_BRASS, float width = 1.5f);
    // A raised piece with a dark outline.
    CSkin& Emblem(const Sdf& shape, const SkinMetal& metal = SKIN_BRASS, float bevel = 1.2f);
    // A stone with four facets, and its setting.
    CSkin& Gem(Coord2f middle, float radius, const PaintColor& color = SKIN_TURQUOISE,
               const SkinMetal& metal = SKIN_BRASS);

    // Light

    // Only outside the shape, so that it doesn't darken a translucent background.
    CSkin& Shadow(const Sdf& shape, float reach, float strength = 0.6f);
    CSkin& Halo(const Sdf& shape, const PaintColor& color, float reach, float strength = 0.8f);
    // Fades from the edge inwards.
    CSkin& InnerGlow(const Sdf& shape, const PaintColor& color, float reach, float strength = 0.6f);
    // Multiplies the alpha of everything painted so far by `opacity`(position).
    CSkin& Fade(const std::function<float(Coord2f)>& opacity);

    // Calls `function`(position, texel) for each texel.
    template <class Function>
    CSkin& Each(Function&& function) {
        for (int32_t y = 0; y < m_texels.Height(); ++y)
            for (int32_t x = 0; x < m_texels.Width(); ++x)
                function(Coord2f{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f} * m_texel,
                         m_canvas.At(m_texels.x0 + x, m_texels.y0 + y));
        return *this;
    }
    // The share of a texel inside an edge at this distance.
    float Cover(float distance) const { return std::clamp(0.5f - distance / m_texel, 0.0f, 1.0f); }

private:
    // Calls `function`(position, texel, distance) at least where the shape is within `reach`.
    template <class Function>
    CSkin& EachNear(const Sdf& shape, float reach, Function&& function);
    // Paints `color`(position, distance) inside the shape.
    template <class Color>
    CSkin& Shade(const Sdf& shape, float alpha, Color&& color);
    // The position between the shape's top, 0, and its bottom, 1.
    std::function<float(Coord2f)> MeasureDepth(const Sdf& shape);

    CCanvas& m_canvas;
    float m_texel;
    Coord2f m_size;
    RectI m_texels;
};
