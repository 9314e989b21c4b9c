#include "Sandbox/Content/Land/TileCanvas.h"

#include "Base/Rtl/Random.h"
#include "Engine/Map/Base/CellWindow.h"
#include "Sandbox/Content/Paint/Noise.h"

namespace {

constexpr int32_t SIDE = CTileCanvas::SIDE;
constexpr int32_t QUADRANT = 128, MARGIN = 8;
constexpr RectI SQUARE = {0, 0, SIDE, SIDE};
constexpr float RIM_SHARE = 0.09f;  // where noise changes from the rim's to the quadrant's own
// Shapes extend slightly past the centres of the sides, so that there is no gap between two of them.
constexpr float REACH = 0.57f;

float GetRimDistance(Coord2f at, float side) { return std::min({at.x, at.y, side - at.x, side - at.y}); }
Coord2f ToFloats(Coord2i at) { return {static_cast<float>(at.x), static_cast<float>(at.y)}; }

struct Dab {
    Coord2f at, direction;
    float length, width, lift;
    PaintColor color;
    float order;  // dabs with a higher order cover the others

    Dab Turned() const { return {-at, -direction, length, width, lift, color, order}; }
};

// `local` is relative to the dab, with x along its length. The result has an alpha of 0 outside the dab.
PaintTexel GetDabTexel(ETileDab shape, const Dab& dab, Coord2f local) {
    if (shape == TILE_DAB_BLADE) {
        const float along = std::clamp(local.x / dab.length, 0.0f, 1.0f),
                    bend = (dab.lift - 0.5f) * dab.length * 0.7f;
        const float distance = MathLength(local - Coord2f{along * dab.length, bend * along * along});
        return {dab.color * (0.8f + 0.3f * along),
                PaintStep(0.6f, -0.4f, distance - dab.width * (0.55f - 0.4f * along)), 0.6f + along * 1.2f};
    }
    const float angle = std::atan2(local.y, local.x);
    float round = MathLength(Coord2f{local.x / dab.length, local.y / (dab.length * dab.width)});
    if (shape == TILE_DAB_STONE)
        round *= 1 + 0.08f * std::sin(3 * angle + 9 * dab.lift) + 0.05f * std::sin(5 * angle + 31 * dab.lift);
    if (shape == TILE_DAB_LEAF) round *= 1 + 0.25f * std::abs(std::sin(angle));
    const float alpha = PaintStep(0.5f, -0.5f, (round - 1) * dab.length * dab.width);
    const float dome = std::sqrt(std::max(1 - round * round * round, 0.0f));
    if (shape == TILE_DAB_STONE) return {dab.color, alpha, 0.3f + dome * dab.length * 0.55f};
    if (shape == TILE_DAB_LEAF)
        return {dab.color * (local.y > 0 ? 1.06f : 0.94f), alpha, 0.6f + dab.lift * 1.2f};
    return {PaintMix(PAINT_GOLD, dab.color, PaintStep(0.15f, 0.5f, round)), alpha, 1.8f};
}

void DrawDab(CCanvas& square, ETileDab shape, const Dab& dab) {
    const Coord2i middle = {MathRoundToInt(dab.at.x), MathRoundToInt(dab.at.y)};
    const int32_t reach = MathCeilToInt(dab.length * 1.15f) + 1;
    const float ground = square.At(middle.x, middle.y).height * 0.5f;
    MapForEachCell(
        {middle.x - reach, middle.y - reach, middle.x + reach + 1, middle.y + reach + 1}, [&](Coord2i at) {
            const Coord2f offset = ToFloats(at) - dab.at;
            const PaintTexel over =
                GetDabTexel(shape, dab, {MathDot(offset, dab.direction), MathCross(dab.direction, offset)});
            PaintTexel& texel = square.At(at.x, at.y);
            texel.color = PaintMix(texel.color, over.color, over.alpha);
            texel.height = PaintMix(texel.height, ground + over.height, over.alpha);
        });
}

// Adds either the bunches that touch the edge, or the others.
void AddDabs(const TileDabs& dabs, int32_t count, uint32_t seed, bool onRim, TArray<Dab>& found) {
    int32_t drawn = 0;
    const auto random = [&] { return NoiseHash(drawn++, 0, seed); };
    const float spread =
        dabs.bunch > 1 && dabs.shape != TILE_DAB_BLADE ? 2.2f * std::sqrt(dabs.bunch) * dabs.length.y : 1.5f;
    for (int32_t i = 0; i < count; ++i) {
        const Coord2f root = {random() * SIDE, random() * SIDE};
        const float size = PaintMix(dabs.length.x, dabs.length.y, random() * random() * 1.6f),
                    tone = random();
        const float heading = random() * 2 * MATH_PI, order = random();
        if ((GetRimDistance(root, SIDE) < size + spread + 1) != onRim) continue;
        for (int32_t member = 0; member < dabs.bunch; ++member) {
            const float angle = heading + (random() - 0.5f) * (dabs.shape == TILE_DAB_BLADE ? 2.2f : 6.3f);
            const Coord2f direction = {std::cos(angle), std::sin(angle)};
            const PaintColor color = PaintMix(dabs.colors[0], dabs.colors[1], 0.7f * tone + 0.3f * random());
            found.Add({root + direction * (spread * std::sqrt(random())), direction,
                       size * (0.75f + 0.25f * random()), dabs.width, random(), color, order});
        }
    }
}

// A box blur that wraps around.
CCanvas Blur(CCanvas square, int32_t radius) {
    for (const Coord2i step : {Coord2i{1, 0}, Coord2i{0, 1}}) {
        const CCanvas source = square;
        MapForEachCell(SQUARE, [&](Coord2i at) {
            PaintTexel sum = {};
            for (int32_t i = -radius; i <= radius; ++i) {
                const PaintTexel& texel = source.At(at.x + step.x * i, at.y + step.y * i);
                sum = {sum.color + texel.color, 1, sum.height + texel.height};
            }
            square.At(at.x, at.y) = {sum.color * (1.0f / (2 * radius + 1)), 1, sum.height / (2 * radius + 1)};
        });
    }
    return square;
}

// Lights the square from the left, using the heights relative to their surroundings.
CCanvas Light(const CCanvas& square, const TileFinish& finish) {
    CCanvas lit = Blur(square, 4);
    MapForEachCell(SQUARE, [&](Coord2i at) {
        const PaintTexel& texel = square.At(at.x, at.y);
        const float above = texel.height - lit.At(at.x, at.y).height;
        const float facing = square.At(at.x + 1, at.y).height - square.At(at.x - 1, at.y).height;
        const float light = facing * finish.relief + std::min(above, 0.4f * above) * finish.occlusion;
        lit.At(at.x, at.y) = {PaintLit(texel.color, std::clamp(light, -0.85f, 0.4f)), 1, above};
    });
    return lit;
}

// Removes structures that all four squares share, and differences between their means. Both would show as a
// grid at a distance.
void EvenOut(std::array<CCanvas, 4>& squares, int32_t grain) {
    CCanvas common({SIDE, SIDE});
    std::array<PaintColor, 4> means{};
    MapForEachCell(SQUARE, [&](Coord2i at) {
        PaintColor& sum = common.At(at.x, at.y).color = {};
        for (size_t i = 0; i < squares.size(); ++i) {
            sum += squares[i].At(at.x, at.y).color * 0.25f;
            means[i] += squares[i].At(at.x, at.y).color * (1.0f / (SIDE * SIDE));
        }
    });
    common = Blur(Blur(common, grain), grain);
    const PaintColor mean = (means[0] + means[1] + means[2] + means[3]) * 0.25f;
    MapForEachCell(SQUARE, [&](Coord2i at) {
        const float inside = PaintStep(0, 0.3f * SIDE, GetRimDistance(ToFloats(at), SIDE));
        for (size_t i = 0; i < squares.size(); ++i)
            squares[i].At(at.x, at.y).color +=
                mean - common.At(at.x, at.y).color + (mean - means[i]) * inside;
    });
}

// The distance inside a quadrant's transition, in squares.
float GetShapeDepth(uint32_t quadrant, Coord2f at) {
    const auto corner = [](float x, float y) {
        constexpr float POWER = 1.6f;
        return REACH -
               std::pow(std::pow(std::max(x, 0.0f), POWER) + std::pow(std::max(y, 0.0f), POWER), 1 / POWER);
    };
    const float depths[] = {at.y - 1 + REACH, corner(1 - at.x, at.y), REACH - at.x,
                            corner(1 - at.x, 1 - at.y)};
    return depths[quadrant];
}

}  // namespace

float CTileCanvas::Spot::Noise(int32_t cells, uint32_t which, int layers) const {
    const auto noise = [&](Coord2f place, uint32_t owner) {
        return NoiseLayered(place + Coord2f{0.37f, 0.61f}, {cells, cells},
                            seed * 4096 + which * 64 + owner * 8, layers) -
               0.5f;
    };
    const float own = PaintStep(0, RIM_SHARE, GetRimDistance(at, 1));
    if (own == 1) return 0.5f + noise(at, quadrant);
    // The weights keep the contrast of the mixture constant.
    const float rim = (noise(at, 4) + noise(-at, 4)) * std::sqrt(0.5f);
    return 0.5f + PaintMix(rim, noise(at, quadrant), own) / std::hypot(own, 1 - own);
}

CTileCanvas::Slab CTileCanvas::GetSlab(const Spot& spot, int32_t cells, float wobble) {
    // Centres are near the points of a grid. Stones of its first row and column cross the edge.
    const auto getSlab = [&](Coord2i point) {
        const Coord2i own = {(point.x + cells) % cells, (point.y + cells) % cells};
        const Coord2i turned = {(cells - own.x) % cells, (cells - own.y) % cells};
        const bool isRim = !own.x || !own.y;
        const auto random = [&](uint32_t which, float sign) {
            const auto draw = [&](Coord2i at) {
                return NoiseHash(at.x, at.y, spot.seed * 64 + which * 8 + (isRim ? 4 : spot.quadrant)) - 0.5f;
            };
            return isRim ? (draw(own) + sign * draw(turned)) * 0.6f : draw(own) * 0.85f;
        };
        const Coord2f middle = ToFloats(point) + Coord2f{random(0, -1), random(1, -1)};
        return Slab{0, (spot.at * cells - middle) * (static_cast<float>(SIDE) / cells),
                    0.5f + random(2, 1) * (isRim ? 0.6f : 1.15f)};
    };
    const Coord2i nearest = {MathRoundToInt(spot.at.x * cells), MathRoundToInt(spot.at.y * cells)};
    std::array<Slab, 9> slabs;
    for (int32_t i = 0; i < 9; ++i) slabs[i] = getSlab(nearest + Coord2i{i % 3 - 1, i / 3 - 1});
    std::ranges::sort(slabs, {}, [](const Slab& slab) { return MathLengthSq(slab.fromMiddle); });

    // A smooth minimum of the distances to the joints, which rounds the corners.
    Slab slab = slabs[0];
    float closeness = 0;
    for (const Slab& other : std::span(slabs).subspan(1)) {
        const float distance = (MathLengthSq(other.fromMiddle) - MathLengthSq(slab.fromMiddle)) /
                               (2 * MathLength(other.fromMiddle - slab.fromMiddle));
        closeness += std::exp(-distance / 1.3f);
    }
    slab.edge = -1.3f * std::log(closeness) + wobble * (spot.Noise(3 * cells, 60, 2) - 0.5f);
    return slab;
}

void CTileCanvas::Fill(const std::function<PaintTexel(const Spot&)>& paint) {
    for (uint32_t quadrant = 0; quadrant < m_squares.size(); ++quadrant)
        MapForEachCell(SQUARE, [&](Coord2i at) {
            m_squares[quadrant].At(at.x, at.y) = paint({ToFloats(at) * (1.0f / SIDE), m_seed, quadrant});
        });
}

void CTileCanvas::Scatter(const TileDabs& dabs) {
    m_seed += 101;
    TArray<Dab> rim;
    if (!dabs.avoidsRim) AddDabs(dabs, dabs.count / 2, m_seed * 8 + 4, true, rim);
    for (const Dab& dab : TArray(rim)) rim.Add(dab.Turned());
    for (uint32_t quadrant = 0; quadrant < m_squares.size(); ++quadrant) {
        TArray<Dab> all = rim;
        AddDabs(dabs, dabs.count, m_seed * 8 + quadrant, false, all);
        std::ranges::stable_sort(all, {}, &Dab::order);
        for (const Dab& dab : all) DrawDab(m_squares[quadrant], dabs.shape, dab);
    }
}

void CTileCanvas::Mottle(int32_t cells, float strength) {
    Fill([&](const Spot& spot) {
        PaintTexel texel =
            m_squares[spot.quadrant].At(MathRoundToInt(spot.at.x * SIDE), MathRoundToInt(spot.at.y * SIDE));
        const float light = (spot.Noise(cells, 62, 2) - 0.5f) * strength;
        texel.color = {texel.color.x * (1 + 1.2f * light), texel.color.y * (1 + light),
                       texel.color.z * (1 + 0.5f * light)};
        return texel;
    });
}

CImage CTileCanvas::Finish(const TileFinish& finish) const {
    std::array<CCanvas, 4> squares = m_squares;
    for (CCanvas& square : squares) square = Light(square, finish);
    EvenOut(squares, finish.grain);

    CCanvas tile({2 * QUADRANT, 2 * QUADRANT});
    MapForEachCell({0, 0, 2 * QUADRANT, 2 * QUADRANT}, [&](Coord2i pixel) {
        const uint32_t quadrant = pixel.x / QUADRANT + pixel.y / QUADRANT * 2;
        const Coord2i at = {pixel.x % QUADRANT - MARGIN, pixel.y % QUADRANT - MARGIN};
        const PaintTexel& texel = squares[quadrant].At(at.x, at.y);
        const Spot spot = {ToFloats({(at.x + SIDE) % SIDE, (at.y + SIDE) % SIDE}) * (1.0f / SIDE), m_seed,
                           quadrant};
        const float wander =
            (spot.Noise(5, 61) - 0.5f) * 0.45f * PaintStep(0, 0.25f, GetRimDistance(spot.at, 1));
        const float push = std::clamp(texel.height * finish.raggedness + wander, finish.softness - 0.41f,
                                      0.41f - finish.softness);
        const float depth = GetShapeDepth(quadrant, ToFloats(at) * (1.0f / SIDE)) + push;
        tile.At(pixel.x, pixel.y) = {texel.color, PaintStep(-finish.softness, finish.softness, depth)};
    });
    return tile.Finish();
}
