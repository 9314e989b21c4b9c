#include "Base/Rtl/Str.h"
#include "Sandbox/Content/Tables/Words.h"
#include "Vq/Const/ConstItemPvp.h"

namespace {

// What the two outfits of each craft are called, and their pieces from the feet to the head.
constexpr struct {
    const char16_t *grades[OUTFIT_GRADES], *pieces[OUTFIT_PIECES];
} OUTFITS[CHAR_PROFESSIONS - 1] = {
    {{u"Hod Carrier's", u"Master Mason's"}, {u"Boots", u"Greaves", u"Gauntlets", u"Hauberk", u"Helm"}},
    {{u"Roadworn", u"High Pasture"}, {u"Boots", u"Gaiters", u"Gloves", u"Coat", u"Hat"}},
    {{u"Putty-Stained", u"Rose Window"}, {u"Shoes", u"Hose", u"Gloves", u"Tunic", u"Circlet"}},
    {{u"Wick Trimmer's", u"Midnight"}, {u"Shoes", u"Breeches", u"Mitts", u"Robe", u"Hood"}},
    {{u"Stoker's", u"Twice-Fired"}, {u"Clogs", u"Breeches", u"Mitts", u"Apron", u"Cap"}},
    {{u"Homespun", u"Damask"}, {u"Slippers", u"Hose", u"Cuffs", u"Gown", u"Band"}},
    {{u"Reed Cutter's", u"Heron"}, {u"Waders", u"Leggings", u"Bracers", u"Jerkin", u"Cap"}},
    {{u"Salt-Stiff", u"Spring Tide"}, {u"Boots", u"Slops", u"Gloves", u"Smock", u"Hood"}},
    {{u"Grinder's", u"Watered"}, {u"Boots", u"Breeches", u"Gloves", u"Doublet", u"Kerchief"}},
    {{u"Rope Puller's", u"Carillon"}, {u"Boots", u"Breeches", u"Gloves", u"Surcoat", u"Cap"}},
};

}  // namespace

void WordItems(CCatalog& catalog) {
    WordRun(catalog, CONST_TEXTS_ITEM_WORD,
            u"Keen|Eager|Thirsty|Jagged|Humming|Quilted|Waxed|Riveted|Spangled|"
            u"the Ox|the Wall|the Eaves|Long Evenings|the Well|"
            u"Well Begun|Not Done Yet|Measure Twice|Many Hands|Waste Not|Mind the Joints");
    WordRun(catalog, CONST_TEXTS_ITEM_DESCRIPTION,
            u"Baked on the kiln's last heat. Double-click to eat it and get your strength back.|"
            u"Kilnford's merchant pays for each one, and asks no questions.|"
            u"It has lain in the ground longer than its lock.|"
            u"Advice for those who leave town. Its pages come loose, and turn up in the oddest places.|"
            u"A leaf from the Wayfarer's Almanac.|"
            u"You can't fight while you carry it.|"
            u"Double-click to learn one of the skills in it.");
    WordRun(catalog, CONST_TEXTS_ITEM_ELEMENT,
            u"Clay Tile[s]|Slate Tile[s]|Chalk Tile[s]|Cobalt Tile[s]|Jade Tile[s]|Gilt Tile[s]|"
            u"Alder Log[s]|Ash Log[s]|Oak Log[s]|Yew Log[s]|Walnut Log[s]|Bog Oak Log[s]|"
            u"Roll[s] of Sacking|Roll[s] of Linen|Roll[s] of Fustian|Roll[s] of Scarlet|Roll[s] of Samite|"
            u"Roll[s] of Velvet|"
            u"Hare Skin[s]|Boar Skin[s]|Wolf Skin[s]|Otter Skin[s]|Sable Skin[s]|Wyrm Skin[s]|"
            u"Bottle Shard[s]|Window Shard[s]|Smoke Shard[s]|Garnet Shard[s]|Azure Shard[s]|Honey Shard[s]|"
            u"Bowl[s] of Lime|Bowl[s] of Sand|Bowl[s] of Soot|Bowl[s] of Ochre|Bowl[s] of Smalt|"
            u"Bowl[s] of Old Mortar|"
            u"Tin Bar[s]|Copper Bar[s]|Iron Bar[s]|Bell Metal Bar[s]|Silver Bar[s]");
    WordRun(catalog, CONST_TEXTS_ITEM_ARMS,
            u"Plain Sword|Gate Sword|Yard Sword|Setting Hammer|Quarry Hammer|Yard Hammer|"
            u"Hedging Glaive|Drove Glaive|Yard Glaive|Paring Knives|Guild Knives|Yard Knives|"
            u"Clapper Flail|Tenor Flail|Yard Flail|Eel Javelin|Heron Javelin|Yard Javelin|"
            u"Withy Bow|Marsh Bow|Yard Bow|Measuring Rod|Glass Rod|Yard Rod|"
            u"Walking Staff|Storm Staff|Yard Staff|Plank Shield|Sunrise Shield|Yard Shield|"
            u"Horn Lantern|Watch Lantern|Yard Lantern");
    WordRun(
        catalog, CONST_TEXTS_ITEM_UPGRADE,
        u"Sword Guard|Sword Grip|Hammer Cheek|Hammer Grip|Glaive Socket|Glaive Grip|Knife Bolster|Knife Grip|"
        u"Flail Swivel|Flail Grip|Javelin Socket|Javelin Grip|Bow Nock|Bow Grip|Rod Ferrule|Rod Grip|"
        u"Staff Collar|Staff Grip|Shield Boss|Shield Strap|Lantern Cowl|Lantern Handle|Lining|Seal|Plaque");
    for (uint32_t profession = 1; profession < CHAR_PROFESSIONS; ++profession)
        for (const EOutfitGrade grade : {OUTFIT_STARTER, OUTFIT_GRAND})
            for (uint32_t piece = 0; piece < OUTFIT_PIECES; ++piece) {
                const auto& names = OUTFITS[profession - 1];
                catalog.AddText(ConstItemGetOutfitName(profession, grade, static_cast<EOutfitPiece>(piece)),
                                StrPrintf(u"%s %s", names.grades[grade], names.pieces[piece]));
            }
}
