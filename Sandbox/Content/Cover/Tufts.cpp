// Grass, flowers, reeds and lilies. A cell has room for only five tufts, so each is a wide clump of cards.
// They are lit like the ground, and have its colour at the bottom.
#include "Sandbox/Content/Cover/CoverFiles.h"
#include "Sandbox/Content/Cover/PlantCanvas.h"
#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/Paint/Noise.h"

namespace {

constexpr float MARGIN = 6;  // in pixels, to the neighbours on the sheet
constexpr PaintColor FOOT = PaintRgb(0x4E722C), STEM = PaintRgb(0x6E9638);

struct Sward {
    uint32_t blades;
    float height;  // relative to the picture's height
    PaintColor darkTip, lightTip;
    float radius = 1.7f;
    float lean = 0.45f;
};
constexpr Sward GREEN = {190, 0.95f, PaintRgb(0x6A9438), PaintRgb(0xA4BC56)};
constexpr Sward LOW = {150, 0.62f, GREEN.darkTip, GREEN.lightTip};

// Blades are tallest in the middle, and bend outwards. `height` is relative to the available room.
PlantStroke MakeBlade(CPlantCanvas& canvas, float height, float lean) {
    const Coord2f room = {canvas.GetSize().x / 2 - MARGIN, canvas.GetSize().y - 2 * MARGIN};
    const float across = (canvas.Pick(-1, 1) + canvas.Pick(-1, 1) * 0.35f) / 1.35f;
    const float top = height * room.y * (1 - 0.55f * across * across), foot = 0.85f * across * room.x;
    const float tip = std::clamp(foot + top * lean * (0.6f * across + canvas.Pick(-1, 1)), -room.x, room.x);
    // The roots are at different heights, so that a card has no visible lower edge.
    const float root = MARGIN + room.y * (0.16f * across * across + canvas.Pick(0, 0.16f));
    return {{foot, root},
            {PaintMix(foot, tip, 0.15f), std::max(0.7f * top, root)},
            {tip, MARGIN + top},
            1,
            0.9f,
            0.8f,
            FOOT,
            STEM};
}

// Tall blades are behind the others, and darker.
void Grow(CPlantCanvas& canvas, const Sward& sward) {
    for (uint32_t i = 0; i < sward.blades; ++i) {
        const float nearness = float(i) / float(sward.blades);
        PlantStroke blade =
            MakeBlade(canvas, sward.height * canvas.Pick(0.55f, 1) * (1 - 0.45f * nearness), sward.lean);
        blade.fromRadius = blade.middleRadius = sward.radius * canvas.Pick(0.75f, 1.25f);
        blade.toRadius = 0.45f;
        blade.fromColor = FOOT * canvas.Pick(0.88f, 1.15f);
        blade.toColor = PaintMix(sward.darkTip, sward.lightTip, canvas.Pick(0, 1));
        canvas.Draw(blade);
    }
}

// Calls `head` with each stem.
template <class Head>
void GrowStems(CPlantCanvas& canvas, uint32_t count, float shortest, float lean, Head&& head) {
    for (uint32_t i = 0; i < count; ++i) {
        PlantStroke stem = MakeBlade(canvas, canvas.Pick(shortest, 0.93f), lean);
        stem.to.x *= 0.92f;
        canvas.Draw(stem);
        head(stem);
    }
}

void GrowFlowers(CPlantCanvas& canvas, uint32_t count, float radius, uint32_t petals, uint32_t color,
                 uint32_t heart) {
    Grow(canvas, LOW);
    GrowStems(canvas, count, 0.45f, 0.25f, [&](const PlantStroke& stem) {
        canvas.Flower(stem.to, radius * canvas.Pick(0.75f, 1.1f), petals, PaintRgb(color), PaintRgb(heart));
    });
}

void PaintGrass(CPlantCanvas& canvas) { Grow(canvas, GREEN); }

void PaintTallGrass(CPlantCanvas& canvas) {
    GrowStems(canvas, 9, 0.8f, 0.3f, [&](const PlantStroke& stem) {
        canvas.Leaf(stem.At(0.76f), stem.to, 2.1f, PaintRgb(0x94A850), PaintRgb(0xC8C47C));
    });
    Grow(canvas, {170, 0.9f, PaintRgb(0x5C8834), PaintRgb(0x90B04C), 1.4f});
}

void PaintDryGrass(CPlantCanvas& canvas) {
    Grow(canvas, {130, 0.95f, PaintRgb(0x88A044), PaintRgb(0xCCC470), 1.6f, 0.6f});
}
void PaintDaisies(CPlantCanvas& canvas) { GrowFlowers(canvas, 11, 8.5f, 9, 0xFCFAF0, 0xF0BC28); }
void PaintButtercups(CPlantCanvas& canvas) { GrowFlowers(canvas, 17, 6, 5, 0xFCD830, 0xE0A018); }
void PaintPoppies(CPlantCanvas& canvas) { GrowFlowers(canvas, 6, 9, 4, 0xE83C28, 0x402028); }

void PaintBluebells(CPlantCanvas& canvas) {
    Grow(canvas, {90, 0.6f, PaintRgb(0x4C7C38), PaintRgb(0x74A048), 2.4f, 0.8f});
    GrowStems(canvas, 12, 0.55f, 0.35f, [&](const PlantStroke& stem) {
        const PaintColor blue = PaintMix(PaintRgb(0x6C78E8), PaintRgb(0xA484E8), canvas.Pick(0, 1));
        for (int32_t bell = 0; bell < 6; ++bell) {
            const Coord2f at = stem.At(1 - 0.075f * float(bell)), way = {bell % 2 ? 5.0f : -5.0f, -4};
            canvas.Draw({at, at + way * 0.5f, at + way, 1.2f, 2.2f, 2.4f, PaintLit(blue, -0.2f),
                         PaintLit(blue, 0.25f)});
        }
    });
}

void PaintReeds(CPlantCanvas& canvas) {
    Grow(canvas, {46, 1, PaintRgb(0x6C9840), PaintRgb(0xB4C068), 2.3f, 0.2f});
    GrowStems(canvas, 6, 0.75f, 0.07f, [&](const PlantStroke& stem) {
        canvas.Draw({stem.At(0.74f), stem.At(0.83f), stem.At(0.92f), 3, 3.8f, 3, PaintRgb(0x5C3C22),
                     PaintRgb(0x845830)});
    });
}

// Lily pads, seen from above.
void PaintLilies(CPlantCanvas& canvas) {
    constexpr std::pair<Coord2f, float> PADS[] = {{{-0.42f, -0.4f}, 0.36f},
                                                  {{0.36f, -0.52f}, 0.27f},
                                                  {{0.5f, 0.16f}, 0.34f},
                                                  {{-0.1f, 0.6f}, 0.25f},
                                                  {{-0.66f, 0.3f}, 0.19f}};
    for (const auto& [middle, radius] : PADS) {
        const float turn = canvas.Pick(0, 2 * MATH_PI);
        const PaintColor green = PaintMix(PaintRgb(0x4C8840), PaintRgb(0x84A844), canvas.Pick(0, 1));
        const Sdf pad = SdfPlaced(SdfCircle({}, 1) - SdfPolygon({{0, 0}, {1.2f, -0.25f}, {1.2f, 0.25f}}),
                                  middle, radius, turn);
        CBrush brush = canvas.Get().Brush();
        brush.Mark(pad, PaintLit(green, -0.35f)).Mark(SdfGrown(pad, -0.018f), green);
        brush.Mark(SdfPlaced(SdfStar(9, 0.85f, 0.1f), middle, radius, turn) & pad, PaintLit(green, 0.3f),
                   0.6f);
    }
    canvas.Flower({-4, 132}, 27, 11, PaintRgb(0xF4B8D0), PAINT_GOLD, 1);
    canvas.Flower({-4, 132}, 17, 8, PaintRgb(0xFFF0F4), PAINT_GOLD, 1);
}

struct Tuft {
    ECoverModel model;
    const char* name;
    void (*paint)(CPlantCanvas& canvas);
    float width, height;  // of a card
    float sway;           // sway of its tips, relative to the wind's maximum
};
constexpr Tuft TUFTS[] = {
    {COVER_GRASS, "Grass", PaintGrass, 54, 22, 0.11f},
    {COVER_TALL_GRASS, "TallGrass", PaintTallGrass, 58, 36, 0.2f},
    {COVER_DRY_GRASS, "DryGrass", PaintDryGrass, 44, 19, 0.1f},
    {COVER_DAISIES, "Daisies", PaintDaisies, 54, 28, 0.14f},
    {COVER_BUTTERCUPS, "Buttercups", PaintButtercups, 54, 27, 0.14f},
    {COVER_POPPIES, "Poppies", PaintPoppies, 58, 33, 0.18f},
    {COVER_BLUEBELLS, "Bluebells", PaintBluebells, 50, 26, 0.08f},
    {COVER_REEDS, "Reeds", PaintReeds, 66, 112, 0.3f},
    {COVER_LILIES, "Lilies", PaintLilies, 66, 0, 0.04f},
};

CPlantCanvas PaintTuft(const Tuft& tuft) {
    CPlantCanvas canvas(CoverGetTuftDims(tuft.model), STEM, tuft.model);
    tuft.paint(canvas);
    if (tuft.height) canvas.FadeFeet(tuft.height > 100 ? 0.1f : 0.3f);
    return canvas;
}

// The used part of one half of a picture, below a slanting line. Relative to the half's size: from the
// picture's centre outwards, and from the top down.
struct Extent {
    float side, topInside, topOutside, bottom;
};

Extent FindExtent(CPlantCanvas& canvas, bool isLeft) {
    constexpr float FAINT = 0.1f;
    constexpr int32_t BLUR = 4;  // small mipmaps blur by this much
    const auto width = int32_t(canvas.GetSize().x) / 2, height = int32_t(canvas.GetSize().y);
    TArray<int32_t> tops;
    int32_t side = 0, bottom = 0;
    for (int32_t x = 0; x < width; ++x) {
        tops.Add(height);
        for (int32_t y = 0; y < height; ++y) {
            if (canvas.Get().At(isLeft ? width - 1 - x : width + x, y).alpha < FAINT) continue;
            tops.Top() = std::min(tops.Top(), std::max(y - BLUR, 0));
            bottom = std::max(bottom, std::min(y + 1 + BLUR, height));
            side = std::min(x + 1 + BLUR, width);
        }
    }
    // Chooses the line above the plant that cuts off the largest area.
    Extent extent = {float(side) / float(width), 0, 0, float(bottom) / float(height)};
    for (int32_t outside = 0; outside < height; ++outside) {
        float inside = float(height);
        for (int32_t x = 0; x < side; ++x) {
            const float along = (float(x) + 0.5f) / float(side);
            inside = std::min(inside, (float(tops[size_t(x)]) - along * float(outside)) / (1 - along));
        }
        if (inside < 0) break;
        if (inside + float(outside) > (extent.topInside + extent.topOutside) * float(height))
            extent.topInside = inside / float(height), extent.topOutside = float(outside) / float(height);
    }
    return extent;
}

// A card that is folded in the middle, so that it is never seen edge-on. The empty area around the plant is
// cut off, as drawing it would cost time.
Mesh MakeFoldedCard(float width, float height, const Extent (&extents)[2]) {
    constexpr float FOLD = 0.45f;
    const auto half = [&](bool isLeft) {
        const auto& [end, topInside, topOutside, bottom] = extents[isLeft];
        const auto place = [&](Coord2f at) -> Coord2f {
            const float outward = isLeft ? 1 - at.x : at.x;
            const float top = PaintMix(topInside, topOutside, outward);
            return {0.5f + (isLeft ? -0.5f : 0.5f) * end * outward, PaintMix(top, bottom, at.y)};
        };
        return ShapeSurface({1, 1},
                            [&](Coord2f at) {
                                const Coord2f uv = place(at);
                                return At(width * (0.5f - uv.x), 0, height * (1 - uv.y));
                            })
            .Mapped()
            .Changed([&](MeshVertex& vertex) { vertex.uv = place(vertex.uv); })
            .Turned(AXIS_UP, isLeft ? FOLD : -FOLD);
    };
    return half(true) + half(false);
}

// The cards are arranged around the centre and lean outwards, so that they are visible from above too.
Mesh MakeCards(const Tuft& tuft) {
    constexpr int32_t CARDS = 4;
    CPlantCanvas canvas = PaintTuft(tuft);
    const Extent extents[] = {FindExtent(canvas, false), FindExtent(canvas, true)};
    Mesh cards;
    for (int32_t i = 0; i < CARDS; ++i) {
        const auto chance = [&](int32_t what) { return NoiseHash(i, what, tuft.model); };
        const float height = tuft.height * PaintMix(0.8f, 1.1f, chance(0)),
                    lean = std::min(0.22f, 10 / height);
        cards += MakeFoldedCard(tuft.width, height, extents)
                     .Turned(AXIS_X, lean)
                     .Turned(AXIS_UP, 0.4f + 0.7f * chance(1))
                     .Moved(At(0, tuft.width * PaintMix(0.15f, 0.42f, chance(2)), -0.09f * height))
                     .Turned(AXIS_UP, 2 * MATH_PI * float(i) / CARDS);
    }
    return cards;
}

ByteArray MakeTuftModel(const Tuft& tuft) {
    constexpr float FREEBOARD = 1.5f;
    const bool isAfloat = tuft.height == 0;
    const Mesh mesh = isAfloat ? ShapeCard(tuft.width, tuft.width)
                                     .Turned(AXIS_X, MATH_PI / 2)
                                     .Moved(At(0, -tuft.width / 2, FREEBOARD))
                               : MakeCards(tuft);
    const auto setSway = [&](MeshVertex& vertex) {
        vertex.secondUv = {0, tuft.sway * (isAfloat ? 1 : 1 - vertex.uv.y)};
    };
    const ModelLook look = {{{CoverGetTexture(tuft.model), GR_TEXOP_BLEND, 0}}, MDLEXP_MTL_TWO_SIDED};
    return ModelWrite({.meshes = {{mesh.Changed(setSway), look}}, .geometryClass = MODEL_CLASS_SWAYS});
}

ByteArray MakeTexture(const Tuft& tuft) { return PaintTuft(tuft).Finish(GR_FORMAT_DXT3); }

}  // namespace

void CoverListTufts(CCatalog& catalog) {
    for (const Tuft& tuft : TUFTS) {
        catalog.Add(tuft.model, StrPrintf("Cover/%s", tuft.name), [&] { return MakeTuftModel(tuft); });
        catalog.Add(CoverGetTexture(tuft.model), StrPrintf("Cover/%sTexture", tuft.name),
                    [&] { return MakeTexture(tuft); });
    }
}
