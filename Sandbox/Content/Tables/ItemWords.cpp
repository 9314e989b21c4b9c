#include "Base/Rtl/Str.h"
#include "Sandbox/Content/Tables/Words.h"
#include "Vq/Const/ConstItemPvp.h"

namespace {

// The names of the two outfits of each craft, and of their pieces from the feet to the head.
constexpr struct {
    Wording grades[OUTFIT_GRADES], pieces[OUTFIT_PIECES];
} OUTFITS[CHAR_PROFESSIONS - 1] = {
    {{{u"Hod Carrier's", u"des Handlangers"}, {u"Master Mason's", u"des Maurermeisters"}},
     {{u"Boots", u"Stiefel"},
      {u"Greaves", u"Beinschienen"},
      {u"Gauntlets", u"Panzerhandschuhe"},
      {u"Hauberk", u"Kettenhemd"},
      {u"Helm"}}},
    {{{u"Roadworn", u"der Landstraße"}, {u"High Pasture", u"der Hochweide"}},
     {{u"Boots", u"Stiefel"},
      {u"Gaiters", u"Gamaschen"},
      {u"Gloves", u"Handschuhe"},
      {u"Coat", u"Mantel"},
      {u"Hat", u"Hut"}}},
    {{{u"Putty-Stained", u"mit Kittflecken"}, {u"Rose Window", u"der Fensterrose"}},
     {{u"Shoes", u"Schuhe"},
      {u"Hose", u"Beinlinge"},
      {u"Gloves", u"Handschuhe"},
      {u"Tunic", u"Tunika"},
      {u"Circlet", u"Stirnreif"}}},
    {{{u"Wick Trimmer's", u"des Dochtputzers"}, {u"Midnight", u"der Mitternacht"}},
     {{u"Shoes", u"Schuhe"},
      {u"Breeches", u"Kniehose"},
      {u"Mitts", u"Fäustlinge"},
      {u"Robe"},
      {u"Hood", u"Kapuze"}}},
    {{{u"Stoker's", u"des Heizers"}, {u"Twice-Fired", u"des zweiten Brands"}},
     {{u"Clogs", u"Holzschuhe"},
      {u"Breeches", u"Kniehose"},
      {u"Mitts", u"Fäustlinge"},
      {u"Apron", u"Schürze"},
      {u"Cap", u"Kappe"}}},
    {{{u"Homespun", u"aus grobem Garn"}, {u"Damask", u"aus Damast"}},
     {{u"Slippers", u"Pantoffeln"},
      {u"Hose", u"Beinlinge"},
      {u"Cuffs", u"Stulpen"},
      {u"Gown", u"Gewand"},
      {u"Band", u"Stirnband"}}},
    {{{u"Reed Cutter's", u"des Schilfschneiders"}, {u"Heron", u"des Reihers"}},
     {{u"Waders", u"Watstiefel"},
      {u"Leggings", u"Beinkleider"},
      {u"Bracers", u"Armschienen"},
      {u"Jerkin", u"Wams"},
      {u"Cap", u"Kappe"}}},
    {{{u"Salt-Stiff", u"mit Salzkruste"}, {u"Spring Tide", u"der Springflut"}},
     {{u"Boots", u"Stiefel"},
      {u"Slops", u"Pluderhose"},
      {u"Gloves", u"Handschuhe"},
      {u"Smock", u"Kittel"},
      {u"Hood", u"Kapuze"}}},
    {{{u"Grinder's", u"des Schleifers"}, {u"Watered", u"aus Moiré"}},
     {{u"Boots", u"Stiefel"},
      {u"Breeches", u"Kniehose"},
      {u"Gloves", u"Handschuhe"},
      {u"Doublet", u"Wams"},
      {u"Kerchief", u"Kopftuch"}}},
    {{{u"Rope Puller's", u"des Seilziehers"}, {u"Carillon", u"des Glockenspiels"}},
     {{u"Boots", u"Stiefel"},
      {u"Breeches", u"Kniehose"},
      {u"Gloves", u"Handschuhe"},
      {u"Surcoat", u"Wappenrock"},
      {u"Cap", u"Kappe"}}},
};

}  // namespace

void WordItems(CCatalog& catalog) {
    WordRun(catalog, CONST_TEXTS_ITEM_WORD,
            {u"Keen|Eager|Thirsty|Jagged|Humming|Quilted|Waxed|Riveted|Spangled|"
             u"the Ox|the Wall|the Eaves|Long Evenings|the Well|"
             u"Well Begun|Not Done Yet|Measure Twice|Many Hands|Waste Not|Mind the Joints",
             u"Schliff|Eifer|Durst|Zacken|Summen|Wattierung|Wachs|Nieten|Flitter|"
             u"[m]Ochsen|[f]Mauer|[f]Traufe|[p]langen Abende|[m]Brunnens|"
             u"Gut begonnen|Noch nicht fertig|Zweimal messen|Viele Hände|Nichts vergeuden|"
             u"Auf die Fugen achten"});
    WordRun(catalog, CONST_TEXTS_ITEM_DESCRIPTION,
            {u"Baked on the kiln's last heat. Double-click it in your bag to eat it and get your "
             u"strength back.|"
             u"Kilnford's merchant pays for each one, and asks no questions.|"
             u"It has lain in the ground longer than its lock.|"
             u"A book to leaf through. Its pages come loose, and turn up in the oddest places.|"
             u"It belongs to something larger. Whoever has that can put it back.|"
             u"Left here by somebody. You may move it, but not keep it, and your weapon rests meanwhile.|"
             u"Double-click it in your bag to learn one of the skills in it.|"
             u"Double-click it in your bag to carry it as a bag of its own.",
             u"Mit der letzten Hitze des Ofens gebacken. Doppelklicke sie in deiner Tasche, um sie zu essen "
             u"und wieder zu Kräften zu kommen.|"
             u"Der Händler in Kilnford zahlt für jeden und stellt keine Fragen.|"
             u"Er hat länger in der Erde gelegen als sein Schloss.|"
             u"Ein Buch zum Blättern. Seine Seiten lösen sich und tauchen an den seltsamsten Orten "
             u"auf.|"
             u"Es gehört zu etwas Größerem. Wer das hat, kann es wieder hineinlegen.|"
             u"Das hat jemand hier abgestellt. Du kannst es umstellen, aber nicht behalten, und deine Waffe "
             u"ruht solange.|"
             u"Doppelklicke es in deiner Tasche, um eine der Fertigkeiten darin zu lernen.|"
             u"Ein Doppelklick in deiner Tasche macht eine weitere Tasche daraus."});
    WordRun(catalog, CONST_TEXTS_ITEM_ELEMENT,
            {u"Clay Tile[s]|Slate Tile[s]|Chalk Tile[s]|Cobalt Tile[s]|Jade Tile[s]|Gilt Tile[s]|"
             u"Alder Log[s]|Ash Log[s]|Oak Log[s]|Yew Log[s]|Walnut Log[s]|Bog Oak Log[s]|"
             u"Roll[s] of Sacking|Roll[s] of Linen|Roll[s] of Fustian|Roll[s] of Scarlet|Roll[s] of Samite|"
             u"Roll[s] of Velvet|"
             u"Hare Skin[s]|Boar Skin[s]|Wolf Skin[s]|Otter Skin[s]|Sable Skin[s]|Wyrm Skin[s]|"
             u"Bottle Shard[s]|Window Shard[s]|Smoke Shard[s]|Garnet Shard[s]|Azure Shard[s]|Honey Shard[s]|"
             u"Bowl[s] of Lime|Bowl[s] of Sand|Bowl[s] of Soot|Bowl[s] of Ochre|Bowl[s] of Smalt|"
             u"Bowl[s] of Old Mortar|"
             u"Tin Bar[s]|Copper Bar[s]|Iron Bar[s]|Bell Metal Bar[s]|Silver Bar[s]",
             u"Tonfliese[n]|Schieferfliese[n]|Kreidefliese[n]|Kobaltfliese[n]|Jadefliese[n]|Goldfliese[n]|"
             u"Erlenscheit[e]|Eschenscheit[e]|Eichenscheit[e]|Eibenscheit[e]|Nussbaumscheit[e]|"
             u"Mooreichenscheit[e]|"
             u"Rolle[n] Sackleinen|Rolle[n] Leinen|Rolle[n] Barchent|Rolle[n] Scharlachtuch|Rolle[n] Samit|"
             u"Rolle[n] Samt|"
             u"Hasenfell[e]|Wildschweinfell[e]|Wolfsfell[e]|Otterfell[e]|Zobelfell[e]|Wurmleder|"
             u"Flaschenscherbe[n]|Fensterscherbe[n]|Rauchscherbe[n]|Granatscherbe[n]|Azurscherbe[n]|"
             u"Honigscherbe[n]|"
             u"Schale[n] Kalk|Schale[n] Sand|Schale[n] Ruß|Schale[n] Ocker|Schale[n] Smalte|"
             u"Schale[n] Altmörtel|"
             u"Zinnbarren|Kupferbarren|Eisenbarren|Glockenerzbarren|Silberbarren"});
    WordRun(catalog, CONST_TEXTS_ITEM_ARMS,
            {u"Plain Sword|Gate Sword|Yard Sword|Setting Hammer|Quarry Hammer|Yard Hammer|"
             u"Hedging Glaive|Drove Glaive|Yard Glaive|Paring Knives|Guild Knives|Yard Knives|"
             u"Clapper Flail|Tenor Flail|Yard Flail|Eel Javelin|Heron Javelin|Yard Javelin|"
             u"Withy Bow|Marsh Bow|Yard Bow|Measuring Rod|Glass Rod|Yard Rod|"
             u"Walking Staff|Storm Staff|Yard Staff|Plank Shield|Sunrise Shield|Yard Shield|"
             u"Horn Lantern|Watch Lantern|Yard Lantern",
             u"Schlichtes Schwert|Torschwert|Hofschwert|Pflasterhammer|Steinbruchhammer|Hofhammer|"
             u"Heckenglefe|Treiberglefe|Hofglefe|Schälmesser|Gildenmesser|Hofmesser|"
             u"Klöppelflegel|Tenorflegel|Hofflegel|Aalspeer|Reiherspeer|Hofspeer|"
             u"Weidenbogen|Sumpfbogen|Hofbogen|Messstab|Glasstab|Hofstab|"
             u"Wanderstock|Sturmstock|Hofstock|Bretterschild|Morgenschild|Hofschild|"
             u"Hornlaterne|Wachlaterne|Hoflaterne"});
    WordRun(
        catalog, CONST_TEXTS_ITEM_UPGRADE,
        {u"Sword Guard|Sword Grip|Hammer Cheek|Hammer Grip|Glaive Socket|Glaive Grip|Knife Bolster|Knife "
         u"Grip|"
         u"Flail Swivel|Flail Grip|Javelin Socket|Javelin Grip|Bow Nock|Bow Grip|Rod Ferrule|Rod Grip|"
         u"Staff Collar|Staff Grip|Shield Boss|Shield Strap|Lantern Cowl|Lantern Handle|Lining|Seal|Plaque",
         u"Parierstange|Schwertgriff|Hammerwange|Hammergriff|Glefentülle|Glefengriff|Messerkropf|Messergriff|"
         u"Flegelwirbel|Flegelgriff|Speertülle|Speergriff|Bogennocke|Bogengriff|Stabzwinge|Stabgriff|"
         u"Stockring|Stockgriff|Schildbuckel|Schildriemen|Laternenhaube|Laternenbügel|Futter|Siegel|"
         u"Plakette"});
    for (uint32_t profession = 1; profession < CHAR_PROFESSIONS; ++profession)
        for (const EOutfitGrade grade : {OUTFIT_STARTER, OUTFIT_GRAND})
            for (uint32_t piece = 0; piece < OUTFIT_PIECES; ++piece) {
                const Wording &its = OUTFITS[profession - 1].grades[grade],
                              &thing = OUTFITS[profession - 1].pieces[piece];
                catalog.AddText(ConstItemGetOutfitName(profession, grade, static_cast<EOutfitPiece>(piece)),
                                {StrPrintf(u"%s %s", its.english, thing.english),
                                 StrPrintf(u"%s %s", thing.german, its.german)});
            }
}
