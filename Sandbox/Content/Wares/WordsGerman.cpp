#include "Sandbox/Content/Wares/Words.h"

namespace {

#define MORTAR                                                                                               \
    u"<li>Der bröckelnde Mörtel: Kilnford, die Tesselhügel und die zerbrochene Rotunde, dazu die ersten " \
    u"sechs Berufe.</li>"
#define SEAM                                                                                                 \
    u"<li>Die Salznaht: die versunkenen Bögen der Lagune, dazu die Berufe des Voglers und des Deichgrafen." \
    u"</li>"
#define BORDER                                                                                             \
    u"<li>Der ferne Rand: der letzte Hafen der gelegten Welt, dazu die Berufe des Messerschmieds und des " \
    u"Glöckners.</li>"
#define UNDERLAY u"<li>Der Untergrund: die Fortsetzung zu jedem Kapitel, im Dunkel unter den Fliesen.</li>"
#define GILDING u"<li>Die Vergoldung: sieben vergoldete Andenken für dein Konto.</li>"
#define FOR_ALL u"<brx>Steht jedem Charakter deines Kontos offen."
#define NEEDS_CHAPTER u"<brx>Du brauchst ein Kapitel, im Konto oder im Warenkorb."
#define RETIRED u"Dieses Andenken wird nicht mehr hergestellt. Wer es hat, behält es."
#define PATTERN_BOOK                                                                                       \
    u"Schaltet %num3% Fertigkeiten frei, für deine Helden und für Charaktere, die nur für Wettkämpfe " \
    u"gemacht sind:<brx><li>%num4% Fertigkeiten, die alle Kapitel teilen.</li><li>%num5% Fertigkeiten, "   \
    u"die es nur in diesem Kapitel gibt.</li><brx>Charaktere, die die Welt bereisen, lernen ihre "         \
    u"Fertigkeiten weiterhin unterwegs."
#define SKILL_PACK(needs)                                                                                  \
    u"Schaltet %num3% Fertigkeiten frei, für deine Helden und für Charaktere, die nur für Wettkämpfe " \
    u"gemacht sind. Charaktere, die die Welt bereisen, lernen ihre Fertigkeiten weiterhin unterwegs.<brx>" \
    u"Du brauchst " needs u" oder den Hofpass in derselben Bestellung."
#define MERCENARIES                                                                                        \
    u"Trag einen deiner Charaktere in einen Platz ein, und deine anderen Charaktere können ihn als Held " \
    u"mitnehmen, mit demselben Gesicht, Namen und derselben Rüstung. Ein Konto hat höchstens acht Plätze."
#define MERCENARIES_LINK u" <a=2>So geht es mit den Söldnern</a>" NEEDS_CHAPTER

// clang-format off
constexpr WareEntry ENTRIES[] = {
    {0, u"Der bröckelnde Mörtel", u"Das erste Kapitel",
     u"Das Land wurde Fliese um Fliese gelegt, und nun gehen die Fugen auf. Ergreife in Kilnford einen Beruf und finde heraus, wer den Boden der Welt herausgehebelt hat.<brx>"
     u"<li>Kilnford, die Tesselhügel und die zerbrochene Rotunde.</li><li>Sechs Berufe, vom Maurer bis zum Weber.</li><li>Wettkämpfe im Übungshof.</li>" FOR_ALL},
    {6, u"Der bröckelnde Mörtel für Wettkämpfe", u"Das erste Kapitel, für alle, die kämpfen wollen",
     u"Mach dir einen Charakter für Wettkämpfe und geh geradewegs in den Übungshof. Die Straße ist noch da, wenn du sie willst.<brx>" MORTAR FOR_ALL},
    {7, u"Die Salznaht", u"Das zweite Kapitel",
     u"Das Meer hat einen Weg zwischen zwei Fliesen hindurch gefunden, und eine ganze Küste geht mit großer Würde unter. Wate hinaus zu ihren Bögen, ehe die Flut es tut.<brx>"
     u"<li>Die Lagune und ihre versunkenen Städte.</li><li>Zwei weitere Berufe: Vogler und Deichgraf.</li><li>Spielbar ohne ein anderes Kapitel.</li>" FOR_ALL},
    {13, u"Die Salznaht für Wettkämpfe", u"Das zweite Kapitel, für alle, die kämpfen wollen",
     u"Bring Bogen und Flut in den Übungshof. Die Lagune ist noch da, wenn du sie willst.<brx>" SEAM FOR_ALL},
    {14, u"Der ferne Rand", u"Das dritte Kapitel",
     u"Jedes Mosaik hat einen Rand. Im letzten Hafen läuten die ganze Nacht die Glocken, damit niemand darüber hinaus segelt.<brx>"
     u"<li>Der Hafen am Ende der gelegten Welt.</li><li>Zwei weitere Berufe: Messerschmied und Glöckner.</li><li>Spielbar ohne ein anderes Kapitel.</li>" FOR_ALL},
    {15, u"Der ferne Rand für Wettkämpfe", u"Das dritte Kapitel, für alle, die kämpfen wollen",
     u"Bring Messer und Glocken in den Übungshof. Der Hafen ist noch da, wenn du ihn willst.<brx>" BORDER FOR_ALL},
    {16, u"Ein Blick in den Untergrund", u"Eine Laterne voll von der Fortsetzung",
     u"Heb eine Fliese an und sieh darunter. Damit darf dein Konto in die Vorschau auf den Untergrund. Es ist nicht die Fortsetzung selbst und braucht kein Kapitel."},
    {17, u"Der Untergrund", u"Die Fortsetzung zu jedem Kapitel",
     u"Hier war etwas, ehe die erste Fliese lag, und es beginnt sich im Schlaf umzudrehen. Nimm eine Laterne mit.<brx>"
     u"<li>Das Dunkel unter den Fliesen und die Tonriesen, die es hüten.</li><li>Neue Fertigkeiten für alle zehn Berufe.</li>" NEEDS_CHAPTER},
    {18, u"Die Kiste für Neulinge", u"Das erste Kapitel und die Fortsetzung, für den Anfang",
     u"Alles, was ein neues Konto für einen langen Winter braucht.<brx>" MORTAR UNDERLAY FOR_ALL},
    {19, u"Charakterplatz", u"Platz für noch einen",
     u"Gibt deinen Charakteren eine freie Karte dazu, solange dein Konto besteht. Probiere einen anderen Beruf aus, ohne dich von jemandem zu trennen.<brx>Du kannst bis zu 26 kaufen." NEEDS_CHAPTER},
    {20, u"Gründerhammer", u"Für alle, die da waren, als der Mörtel noch nass war.", RETIRED},
    {21, u"Gründerschwert", u"Für alle, die die erste Wache hielten.", RETIRED},
    {22, u"Gründerschild", u"Für alle, die das erste Tor hielten.", RETIRED},
    {23, u"Gründerlaterne", u"Für alle, die zur Eröffnung aufblieben.", RETIRED},
    {24, u"Gründerkrug", u"Aus dem ersten Brand des großen Ofens.", RETIRED},
    {25, u"Gründerranzen", u"Er trug die ersten Fliesen.", RETIRED},
    {26, u"Gründerbörse", u"Geprägt, ehe jemand festgelegt hatte, was die Münzen wert sind.", RETIRED},
    {27, u"Musterbuch des bröckelnden Mörtels", u"Die gemeinsamen Fertigkeiten und die des ersten Kapitels", PATTERN_BOOK},
    {28, u"Musterbuch der Salznaht", u"Die gemeinsamen Fertigkeiten und die des zweiten Kapitels", PATTERN_BOOK},
    {29, u"Musterbuch des fernen Rands", u"Die gemeinsamen Fertigkeiten und die des dritten Kapitels", PATTERN_BOOK},
    {30, u"Gründerkrapp", u"Das Rot der ersten Banner.", RETIRED},
    {31, u"Der bröckelnde Mörtel, vergoldet", u"Das erste Kapitel mit seinen Andenken",
     u"Die Geschichte von Anfang an, mit Blattgold darauf.<brx>" MORTAR GILDING FOR_ALL},
    {37, u"Die Vergoldung", u"Blattgold für dein erstes Kapitel",
     u"Macht aus dem bröckelnden Mörtel, den du hast, den vergoldeten.<brx>" GILDING u"<brx>Du brauchst den bröckelnden Mörtel in deinem Konto."},
    {43, u"Der bröckelnde Mörtel, Gildenausgabe", u"Das vergoldete erste Kapitel unter dem Siegel der Gilden",
     u"So, wie die Gilden es ihren neuen Meistern überreichen.<brx>" MORTAR GILDING FOR_ALL},
    {49, u"Fertigkeiten aller Berufe", u"Was jeder Lehrling lernt", SKILL_PACK(u"ein Kapitel")},
    {50, u"Fertigkeiten des bröckelnden Mörtels", u"Was man in Kilnford und auf den Hügeln lernt", SKILL_PACK(u"den bröckelnden Mörtel")},
    {51, u"Fertigkeiten der Salznaht", u"Was man zwischen zwei Fluten lernt", SKILL_PACK(u"die Salznaht")},
    {52, u"Fertigkeiten des fernen Rands", u"Was man am Rand lernt", SKILL_PACK(u"den fernen Rand")},
    {53, u"Fertigkeiten des Untergrunds", u"Was man im Dunkeln lernt", SKILL_PACK(u"den Untergrund")},
    {54, u"Der Hofpass", u"Ohne Kapitel zu den Wettkämpfen",
     u"Lässt dein Konto in den Übungshof. Mit dem Pass im Warenkorb kannst du jedes Fertigkeitenpaket und die Muster des Rüstmeisters dazulegen, gleich, welche Kapitel du hast.<brx>Ein Konto, das die Fertigkeiten aller Kapitel hat, braucht ihn nicht."},
    {55, u"Die Muster des Rüstmeisters", u"Jeder Beschlag, jeder Griff und jedes Futter",
     u"Schaltet die Verbesserungen von Waffen und Rüstungen frei, für Charaktere, die nur für Wettkämpfe gemacht sind.<brx>Du brauchst ein Kapitel oder den Hofpass in derselben Bestellung."},
    {56, u"Geschichten vom Ofen", u"Missionen, die man sich erzählt, bis die Fliesen kalt sind",
     u"Die Ofenmeister haben die ganze Nacht Zeit, und sie wissen noch alles. Spiele ihre Geschichten als die Leute, denen sie passiert sind." NEEDS_CHAPTER},
    {57, u"Die Pfeifen des Viehtreibers", u"Eine für jedes Tier",
     u"Schaltet alle Tiere als Gefährten frei, für deine Helden und für Charaktere, die nur für Wettkämpfe gemacht sind.<brx>Du brauchst ein Kapitel in deinem Konto. Kaufe sie in einer Bestellung ohne Kapitel."},
    {58, u"Ein Besuch beim Barbier", u"Neue Frisur, neuer Blick aufs Leben",
     u"Ändert einmal Frisur, Gesicht und Farben eines Charakters. Name, Beruf und Besitz bleiben, wie sie sind.<brx><li><a=2>Was der Barbier kann</a></li><li><a=3>Wo er zu finden ist</a></li>" NEEDS_CHAPTER},
    {59, u"Ein ganz neues Gesicht", u"Nicht einmal deine Gilde erkennt dich wieder",
     u"Ändert einmal das ganze Aussehen eines Charakters, auch, ob er ein Mann oder eine Frau ist. Name, Beruf und Besitz bleiben, wie sie sind.<brx><li><a=2>Was sich ändern lässt</a></li><li><a=3>Wo man es machen lässt</a></li>" NEEDS_CHAPTER},
    {60, u"Ein neuer Name", u"Unterschrieben, gesiegelt und eingetragen",
     u"Benennt einmal einen Charakter um. Wähle ihn dort, wo du aussuchst, wen du spielst, und drücke „Umbenennen“.<brx><li><a=2>So geht das Umbenennen</a></li><li><a=3>Welche Namen erlaubt sind</a></li>" NEEDS_CHAPTER},
    {61, u"Lagerfach", u"Für alles, was man noch brauchen kann",
     u"Gibt dem Lager, das alle deine Charaktere teilen, ein Fach dazu. Du kannst bis zu vier kaufen. <a=2>So funktioniert das Lager</a>" NEEDS_CHAPTER},
    {62, u"Fünf Besuche beim Barbier", u"Für alle, die sich nicht entscheiden können",
     u"Ändert fünfmal Frisur, Gesicht und Farben eines Charakters, oder einmal die von fünf Charakteren.<brx><li><a=2>Was der Barbier kann</a></li><li><a=3>Wie Besuche gezählt werden</a></li>" NEEDS_CHAPTER},
    {63, u"Die drei Kapitel", u"Von Kilnford bis an den Rand der Welt",
     u"Alle Länder und alle zehn Berufe.<brx>" MORTAR SEAM BORDER u"<brx>Für Konten, die höchstens ein Kapitel haben."},
    {64, u"Der bröckelnde Mörtel und der Untergrund", u"Das erste Kapitel und die Fortsetzung",
     u"Finde heraus, wer den Boden heraushebelt, und dann, was darunter ist.<brx>" MORTAR UNDERLAY FOR_ALL},
    {65, u"Die Salznaht und der Untergrund", u"Das zweite Kapitel und die Fortsetzung",
     u"Folge dem Wasser hinab.<brx>" SEAM UNDERLAY FOR_ALL},
    {66, u"Der ferne Rand und der Untergrund", u"Das dritte Kapitel und die Fortsetzung",
     u"Geh bis an den Rand und sieh hinüber.<brx>" BORDER UNDERLAY FOR_ALL},
    {67, u"Das ganze Mosaik", u"Alle drei Kapitel und die Fortsetzung",
     u"Nicht eine Fliese fehlt.<brx>" MORTAR SEAM BORDER UNDERLAY u"<brx>Für Konten, die höchstens ein Kapitel haben."},
    {87, u"Söldnerplatz", u"Endlich gute Gesellschaft", MERCENARIES MERCENARIES_LINK},
    {88, u"Drei Söldnerplätze", u"Eine Gruppe nach deinem Geschmack", MERCENARIES MERCENARIES_LINK},
    {89, u"Acht Söldnerplätze", u"Die ganze Familie", MERCENARIES u" Diese hier sind für ein Konto, das noch keine hat." MERCENARIES_LINK},
};
// clang-format on

}  // namespace

constinit const WareLanguage WARE_GERMAN = {
    .wording = &Wording::german,
    .entries = ENTRIES,
    .ofSet = u"In diesem Paket sind:",
    .ofCostume =
        u"Jeder deiner Charaktere kann ein Kostüm über jeder Rüstung tragen. Es lässt sich färben und "
        u"ändert nichts als dein Aussehen. <a=2>So funktionieren Kostüme</a>",
    .ofRetiredCostume = u"<brx>Dieses hier wird nicht mehr hergestellt.",
    .needsChapter = NEEDS_CHAPTER,
    .terms = u"Kaufbedingungen",
};
