#include "Sandbox/Content/Props/Parts.h"

#include "Engine/Map/Props/Data/PrFlags.h"
#include "Sandbox/Content/Model/ModelFiles.h"
#include "Sandbox/Content/Things/Things.h"

void PartDoor(CProp& prop, EPropTint paint, float halfWidth, float height) {
    PartOpening(prop, halfWidth, height, {PATTERN_PLANKS, paint});
    for (const float at : {0.25f, 0.62f})
        prop.Add(STUFF_IRON, PieceStrip({-halfWidth, at * height}, {0.6f * halfWidth, at * height}, 4, 7));
    prop.Add(STUFF_GOLD, PieceBlock({0.55f * halfWidth, 0, 0.55f * halfWidth + 4, 9}, 43, 48));
    prop.Add(STUFF_DRESSED, PieceBlock({-halfWidth - 12, 0, halfWidth + 12, 24}, -PROP_FOOTING, 6));
}

void PartWindow(CProp& prop, const PartWindowStyle& style) {
    constexpr float HALF = 20, HEIGHT = 50;
    prop.Add(STUFF_GLASS, PiecePane({-HALF, 0, HALF, HEIGHT}, 2));
    const Mesh jamb = PieceStrip({HALF, 0}, {HALF, HEIGHT}, 5, 7);
    prop.Add(style.frame, jamb + jamb.Mirrored() + PieceStrip({0, 0}, {0, HEIGHT}, 3, 4) +
                              PieceBlock({-HALF - 6, 0, HALF + 6, 9}, HEIGHT, HEIGHT + 7) +
                              PieceBlock({-HALF - 7, 0, HALF + 7, 11}, -5, 0.5f));
    if (style.shutters) {
        const Mesh shutter = PieceBlock({HALF + 3, 0, HALF + 20, 6}, 1, HEIGHT - 1);
        prop.Add({PATTERN_PLANKS, *style.shutters}, shutter + shutter.Mirrored());
    }
    if (!style.flowers) return;
    prop.Add(STUFF_WOOD, PieceBlock({-HALF - 3, 4, HALF + 3, 20}, -14, -2));
    for (uint32_t i = 0; i < 3; ++i) {
        prop.Add({PATTERN_LEAVES, TINT_OAK},
                 PieceFoliage(At(15 * float(i) - 15, 15, -1), 12, LEAVES_BROAD, 3, i));
        prop.Add({PATTERN_LEAVES, *style.flowers},
                 PieceBloom(At(15 * float(i) - 15, 18, 6), 17, 0.6f + float(i)));
    }
}

void PartArchStones(CProp& prop, float halfWidth, float height, float stoneSize, float proud, Stuff stuff) {
    const int32_t count = halfWidth > 40 ? 11 : 5;
    const float spring = height - halfWidth, width = MATH_PI * (halfWidth + 0.3f * stoneSize) / float(count);
    for (int32_t i = 0; i < count; ++i) {
        const float extra = i == count / 2 ? 1.3f : i % 2 ? 0.9f : 1;
        // A wedge, so that there are no gaps between the stones.
        prop.Add(stuff, PieceBlock({-width / 2, -proud - 2 * extra, width / 2, proud + 2 * extra},
                                   halfWidth - 2, halfWidth + stoneSize * extra)
                            .Warped([&](const Coord3f& at) {
                                return Coord3f{at.x * -at.z / (halfWidth + 0.3f * stoneSize), at.y, at.z};
                            })
                            .Turned(AXIS_FORWARD, MATH_PI * ((float(i) + 0.5f) / float(count) - 0.5f))
                            .Moved(At(0, 0, spring)));
    }
    const Mesh jamb = PieceBlock({halfWidth - 1, -proud, halfWidth + 0.8f * stoneSize, proud}, 0, spring);
    prop.Add(stuff, jamb + jamb.Mirrored());
}

void PartOpening(CProp& prop, float halfWidth, float height, Stuff filling) {
    prop.Add(filling, ShapeExtrude(PieceArchOutline(halfWidth, height), 11).Changed([](MeshVertex& vertex) {
        vertex.uv = vertex.form * 0.02f;
    }));
    PartArchStones(prop, halfWidth, height, 6 + halfWidth / 4, 9);
}

void PartRoundel(CProp& prop, float radius, float height) {
    const auto standUp = [&](const Mesh& mesh) {
        return mesh.Turned(AXIS_X, MATH_PI / 2).Moved(At(0, 0, height));
    };
    prop.Add(STUFF_MOSAIC, standUp(PieceDisc(radius, 6)));
    prop.Add(STUFF_DRESSED,
             standUp(ShapeLathe({{radius + 8, 0}, {radius + 6, 10}, {radius, 10}, {radius - 2, 5}}, 14)));
}

void PartRoof(CProp& prop, Stuff cover, Coord2f halfSize, float rise, float overhang) {
    const bool isThatch = cover.pattern == PATTERN_STRAW;
    const float length = halfSize.x + 0.8f * overhang, thickness = isThatch ? 24 : 12;
    // The roof curves outwards at the eaves, and sags between the gables.
    const auto getPoint = [&](Coord2f at) {
        const float x = 1 - 2 * at.x, y = at.y * (halfSize.y + overhang);
        const float flare = 0.5f * overhang * PaintStep(0.55f, 1.25f, at.y),
                    sag = 0.035f * rise * (1 - at.y) * (x * x - 0.4f);
        return At(x * length, y, rise * (1 - y / halfSize.y) + flare + sag + thickness);
    };
    const Coord2u cells = {halfSize.x > 80 ? 6u : 1u, halfSize.y > 80 ? 4u : 2u};
    const Coord3f down = At(0, 0, -thickness);
    const Mesh slope = ShapeSurface(cells, getPoint);
    Mesh trim = PieceBeam(getPoint({0, 1}) + down * 0.55f, getPoint({1, 1}) + down * 0.55f, 5, thickness),
         ridge;
    for (uint32_t i = 0; i < cells.y; ++i)
        for (const float end : {0.0f, 1.0f})
            trim += PieceBeam(getPoint({end, float(i) / float(cells.y)}) + down * 0.4f,
                              getPoint({end, (float(i) + 1.04f) / float(cells.y)}) + down * 0.4f,
                              7 + 0.3f * float(i), thickness + 3);
    for (uint32_t i = 0; i < cells.x; ++i)
        ridge += PieceBeam(getPoint({float(i) / float(cells.x), 0}),
                           getPoint({float(i + 1) / float(cells.x), 0}), thickness + 3, 10);
    prop.Add(cover, slope.Around(AXIS_UP, 2));
    prop.Add({isThatch ? PATTERN_STRAW : PATTERN_PLAIN, cover.tint}, ridge);
    prop.Add(isThatch ? cover : STUFF_BEAM,
             (trim + ShapeSurface({1, cells.y}, getPoint).Moved(down).InsideOut()).Around(AXIS_UP, 2));
}

void PartSpire(CProp& prop, Stuff cover, float radius, float rise, uint32_t sides) {
    if (sides == 4) radius *= std::sqrt(2.0f);
    const Outline profile = {{radius, 0},
                             {0.74f * radius, 0.14f * rise},
                             {0.42f * radius, 0.46f * rise},
                             {0.2f * radius, 0.73f * rise},
                             {2, rise}};
    prop.Add(cover, PieceRound(profile, sides, cover.pattern).Turned(AXIS_UP, MATH_PI / 4));
    prop.Add(STUFF_BEAM,
             ShapeLathe({{0, -8}, {radius - 4, -8}, {radius, 0}}, sides).Turned(AXIS_UP, MATH_PI / 4));
    prop.Add(STUFF_GOLD, ShapeLathe({{6, -12}, {3, 6}, {9, 14}, {2, 23}, {0, 55}}, 6)
                             .Scaled(std::min(radius / 110, 1.3f))
                             .Moved(At(0, 0, rise)));
}

void PartBarrel(CProp& prop, const Coord3f& at) {
    const Mesh hoop = ShapeLathe({{16.8f, 7}, {18, 11}}, 10) + ShapeLathe({{18, 31}, {16.8f, 35}}, 10);
    prop.Add(STUFF_WOOD, PieceRound({{13, -6}, {17, 10}, {18, 21}, {17, 32}, {14.5f, 42}, {13, 42}, {13, 39}},
                                    10, PATTERN_PLANKS)
                                 .Moved(at) +
                             PieceDisc(13.5f, 39).Moved(at));
    prop.Add(STUFF_IRON, hoop.Moved(at));
}

void PartPot(CProp& prop, const Coord3f& at, float height, EPropTint glaze) {
    Outline profile =
        OutlineSmooth({{0.18f, 0}, {0.36f, 0.3f}, {0.38f, 0.58f}, {0.16f, 0.85f}, {0.23f, 1}}, 2);
    profile.Append(Outline{{0.17f, 1}, {0, 0.7f}});
    prop.Add({PATTERN_PLAIN, glaze}, ShapeLathe(profile, 12, 1.4f).Scaled(height).Moved(at));
}

void PartSmoke(CProp& prop, const Coord3f& at, float size) {
    prop.model.clouds.Add(
        {.look =
             LookSmoke(THINGS_SMOKE, {{0, 0x00908880}, {0.5f, 0xC0B0ACA8}, {3, 0x70C8C8CC}, {6, 0x00D0D0D8}}),
         .desc = {.scale = size, .acceleration = {4, 1, 0}, .lifetime = {5, 6}},
         .emitters = {{{prop.Place(at)},
                       {.period = 0.4f, .velocity = AXIS_UP * size * 0.7f, .random = {1, 4}}}},
         .sizes = {{0, 0.6f}, {6, 3}}});
}

void PartFire(CProp& prop, const Coord3f& at, float size) {
    const ModelSpot spot = {prop.Place(at)};
    prop.model.clouds.Add(
        {.look = LookSparks(THINGS_FLAMES, {{0, 0x00FFFFFF}, {0.1f, 0xB0FFE0C0}, {0.7f, 0x00FF5020}}),
         .desc = {.scale = size, .acceleration = AXIS_UP * size, .lifetime = {0.5f, 0.7f}},
         .emitters = {{spot, {.period = 0.07f, .size = {0, 0.4f * size}, .velocity = AXIS_UP * size * 0.4f}}},
         .flipbook = {4, 4, 0, 16, 24}});
    prop.model.sounds.Add({.file = THINGS_SOUND_FIRE, .range = 200, .offset = spot.position});
}

void PartHeat(CProp& prop, const Coord3f& middle, const Coord3f& radii) {
    const ModelLook look = {.layers = {{.texture = 0, .blitSlot = PR_BLIT_PICTURE}},
                            .materialFile = MODEL_FILE_HEAT};
    prop.model.meshes.Add({ShapeBall(radii, 12).Moved(prop.Place(middle)), look,
                           MDLEXP_GEOSET_NO_FIRST_REDUCTION | MDLEXP_GEOSET_NO_SECOND_REDUCTION});
}

void PartAwning(CProp& prop, Coord2f halfSize, float front, float back, EPropTint color, int32_t stripes) {
    constexpr uint32_t ROWS = 5;  // the last one hangs down, with a scalloped edge
    for (int32_t stripe = 0; stripe < stripes; ++stripe) {
        const Mesh cloth = ShapeSurface({2, ROWS}, [&](Coord2f at) {
            const float x = halfSize.x * (1 - 2 * (float(stripe) + at.x) / float(stripes));
            const float forward = std::min(at.y * ROWS / (ROWS - 1), 1.0f);
            const float drop = at.y < 1 ? 0.1f * halfSize.y * std::sin(MATH_PI * forward)
                                        : 11 + 6 * std::sin(MATH_PI * at.x);
            return At(x, halfSize.y * (2 * forward - 1), PaintMix(back, front, forward) - drop);
        });
        prop.Add({PATTERN_PLAIN, stripe % 2 ? TINT_CREAM : color}, cloth + cloth.InsideOut());
    }
}
