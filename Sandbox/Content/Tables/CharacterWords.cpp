#include "Base/Rtl/Str.h"
#include "Sandbox/Content/Tables/Words.h"
#include "Vq/Const/ConstAttrib.h"

namespace {

constexpr struct {
    Wording name, abbrev;
} PROFESSIONS[CHAR_PROFESSIONS] = {
    {{u"None", u"Keiner"}, {u"–", u"–"}},
    {{u"Mason", u"Maurer[f:\"Maurerin\"]"}, {u"Ma", u"Ma"}},
    {{u"Drover", u"Viehtreiber[f:\"Viehtreiberin\"]"}, {u"Dr", u"Vi"}},
    {{u"Glazier", u"Glaser[f:\"Glaserin\"]"}, {u"Gl", u"Gl"}},
    {{u"Lamplighter", u"Lampenwärter[f:\"Lampenwärterin\"]"}, {u"La", u"La"}},
    {{u"Kilnwright", u"Ofenmeister[f:\"Ofenmeisterin\"]"}, {u"Ki", u"Of"}},
    {{u"Weaver", u"Weber[f:\"Weberin\"]"}, {u"We", u"We"}},
    {{u"Fowler", u"Vogler[f:\"Voglerin\"]"}, {u"Fo", u"Vo"}},
    {{u"Tidewarden", u"Deichgraf[f:\"Deichgräfin\"]"}, {u"Ti", u"De"}},
    {{u"Cutler", u"Messerschmied[f:\"Messerschmiedin\"]"}, {u"Cu", u"Me"}},
    {{u"Bellringer", u"Glöckner[f:\"Glöcknerin\"]"}, {u"Be", u"Gö"}},
};

// Describes entries that stand for any attribute of a kind. Only items use them.
constexpr Wording OF_SEVERAL = {u"Helps the skills that grow with it.",
                                u"Hilft den Fertigkeiten, die damit wachsen."};
// All German names are feminine or plural, so that "of" in item names always needs the same ending.
constexpr struct {
    Wording name, description;
} ATTRIBUTES[CHAR_ATTRIBS] = {
    {{u"Draught", u"[f]Zugluft"},
     {u"Gives you back energy, and makes you faster.", u"Gibt dir Energie zurück und macht dich schneller."}},
    {{u"Ember", u"[f]Glut"},
     {u"Burns one foe or many, and goes on burning.",
      u"Verbrennt einen Gegner oder viele, und es brennt weiter."}},
    {{u"Slag", u"[f]Schlacke"},
     {u"Pelts foes with hot clinker, and slows them.",
      u"Bewirft Gegner mit heißen Klinkern und bremst sie."}},
    {{u"Glaze", u"[f]Glasur"},
     {u"Hardens your armour, heals, and keeps blows off your friends.",
      u"Härtet deine Rüstung, heilt und hält Schläge von deinen Freunden ab."}},
    {{u"Kindling", u"[p]Kienspäne"},
     {u"Heals your friends, at once or bit by bit.", u"Heilt deine Freunde, sofort oder nach und nach."}},
    {{u"Vigil", u"[f]Wacht"},
     {u"Guards your friends against blows, and calls the fallen back.",
      u"Schützt deine Freunde vor Schlägen und holt Gefallene zurück."}},
    {{u"Wick", u"[f]Dochtpflege"},
     {u"Keeps your own light burning: it gives you back energy.",
      u"Hält dein eigenes Licht am Brennen: Du bekommst Energie zurück."}},
    {{u"Glare", u"[f]Blendung"},
     {u"Dazzles and burns foes, and spurs your party on.",
      u"Blendet und verbrennt Gegner und spornt deine Gruppe an."}},
    {{u"Knots", u"[p]Knoten"},
     {u"Trips foes up, and hurts several of them at once.",
      u"Bringt Gegner ins Stolpern und verletzt mehrere auf einmal."}},
    {{u"Fraying", u"[p]Fransen"},
     {u"Wears foes thin: they lose health each second.",
      u"Zermürbt Gegner: Sie verlieren jede Sekunde Gesundheit."}},
    {{u"Darning", u"[f]Flickkunst"},
     {u"Mends wounds, and puts the fallen back on their feet.",
      u"Flickt Wunden und stellt Gefallene wieder auf die Beine."}},
    {{u"Needlework", u"[f]Nadelarbeit"},
     {u"Stabs foes from afar, and makes you faster.",
      u"Sticht Gegner aus der Ferne und macht dich schneller."}},
    {{u"Loom", u"[f]Webkunst"},
     {u"Covers your friends against blows, and gives you back energy.",
      u"Deckt deine Freunde gegen Schläge und gibt dir Energie zurück."}},
    {{u"Shards", u"[p]Scherben"},
     {u"Throws glass at one foe or many, and leaves splinters in them.",
      u"Wirft Glas auf einen Gegner oder viele und lässt Splitter in ihnen."}},
    {{u"Mirrors", u"[p]Spiegel"},
     {u"Turns blows aside, from you and from your friends.",
      u"Lenkt Schläge ab, von dir und von deinen Freunden."}},
    {{u"Prisms", u"[p]Prismen"},
     {u"Gathers light, which burns and dazzles foes, and heals friends.",
      u"Bündelt Licht, das Gegner verbrennt und blendet und Freunde heilt."}},
    {{u"Clarity", u"[f]Klarheit"},
     {u"Clears your head: it gives you back energy.",
      u"Macht dir den Kopf frei: Du bekommst Energie zurück."}},
    {{u"Bedrock", u"[f]Standfestigkeit"},
     {u"Makes you harder to hurt, and quicker to get away.",
      u"Macht dich schwerer verwundbar und schneller auf der Flucht."}},
    {{u"Swordplay", u"[f]Schwertkunst"},
     {u"For those who fight with a sword: harder cuts, and wounds that bleed.",
      u"Für alle, die mit dem Schwert kämpfen: härtere Hiebe und Wunden, die bluten."}},
    {{u"Rampart", u"[f]Brustwehr"},
     {u"Shields your friends, hardens your armour, and has your party hit harder.",
      u"Schirmt deine Freunde ab, härtet deine Rüstung und lässt deine Gruppe härter zuschlagen."}},
    {{u"Hammerfall", u"[p]Hammerschläge"},
     {u"For those who fight with a hammer: the hardest blows of all.",
      u"Für alle, die mit dem Hammer kämpfen: die härtesten Schläge von allen."}},
    {{u"Mortar", u"[f]Mörtelkunde"},
     {u"Fills your friends' wounds, and sticks foes to the ground.",
      u"Füllt die Wunden deiner Freunde und lässt Gegner am Boden kleben."}},
    {{u"Glaivework", u"[f]Glefenkunst"},
     {u"For those who fight with a glaive: wide cuts, and wounds that bleed.",
      u"Für alle, die mit der Glefe kämpfen: weite Hiebe und Wunden, die bluten."}},
    {{u"Long Road", u"[f]Wegkunde"},
     {u"Keeps you fast and rested, and has your party hit harder.",
      u"Hält dich schnell und ausgeruht und lässt deine Gruppe härter zuschlagen."}},
    {{u"Weather Eye", u"[f]Wetternase"},
     {u"Turns the weather on all foes around, and keeps it off you.",
      u"Hetzt allen Gegnern ringsum das Wetter auf den Hals und hält es von dir ab."}},
    {{u"Hedge Lore", u"[f]Heckenkunde"},
     {u"Herbs heal your friends bit by bit, and nettles hurt foes as slowly.",
      u"Kräuter heilen deine Freunde nach und nach, und Nesseln verletzen Gegner ebenso langsam."}},
    {{u"Odd Jobs", u"[p]Handlangerdienste"},
     {u"No skill has any use for it yet.", u"Noch kann keine Fertigkeit etwas damit anfangen."}},
    {{u"Hearsay", u"[p]Gerüchte"},
     {u"They say that it will help some skill, one day.",
      u"Es heißt, eines Tages helfe es einer Fertigkeit."}},
    {{u"Luck", u"[f]Fügung"}, {u"Whoever has it needs no skill.", u"Wer sie hat, braucht keine Fertigkeit."}},
    {{u"Fletching", u"[f]Pfeilkunst"},
     {u"For those who fight with a bow: harder shots, and wounds that bleed.",
      u"Für alle, die mit dem Bogen kämpfen: härtere Schüsse und Wunden, die bluten."}},
    {{u"Snares", u"[p]Schlingen"},
     {u"Traps that slow foes down and hurt them.", u"Fallen, die Gegner bremsen und verletzen."}},
    {{u"Birdsong", u"[p]Vogelstimmen"},
     {u"Heals your friends bit by bit, and has your party hit harder.",
      u"Heilt deine Freunde nach und nach und lässt deine Gruppe härter zuschlagen."}},
    {{u"Brine", u"[f]Salzlake"},
     {u"Drenches one foe or many, and burns in their wounds.",
      u"Durchnässt einen Gegner oder viele und brennt in ihren Wunden."}},
    {{u"Mist", u"[p]Nebelschwaden"},
     {u"Slows all foes around, and hides your friends from blows.",
      u"Bremst alle Gegner ringsum und verbirgt deine Freunde vor Schlägen."}},
    {{u"Springwater", u"[f]Quellkraft"},
     {u"Heals your friends, and revives the fallen.", u"Heilt deine Freunde und belebt Gefallene wieder."}},
    {{u"Patience", u"[f]Geduld"},
     {u"Makes you harder to hurt, and gives you back energy.",
      u"Macht dich schwerer verwundbar und gibt dir Energie zurück."}},
    {{u"Undertow", u"[f]Unterströmung"},
     {u"Drags at the feet of foes, and gives you back energy.",
      u"Zieht Gegnern an den Füßen und gibt dir Energie zurück."}},
    {{u"Knifework", u"[f]Messerkunst"},
     {u"For those who fight with knives: quick cuts, and wounds that bleed.",
      u"Für alle, die mit Messern kämpfen: schnelle Schnitte und Wunden, die bluten."}},
    {{u"Whetting", u"[f]Schärfe"},
     {u"Sharpens the whole party's blades, and throws sparks at foes.",
      u"Schärft die Klingen der ganzen Gruppe und wirft Funken auf Gegner."}},
    {{u"Sleight", u"[f]Fingerfertigkeit"},
     {u"Makes you faster, and your foes slower.", u"Macht dich schneller und deine Gegner langsamer."}},
    {{u"Temper", u"[f]Härte"},
     {u"Heals you, and hardens your armour.", u"Heilt dich und härtet deine Rüstung."}},
    {{u"Flailwork", u"[f]Flegelkunst"},
     {u"For those who fight with a flail: heavy blows, and wounds that bleed.",
      u"Für alle, die mit dem Flegel kämpfen: schwere Schläge und Wunden, die bluten."}},
    {{u"Peals", u"[p]Festglocken"},
     {u"Has your party hit harder, heals it, and wakes the fallen.",
      u"Lässt deine Gruppe härter zuschlagen, heilt sie und weckt Gefallene."}},
    {{u"Knells", u"[p]Totenglocken"},
     {u"Deafens foes: it slows them, and hurts several at once.",
      u"Betäubt Gegner: Es bremst sie und verletzt mehrere auf einmal."}},
    {{u"Resonance", u"[f]Resonanz"},
     {u"Gives you back energy, and makes you harder to hurt.",
      u"Gibt dir Energie zurück und macht dich schwerer verwundbar."}},
    {{u"any caster's attribute", u"[p]Attribute von Kunstfertigen"}, OF_SEVERAL},
    {{u"any Kilnwright's attribute", u"[p]Attribute von Ofenmeistern"}, OF_SEVERAL},
    {{u"any Lamplighter's attribute", u"[p]Attribute von Lampenwärtern"}, OF_SEVERAL},
    {{u"any Weaver's attribute", u"[p]Attribute von Webern"}, OF_SEVERAL},
    {{u"any Glazier's attribute", u"[p]Attribute von Glasern"}, OF_SEVERAL},
    {{u"any Tidewarden's attribute", u"[p]Attribute von Deichgrafen"}, OF_SEVERAL},
};

// The heroes before the mercenaries, and the two after them.
constexpr struct {
    Wording name, epithet, description;
} NAMED_HEROES[HEROES - 1 - HERO_MERCENARIES] = {
    {{u"Orla"},
     {u"Cornerstone of Kilnford", u"Eckstein von Kilnford"},
     {u"She built the town's gate, and has not forgiven anyone who knocked on it.",
      u"Sie hat das Stadttor gebaut und noch niemandem verziehen, der daran geklopft hat."}},
    {{u"Bram"},
     {u"Last One Home", u"Zuletzt daheim"},
     {u"He has lost count of the roads, but never of the sheep.",
      u"Bei den Straßen hat er sich verzählt, bei den Schafen nie."}},
    {{u"Isaude"},
     {u"Lady of the Rose Window", u"Herrin der Fensterrose"},
     {u"She sees through most things, and people.",
      u"Sie durchschaut die meisten Dinge, und Menschen auch."}},
    {{u"Pell"},
     {u"The Early Riser", u"Der Frühaufsteher"},
     {u"He lights the lamps of Kilnford and knows who is out too late.",
      u"Er zündet die Lampen von Kilnford an und weiß, wer zu spät noch draußen ist."}},
    {{u"Ilse"},
     {u"Twice Fired", u"Zweimal gebrannt"},
     {u"Her eyebrows have grown back eleven times.", u"Ihre Augenbrauen sind elfmal nachgewachsen."}},
    {{u"Wynn"},
     {u"Of the Loose Ends", u"Herr der losen Enden"},
     {u"He pulls at a question until it comes apart.", u"Er zupft an einer Frage, bis sie sich auftrennt."}},
    {{u"Merle"},
     {u"Who Waits", u"Die Wartende"},
     {u"She once stood still so long that a heron apologised.",
      u"Einmal stand sie so lange still, dass ein Reiher sich entschuldigte."}},
    {{u"Corran"},
     {u"Keeper of the Seam", u"Hüter der Naht"},
     {u"He writes down every tide, in case one goes missing.",
      u"Er schreibt jede Flut auf, falls einmal eine fehlt."}},
    {{u"Tamsin"},
     {u"The Keen", u"Die Scharfe"},
     {u"She never has fewer than nine knives, nor uses more than two.",
      u"Sie hat nie weniger als neun Messer und braucht nie mehr als zwei."}},
    {{u"Odo"},
     {u"Loudest in the Downs", u"Der Lauteste der Hügel"},
     {u"He has not heard a whisper since he was twelve.",
      u"Seit er zwölf ist, hat er kein Flüstern mehr gehört."}},
    {{u"Gudrun"},
     {u"Square and True", u"Lot- und winkelrecht"},
     {u"Walls that she leans on stand straighter.",
      u"Mauern, an die sie sich lehnt, stehen danach gerader."}},
    {{u"Fenn"},
     {u"Friend of Dogs", u"Freund der Hunde"},
     {u"He smells rain a day ahead, and supper two.",
      u"Den Regen riecht er einen Tag im Voraus, das Abendessen zwei."}},
    {{u"Lucan"},
     {u"Collector of Shards", u"Sammler von Scherben"},
     {u"Nothing that he has broken has gone to waste.", u"Nichts, was er zerbrochen hat, ist je verkommen."}},
    {{u"Annick"},
     {u"Night Nurse", u"Nachtschwester"},
     {u"She speaks softly and is always obeyed.", u"Sie spricht leise, und alle gehorchen."}},
    {{u"Jory"},
     {u"The Stoker", u"Der Heizer"},
     {u"He thinks that most problems are not yet hot enough.",
      u"Er findet, die meisten Probleme sind noch nicht heiß genug."}},
    {{u"Sabeth"},
     {u"At the Edge of Things", u"Am Rand der Dinge"},
     {u"She mends what others have given up on.", u"Sie flickt, was andere aufgegeben haben."}},
    {{u"Rook"},
     {u"Mimic of the Marsh", u"Stimme des Sumpfes"},
     {u"Half the birds that you hear are him.", u"Jeder zweite Vogel, den du hörst, ist er."}},
    {{u"Ysolt"},
     {u"Mistress of the Locks", u"Herrin der Schleusen"},
     {u"Water does as she says, if not at once.", u"Das Wasser tut, was sie sagt, wenn auch nicht gleich."}},
    {{u"Dickon"},
     {u"The Peddler", u"Der Hausierer"},
     {u"He sharpens scissors, and sometimes returns them.",
      u"Er schleift Scheren und gibt sie manchmal zurück."}},
    {{u"Marget"},
     {u"First to Ring", u"Die Erste am Seil"},
     {u"She saw the first crack open, and woke the whole valley.",
      u"Sie sah den ersten Riss aufgehen und weckte das ganze Tal."}},
    {{u"Aldous"},
     {u"Bearer of Loads", u"Träger der Lasten"},
     {u"He held up a roof for a night and has mentioned it since.",
      u"Er hat eine Nacht lang ein Dach gehalten und erwähnt es seitdem."}},
    {{u"Nessa"},
     {u"From Over the Pass", u"Von jenseits des Passes"},
     {u"She came for one market day, nine years ago.", u"Sie kam für einen Markttag, vor neun Jahren."}},
    {{u"Emeric"},
     {u"The Exact", u"Der Genaue"},
     {u"He measures three times and then argues.", u"Er misst dreimal nach, und dann streitet er."}},
    {{u"Linnet"},
     {u"Small Light", u"Kleines Licht"},
     {u"She is afraid of the dark, and goes first anyway.",
      u"Sie fürchtet sich im Dunkeln und geht trotzdem voran."}},
    {{u"Bertil"},
     {u"Tilemaker", u"Fliesenmacher"},
     {u"A hand's breadth of the world is his own work.", u"Eine Handbreit der Welt ist sein eigenes Werk."}},
    {{u"Oriel"},
     {u"The Patternkeeper", u"Hüterin der Muster"},
     {u"She suspects that the whole land makes a picture.",
      u"Sie hat den Verdacht, dass das ganze Land ein Bild ergibt."}},
    {{u"Hob"},
     {u"Poacher Emeritus", u"Wilderer im Ruhestand"},
     {u"The gamekeeper sends him a pie each winter.",
      u"Jeden Winter schickt ihm der Wildhüter eine Pastete."}},
    {{u"The Grouter", u"Der Verfuger"},
     {u"Who Fills the Gaps", u"Der die Lücken füllt"},
     {u"Nobody has seen its face, only mended roads.",
      u"Niemand hat sein Gesicht gesehen, nur geflickte Straßen."}},
    {{u"Old Tessel", u"Der alte Tessel"},
     {u"First Layer", u"Erste Lage"},
     {u"He says that he remembers the land being put down.",
      u"Er sagt, er weiß noch, wie das Land gelegt wurde."}},
};

void WordProfessions(CCatalog& catalog) {
    for (uint32_t profession = 0; profession < CHAR_PROFESSIONS; ++profession) {
        catalog.AddText(ConstCharGetProfessionName(profession), PROFESSIONS[profession].name);
        catalog.AddText(ConstCharGetProfessionAbbrev(profession), PROFESSIONS[profession].abbrev);
        catalog.AddText(ConstCharGetProfessionDescription(profession), PROFESSIONS[profession].name);
    }
    for (uint32_t attribute = 0; attribute < CHAR_ATTRIBS; ++attribute) {
        const auto& [name, description] = ATTRIBUTES[attribute];
        catalog.AddText(ConstAttribGetName(attribute), name);
        std::u16string english(description.english), german(description.german);
        if (ConstAttribIsPrimary(attribute)) {
            const Wording& profession = PROFESSIONS[ConstAttribGetProfession(attribute)].name;
            const std::u16string_view germanName = profession.german;  // other forms follow in brackets
            english +=
                StrPrintf(u" It can be raised only with %s as the first profession.", profession.english);
            german += StrPrintf(u" Steigern lässt es sich nur mit %s als erstem Beruf.",
                                germanName.substr(0, germanName.find(u'[')));
        }
        catalog.AddText(ConstAttribGetDescription(attribute), {english, german});
    }
}

void WordHeroes(CCatalog& catalog) {
    const auto* named = NAMED_HEROES;
    for (uint32_t hero = HERO_UNUSED + 1; hero < HEROES; ++hero) {
        const HeroClientData row = ConstHeroGetClientData(hero);
        const uint32_t slot = hero - ConstCharGetMercenaryHero(0);
        if (slot < HERO_MERCENARIES) {
            catalog.AddText(row.name,
                            {StrPrintf(u"Journeyman %u", slot + 1), StrPrintf(u"Söldner %u", slot + 1)});
            catalog.AddText(row.epithet, {u"For Hire", u"Zu mieten"});
            catalog.AddText(row.description, {u"One of your own characters, taken on for the day.",
                                              u"Einer deiner eigenen Charaktere, für den Tag angeheuert."});
            continue;
        }
        catalog.AddText(row.name, named->name);
        catalog.AddText(row.epithet, named->epithet);
        catalog.AddText(row.description, named->description);
        ++named;
    }
}

}  // namespace

void WordCharacters(CCatalog& catalog) {
    WordProfessions(catalog);
    WordHeroes(catalog);
    WordRun(
        catalog, CONST_TEXTS_CONDITION,
        {u"Gash|Soot in the Eyes|Scald|Limp|Ringing Ears|Chill|Fever|Numb Hands|Loose Straps",
         u"Schnittwunde|Rußblindheit|Verbrühung|Hinken|Ohrensausen|Unterkühlung|Fieber|Taubheit|Riemenriss"});
    // Prefixes for the names of things that cause the damage.
    WordRun(
        catalog, CONST_TEXTS_DAMAGE,
        {u"Cutting|Crushing|Stabbing|Searing|Frosty|Glassy|Briny|Glaring|Booming|Gritty|Rotting|Threaded|"
         u"Steaming|Glaring",
         u"Schnitt|Wucht|Stich|Hitze|Frost|Glas|Salzlake|Blendung|Lärm|Staub|Fäulnis|Faden|Dampf|Blendung"});
    WordRun(
        catalog, CONST_TEXTS_DAMAGE_IN_SENTENCE,
        {u"cutting|crushing|stabbing|heat|frost|glass|brine|glare|din|grit|rot|thread|steam|glare",
         u"Schnitt|Wucht|Stich|Hitze|Frost|Glas|Salzlake|Blendung|Lärm|Staub|Fäulnis|Faden|Dampf|Blendung"});
    WordRun(catalog, CONST_TEXTS_FACTION,
            {u"The Setters|The Prisers|The Proving Yard|The Guildhall",
             u"Die Leger|Die Heber|Der Übungshof|Die Gildenhalle"});
    WordRun(
        catalog, CONST_TEXTS_KIND,
        {u"people|beasts|birds|crawlers|weeds|rubble|cracklings|mire folk|effigies|shades|wyrms|sea things",
         u"Menschen|Tiere|Vögel|Krabbler|Unkraut|Schutt|Risslinge|Sumpfvolk|Bildnisse|Schatten|Lindwürmer|"
         u"Meerwesen"});
    WordRun(catalog, CONST_TEXTS_KIND_SLAYING,
            {u"Feuding|Culling|Fowling|Stamping|Weeding|Quarrying|Grouting|Draining|Toppling|Waking|Worming|"
             u"Beaching",
             u"[f]Fehde|[f]Jagd|[f]Vogelbeize|[p]Stiefeltritte|[f]Jäthacke|[f]Spitzhacke|[f]Verfugung|"
             u"[f]Trockenlegung|[f]Bilderstürmerei|[f]Erweckung|[f]Wurmkur|[f]Strandung"});
    WordRun(catalog, CONST_TEXTS_MEDAL,
            {u"Apprentice's Mark|Journeyman's Mark|Master's Mark",
             u"Lehrlingszeichen|Gesellenzeichen|Meisterzeichen"});
    WordRun(
        catalog, CONST_TEXTS_TITLE,
        {u"Proven|Wayfarer|Surveyor|Crack Mender|Good Neighbour|Friend of the Setters|Friend of the Prisers|"
         u"Early Riser|Night Owl|Tile Collector|Bell Hearer|Lamp Tender|Road Keeper|Bridge Toller|Well "
         u"Wisher|"
         u"Beast Tamer|Bird Watcher|Weed Puller|Rubble Clearer|Mire Wader|Shade Waker|Wyrm Charmer|"
         u"Beachcomber|"
         u"Market Regular|Hard Bargainer|Open Hand|Errand Runner|Letter Carrier|Story Keeper|Riddle Solver|"
         u"Yard Regular|Yard Favourite|Standard Bearer|Last One Standing|Good Loser|Sealed Hand|Tourney Goer|"
         u"Guild Founder|Hall Keeper|Teacher|Weather Wise|Fair Goer|Pie Judge|Dancer|Dyer|Tinkerer|Scavenger|"
         u"Master of All Crafts",
         u"Bewährt|Wanderlust|Überblick|Geflickte Risse|Gute Nachbarschaft|In der Gunst der Leger|"
         u"In der Gunst der Heber|"
         u"Früh auf den Beinen|Nachteule|Fliesensammlung|Gutes Gehör|Lampenpflege|Wegewacht|Brückenzoll|"
         u"Wunschbrunnen|"
         u"Gezähmte Wildnis|Vogelkunde|Unkraut vergeht|Freie Bahn|Nasse Füße|Geweckte Schatten|"
         u"Wurmbeschwörung|Strandgut|"
         u"Stammkundschaft|Harte Verhandlung|Offene Hand|Flinke Füße|Post für alle|Geschichtenschatz|"
         u"Gelöste Rätsel|"
         u"Stammgast im Hof|Liebling des Hofs|Hohe Standarte|Noch auf den Beinen|Mit Anstand verloren|"
         u"Versiegelte Hand|Turnierluft|"
         u"Gildengründung|Hausrecht|Lehrbefugnis|Wetterfest|Jahrmarktsbummel|Kuchenurteil|Tanzbein|"
         u"Farbe bekannt|Tüftelei|Fundgrube|"
         u"In allen Berufen zu Hause"});
}
