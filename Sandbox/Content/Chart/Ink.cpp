#include "Sandbox/Content/Chart/Ink.h"

#include "Sandbox/Content/Paint/NoiseField.h"

namespace {

RectF GetBox(std::span<const Coord2f> line, float margin) {
    RectF box = MATH_RECT_NONE;
    for (const Coord2f at : line) box = MathRectUnion(box, at);
    return {box.x0 - margin, box.y0 - margin, box.x1 + margin, box.y1 + margin};
}

float GetDistance(std::span<const Coord2f> line, Coord2f at) {
    float nearest = 1e9f;
    for (size_t i = 1; i < line.size(); ++i) {
        const Coord2f along = line[i] - line[i - 1], offset = at - line[i - 1];
        const float way =
            std::clamp(MathDot(offset, along) / std::max(MathLengthSq(along), 1e-6f), 0.0f, 1.0f);
        nearest = std::min(nearest, MathLengthSq(offset - along * way));
    }
    return std::sqrt(nearest);
}

}  // namespace

void CInk::Stroke(std::span<const Coord2f> line, float width, const PaintColor& color, float strength) {
    const RectF box = GetBox(line, width + m_unitsPerTexel);
    if (!Reaches(box)) return;
    Each(box, [&](Coord2f at, PaintTexel& texel) {
        const float distance = GetDistance(line, at);
        if (distance > width) return;
        const float press = 0.5f + 0.22f * NoiseField(at * (0.12f / std::sqrt(width)), 31);
        texel.Cover(color, strength * GetCover(distance - width * press));
    });
}

void CInk::Fill(std::span<const Coord2f> outline, const PaintColor& color, float strength) {
    const RectF box = GetBox(outline, m_unitsPerTexel);
    if (!Reaches(box)) return;
    Each(box, [&](Coord2f at, PaintTexel& texel) {
        bool isInside = false;
        for (size_t i = 0, before = outline.size() - 1; i < outline.size(); before = i++) {
            const Coord2f a = outline[i], b = outline[before];
            if ((a.y > at.y) != (b.y > at.y) && at.x < (b.x - a.x) * (at.y - a.y) / (b.y - a.y) + a.x)
                isInside = !isInside;
        }
        if (isInside) texel.Cover(color, strength);
    });
}

InkLine InkClose(InkLine line) {
    line.Add(Coord2f(line[0]));
    return line;
}

InkLine InkRound(InkLine line, bool isClosed) {
    for (int32_t pass = 0; pass < 2; ++pass) {
        InkLine rounded;
        if (!isClosed) rounded.Add(line[0]);
        for (size_t i = isClosed ? 0 : 1; i < line.Count() - !isClosed; ++i) {
            const Coord2f at = line[i], before = line[(i + line.Count() - 1) % line.Count()],
                          after = line[(i + 1) % line.Count()];
            rounded.Add(at + (before - at) * 0.25f);
            rounded.Add(at + (after - at) * 0.25f);
        }
        if (!isClosed) rounded.Add(line.Top());
        line = std::move(rounded);
    }
    return line;
}

InkLine InkPlace(InkLine line, Coord2f at, Coord2f scale) {
    for (Coord2f& point : line) point = at + Coord2f{point.x * scale.x, point.y * scale.y};
    return line;
}
