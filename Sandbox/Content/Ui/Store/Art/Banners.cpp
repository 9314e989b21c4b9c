// The store's banners and its promotion page. A banner is a view that dissolves into tiles at both ends, with
// people on one side. On the other side are a dark area and a sign, below which the store writes its text.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Collage/Collage.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Tabard/Emblems.h"

namespace {

constexpr float WIDTH = 1024, HEIGHT = 256, WIRE = 4;
constexpr PaintColor DUSK_BLUE = PaintRgb(0x0C1630), DUSK_GREEN = PaintRgb(0x0A2018),
                     DUSK_WINE = PaintRgb(0x260C20), DUSK_BROWN = PaintRgb(0x24120A);

// The band across the screen.
PaintColor GetBand(float y) {
    const float edge = std::min(y, HEIGHT - y);
    if (edge < WIRE / 2) return y < HEIGHT / 2 ? SKIN_BRASS.light * 0.85f : SKIN_BRASS.dark;
    if (edge < WIRE) return SKIN_BRASS.middle * 0.85f;
    return PaintMix(SKIN_SLATE * 0.9f, SKIN_NIGHT, PaintStep(0, 1.3f * HEIGHT, y));
}

// Signs instead of emblems. Other words would need a picture for each language.
enum ESign : uint32_t { SIGN_NAME = EMBLEM_CHARGES, SIGN_NONE };

struct Banner {
    std::string_view view;
    float focus;  // vertical position in the view, from top to bottom
    PaintColor dusk;
    uint32_t sign;
    Coord2f signAt = {819, 98};
};

// `stage` adds the people.
void PaintBanner(CCanvas& canvas, const Banner& banner, const std::function<void(CCollage&)>& stage) {
    CCollage collage(canvas);
    collage.View(banner.view, {0, 0, WIDTH, HEIGHT}, {0.5f, banner.focus}).Wash(banner.dusk, [&](Coord2f at) {
        const float towardsText = (at.x - banner.signAt.x) * (banner.signAt.x > WIDTH / 2 ? 1 : -1);
        return 0.1f + 0.72f * PaintStep(-420, -150, towardsText);
    });
    collage.Skin().Each([](Coord2f at, PaintTexel& texel) {
        constexpr float TILE = 8, CRUMBLING = 90;
        const Coord2f tile = {std::floor(at.x / TILE), std::floor(at.y / TILE)};
        const float inwards = std::min(tile.x, WIDTH / TILE - 1 - tile.x) * TILE / CRUMBLING;
        if (inwards > 1.5f) return;
        const bool isJoint = std::fmod(at.x, TILE) < 1 || std::fmod(at.y, TILE) < 1;
        const float shown =
            PaintStep(0, 0.6f, inwards - 0.7f * NoiseHash(int32_t(tile.x), int32_t(tile.y), 3));
        // Avoids glaring tiles from a bright sky.
        texel.color = texel.color * PaintMix(0.25f, 1, PaintStep(0, 1.5f, inwards));
        texel.color =
            PaintMix(GetBand(at.y), texel.color, shown * (isJoint ? PaintStep(0.2f, 1.5f, inwards) : 1));
    });
    stage(collage);
    const auto [x, y] = banner.signAt;
    if (banner.sign == SIGN_NAME)
        collage.Title(u"TESSARINE", {x, y - 4}, 46, 350);
    else if (banner.sign != SIGN_NONE)
        collage.Skin()
            .Shadow(SdfCircle({x, y - 30}, 36), 12, 0.6f)
            .Emblem(SdfPlaced(EmblemGetShape(banner.sign), {x, y - 30}, 32), SKIN_GOLD, 2.5f);
    if (banner.sign != SIGN_NONE)
        collage.Skin()
            .Emblem(SkinLozenge({x, y + 12}, {165, 1.3f}), SKIN_BRASS)
            .Gem({x, y + 12}, 6, SKIN_TURQUOISE, SKIN_GOLD);
    collage.Skin().Each([](Coord2f at, PaintTexel& texel) {
        const float edge = std::min(at.y, HEIGHT - at.y);
        const float inwards = PaintStep(0, 60, std::min(at.x, WIDTH - at.x));
        texel.color =
            edge < WIRE ? GetBand(at.y) : texel.color * (1 - 0.5f * inwards * PaintStep(16, WIRE, edge));
    });
}

// Visible from the thighs up. People to the left of `middle` look to the right.
auto People(std::initializer_list<std::string_view> names, float middle = 330) {
    return [=, names = TArray<std::string_view>(names)](CCollage& collage) {
        const float step = names.Count() > 2 ? 145 : 185,
                    first = middle - step * float(names.Count() - 1) / 2;
        // The outer ones are in the background.
        for (const bool isOuter : {true, false})
            for (size_t i = 0; i < names.Count(); ++i) {
                const float x = first + step * float(i);
                if (isOuter != (std::abs(x - middle) > 0.75f * step)) continue;
                collage.Figure(names[i], {x, isOuter ? 385.0f : 412.0f}, isOuter ? 325 : 360,
                               {.isMirrored = x < middle, .light = isOuter ? 0.9f : 1});
            }
    };
}

void PaintFestival(CCanvas& canvas, Banner banner, const std::function<void(CCollage&)>& stage) {
    banner.signAt = {794, 104};
    PaintBanner(canvas, banner, stage);
}

constexpr Banner KILN_DAYS = {"Kilns", 0.45f, DUSK_BROWN, EMBLEM_FLAME},
                 SALT_FAIR = {"River", 0.45f, DUSK_BLUE, EMBLEM_FISH},
                 HARVEST = {"Mill", 0.4f, DUSK_BROWN, EMBLEM_CORN};

}  // namespace

void PaintBannerFill(CCanvas& canvas) {
    canvas.Fill([](Coord2f at) { return PaintTexel{GetBand(at.y * HEIGHT)}; });
}

void PaintBannerWelcome(CCanvas& canvas) {
    PaintBanner(canvas, {"Square", 0.45f, DUSK_BLUE, SIGN_NAME, {800, 136}},
                People({"Russet", "Champion", "Limelight"}));
}

// The text of this banner begins at the very top, and leaves no room for a sign.
void PaintBannerChapters(CCanvas& canvas) {
    PaintBanner(canvas, {"Lagoon", 0.3f, DUSK_WINE, SIGN_NONE, {260, 0}},
                People({"Figurehead", "Champion", "Domino"}, 730));
}

void PaintBannerPromotion(CCanvas& canvas) {
    PaintBanner(canvas, {"Pasture", 0.35f, DUSK_BLUE, SIGN_NAME, {828, 74}},
                People({"Marshal", "Champion", "Hoarfrost"}));
}

void PaintBannerStorage(CCanvas& canvas) {
    PaintBanner(canvas, {"Market", 0.55f, DUSK_BROWN, EMBLEM_KEY, {307, 74}}, [](CCollage& collage) {
        collage.Glow({790, 150}, 230, SKIN_CANDLE)
            .Thing("Sword", {865, 105}, 200, {.radians = 0.4f})
            .Thing("Shield", {690, 150}, 150, {.radians = -0.2f})
            .Thing("Chest", {795, 175}, 210)
            .Thing("Jug", {915, 205}, 130)
            .Thing("Coins", {700, 225}, 100);
    });
}

void PaintBannerUnderlay(CCanvas& canvas) {
    PaintBanner(canvas, {"Terrace", 0.3f, DUSK_BLUE, EMBLEM_MOON, {812, 108}}, [](CCollage& collage) {
        collage.Glow({380, 120}, 240, SKIN_TURQUOISE, 0.5f)
            .Thing("Giant", {400, 185}, 400, {.light = 0.8f})
            .Figure("Lampblack", {190, 400}, 335, {.isMirrored = true});
    });
}

void PaintBannerLanterns(CCanvas& canvas) {
    PaintBanner(canvas, {"Terrace", 0.3f, DUSK_BLUE, EMBLEM_FLAME, {819, 104}},
                People({"Lampblack", "Limelight"}));
}

void PaintBannerWedding(CCanvas& canvas) {
    PaintBanner(canvas, {"Garden", 0.4f, DUSK_WINE, EMBLEM_BLOSSOM}, People({"Groom", "Bride"}));
}

void PaintBannerWildwood(CCanvas& canvas) {
    PaintBanner(canvas, {"RoadIntoTheWood", 0.3f, DUSK_GREEN, EMBLEM_TREE}, People({"Greenwood", "Russet"}));
}

void PaintBannerMidwinter(CCanvas& canvas) {
    PaintBanner(canvas, {"Pasture", 0.2f, DUSK_BLUE, EMBLEM_STAR}, People({"Hearth", "Hoarfrost"}));
}

void PaintBannerPageant(CCanvas& canvas) {
    PaintBanner(canvas, {"Square", 0.4f, DUSK_WINE, EMBLEM_CROWN}, People({"Carillon", "Marshal", "Crier"}));
}

void PaintBannerHirelings(CCanvas& canvas) {
    PaintBanner(canvas, {"Bridge", 0.1f, DUSK_BLUE, EMBLEM_SWORD}, People({"Hearth", "Champion", "Russet"}));
}

void PaintBannerRegatta(CCanvas& canvas) {
    PaintBanner(canvas, {"Lake", 0.4f, DUSK_BLUE, EMBLEM_ANCHOR}, People({"Admiral", "Figurehead"}));
}

void PaintBannerTourney(CCanvas& canvas) {
    PaintBanner(canvas, {"Stands", 0.45f, DUSK_BROWN, EMBLEM_HAMMERS}, People({"Challenger", "Champion"}));
}

void PaintBannerMasque(CCanvas& canvas) {
    PaintBanner(canvas, {"Harbour", 0.2f, DUSK_WINE, EMBLEM_EYE}, People({"Domino", "Conjuror"}));
}

// One person before the festival, and several during it.
void PaintBannerKilnDaysEve(CCanvas& canvas) { PaintFestival(canvas, KILN_DAYS, People({"Ember"})); }
void PaintBannerSaltFairEve(CCanvas& canvas) { PaintFestival(canvas, SALT_FAIR, People({"Admiral"})); }
void PaintBannerHarvestEve(CCanvas& canvas) { PaintFestival(canvas, HARVEST, People({"Crier"})); }
void PaintBannerKilnDays(CCanvas& canvas) {
    PaintFestival(canvas, KILN_DAYS, People({"Hearth", "Ember", "Lad"}, 300));
}
void PaintBannerSaltFair(CCanvas& canvas) {
    PaintFestival(canvas, SALT_FAIR, People({"Figurehead", "Admiral", "Peacock"}, 300));
}
void PaintBannerHarvest(CCanvas& canvas) {
    PaintFestival(canvas, HARVEST, People({"Lass", "Crier", "Carillon"}, 300));
}

// Stretched behind the page's texts: an evening sky without details.
void PaintPromoSky(CCanvas& canvas) {
    canvas.Fill([](Coord2f at) {
        const float clouds = NoiseLayered(at, {3, 6}, 11, 4);
        const PaintColor sky =
            PaintMix(DUSK_BLUE, PaintRgb(0x2C2A58), PaintStep(0.1f, 1.1f, at.y + 0.4f * (clouds - 0.5f)));
        return PaintTexel{
            PaintMix(sky, PaintRgb(0x5A3450), PaintStep(0.75f, 1.3f, at.y + 0.3f * (clouds - 0.5f)))};
    });
}

void PaintPromoWare(CCanvas& canvas) {
    const Sdf disc = SdfCircle({128, 132}, 112);
    CCollage collage(canvas);
    collage.Skin().Shadow(disc, 12);
    collage.Clip(disc).Sunburst({128, 110}, 170, SKIN_LAPIS * 1.2f).Skin().Rim(disc, SKIN_GOLD, 4);
    // The heads may extend beyond the rim.
    collage.Clip(SdfGrown(disc, -4) | SdfBox({0, 0, 256, 120}))
        .Figure("Figurehead", {70, 290}, 215, {.isMirrored = true, .light = 0.9f})
        .Figure("Domino", {190, 285}, 215, {.light = 0.9f})
        .Figure("Champion", {128, 315}, 265);
}
