#include "Sandbox/Content/People/Body/Limb.h"

#include "Sandbox/Content/Paint/Color.h"

LimbSection LimbMix(const LimbSection& a, const LimbSection& b, float share) {
    const auto mix = [&](float LimbSection::*value) { return PaintMix(a.*value, b.*value, share); };
    return {a.along,
            mix(&LimbSection::wide),
            mix(&LimbSection::front),
            mix(&LimbSection::back),
            mix(&LimbSection::rise),
            mix(&LimbSection::power)};
}

Coord3f Limb::GetPoint(const LimbRow& row, float degrees) const {
    const float sine = std::sin(degrees * TURN_DEGREE), cosine = std::cos(degrees * TURN_DEGREE);
    const float along = row.along + row.rise * (1 - cosine);
    const LimbSection section = CurveAt(sections, along);
    const float depth = std::copysign(
        std::pow(std::max(1 - std::pow(std::abs(sine), section.power), 0.0f), 1 / section.power), cosine);
    const float x = (section.wide + row.lift) * sine, height = along + section.rise * (1 - cosine);
    float y = (section.front + section.back) / 2 + ((section.front - section.back) / 2 + row.lift) * depth;
    if (relief) y += relief({std::abs(x), height}) * PaintStep(0, 0.4f, cosine);
    return Place(At(x, y, height));
}

Mesh Limb::Wrap(const LimbRows& rows, uint32_t sides, LimbArc arc) const {
    return ShapeGrid({sides, static_cast<uint32_t>(rows.Count() - 1)},
                     [&](uint32_t side, uint32_t row) {
                         return MeshVertex{
                             GetPoint(rows[row], PaintMix(arc.from, arc.to, float(side) / float(sides)))};
                     })
        .Smoothed(1.1f);
}

Mesh Limb::Band(LimbRows rows, uint32_t sides, LimbArc arc, float thickness) const {
    rows.Insert(0, {rows[0].along, rows[0].lift - thickness, rows[0].rise});
    rows.Add({rows.Top().along, rows.Top().lift - thickness, rows.Top().rise});
    return Wrap(rows, sides, arc);
}
