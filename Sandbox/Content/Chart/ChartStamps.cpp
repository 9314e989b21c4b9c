#include "Sandbox/Content/Chart/ChartStamps.h"

#include "Sandbox/Content/Paint/NoiseField.h"

namespace {

// A mountain lit from the left, with strokes down the slope on the right.
void DrawMountain(CInk& ink, const ChartStamp& stamp) {
    const auto& [kind, foot, size, chance] = stamp;
    const float height = size * (0.95f + 0.5f * chance);
    ink.Each({foot.x - size, foot.y - 1.3f * height, foot.x + size, foot.y + 2}, [&](Coord2f at,
                                                                                     PaintTexel& texel) {
        const float u = (at.x - foot.x) / size, v = (foot.y - at.y) / height, seed = 40 * chance;
        const float profile = std::pow(std::max(1 - std::abs(u), 0.0f), 0.85f) +
                              0.13f * NoiseField({u * 3.5f + seed, seed}, 51) * (1 - u * u);
        if (v < 0 || v > profile + 0.1f) return;
        const float edge = (v - profile) * height * 0.75f;
        const float inside = ink.GetCover(edge);
        const float ridge = 0.16f * NoiseField({v * 4, seed}, 52) + 0.1f * (1 - v);
        const float fade = PaintStep(0, 0.3f, v);  // the foot has no outline
        texel.Cover(INK_PAPER, inside * (0.35f + 0.65f * fade));
        if (u > ridge) {
            texel.Cover(INK_SHADE, 0.55f * inside * fade);
            const float way = (u - ridge) * size + 0.55f * v * height;
            const float hatch = std::abs(way / 7 - std::round(way / 7)) * 7;
            texel.Cover(INK_SEPIA, 0.5f * inside * fade * ink.GetCover(hatch - 0.7f));
        }
        texel.Cover(INK_SEPIA, 0.6f * inside * fade * ink.GetCover(std::abs(u - ridge) * size - 0.8f) *
                                   PaintStep(0.15f, 0.5f, v));
        texel.Cover(INK_SEPIA,
                    0.9f * PaintStep(0, 0.12f, v) *
                        ink.GetCover(std::abs(edge) - std::max(1.5f, 0.5f * ink.GetUnitsPerTexel())));
    });
}

// A hill with two rounded tops, one behind the other.
void DrawHill(CInk& ink, const ChartStamp& stamp) {
    const auto& [kind, foot, size, chance] = stamp;
    const float side = chance < 0.5f ? -1.0f : 1.0f;
    for (const auto& [shift, share] : {std::pair{0.75f * side, 0.7f}, {0.0f, 1.0f}}) {
        const auto place = [&](InkLine line) {
            return InkPlace(std::move(line), foot + Coord2f{shift * size, 0}, {size * share, size * share});
        };
        const InkLine back =
            place(InkRound({{-1, 0}, {-0.7f, -0.42f}, {-0.1f, -0.62f}, {0.55f, -0.45f}, {1, 0}}));
        // The front top also hides the foot of the one behind it.
        InkLine whole = back;
        whole.Append(place({{1, 0.1f}, {-1, 0.1f}}));
        ink.Fill(whole, INK_PAPER, 0.9f);
        ink.Fill(place(InkRound({{1, 0}, {0.55f, -0.45f}, {0.2f, -0.57f}, {0.35f, -0.3f}, {0.4f, 0}}, true)),
                 INK_SHADE, 0.35f);
        ink.Stroke(back, 1.6f, INK_SEPIA, 0.7f);
    }
}

// A tree: a round crown with three lobes, or a fir.
void DrawTree(CInk& ink, const ChartStamp& stamp) {
    const auto& [kind, foot, size, chance] = stamp;
    const bool isFir = NoiseField(foot * 0.006f, 55) + 0.5f * chance > 0.4f;
    const float height = size * (isFir ? 2.5f : 2.1f);
    ink.Each(
        {foot.x - 1.2f * size, foot.y - height - 2, foot.x + 1.2f * size, foot.y + 2},
        [&](Coord2f at, PaintTexel& texel) {
            const Coord2f offset = {at.x - foot.x, foot.y - at.y};
            float edge;
            if (isFir) {
                const float tier = std::fmod(offset.y * 2.4f / height + 0.4f, 1.0f);
                edge = std::max(std::abs(offset.x) - (1 - offset.y / height) * size * (0.95f - 0.35f * tier),
                                0.25f * size - offset.y);
            } else {
                const auto lobe = [&](float x, float y, float radius) {
                    return MathLength(offset - Coord2f{x, y} * size) - radius * size;
                };
                edge = std::min({lobe(-0.4f, 1.05f, 0.55f), lobe(0.42f, 1.0f, 0.55f), lobe(0, 1.5f, 0.55f)});
            }
            texel.Cover(INK_SEPIA,
                        0.75f * ink.GetCover(std::max(std::abs(offset.x) - 1.2f,
                                                      std::abs(offset.y - 0.3f * size) - 0.4f * size)));
            const float inside = ink.GetCover(edge);
            texel.Cover(PaintRgb(isFir ? 0xA9AE80 : 0xC3BD80), inside);
            texel.Cover(PaintRgb(0x6F7B4C), 0.7f * inside * PaintStep(-0.1f, 0.35f, offset.x / size));
            texel.Cover(INK_SEPIA, 0.65f * ink.GetCover(std::abs(edge) - 0.7f));
        });
}

// Houses with gables around a tower.
void DrawTown(CInk& ink, const ChartStamp& stamp) {
    const Coord2f foot = stamp.at;
    const float size = stamp.size;
    const auto house = [&](float x, float y, float half, float height, const PaintColor& roof) {
        const auto place = [&](InkLine line) {
            return InkPlace(std::move(line), foot + Coord2f{x, y} * size, {half * size, size});
        };
        const InkLine wall = place({{-1, 0}, {1, 0}, {1, -height}, {-1, -height}}),
                      gable =
                          place({{-1.25f, -height}, {0, -height - 0.75f * half - 0.15f}, {1.25f, -height}});
        for (const auto& [shape, color] : {std::pair{&wall, INK_PAPER}, {&gable, roof}}) {
            ink.Fill(*shape, color);
            ink.Stroke(InkClose(*shape), 1.5f);
        }
    };
    constexpr PaintColor CLAY = PaintRgb(0xB96546), SLATE = PaintRgb(0x6E8F94);
    house(-0.5f, -0.15f, 0.22f, 0.45f, SLATE);
    house(0.55f, -0.15f, 0.24f, 0.4f, CLAY);
    house(0.05f, -0.1f, 0.17f, 1.1f, SLATE);
    house(-0.85f, 0.05f, 0.2f, 0.35f, CLAY);
    house(0.9f, 0.05f, 0.2f, 0.35f, CLAY);
    house(-0.25f, 0.1f, 0.26f, 0.36f, CLAY);
    house(0.35f, 0.12f, 0.24f, 0.34f, CLAY);
}

}  // namespace

void ChartDrawStamps(CInk& ink, TArray<ChartStamp> stamps) {
    constexpr void (*DRAW[])(CInk&, const ChartStamp&) = {DrawMountain, DrawHill, DrawTree, DrawTown};
    std::ranges::stable_sort(stamps, {}, [](const ChartStamp& stamp) { return stamp.at.y; });
    for (const ChartStamp& stamp : stamps) DRAW[stamp.kind](ink, stamp);
}
