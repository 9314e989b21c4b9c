#include "Base/Rtl/Str.h"
#include "Sandbox/Content/Tables/Words.h"
#include "Vq/Const/ConstAttrib.h"

namespace {

constexpr struct {
    const char16_t *name, *abbrev, *description;
} PROFESSIONS[CHAR_PROFESSIONS] = {
    {u"None", u"–", u"Has learned no craft yet."},
    {u"Mason", u"Ma",
     u"Stands where the wall should be. Masons fight at arm's length with sword or hammer, and are hard to "
     u"shift."},
    {u"Drover", u"Dr",
     u"Knows every road and what the sky will do. Drovers sweep a glaive and turn the weather on their "
     u"foes."},
    {u"Glazier", u"Gl",
     u"Cuts light to size. Glaziers strike from afar with shards and lenses, and hide friends behind "
     u"mirrors."},
    {u"Lamplighter", u"La",
     u"Keeps the dark off. Lamplighters heal and shield their party, and lead the fallen back."},
    {u"Kilnwright", u"Ki",
     u"Carries the fire that bakes the world's tiles. Nobody burns more foes at once, or tires sooner."},
    {u"Weaver", u"We",
     u"Sees the threads in things. Weavers wear their foes thin and stitch their friends together."},
    {u"Fowler", u"Fo",
     u"Waits in the reeds. Fowlers shoot from a distance, and see to it that it stays one."},
    {u"Tidewarden", u"Ti",
     u"Minds the seams where the sea comes through. Salt water is for foes, and sweet water for friends."},
    {u"Cutler", u"Cu", u"Makes knives and tries them out. Cutlers dart in, cut three times, and are gone."},
    {u"Bellringer", u"Be",
     u"Is heard before being seen. Bellringers swing a flail and ring their whole party on."},
};

constexpr const char16_t* ATTRIBUTES[CHAR_ATTRIBS] = {u"Draught",
                                                      u"Ember",
                                                      u"Slag",
                                                      u"Glaze",
                                                      u"Kindling",
                                                      u"Vigil",
                                                      u"Wick",
                                                      u"Glare",
                                                      u"Knots",
                                                      u"Fraying",
                                                      u"Darning",
                                                      u"Needlework",
                                                      u"Loom",
                                                      u"Shards",
                                                      u"Mirrors",
                                                      u"Prisms",
                                                      u"Clarity",
                                                      u"Bedrock",
                                                      u"Swordplay",
                                                      u"Rampart",
                                                      u"Hammerfall",
                                                      u"Mortar",
                                                      u"Glaivework",
                                                      u"Long Road",
                                                      u"Weather Eye",
                                                      u"Hedge Lore",
                                                      u"Odd Jobs",
                                                      u"Hearsay",
                                                      u"Luck",
                                                      u"Fletching",
                                                      u"Snares",
                                                      u"Birdsong",
                                                      u"Brine",
                                                      u"Mist",
                                                      u"Springwater",
                                                      u"Patience",
                                                      u"Undertow",
                                                      u"Knifework",
                                                      u"Whetting",
                                                      u"Sleight",
                                                      u"Temper",
                                                      u"Flailwork",
                                                      u"Peals",
                                                      u"Knells",
                                                      u"Resonance",
                                                      u"any caster's attribute",
                                                      u"any Kilnwright's attribute",
                                                      u"any Lamplighter's attribute",
                                                      u"any Weaver's attribute",
                                                      u"any Glazier's attribute",
                                                      u"any Tidewarden's attribute"};

// Those before the mercenaries, and the two behind them.
constexpr struct {
    const char16_t *name, *epithet, *description;
} NAMED_HEROES[HEROES - 1 - HERO_MERCENARIES] = {
    {u"Orla Quoin", u"Cornerstone of Kilnford",
     u"She built the town's gate, and has not forgiven anyone who knocked on it."},
    {u"Bram Tussock", u"Last One Home", u"He has lost count of the roads, but never of the sheep."},
    {u"Isaude Came", u"Lady of the Rose Window", u"She sees through most things, and people."},
    {u"Pell Tallow", u"The Early Riser", u"He lights the lamps of Kilnford and knows who is out too late."},
    {u"Hesper Saggar", u"Twice Fired", u"Her eyebrows have grown back eleven times."},
    {u"Wystan Heddle", u"Of the Loose Ends", u"He pulls at a question until it comes apart."},
    {u"Merle Sedge", u"Who Waits", u"She once stood still so long that a heron apologised."},
    {u"Corran Neap", u"Keeper of the Seam", u"He writes down every tide, in case one goes missing."},
    {u"Tamsin Tang", u"The Keen", u"She never has fewer than nine knives, nor uses more than two."},
    {u"Odo Sally", u"Loudest in the Downs", u"He has not heard a whisper since he was twelve."},
    {u"Gudrun Ashlar", u"Square and True", u"Walls that she leans on stand straighter."},
    {u"Fenn Hurdle", u"Friend of Dogs", u"He smells rain a day ahead, and supper two."},
    {u"Lucan Cullet", u"Collector of Shards", u"Nothing that he has broken has gone to waste."},
    {u"Annick Snuff", u"Night Nurse", u"She speaks softly and is always obeyed."},
    {u"Jory Grog", u"The Stoker", u"He thinks that most problems are not yet hot enough."},
    {u"Sabeth Selvage", u"At the Edge of Things", u"She mends what others have given up on."},
    {u"Rook Decoy", u"Mimic of the Marsh", u"Half the birds that you hear are him."},
    {u"Ysolt Sluice", u"Mistress of the Locks", u"Water does as she says, if not at once."},
    {u"Dickon Bolster", u"The Peddler", u"He sharpens scissors, and sometimes returns them."},
    {u"Marget Treble", u"First to Ring", u"She saw the first crack open, and woke the whole valley."},
    {u"Aldous Corbel", u"Bearer of Loads", u"He held up a roof for a night and has mentioned it since."},
    {u"Nessa Byre", u"From Over the Pass", u"She came for one market day, nine years ago."},
    {u"Emeric Quarrel", u"The Exact", u"He measures three times and then argues."},
    {u"Linnet Taper", u"Small Light", u"She is afraid of the dark, and goes first anyway."},
    {u"Bertil Bisque", u"Tilemaker", u"A hand's breadth of the world is his own work."},
    {u"Oriel Tabby", u"The Patternkeeper", u"She suspects that the whole land makes a picture."},
    {u"Hob Springe", u"Poacher Emeritus", u"The gamekeeper sends him a pie each winter."},
    {u"The Grouter", u"Who Fills the Gaps", u"Nobody has seen its face, only mended roads."},
    {u"Old Tessel", u"First Layer", u"He says that he remembers the land being put down."},
};

void WordProfessions(CCatalog& catalog) {
    for (uint32_t profession = 0; profession < CHAR_PROFESSIONS; ++profession) {
        catalog.AddText(ConstCharGetProfessionName(profession), PROFESSIONS[profession].name);
        catalog.AddText(ConstCharGetProfessionAbbrev(profession), PROFESSIONS[profession].abbrev);
        catalog.AddText(ConstCharGetProfessionDescription(profession), PROFESSIONS[profession].description);
    }
    for (uint32_t attribute = 0; attribute < CHAR_ATTRIBS; ++attribute) {
        const char16_t* name = ATTRIBUTES[attribute];
        catalog.AddText(ConstAttribGetName(attribute), name);
        std::u16string description = StrPrintf(u"Each rank strengthens the skills of %s.", name);
        if (ConstAttribIsPrimary(attribute))
            description += u" Only who learned the craft first can raise it.";
        catalog.AddText(ConstAttribGetDescription(attribute), std::move(description));
    }
}

void WordHeroes(CCatalog& catalog) {
    const auto* named = NAMED_HEROES;
    for (uint32_t hero = HERO_UNUSED + 1; hero < HEROES; ++hero) {
        const HeroClientData row = ConstHeroGetClientData(hero);
        const uint32_t slot = hero - ConstCharGetMercenaryHero(0);
        const bool isMercenary = slot < HERO_MERCENARIES;
        catalog.AddText(row.name, isMercenary ? StrPrintf(u"Journeyman %u", slot + 1) : named->name);
        catalog.AddText(row.epithet, isMercenary ? u"For Hire" : named->epithet);
        catalog.AddText(row.description, isMercenary ? u"One of your own characters, taken on for the day."
                                                     : named->description);
        named += !isMercenary;
    }
}

}  // namespace

void WordCharacters(CCatalog& catalog) {
    WordProfessions(catalog);
    WordHeroes(catalog);
    WordRun(catalog, CONST_TEXTS_CONDITION,
            u"Gash|Soot in the Eyes|Scald|Limp|Ringing Ears|Chill|Fever|Numb Hands|Loose Straps");
    WordRun(catalog, CONST_TEXTS_DAMAGE,
            u"Cutting|Crushing|Stabbing|Heat|Frost|Glass|Brine|Glare|Din|Grit|Rot|Thread|Steam|Glare");
    WordRun(catalog, CONST_TEXTS_DAMAGE_IN_SENTENCE,
            u"cutting|crushing|stabbing|heat|frost|glass|brine|glare|din|grit|rot|thread|steam|glare");
    WordRun(catalog, CONST_TEXTS_FACTION, u"The Setters|The Prisers|The Proving Yard|The Guildhall");
    WordRun(
        catalog, CONST_TEXTS_KIND,
        u"people|beasts|birds|crawlers|weeds|rubble|cracklings|mire folk|effigies|shades|wyrms|sea things");
    WordRun(catalog, CONST_TEXTS_KIND_SLAYING,
            u"Feuding|Culling|Fowling|Stamping|Weeding|Quarrying|Grouting|Draining|Toppling|Waking|Worming|"
            u"Beaching");
    WordRun(catalog, CONST_TEXTS_MEDAL, u"Apprentice's Mark|Journeyman's Mark|Master's Mark");
    WordRun(
        catalog, CONST_TEXTS_TITLE,
        u"Proven|Wayfarer|Surveyor|Crack Mender|Good Neighbour|Friend of the Setters|Friend of the Prisers|"
        u"Early Riser|Night Owl|Tile Collector|Bell Hearer|Lamp Tender|Road Keeper|Bridge Toller|Well Wisher|"
        u"Beast Tamer|Bird Watcher|Weed Puller|Rubble Clearer|Mire Wader|Shade Waker|Wyrm "
        u"Charmer|Beachcomber|"
        u"Market Regular|Hard Bargainer|Open Hand|Errand Runner|Letter Carrier|Story Keeper|Riddle Solver|"
        u"Yard Regular|Yard Favourite|Standard Bearer|Last One Standing|Good Loser|Sealed Hand|Tourney Goer|"
        u"Guild Founder|Hall Keeper|Teacher|Weather Wise|Fair Goer|Pie Judge|Dancer|Dyer|Tinkerer|Scavenger|"
        u"Master of All Crafts");
}
