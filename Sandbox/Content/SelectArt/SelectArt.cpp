// The pictures of the character selection.
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Skin/SkinParts.h"

// The left half of the dusk behind the cards: clear in the middle, where the figure stands, and rising to a
// bank of mosaic at the side.
void PaintSelectBand(CCanvas& canvas) {
    constexpr float bankWidth = 380;
    CSkin skin(canvas);
    const Coord2f size = skin.GetSize();
    const auto depth = [=](Coord2f at) {
        const float rise = 1 - PaintStep(0, bankWidth, at.x);
        return PaintStep(100 - 70 * rise, 200, at.y);
    };
    skin.Each([&](Coord2f at, PaintTexel& texel) {
        texel = {PaintMix(SKIN_SLATE, SKIN_NIGHT, 0.6f), 0.8f * depth(at)};
    });
    skin.Mosaic(SdfBox({0, 0, bankWidth, size.y}), 7,
                [&](Coord2f at) { return 0.4f * depth(at) * (1 - PaintStep(0, bankWidth - 20, at.x)); });
}

// A pennant that hangs from above.
void PaintSelectInfo(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf plate = SkinCutBox({7, -20, 121, 119}, 12);
    skin.Shadow(plate, 6).Slate(plate, SKIN_SLATE, 0.88f).Rim(plate);
    skin.Rim(SkinCutBox({11, -20, 117, 115}, 10.5f), SKIN_BRONZE, 0.8f);
    for (const float x : {13.5f, 114.5f}) skin.Gem({x, 112.5f}, 5);
}

// A niche that waits for its statue.
void PaintFreeCard(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf all = SdfBox(skin.Inside(-2));
    const Sdf niche = SdfCircle({64, 56}, 38) | SdfBox({26, 56, 102, 140});
    const Sdf bust = SdfCircle({64, 58}, 16) | SdfBox({58, 66, 70, 90}) | SdfBox({34, 84, 94, 150}, 20);
    const Sdf plus = SdfBox({-1, -0.24f, 1, 0.24f}) | SdfBox({-0.24f, -1, 0.24f, 1});
    skin.Fill(all, SKIN_SLATE).Mosaic(all - niche, 7, [](Coord2f at) { return 0.2f + at.y / 400; });
    skin.Fill(niche, SKIN_SLATE_LIGHT).InnerGlow(niche, SKIN_NIGHT, 22, 0.8f).Fill(bust, SKIN_NIGHT, 0.55f);
    skin.Rim(niche, SKIN_BRONZE, 2).Emblem(SdfPlaced(plus, {64, 106}, 12), SKIN_GOLD);
}

namespace {

// Far hills and what stands on them, out of focus behind a head.
struct Vista {
    uint32_t zenith, horizon, land;
    Sdf skyline;  // from −1 to 1, with y down
    uint32_t seed;
};

void PaintVista(CCanvas& canvas, const Vista& vista) {
    const PaintColor haze = PaintRgb(vista.horizon), land = PaintRgb(vista.land);
    canvas.Fill([&](Coord2f at) {
        PaintColor color = PaintMix(PaintRgb(vista.zenith), haze, PaintStep(-0.1f, 0.7f, at.y));
        color = PaintMix(color, haze, 0.6f * PaintStep(0.5f, 0.8f, NoiseLayered(at, {2, 6}, vista.seed)));
        const auto ridge = [&](float height, uint32_t layer) {
            const float top = height + 0.2f * NoiseLayered({at.x, 0}, {2, 1}, vista.seed + layer, 3);
            return PaintStep(-0.012f, 0.012f, at.y - top);
        };
        color = PaintMix(color, land, 0.3f * ridge(0.45f, 1));
        color = PaintMix(color, land,
                         0.62f * PaintStep(-0.025f, 0.025f, -vista.skyline(at * 2.0f - Coord2f{1, 1})));
        color = PaintMix(color, land * 0.8f, 0.85f * ridge(0.7f, 2));
        const Coord2f outwards = at - Coord2f{0.5f, 0.45f};
        return PaintTexel{color * (1 - 0.8f * (outwards.x * outwards.x + outwards.y * outwards.y))};
    });
}

Sdf Tower(float x, float top, float width, float roof) {
    return SdfPolygon({{x - width, 1}, {x - width, top}, {x, top - roof}, {x + width, top}, {x + width, 1}});
}
Sdf Arch(float x, float top, float radius) {
    return SdfCircle({x, top + radius}, radius) | SdfBox({x - radius, top + radius, x + radius, 2});
}
Sdf Tree(float x, float top) {
    return Tower(x, top, 0.025f, 0) | SdfCircle({x, top}, 0.2f) | SdfCircle({x - 0.14f, top + 0.14f}, 0.16f) |
           SdfCircle({x + 0.15f, top + 0.12f}, 0.15f);
}

}  // namespace

void PaintRegionGate(CCanvas& canvas) {
    const Sdf wall =
        Tower(-0.78f, -0.35f, 0.16f, 0.25f) | Tower(0.78f, -0.35f, 0.16f, 0.25f) | SdfBox({-2, 0.15f, 2, 2});
    PaintVista(canvas, {0x3F6FB0, 0xE9DDBE, 0x4A5068, wall, 11});
}
void PaintRegionTown(CCanvas& canvas) {
    const Sdf roofs = Tower(-0.85f, 0.05f, 0.2f, 0.18f) | Tower(-0.58f, -0.4f, 0.08f, 0.25f) |
                      Tower(0.55f, 0.1f, 0.2f, 0.16f) | Tower(0.88f, -0.12f, 0.16f, 0.2f);
    PaintVista(canvas, {0x4A86B8, 0xF7D9A0, 0x7A4A3C, roofs, 21});
}
void PaintRegionCountry(CCanvas& canvas) {
    PaintVista(canvas, {0x3E8CD0, 0xDDEFD6, 0x2F5E34, Tree(-0.75f, -0.15f) | Tree(0.8f, 0.05f), 31});
}
void PaintRegionArena(CCanvas& canvas) {
    const Sdf arches = Arch(-0.75f, -0.1f, 0.14f) | Arch(-0.3f, -0.1f, 0.14f) | Arch(0.3f, -0.1f, 0.14f) |
                       Arch(0.75f, -0.1f, 0.14f);
    PaintVista(canvas, {0x6A3A62, 0xF5A55C, 0x5A2A22, SdfBox({-2, -0.3f, 2, 2}) - arches, 41});
}
void PaintRegionRuin(CCanvas& canvas) {
    const Sdf columns = Tower(-0.85f, -0.45f, 0.06f, 0) | Tower(-0.58f, -0.45f, 0.06f, 0) |
                        SdfBox({-1, -0.56f, -0.45f, -0.44f}) | Tower(0.6f, 0, 0.06f, 0.05f) |
                        Tower(0.86f, -0.3f, 0.06f, 0.06f);
    PaintVista(canvas, {0x232A5A, 0x8FB8B4, 0x1E3440, columns, 51});
}
void PaintRegionAnywhere(CCanvas& canvas) {
    PaintVista(canvas, {0x34507E, 0xC9C8D0, 0x38445C,
                        Tower(-0.8f, 0.5f, 0.6f, 0.7f) | Tower(0.8f, 0.5f, 0.5f, 0.55f), 61});
}
