// Items for bags. They are larger than in reality, so that they are visible in grass.
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Things/Makers.h"

namespace {

constexpr PaintColor IRON = PaintRgb(0x6E7684), CORD = PaintRgb(0xD8B878), WAX = PaintRgb(0xB82828);

CSculpture Small() { return CSculpture({128, 128}); }
Mesh Upright(const Mesh& flat) { return flat.Turned(AXIS_X, MATH_PI / 2); }
Mesh Pillow(const Coord3f& radii, float power = 0.6f) {
    const auto square = [&](float unit) { return std::copysign(std::pow(std::abs(unit), power), unit); };
    return ShapeBall({1, 1, 1}, 14)
        .Changed([&](MeshVertex& vertex) {
            const auto [x, y, z] = vertex.position;
            vertex.position = {square(x) * radii.x, square(y) * radii.y, (square(z) - 1) * radii.z};
            vertex.form *= radii.x;
        })
        .Smoothed();
}

// Dark marks in rows, like writing.
float Writing(const SurfacePoint& point, Coord2f at, Coord2f half, float pitch) {
    const float row = std::round(at.y / pitch), word = NoiseSolid({1.3f * at.x, 7 * row, 0}, 3, 1);
    return FinishInside(point, std::max({std::abs(at.y - row * pitch) - 0.2f * pitch, std::abs(at.x) - half.x,
                                         std::abs(at.y) - half.y, 0.3f - word}));
}

CSculpture SculptSatchel() {
    const Finish flapped = [leather = FinishPlain(PaintRgb(0x9A6234), 3)](const SurfacePoint& point) {
        const auto [x, y, z] = point.position;
        const float flap = 5.4f + 0.045f * x * x + z;
        PaintTexel texel = leather(point);
        texel.color = PaintLit(texel.color, 0.25f - 0.7f * FinishInside(point, flap) -
                                                0.6f * FinishInside(point, std::abs(flap - 0.2f) - 0.25f));
        texel.Cover(CORD, FinishInside(point, std::max(std::abs(flap + 0.9f) - 0.13f,
                                                       std::abs(std::remainder(x, 1.2f)) - 0.35f)));
        return texel;
    };
    const Mesh strap = ShapeLoft({{At(-7.4f, 0, 8), {1.2f, 0.35f}},
                                  {At(-6.4f, 0, 14.5f), {1.2f, 0.35f}},
                                  {At(0, 0, 17.5f), {1.2f, 0.35f}},
                                  {At(6.4f, 0, 14.5f), {1.2f, 0.35f}},
                                  {At(7.4f, 0, 8), {1.2f, 0.35f}}},
                                 {.steps = 3, .across = AXIS_FORWARD});
    const Mesh buckle =
        Upright(ShapeTorus(1.3f, 0.38f, 4, 4)).Turned(AXIS_FORWARD, MATH_PI / 4).Moved(At(0, 4.1f, 5.6f));
    return CSculpture({256, 128})
        .Add(Pillow({8, 3.8f, 6}), ThingMatte(flapped), 1.3f)
        .Add(strap + ShapeBox({1.4f, 0.5f, 5.4f}).Moved(At(0, 3.8f, 3)), FinishPlain(PaintRgb(0x4A2C1A)))
        .Add(buckle, FinishMetal(PAINT_GOLD));
}

CSculpture SculptPouch() {
    const Outline profile = {{0, 0},       {4, 0.6f},     {5.8f, 3.6f}, {4.4f, 7.4f},
                             {1.7f, 9.6f}, {2.4f, 11.2f}, {3.4f, 12.6f}};
    const Mesh sack = ShapeLathe(OutlineSmooth(profile, 2), 28, MATH_PI).Warped([](const Coord3f& at) {
        const float pleat = 1 + 0.16f * PaintStep(2, 10, -at.z) * std::sin(7 * std::atan2(at.y, at.x));
        return Coord3f{at.x * pleat, at.y * pleat, at.z};
    });
    const Mesh end =
        ThingBent({{At(0.3f, 2, 9.5f), 0.35f}, {At(1.4f, 4.4f, 8), 0.35f}, {At(1.8f, 5.8f, 5.4f), 0.55f}});
    return Small()
        .Add(sack + ShapeLathe({{3.3f, 12.4f}, {0, 10.5f}}), FinishPlain(PaintRgb(0x4A7A4C), 3))
        .Add(ShapeTorus(2, 0.5f).Moved(At(0, 0, 9.6f)) + end + end.Mirrored(), FinishWrapped(CORD, 0.5f));
}

CSculpture SculptCoins() {
    const Mesh coin =
        ShapeLathe({{0, 0}, {2.5f, 0}, {2.5f, 0.75f}, {2, 0.75f}, {1.9f, 0.55f}, {0, 0.6f}}, 10, 0.5f);
    Mesh coins = coin.Turned(AXIS_X, 0.9f).Moved(At(0.6f, 3.6f, 2)) + coin.Moved(At(-4.6f, 4, 0)) +
                 coin.Moved(At(5.4f, 4.2f, 0));
    for (const auto& [at, count] :
         {std::pair(Coord2f{-0.4f, -1.6f}, 7), {{4.2f, -0.2f}, 4}, {{-4.8f, -0.4f}, 2}})
        for (int i = 0; i < count; ++i)
            coins += coin.Moved(At(at.x + 0.3f * std::sin(2.4f * float(i)),
                                   at.y + 0.3f * std::cos(4.1f * float(i)), 0.8f * float(i)));
    return CSculpture({256, 128}).Add(coins, FinishMetal(PaintLit(PAINT_GOLD, 0.3f)));
}

// The shining parts take the dye's colour.
CSculpture SculptDye() {
    const Outline flask = {{0, 0}, {3.2f, 0.3f}, {4.7f, 3.6f}, {3.6f, 7}, {1.5f, 9}, {1.4f, 11}};
    const Finish filled = [](const SurfacePoint& point) {
        const float glint =
            PaintStep(0.9f, 0.97f, MathDot(point.normal, MathNormalize(At(0.3f, 0.8f, 0.5f))));
        return PaintTexel{PaintLit(PaintRgb(CONST_COLOR_DYE_BASE),
                                   1.4f * glint + 0.5f * PaintStep(7, 7.5f, -point.position.z))};
    };
    return Small()
        .Add(ShapeLathe(OutlineSmooth(flask, 2), 14, MATH_PI) + ShapeTorus(1.6f, 0.45f).Moved(At(0, 0, 11)),
             filled)
        .Add(ShapeLathe({{1.1f, 11}, {1.5f, 13.4f}, {0, 13.6f}}, 8), ThingMatte(FinishPlain(CORD, 0.6f)));
}

ModelDesc DescribeDyed(const Mesh& mesh, FileId texture) {
    constexpr uint8_t DYED = 1;
    ModelLook look = LookPainted(texture);
    look.layers[0].blitSlot = DYED;
    return {.meshes = {{mesh, look}}};
}

CSculpture SculptPryBar() {
    const Mesh bar = ThingBent({{At(0, 1.6f, -11), {1.2f, 0.2f}},
                                {At(0, 0, -7.5f), 0.75f},
                                {At(0, 0, 0), 0.75f},
                                {At(0, 0, 7), 0.75f},
                                {At(0, 2, 10.4f), 0.8f},
                                {At(0, 5, 9.6f), {1, 0.6f}},
                                {At(0, 6.4f, 6.6f), {1.3f, 0.15f}}});
    return Small()
        .Add(bar, FinishMetal(PaintLit(IRON, 0.25f)))
        .Add(ThingPost(1.05f, -5.5f, 1.5f), FinishWrapped(WAX, 1));
}

CSculpture SculptLens() {
    const auto facing = [](const Mesh& flat) {
        return flat.Turned(AXIS_FORWARD, MATH_PI / 2).Moved(At(0, 0, 5));
    };
    const Finish glass = [](const SurfacePoint& point) {
        const float streak = std::abs(point.position.y + point.position.z + 6.2f);
        return PaintTexel{PaintLit(PaintRgb(0x88C8E0), 1.6f * PaintStep(1.1f, 0.5f, streak))};
    };
    return Small()
        .Add(facing(ShapeTorus(4.4f, 0.6f, 18)) + ThingBand(1, -1.4f, 0.6f), FinishMetal(PAINT_GOLD))
        .Add(facing(ShapeBall({4.3f, 4.3f, 0.6f}, 14)), glass)
        .Add(ShapeLathe({{0, -9}, {1.1f, -8.2f}, {0.95f, -5}, {0.65f, -1}}, 8),
             FinishWood(PaintRgb(0x5A3220), 0.3f));
}

CSculpture SculptSoap() {
    Mesh suds;
    for (const auto& [at, radius] :
         {std::pair(At(2.6f, -1, 4.6f), 1.7f), {At(4.4f, 0.6f, 4), 1.2f}, {At(0.6f, -1.8f, 4.4f), 1.0f}})
        suds += ShapeBall({radius, radius, radius}, 8).Moved(at);
    return Small()
        .Add(Pillow({6, 3.8f, 2}, 0.45f), FinishPlain(PaintRgb(0xD8D090), 2))
        .Add(suds, FinishPlain(PaintRgb(0xE0F0FF)));
}

CSculpture SculptBook() {
    const Finish tooled = [leather = FinishPlain(PaintRgb(0x2C5A7C), 2)](const SurfacePoint& point) {
        const float x = std::abs(point.position.x), y = std::abs(point.position.y);
        const float frame = std::abs(std::max(x - 4, y - 5.8f)) - 0.16f,
                    tile = std::abs(x + y - 2.6f) - 0.22f;
        PaintTexel texel = leather(point);
        texel.Cover(PAINT_GOLD, FinishInside(point, std::min({frame, tile, x + y - 1.1f})));
        return texel;
    };
    const Finish leaves = [](const SurfacePoint& point) {
        return PaintTexel{PaintLit(PAINT_PAPER, 0.4f + 0.25f * std::sin(11 * point.position.z)), 0};
    };
    const Mesh board = ShapeBox({10.6f, 14, 0.6f}, 0.2f);
    const Mesh spine = ShapeLoft({{At(5.1f, -7, 1.9f), {1, 1.9f}}, {At(5.1f, 7, 1.9f), {1, 1.9f}}});
    return CSculpture({256, 128})
        .Add(board.Moved(At(0, 0, 3.2f)), tooled, 1.5f)
        .Add(board + spine, FinishPlain(PaintRgb(0x24486A), 2), 0.6f)
        .Add(ShapeBox({9.8f, 13, 2.8f}).Moved(At(0, 0, 0.5f)), leaves, 0.8f)
        .Add(ShapeBox({1.1f, 3, 0.2f}).Moved(At(-2, 7.6f, 1.6f)), FinishPlain(WAX));
}

CSculpture SculptPage() {
    const Mesh sheet = ShapeSurface({6, 10}, [](Coord2f at) {
        const float x = 10 * (0.5f - at.x), y = 14 * (at.y - 0.5f);
        return At(x + 0.25f * std::sin(2.3f * y), y,
                  0.5f + 2 * std::pow(std::abs(y) / 7, 3.0f) + 0.03f * x * y + 1);
    });
    const Finish written = [](const SurfacePoint& point) {
        PaintTexel texel = {
            PaintLit(PAINT_PAPER, 0.5f - 0.9f * PaintStep(3.5f, 5.2f, std::abs(point.position.x))), 0};
        texel.color = PaintMix(texel.color, PAINT_INK,
                               0.8f * Writing(point, {point.position.x, point.position.y}, {3.4f, 5}, 1.5f));
        return texel;
    };
    return Small().Add(sheet, written).Add(sheet.InsideOut().Moved(At(0, 0, -0.1f)), written);
}

CSculpture SculptLoaf() {
    const Finish crust = [](const SurfacePoint& point) {
        const auto [x, y, z] = point.position;
        const float cut = std::max(std::min(std::abs(x), std::abs(y)) - 0.55f, std::hypot(x, y) - 4.2f);
        const PaintColor baked = PaintMix(PaintRgb(0xE8C070), PaintRgb(0xB06424), PaintStep(1.5f, 5, -z));
        return PaintTexel{PaintMix(baked, PaintRgb(0xF8E4B0), FinishInside(point, cut)), 0.3f};
    };
    return Small().Add(Pillow({5.6f, 5.6f, 3}, 0.85f), crust);
}

CSculpture SculptKey() {
    const Mesh bow = ShapeTorus(2.6f, 0.7f, 12).Turned(AXIS_FORWARD, MATH_PI / 2).Moved(At(0, 0, 6));
    const Mesh bit = ShapeBox({0.8f, 3.2f, 1.1f}, 0.15f);
    const Finish rusty = [iron = FinishMetal(PaintRgb(0x9A8E7C))](const SurfacePoint& point) {
        PaintTexel texel = iron(point);
        texel.Cover(PaintRgb(0xA4562A), PaintStep(0.45f, 0.6f, NoiseSolid(point.position * 0.6f, 5)));
        return texel;
    };
    return Small().Add(bow + ThingPost(0.65f, -8, 3.4f) + ThingBand(1.1f, 1.4f, 2.6f) +
                           bit.Moved(At(0, 1.8f, -7.6f)) + bit.Moved(At(0, 1.8f, -5.6f)),
                       rusty);
}

CSculpture SculptTusk() {
    const Finish ivory = [](const SurfacePoint& point) {
        const float ridges = 0.2f * std::sin(3 * point.position.z) * PaintStep(0, -6, -point.position.z);
        return PaintTexel{
            PaintLit(PaintMix(PaintRgb(0xA07848), PAINT_BONE, PaintStep(-7, 0, -point.position.z)),
                     0.3f + ridges),
            0.5f};
    };
    return Small().Add(
        ThingBent(
            {{At(0, 1.5f, -7), 2.1f}, {At(0, -1.4f, -2), 1.95f}, {At(0, -1, 3.6f), 1.35f}, {At(0, 3, 8), 0}},
            10),
        ivory);
}

CSculpture SculptFitting() {
    const Mesh wing = ThingBent(
        {{At(0, 1.4f, 0), 1.3f}, {At(0, 4.2f, 0.2f), 0.9f}, {At(0, 6.2f, 2), 0.9f}, {At(0, 6.4f, 4.6f), 0}});
    return Small()
        .Add(wing.Around(AXIS_UP, 2) + ThingBand(2.2f, -2.4f, 2.6f), FinishMetal(PAINT_GOLD))
        .Add(ShapeBall({2.8f, 1.2f, 1.4f}, 6).Smoothed(0), FinishGem(WAX));
}

CSculpture SculptGrip() {
    return Small()
        .Add(ShapeLathe({{1.3f, -4.5f}, {1.8f, 0}, {1.4f, 5}}, 10), FinishWrapped(PaintRgb(0x8A4A2A), 1.5f))
        .Add(ThingBand(2, 4.6f, 6.2f) + ShapeBall({2.3f, 2.3f, 1.9f}, 10).Moved(At(0, 0, -5.6f)),
             FinishMetal(PAINT_STEEL));
}

CSculpture SculptPlaque() {
    const Finish engraved = [brass = FinishMetal(PAINT_BRASS)](const SurfacePoint& point) {
        PaintTexel texel = brass(point);
        texel.color = PaintLit(
            texel.color,
            0.3f - 1.4f * Writing(point, {point.position.x, point.position.y - 0.8f}, {4.2f, 1.9f}, 1.6f));
        return texel;
    };
    const Mesh rivet = ShapeBall({0.6f, 0.6f, 0.5f}, 6).Moved(At(5.6f, 0, 0.9f));
    return Small()
        .Add(ShapeBox({14, 7.4f, 0.9f}, 0.35f), engraved)
        .Add(rivet + rivet.Mirrored(), FinishMetal(PAINT_STEEL));
}

CSculpture SculptLining() {
    const Finish quilted = [](const SurfacePoint& point) {
        const auto [x, y, z] = point.position;
        const float seam =
            std::min(std::abs(std::remainder(x + y, 4.0f)), std::abs(std::remainder(x - y, 4.0f)));
        return PaintTexel{PaintLit(PaintRgb(0x7A5AA8), PaintStep(0, 1.1f, seam) - 0.6f), 0};
    };
    return Small().Add(
        Pillow({6.5f, 5.5f, 1}, 0.35f) + Pillow({6, 5, 1}, 0.35f).Turned(AXIS_UP, 0.2f).Moved(At(0, 0, 1.7f)),
        quilted);
}

CSculpture SculptSeal() {
    const Finish stamped = [wax = FinishPlain(WAX)](const SurfacePoint& point) {
        const float x = std::abs(point.position.x), y = std::abs(point.position.y);
        return PaintTexel{
            PaintLit(wax(point).color, 0.9f * FinishInside(point, std::abs(x + y - 1.8f) - 0.35f)), 0.6f};
    };
    const Mesh tail = ShapeBox({2.2f, 7, 0.2f}).Moved(At(0, 4.6f, 0)).Turned(AXIS_UP, 0.35f);
    return Small()
        .Add(ShapeLathe({{0, 0}, {4.4f, 0.2f}, {4.3f, 1.3f}, {3.4f, 1.6f}, {3, 1}, {0, 1}}, 14, 1.2f)
                 .Roughened(2.5f, 0.25f),
             stamped, 1.4f)
        .Add(tail + tail.Mirrored(), FinishPlain(PAINT_GOLD));
}

// This and the next are held at the origin.
CSculpture SculptCrate() {
    Mesh tiles;
    for (int i = 0; i < 6; ++i)
        tiles += ShapeBox({9, 0.9f, 9}, 0.2f)
                     .Turned(AXIS_X, 0.2f)
                     .Moved(At(0.4f * float(i % 3 - 1), 2 * float(i) - 6, -1.5f));
    const Mesh post = ShapeBox({1.6f, 1.6f, 10.6f}, 0.2f).Moved(At(6, 7.5f, -5.2f));
    return CSculpture({256, 256})
        .Add(ShapeBox({12.4f, 15.4f, 10}).Moved(At(0, 0, -5)), FinishWood(PaintRgb(0xA87C4A), 0.5f, 3.3f))
        .Add((post + post.Mirrored()).Around(AXIS_UP, 2), FinishWood(PaintRgb(0x6A4428)))
        .Add(tiles, FinishPlain(PaintRgb(0x3880B8), 2));
}

CSculpture SculptJug() {
    const Outline profile = {{0, -8}, {3.2f, -7.8f}, {5.2f, -3}, {4, 1.6f}, {2.2f, 4.2f}, {3, 6.6f}};
    const Finish glazed = [](const SurfacePoint& point) {
        const float drip = 1.5f + point.position.z * -1 + 0.7f * std::sin(2 * point.form.x);
        return PaintTexel{PaintMix(PaintRgb(0x3C8C94), PaintRgb(0xC07848), FinishInside(point, drip)), 0.7f};
    };
    const Mesh body =
        ShapeLathe(OutlineSmooth(profile, 2), 14, MATH_PI) + ShapeLathe({{3, 6.6f}, {0, 4.5f}}, 14);
    const Mesh handle = ThingBent(
        {{At(0, 4.6f, 4.6f), 0.6f}, {At(0, 0.6f, 4), 0.65f}, {At(0, 0, 0), 0.65f}, {At(0, 2.4f, -3), 0.6f}});
    return Small().Add(body.Moved(At(0, 7, 0)) + handle, glazed);
}

}  // namespace

TArray<HeldThing> ListGoods() {
    const Turn front = TurnAbout(AXIS_X, 0.2f) * TurnAbout(AXIS_UP, 0.3f);
    const Turn flat = TurnAbout(AXIS_X, 1.05f) * TurnAbout(AXIS_UP, 0.35f);
    const auto standing = [](EItemModel model, const char* name, CSculpture (*sculpt)(), const Turn& pose) {
        return HeldThing{ConstItemGetModelFile(model), name, sculpt, DescribePlain, pose};
    };
    const auto lying = [](EItemModel model, const char* name, CSculpture (*sculpt)()) {
        return HeldThing{
            ConstItemGetModelFile(model), name, sculpt, DescribePlain, POSE_ACROSS, POSE_ON_SIDE};
    };
    return {
        standing(ITEM_MODEL_SATCHEL, "Satchel", SculptSatchel, front),
        standing(ITEM_MODEL_POUCH, "Pouch", SculptPouch, front),
        standing(ITEM_MODEL_COINS, "Coins", SculptCoins, POSE_FROM_ABOVE),
        standing(ITEM_MODEL_SOAP, "Soap", SculptSoap, POSE_FROM_ABOVE),
        standing(ITEM_MODEL_LOAF, "Loaf", SculptLoaf, POSE_FROM_ABOVE),
        standing(ITEM_MODEL_CRATE, "Crate", SculptCrate, POSE_FROM_ABOVE),
        standing(ITEM_MODEL_JUG, "Jug", SculptJug, front * TurnAbout(AXIS_UP, 1.2f)),
        standing(ITEM_MODEL_BOOK, "Book", SculptBook, flat),
        standing(ITEM_MODEL_PAGE, "Page", SculptPage, flat),
        standing(ITEM_MODEL_PLAQUE, "Plaque", SculptPlaque, flat),
        standing(ITEM_MODEL_LINING, "Lining", SculptLining, flat),
        standing(ITEM_MODEL_SEAL, "Seal", SculptSeal, flat),
        lying(ITEM_MODEL_PRY_BAR, "PryBar", SculptPryBar),
        lying(ITEM_MODEL_LENS, "Lens", SculptLens),
        lying(ITEM_MODEL_KEY, "Key", SculptKey),
        lying(ITEM_MODEL_TUSK, "Tusk", SculptTusk),
        lying(ITEM_MODEL_FITTING, "Fitting", SculptFitting),
        lying(ITEM_MODEL_GRIP, "Grip", SculptGrip),
        {ConstItemGetModelFile(ITEM_MODEL_DYE), "Dye", SculptDye, DescribeDyed, front},
    };
}
