// The store's wares: their words, and a mosaic plaque for each, with a sign for its kind.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Paint/Canvas.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Tables/TableFiles.h"
#include "Sandbox/Content/Tables/Words.h"
#include "Vq/Const/ConstStore.h"

namespace {

enum EWare { CHAPTER, EDITION, SKILL_BOOK, SERVICE, ROOM, COSTUME, HIRELING, WARES };

constexpr const char16_t* SUMMARIES[WARES] = {
    u"Opens its lands, missions and crafts to all characters of your account.",
    u"Keepsakes and honours for those who were there when the mortar was still wet.",
    u"Unlocks its skills for your heroes, and for characters that are made for matches.",
    u"The guild's clerks and barbers see to it at once.",
    u"More room for your account, for as long as it lasts.",
    u"Worn over any armour, by any of your characters, and it takes dye.",
    u"One of your own characters goes along with the others as a hero."};

// By product, from 1 on. Those without a name aren't sold any more.
constexpr std::pair<EWare, const char16_t*> PRODUCTS[STORE_PRODUCTS - 1] = {
    {CHAPTER, u"The First Chapter"},
    {CHAPTER, u"The Second Chapter"},
    {ROOM, u"Character Slot"},
    {},
    {},
    {},
    {},
    {},
    {},
    {},
    {SKILL_BOOK, u"Pattern Book of the First Chapter"},
    {SKILL_BOOK, u"Pattern Book of the Second Chapter"},
    {CHAPTER, u"The Third Chapter"},
    {SKILL_BOOK, u"Pattern Book of the Third Chapter"},
    {CHAPTER, u"The First Chapter, for Matches"},
    {CHAPTER, u"The Second Chapter, for Matches"},
    {CHAPTER, u"The Third Chapter, for Matches"},
    {EDITION, u"The First Chapter, Gilded"},
    {EDITION, u"The Gilding"},
    {EDITION, u"The First Chapter, Glazed and Gilded"},
    {CHAPTER, u"The Fourth Chapter"},
    {},
    {EDITION, u"A Glimpse of the Fourth Chapter"},
    {SKILL_BOOK, u"Skills of the Common Crafts"},
    {SKILL_BOOK, u"Skills of the First Chapter"},
    {SKILL_BOOK, u"Skills of the Second Chapter"},
    {SKILL_BOOK, u"Skills of the Third Chapter"},
    {SKILL_BOOK, u"Skills of the Fourth Chapter"},
    {SERVICE, u"A New Name"},
    {SERVICE, u"The Armourer's Patterns"},
    {},
    {CHAPTER, u"The First and the Fourth Chapter"},
    {EDITION, u"Tales from the Kiln"},
    {},
    {ROOM, u"Storage Pane"},
    {SERVICE, u"A Visit to the Barber"},
    {SERVICE, u"The Drover's Whistles"},
    {SERVICE, u"A New Face"},
    {SERVICE, u"Five New Faces"},
    {CHAPTER, u"The Three Chapters"},
    {SERVICE, u"Five Visits to the Barber"},
    {CHAPTER, u"The First Chapter and Its Sequel"},
    {CHAPTER, u"The Second Chapter and Its Sequel"},
    {CHAPTER, u"The Third Chapter and Its Sequel"},
    {CHAPTER, u"The Whole Mosaic"},
    {COSTUME, u"Lampblack Coat"},
    {COSTUME, u"Limewash Smock"},
    {COSTUME, u"Lampblack and Limewash"},
    {COSTUME, u"Tinker's Motley"},
    {COSTUME, u"Ferryman's Oilskins"},
    {COSTUME, u"Beekeeper's Veil"},
    {COSTUME, u"Harvest Smock"},
    {COSTUME, u"Chimney Sweep's Best"},
    {COSTUME, u"Mummer's Rags"},
    {COSTUME, u"Mummer and Sweep"},
    {COSTUME, u"Miller's Whites"},
    {COSTUME, u"Alderman's Gown"},
    {},
    {COSTUME, u"Salt-Panner's Wrap"},
    {},
    {COSTUME, u"Thatcher's Cape"},
    {COSTUME, u"Dyer's Apron"},
    {},
    {COSTUME, u"Night Watch Cloak"},
    {HIRELING, u"Mercenary Slot"},
    {HIRELING, u"Three Mercenary Slots"},
    {HIRELING, u"Eight Mercenary Slots"},
    {COSTUME, u"Surveyor's Greatcoat"},
    {COSTUME, u"Cooper's Leathers"},
    {COSTUME, u"Surveyor and Cooper"},
    {COSTUME, u"Well-Dresser's Garlands"},
    {COSTUME, u"Charcoal Burner's Hood"},
    {COSTUME, u"Garlands and Charcoal"},
    {COSTUME, u"Pilot's Jacket"},
    {COSTUME, u"Net-Mender's Shawl"},
    {COSTUME, u"Pilot and Net-Mender"},
    {COSTUME, u"Master's Chain"}};

Sdf GetSign(EWare ware) {
    switch (ware) {
        case CHAPTER:  // an arch
            return (SdfCircle({0, -0.1f}, 0.5f) | SdfBox({-0.5f, -0.1f, 0.5f, 0.55f})) -
                   (SdfCircle({0, -0.05f}, 0.26f) | SdfBox({-0.26f, -0.05f, 0.26f, 0.7f}));
        case SKILL_BOOK:
            return SdfPolygon({{-0.6f, -0.42f}, {-0.05f, -0.3f}, {-0.05f, 0.48f}, {-0.6f, 0.36f}}) |
                   SdfPolygon({{0.05f, -0.3f}, {0.6f, -0.42f}, {0.6f, 0.36f}, {0.05f, 0.48f}});
        case SERVICE:  // shears
            return SdfRing({-0.26f, 0.38f}, 0.16f, 0.06f) | SdfRing({0.26f, 0.38f}, 0.16f, 0.06f) |
                   SdfLine({-0.17f, 0.22f}, {0.3f, -0.55f}, 0.07f) |
                   SdfLine({0.17f, 0.22f}, {-0.3f, -0.55f}, 0.07f);
        case ROOM:  // a chest
            return (SdfBox({-0.56f, -0.42f, 0.56f, -0.1f}, 0.14f) |
                    SdfBox({-0.56f, -0.02f, 0.56f, 0.44f}, 0.04f)) -
                   SdfCircle({0, 0.1f}, 0.08f);
        case COSTUME:
            return SdfPolygon({{-0.22f, -0.5f},
                               {0.22f, -0.5f},
                               {0.62f, -0.15f},
                               {0.45f, 0.05f},
                               {0.28f, -0.1f},
                               {0.38f, 0.55f},
                               {-0.38f, 0.55f},
                               {-0.28f, -0.1f},
                               {-0.45f, 0.05f},
                               {-0.62f, -0.15f}}) -
                   SdfCircle({0, -0.52f}, 0.14f);
        case HIRELING:
            return SdfCircle({0, -0.28f}, 0.24f) | (SdfCircle({0, 0.5f}, 0.48f) & SdfBox({-1, 0, 1, 0.52f}));
        default: return SdfStar(8, 0.62f, 0.3f);
    }
}

ByteArray MakePlaque(uint32_t product) {
    constexpr uint32_t GLAZES[] = {0x2F6F96, 0x9C3B2C, 0x3F7D4B, 0x6B4A8C, 0xB07A2A, 0x277F80, 0x8C3F62};
    const EWare ware = PRODUCTS[product - 1].first;
    const PaintColor glaze = PaintRgb(GLAZES[product % std::size(GLAZES)]);
    CCanvas canvas({128, 128});
    canvas.Fill([&](Coord2f at) {
        const NoiseStone stone = NoiseStones(at, {10, 10}, product);
        const float face = PaintStep(0.02f, 0.14f, stone.edge);
        const float light = 0.5f * stone.id + 0.15f - 1.2f * MathLength(at - Coord2f{0.5f, 0.45f});
        return PaintTexel{PaintMix(PAINT_SLATE, PaintLit(glaze, light), face)};
    });
    canvas.Brush()
        .Draw(SdfOutline(SdfBox({-0.94f, -0.94f, 0.94f, 0.94f}, 0.06f), 0.05f), PAINT_BRASS, 0.02f, 0.05f)
        .Glow(GetSign(ware), PAINT_INK, 0.2f, 0.6f)
        .Draw(GetSign(ware), ware == CHAPTER || ware == EDITION ? PAINT_GOLD : PAINT_BONE, 0.04f, 0.1f);
    return TextureFileMake(canvas.Finish(), GR_FORMAT_DXT1);
}

}  // namespace

void StoreList(CCatalog& catalog) {
    WordRun(catalog, CONST_TEXTS_STORE_DESCRIPTION,
            u"%str1%|%str1%|%str1%|%str1% It holds %num3% skills, of which all crafts share %num4%.");
    for (uint32_t index = 0; index < STORE_ENTRIES; ++index) {
        const StoreEntry& entry = ConstStoreGet(index);
        if (catalog.Find(entry.pictures[0])) continue;
        const auto [ware, name] = PRODUCTS[entry.product - 1];
        catalog.AddText(entry.name, name ? name : u"Sold Out");
        catalog.AddText(entry.summary, name ? SUMMARIES[ware] : u"This is no longer made.");
        catalog.Add(entry.pictures[0], StrPrintf("Tables/Ware%u", entry.product),
                    [product = entry.product] { return MakePlaque(product); });
    }
}
