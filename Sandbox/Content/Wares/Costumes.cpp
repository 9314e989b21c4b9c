#include <algorithm>

#include "Sandbox/Content/Wares/Wares.h"

static constexpr uint32_t NIGHT = 0x34489C, ROSE = 0xB0507A, WOOD = 0xC09C40, FROST = 0x3F88B4,
                          PARADE = 0x5C54B0, SEA = 0xC07850, LISTS = 0x9C4434, MASQUE = 0x48A080,
                          GOLD = 0xA88434, RETIRED = 0x68707C;

// clang-format off
static constexpr WareCostume COSTUMES[] = {
    {68, {u"Lampblack Vestments", u"Rußschwarzes Ornat"}, {u"For the one who walks ahead and lights the way.", u"Für den, der vorangeht und den Weg ausleuchtet."}, NIGHT, "Lampblack"},
    {69, {u"Marigold Vestments", u"Ringelblumenornat"}, {u"For the one who is seen from the far side of the lake.", u"Für den, den man noch vom anderen Seeufer sieht."}, NIGHT, "Limelight"},
    {70, {u"Lantern Night Set", u"Paket zur Laternennacht"}, {u"All that is worn on the longest walk in the dark.", u"Alles, was man auf dem längsten Gang durchs Dunkel trägt."}, NIGHT, {}, {68, 69}},
    {71, {u"Bridegroom's Coat", u"Rock des Bräutigams"}, {u"Brushed twice, and the hat three times.", u"Zweimal gebürstet, und der Hut dreimal."}, ROSE, "Groom"},
    {72, {u"Bride's Gown", u"Kleid der Braut"}, {u"Eleven weavers worked on it, and all of them wept.", u"Elf Weber haben daran gearbeitet, und alle haben geweint."}, ROSE, "Bride"},
    {73, {u"Wedding Finery Set", u"Paket zur Hochzeit"}, {u"For the best day of the year.", u"Für den schönsten Tag des Jahres."}, ROSE, {}, {71, 72}},
    {74, {u"Greenwood Leathers", u"Waldgrünes Leder"}, {u"The birds take you for a bush.", u"Die Vögel halten dich für einen Busch."}, WOOD, "Greenwood"},
    {75, {u"Russet Leathers", u"Rostrotes Leder"}, {u"The birds take you for autumn.", u"Die Vögel halten dich für den Herbst."}, WOOD, "Russet"},
    {76, {u"Wildwood Set", u"Paket für den Wildwald"}, {u"For those who leave the road.", u"Für alle, die vom Weg abkommen."}, WOOD, {}, {74, 75}},
    {77, {u"Hearthkeeper's Apron", u"Schürze der Herdhüter"}, {u"Still warm from the last firing.", u"Noch warm vom letzten Brand."}, FROST, "Hearth"},
    {78, {u"Hoarfrost Finery", u"Raureifstaat"}, {u"Cut from glass, after the pattern on a January window.", u"Aus Glas geschnitten, nach dem Muster auf einem Januarfenster."}, FROST, "Hoarfrost"},
    {79, {u"Midwinter Set", u"Paket zur Mittwinternacht"}, {u"One for each side of the window.", u"Eins für jede Seite des Fensters."}, FROST, {}, {77, 78}},
    {80, {u"Crier's Stripes", u"Streifen des Ausrufers"}, {u"Heard before it is seen, though not by much.", u"Eher zu hören als zu sehen, wenn auch nur knapp."}, PARADE, "Crier"},
    {81, {u"Carillon Dress", u"Glockenspielkleid"}, {u"Every step is a tune.", u"Jeder Schritt ist ein Ton."}, PARADE, "Carillon"},
    {82, {u"Marshal's Cape", u"Umhang des Zugmarschalls"}, {u"Somebody has to know where the parade is going.", u"Irgendwer muss wissen, wohin der Umzug geht."}, PARADE, "Marshal"},
    {83, {u"Pageant Set", u"Paket zum Festzug"}, {u"The whole head of the parade.", u"Die ganze Spitze des Umzugs."}, PARADE, {}, {80, 81, 82}},
    {84, {u"Peacock Glass", u"Pfauenglas"}, {u"Made for one summer's fair, and talked about ever since.", u"Für den Jahrmarkt eines Sommers gemacht und seither in aller Munde."}, RETIRED, "Peacock"},
    {85, {u"Ember Apron", u"Glutschürze"}, {u"Made for the night on which the great kiln was lit.", u"Für die Nacht gemacht, in der der große Ofen angezündet wurde."}, RETIRED, "Ember"},
    {86, {u"Magpie Wraps", u"Elsterntücher"}, {u"Nobody remembers having sold these.", u"Niemand weiß mehr, wer sie verkauft hat."}, RETIRED, "Magpie"},
    {90, {u"Admiral's Scales", u"Schuppen des Admirals"}, {u"For the master of a fleet of three rowing boats.", u"Für den Herrn einer Flotte von drei Ruderbooten."}, SEA, "Admiral"},
    {91, {u"Figurehead's Gown", u"Gewand der Galionsfigur"}, {u"Always the first over the line.", u"Immer als Erste über der Linie."}, SEA, "Figurehead"},
    {92, {u"Regatta Set", u"Paket zur Regatta"}, {u"For a day on the water.", u"Für einen Tag auf dem Wasser."}, SEA, {}, {90, 91}},
    {93, {u"Champion's Plate", u"Panzer des Titelhalters"}, {u"Not a dent in it, so far.", u"Keine Delle darin, bisher."}, LISTS, "Champion"},
    {94, {u"Challenger's Plate", u"Panzer des Herausforderers"}, {u"Red, so that nothing shows.", u"Rot, damit man nichts sieht."}, LISTS, "Challenger"},
    {95, {u"Tourney Set", u"Paket zum Turnier"}, {u"Both sides of the last round.", u"Beide Seiten der letzten Runde."}, LISTS, {}, {93, 94}},
    {96, {u"Crimson Domino", u"Karmesinroter Domino"}, {u"Nobody saw you come, and nobody will see you go.", u"Niemand hat dich kommen sehen, und niemand wird dich gehen sehen."}, MASQUE, "Domino"},
    {97, {u"Conjuror's Robe", u"Robe des Zauberkünstlers"}, {u"There is nothing up its sleeves. Look again.", u"In den Ärmeln ist nichts. Sieh noch einmal hin."}, MASQUE, "Conjuror"},
    {98, {u"Masque Set", u"Paket zum Maskenball"}, {u"For a night without names.", u"Für eine Nacht ohne Namen."}, MASQUE, {}, {96, 97}},
    {99, {u"Wardrobe of the Long Nights", u"Garderobe der langen Nächte"}, {u"Six costumes, from the first lantern to the last dance.", u"Sechs Kostüme, von der ersten Laterne bis zum letzten Tanz."}, GOLD, {}, {70, 79, 98}},
};
// clang-format on

const WareCostume* WareFindCostume(uint32_t index) {
    const WareCostume* const costume = std::ranges::find(COSTUMES, index, &WareCostume::index);
    return costume == std::end(COSTUMES) ? nullptr : costume;
}
