// Paints plants with strokes: blades, stems, petals and fronds. Positions are in pixels from the middle of
// the lower edge, with y pointing up.
#pragma once

#include "Base/Rtl/Random.h"
#include "Sandbox/Content/Paint/Canvas.h"

struct PlantStroke {
    Coord2f from, over, to;  // a quadratic Bézier curve
    float fromRadius, middleRadius, toRadius;
    PaintColor fromColor, toColor;

    Coord2f At(float t) const { return from * ((1 - t) * (1 - t)) + over * (2 * t * (1 - t)) + to * (t * t); }
};

class CPlantCanvas {
public:
    // Transparent texels get the colour `ground`, so that filtering doesn't produce dark edges.
    CPlantCanvas(Coord2u dims, const PaintColor& ground, uint32_t seed);

    Coord2f GetSize() const { return {float(m_canvas.GetDims().x), float(m_canvas.GetDims().y)}; }
    float Pick(float low, float high) { return PaintMix(low, high, m_random.GetFloat()); }

    void Dot(Coord2f at, float radius, const PaintColor& color);
    void Draw(const PlantStroke& stroke);
    // A straight leaf, pointed at both ends.
    void Leaf(Coord2f from, Coord2f to, float radius, const PaintColor& fromColor, const PaintColor& toColor);
    // Petals around a centre, flattened as if seen from the side.
    void Flower(Coord2f at, float radius, uint32_t petals, const PaintColor& color, const PaintColor& heart,
                float flatness = 0.7f);

    // Fades out the picture towards the lower edge, beginning at this share of the height.
    void FadeFeet(float height);

    CCanvas& Get() { return m_canvas; }
    ByteArray Finish(EGrFormat format) const;

private:
    CCanvas m_canvas;
    CRandom m_random;
};
