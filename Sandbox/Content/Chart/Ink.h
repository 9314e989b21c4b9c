// Draws on a piece of parchment with brush and pen. Units are those of the world map. Anything outside the
// piece is cut off, so that neighbouring pieces can draw the same figures.
//
//     CInk ink({0, 0, 2048, 2048}, 1024);
//     ink.Fill(sail, INK_PAPER);
//     ink.Stroke(sail, 4);
#pragma once

#include "Sandbox/Content/Land/LandPlan.h"
#include "Sandbox/Content/Paint/Canvas.h"

constexpr PaintColor INK_SEPIA = PaintRgb(0x513823), INK_PAPER = PaintRgb(0xEAD8AC),
                     INK_SHADE = PaintRgb(0xB08A58);

using InkLine = TArray<Coord2f>;

class CInk {
public:
    CInk(const RectF& area, uint32_t texels)
        : m_canvas({texels, texels}), m_area(area), m_unitsPerTexel(area.Width() / float(texels)) {}

    float GetUnitsPerTexel() const { return m_unitsPerTexel; }
    bool Reaches(const RectF& area) const { return MathRectOverlap(area, m_area); }

    // Calls paint(position, texel) for each texel of an area.
    template <class Paint>
    void Each(const RectF& area, Paint&& paint) {
        const auto texels = int32_t(m_canvas.GetDims().x);
        const auto first = [&](float at, float origin) {
            return std::clamp(int32_t(std::floor((at - origin) / m_unitsPerTexel)), 0, texels);
        };
        MapForEachCell(
            {first(area.x0, m_area.x0), first(area.y0, m_area.y0),
             first(area.x1 + m_unitsPerTexel, m_area.x0), first(area.y1 + m_unitsPerTexel, m_area.y0)},
            [&](Coord2i texel) {
                paint(Coord2f{m_area.x0 + (float(texel.x) + 0.5f) * m_unitsPerTexel,
                              m_area.y0 + (float(texel.y) + 0.5f) * m_unitsPerTexel},
                      m_canvas.At(texel.x, texel.y));
            });
    }
    // The share of a texel on the negative side of an edge at this distance.
    float GetCover(float distance) const { return std::clamp(0.5f - distance / m_unitsPerTexel, 0.0f, 1.0f); }

    // Draws a line whose strength varies like that of a pen.
    void Stroke(std::span<const Coord2f> line, float width, const PaintColor& color = INK_SEPIA,
                float strength = 0.85f);
    // Fills a closed line.
    void Fill(std::span<const Coord2f> outline, const PaintColor& color, float strength = 1);

    CImage Finish() const { return m_canvas.Finish(); }

private:
    CCanvas m_canvas;
    RectF m_area;
    float m_unitsPerTexel;
};

// Adds the first point at the end.
InkLine InkClose(InkLine line);
// Rounds the corners.
InkLine InkRound(InkLine line, bool isClosed = false);
// Scales the line, then moves it. A negative scale mirrors it.
InkLine InkPlace(InkLine line, Coord2f at, Coord2f scale);
