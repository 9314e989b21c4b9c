// The pictures of the store's entries. Chapters are square posters, skills are books, and everything else is
// in a mosaic niche whose colour shows its category.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Collage/Collage.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Skin/SkinParts.h"
#include "Sandbox/Content/Wares/Chapters.h"

namespace {

Sdf GetPlus() { return SdfBox({-0.85f, -0.22f, 0.85f, 0.22f}) | SdfBox({-0.22f, -0.85f, 0.22f, 0.85f}); }
Sdf GetNumber(std::string_view digits) { return SdfPlaced(SkinLetters(digits, 0.22f), {0, 0}, 0.72f); }

// Niches

constexpr float MIDDLE = 92, FLOOR = 232;

class CNiche : public CCollage {
public:
    CNiche(CCanvas& canvas, const PaintColor& glaze) : CCollage(canvas), m_glaze(glaze) {
        Skin().Shadow(m_arch, 6, 0.8f);
        Clip(m_arch).Sunburst({MIDDLE, 92}, 175, glaze);
        Wash(PaintLit(glaze, -0.9f), [](Coord2f at) { return PaintStep(206, 210, at.y); });
        Glow({MIDDLE, 250}, 90, PaintLit(glaze, 0.2f), 0.4f);
        Skin()
            .InnerGlow(m_arch, SKIN_NIGHT, 20, 0.7f)
            .Rim(m_arch, SKIN_BRASS, 3.5f)
            .Gem({MIDDLE, 10}, 8.5f, glaze * 1.3f);
        Clip(SdfGrown(m_arch, -4));
    }
    // The sill covers everything that stands in the niche.
    ~CNiche() {
        const Sdf sill = SkinCutBox({2, 239, 182, 251}, 3);
        Skin().Enamel(sill, m_glaze * 0.6f).Rim(sill, SKIN_BRASS, 2).Gem({MIDDLE, 245}, 7, m_glaze * 1.3f);
    }

    // Up to three people in a row, with a second row behind them.
    CNiche& Group(std::span<const std::string_view> people) {
        if (people.size() > 3) {
            for (size_t i = 3; i < people.size(); ++i)
                Figure(people[i], {MIDDLE + 48 * (float(i) - 4), i == 4 ? 180.0f : 196.0f}, 135,
                       {.isMirrored = i == 3, .light = 0.85f});
            Figure(people[0], {44, 285}, 160, {.isMirrored = true})
                .Figure(people[2], {140, 285}, 160)
                .Figure(people[1], {MIDDLE, 300}, 170);
        } else if (people.size() == 3) {
            Figure(people[0], {48, 220}, 152, {.isMirrored = true, .light = 0.88f})
                .Figure(people[1], {136, 220}, 152, {.light = 0.88f})
                .Figure(people[2], {MIDDLE, 235}, 175);
        } else if (people.size() == 2) {
            Figure(people[0], {61, 226}, 172, {.isMirrored = true}).Figure(people[1], {121, 234}, 178);
        } else {
            Figure(people[0], {MIDDLE, FLOOR}, 190);
        }
        return *this;
    }
    CNiche& Group(std::initializer_list<std::string_view> people) {
        return Group(std::span(people.begin(), people.end()));
    }

    void Badge(const Sdf& sign) { WarePaintBadge(Skin(), {150, 208}, 22, sign, SKIN_GARNET); }

private:
    const PaintColor m_glaze;
    const Sdf m_arch = [](Coord2f at) {
        constexpr float RADIUS = 85;
        return std::max(MathLength(Coord2f{at.x - MIDDLE, std::min(at.y - 92, 0.0f)}) - RADIUS, at.y - 244);
    };
};

constexpr PaintColor GLAZE_ACCOUNT = PaintRgb(0x3060B0), GLAZE_SERVICE = PaintRgb(0x9C5C40),
                     GLAZE_UNLOCK = PaintRgb(0x3C8C58), GLAZE_MERCENARY = PaintRgb(0x28848C),
                     GLAZE_KEEPSAKE = PaintRgb(0x68707C);

void ListWearers(const WareCostume& costume, TArray<std::string_view>& wearers) {
    if (!costume.wearer.empty()) wearers.Add(costume.wearer);
    for (const uint32_t part : costume.parts)
        if (part) ListWearers(*WareFindCostume(part), wearers);
}

void PaintKeepsake(CCanvas& canvas, std::string_view thing, float size, float radians = 0, float shift = 0) {
    CNiche(canvas, GLAZE_KEEPSAKE)
        .Glow({MIDDLE, 110}, 90, SKIN_CANDLE, 0.35f)
        .Thing(thing, {MIDDLE + shift, 125}, size, {.radians = radians, .light = 0.88f});
}

Sdf GetShears() {
    const Sdf half = SdfRing({0.42f, 0.62f}, 0.25f, 0.09f) |
                     SdfPolygon({{0.34f, 0.34f}, {0.16f, 0.44f}, {-0.2f, -0.1f}, {-0.52f, -1}});
    return [=](Coord2f at) { return std::min(half(at), half({-at.x, at.y})); };
}

// A figure before and after the change.
void PaintMakeover(CCanvas& canvas, std::string_view after, const Sdf& sign) {
    CNiche niche(canvas, GLAZE_SERVICE);
    niche.Figure("Lass", {55, 340}, 300, {.isMirrored = true, .light = 0.8f}).Figure(after, {118, 405}, 335);
    niche.Badge(sign);
}

// A document with a crossed-out name, and a quill.
void PaintRenaming(CCanvas& canvas) {
    CNiche niche(canvas, GLAZE_SERVICE);
    const auto tilted = [](const Sdf& shape) { return SdfPlaced(shape, {86, 140}, 1, -0.1f); };
    const auto writing = [&](float y, float half, float weight) {
        return tilted([=](Coord2f at) {
            const float wave = weight * 2.2f * std::sin(at.x * 0.9f + 2.5f * std::sin(at.x * 0.21f + y));
            return std::max(std::abs(at.y - y - wave) * 0.5f - weight * 0.5f, std::abs(at.x) - half);
        });
    };
    const Sdf sheet = tilted(SdfBox({-50, -70, 50, 72}, 2));
    CSkin& skin = niche.Skin();
    skin.Shadow(sheet, 12, 0.9f).Fill(sheet, PAINT_PAPER).InnerGlow(sheet, PAINT_LEATHER, 16, 0.55f);
    for (const float y : {-70.0f, 72.0f}) {
        const Sdf roll = tilted(SdfLine({-52, y}, {52, y}, 7));
        skin.Shadow(roll, 6).Emblem(roll, {PAINT_LEATHER, PAINT_PAPER, PAINT_LIGHT}, 7);
    }
    skin.Fill(writing(-42, 30, 1.4f), PAINT_INK, 0.55f)
        .Fill(tilted(SdfLine({-36, -39}, {36, -45}, 1.3f)), SKIN_GARNET);
    skin.Fill(writing(-14, 36, 2.2f), SKIN_SLATE);
    for (const float y : {10.0f, 21.0f}) skin.Fill(writing(y, 36, 0.7f), PAINT_INK, 0.5f);
    const Sdf wax = SdfPlaced(SdfGrown(SdfStar(9, 13, 11.5f), 3), {68, 188});
    skin.Shadow(wax, 4)
        .Enamel(wax, SKIN_GARNET)
        .Emblem(SdfPlaced(EmblemGetShape(EMBLEM_TOWER), {68, 188}, 9), SKIN_BRASS);
    const auto quill = [](const Sdf& shape) { return SdfPlaced(shape, {112, 134}, 1, 0.48f); };
    const Sdf vane = quill((SdfCircle({-56, -62}, 70) & SdfCircle({62, -62}, 72)) -
                           SdfLine({4, -52}, {16, -62}, 0.9f) - SdfLine({-4, -68}, {-14, -77}, 0.9f));
    skin.Shadow(vane, 8)
        .Emblem(vane, {SKIN_LAPIS, SKIN_IVORY, PAINT_WHITE}, 7)
        .Emblem(quill(SkinLozenge({0, -40}, {2, 46})), SKIN_GOLD);
}

// Books

// Gilded books also contain the common skills.
void PaintBook(CCanvas& canvas, uint32_t number, bool isGilded) {
    constexpr Coord2f BOSS = {96, 112};
    const WareChapter& chapter = WARE_CHAPTERS[number];
    const SkinMetal& metal = isGilded ? SKIN_GOLD : SKIN_SILVER;
    const Sdf cover = SdfBox({8, 10, 170, 238}, 6), back = SdfBox({10, 18, 178, 248}, 6),
              pages = SdfBox({16, 17, 175, 244}, 3);
    CCollage collage(canvas);
    CSkin& skin = collage.Skin();
    skin.Shadow(back, 7, 0.8f)
        .Fill(back, chapter.color * 0.5f)
        .Fill(pages, PAINT_PAPER)
        .InnerGlow(pages, PAINT_LEATHER, 4);
    skin.Shadow(cover, 4).Each([&](Coord2f at, PaintTexel& texel) {
        const float grain = NoiseLayered(at * (1 / 256.0f), {40, 40}, 4, 2),
                    wear = NoiseLayered(at * (1 / 256.0f), {5, 5}, number, 3);
        const float spine =
            0.35f * PaintStep(8, 0, std::abs(at.x - 14)) - 0.5f * PaintStep(4, 0, std::abs(at.x - 24));
        texel.Cover(PaintLit(chapter.color,
                             0.05f - at.y / 420 + 0.22f * (grain - 0.5f) + 0.4f * (wear - 0.5f) + spine),
                    skin.Cover(cover(at)));
    });
    skin.InnerGlow(cover, SKIN_NIGHT, 7, 0.6f).Rim(SkinCutBox({31, 19, 161, 229}, 12), metal, 1.5f);
    for (const float y : {40.0f, 96.0f, 152.0f, 208.0f})
        skin.Emblem(SdfLine({9, y}, {21, y}, 2.2f), metal, 2);
    for (const auto& [y, down] : {std::pair{10.0f, 24.0f}, {238.0f, -24.0f}})
        skin.Emblem(SdfPolygon({{146, y}, {171, y}, {171, y + down}}), metal, 3);
    const Sdf boss = SdfCircle(BOSS, 48);
    if (isGilded) skin.Emblem(SdfPlaced(SdfStar(16, 61, 48), BOSS), metal, 3);
    collage.Clip(boss).Sunburst(BOSS, 75, chapter.color * 1.3f);
    skin.Rim(boss, metal, 4).Emblem(SdfPlaced(EmblemGetShape(chapter.emblem), BOSS, 34), metal, 3);
    skin.Emblem(SkinCutBox({160, 100, 181, 124}, 4), metal, 2.5f)
        .Gem({170, 112}, 7, chapter.color * 1.6f, metal);
    collage.Title(chapter.number, {96, 212}, 30, 112, metal);
    for (const float x : {-16.0f, 0.0f, 16.0f})
        skin.Gem({96 + x, 36}, x ? 4.5f : 7, chapter.color * 1.6f, metal);
}

void PaintPass(CCanvas& canvas) {
    constexpr Coord2f CENTRE = {114, 112};
    const Sdf rays = SdfPlaced(SdfStar(24, 109, 98), CENTRE), disc = SdfCircle(CENTRE, 94);
    CCollage collage(canvas);
    collage.Skin().Shadow(rays, 5, 0.8f).Emblem(rays, SKIN_BRASS, 4);
    collage.Clip(disc)
        .View("Stands", {18, 16, 210, 208})
        .Figure("Challenger", {78, 250}, 185, {.isMirrored = true})
        .Figure("Champion", {148, 255}, 195)
        .Wash(SKIN_NIGHT, [](Coord2f at) { return 0.92f * PaintStep(125, 170, at.y); })
        .Title(u"TESSARINE", {114, 180}, 24, 130);
    collage.Skin().Rim(disc, SKIN_GOLD, 4);
}

constexpr uint32_t FIRST_PATTERN_BOOK = 27, COMMON_SKILLS = 49;

uint32_t GetSkillChapter(uint32_t index) {
    return index < COMMON_SKILLS ? index - FIRST_PATTERN_BOOK + 1 : index - COMMON_SKILLS;
}

}  // namespace

void WarePaintBadge(CSkin& skin, Coord2f middle, float radius, const Sdf& sign, const PaintColor& color) {
    const Sdf disc = SdfCircle(middle, radius);
    skin.Shadow(disc, 6, 0.8f)
        .Enamel(disc, color)
        .Rim(disc, SKIN_GOLD, radius / 8)
        .Emblem(SdfPlaced(sign, middle, radius * 0.64f), SKIN_GOLD, 1.6f);
}

// Words.cpp lists the entries by index.
void WarePaint(CCanvas& canvas, uint32_t index) {
    if (const WareCostume* const costume = WareFindCostume(index)) {
        TArray<std::string_view> wearers;
        ListWearers(*costume, wearers);
        CNiche(canvas, PaintRgb(costume->glaze)).Group(wearers);
        return;
    }
    if (WarePaintPoster(canvas, index)) return;
    switch (index) {
        case 54: PaintPass(canvas); break;

        case 20: PaintKeepsake(canvas, "Hammer", 190, 0.3f); break;
        case 21: PaintKeepsake(canvas, "Sword", 220, 0.3f); break;
        case 22: PaintKeepsake(canvas, "Shield", 170); break;
        case 23: PaintKeepsake(canvas, "Lantern", 200); break;
        case 24: PaintKeepsake(canvas, "Jug", 240, 0, -16); break;
        case 25: PaintKeepsake(canvas, "Satchel", 150); break;
        case 26: PaintKeepsake(canvas, "Coins", 190); break;
        case 30: PaintKeepsake(canvas, "Dye", 160); break;
        case 37:
            CNiche(canvas, SKIN_AMBER * 0.8f)
                .Thing("Sword", {66, 115}, 180, {.radians = -0.35f})
                .Thing("Hammer", {118, 120}, 160, {.radians = 0.35f})
                .Thing("Lantern", {MIDDLE, 110}, 160)
                .Thing("Coins", {MIDDLE, 205}, 170, {.light = 0.8f});
            break;

        case 19: {
            CNiche niche(canvas, GLAZE_ACCOUNT);
            niche.Figure("Lass", {46, 220}, 152, {.isMirrored = true}).Figure("Hearth", {138, 220}, 152);
            niche.Glow({MIDDLE, 130}, 80, SKIN_CANDLE, 0.5f).Figure("Lad", {MIDDLE, 236}, 190, {.light = 0});
            WarePaintBadge(niche.Skin(), {MIDDLE, 112}, 18, GetPlus(), SKIN_TURQUOISE);
            break;
        }
        case 61: {
            CNiche niche(canvas, GLAZE_ACCOUNT);
            niche.Thing("Sword", {122, 105}, 150, {.radians = 0.3f})
                .Thing("Shield", {66, 112}, 105, {.radians = -0.2f})
                .Thing("Chest", {MIDDLE, 175}, 165);
            niche.Badge(GetPlus());
            break;
        }
        case 55:
            CNiche(canvas, GLAZE_UNLOCK)
                .Thing("Sword", {MIDDLE, 122}, 230, {.radians = -0.52f})
                .Thing("Hammer", {MIDDLE, 128}, 200, {.radians = 0.45f})
                .Thing("Shield", {MIDDLE, 150}, 130);
            break;
        case 57:
            CNiche(canvas, GLAZE_UNLOCK)
                .Figure("Marshal", {100, 212}, 165, {.light = 0.9f})
                .Thing("Boar", {132, 190}, 135, {.isMirrored = true, .light = 1.3f})
                .Thing("Wolf", {52, 196}, 215, {.light = 1.4f});
            break;
        case 58: PaintMakeover(canvas, "LassShorn", GetShears()); break;
        case 59: PaintMakeover(canvas, "Lad", SdfStar(4, 1.1f, 0.35f)); break;
        case 62: PaintMakeover(canvas, "LassShorn", GetNumber("5")); break;
        case 60: PaintRenaming(canvas); break;
        case 87: CNiche(canvas, GLAZE_MERCENARY).Group({"Lad"}).Badge(GetNumber("1")); break;
        case 88:
            CNiche(canvas, GLAZE_MERCENARY).Group({"Hearth", "Lass", "Champion"}).Badge(GetNumber("3"));
            break;
        case 89:
            CNiche(canvas, GLAZE_MERCENARY)
                .Group({"Lass", "Champion", "Russet", "Hearth", "Marshal", "Conjuror"})
                .Badge(GetNumber("8"));
            break;
        default: PaintBook(canvas, GetSkillChapter(index), index < COMMON_SKILLS);
    }
}

void WarePaintView(CCanvas& canvas, uint32_t chapter, uint32_t view) {
    const RectF place = {3, 3, 247, 123};
    const Sdf shape = SkinCutBox(place, 7);
    CCollage(canvas)
        .Clip(shape)
        .View(WARE_CHAPTERS[chapter].views[view], place)
        .Skin()
        .Rim(shape, SKIN_BRASS, 2.5f);
}

void WarePaintSkills(CCanvas& canvas, uint32_t index) {
    const WareChapter& chapter = WARE_CHAPTERS[GetSkillChapter(index)];
    CSkin skin(canvas);
    skin.Emblem(skin.Center(SdfStar(16, 1, 0.8f), 60), SKIN_BRASS, 3);
    WarePaintBadge(skin, skin.GetMiddle(), 48, EmblemGetShape(chapter.emblem), chapter.color);
}
