#include <algorithm>

#include "Sandbox/Content/Wares/Wares.h"

static constexpr uint32_t NIGHT = 0x34489C, ROSE = 0xB0507A, WOOD = 0xC09C40, FROST = 0x3F88B4,
                          PARADE = 0x5C54B0, SEA = 0xC07850, LISTS = 0x9C4434, MASQUE = 0x48A080,
                          GOLD = 0xA88434, RETIRED = 0x68707C;

// clang-format off
static constexpr WareCostume COSTUMES[] = {
    {68, u"Lampblack Vestments", u"For the one who walks ahead and lights the way.", NIGHT, "Lampblack"},
    {69, u"Marigold Vestments", u"For the one who is seen from the far side of the lake.", NIGHT, "Limelight"},
    {70, u"Lantern Night Set", u"All that is worn on the longest walk in the dark.", NIGHT, {}, {68, 69}},
    {71, u"Bridegroom's Coat", u"Brushed twice, and the hat three times.", ROSE, "Groom"},
    {72, u"Bride's Gown", u"Eleven weavers worked on it, and all of them wept.", ROSE, "Bride"},
    {73, u"Wedding Finery Set", u"For the best day of the year.", ROSE, {}, {71, 72}},
    {74, u"Greenwood Leathers", u"The birds take you for a bush.", WOOD, "Greenwood"},
    {75, u"Russet Leathers", u"The birds take you for autumn.", WOOD, "Russet"},
    {76, u"Wildwood Set", u"For those who leave the road.", WOOD, {}, {74, 75}},
    {77, u"Hearthkeeper's Apron", u"Still warm from the last firing.", FROST, "Hearth"},
    {78, u"Hoarfrost Finery", u"Cut from glass, after the pattern on a January window.", FROST, "Hoarfrost"},
    {79, u"Midwinter Set", u"One for each side of the window.", FROST, {}, {77, 78}},
    {80, u"Crier's Stripes", u"Heard before it is seen, though not by much.", PARADE, "Crier"},
    {81, u"Carillon Dress", u"Every step is a tune.", PARADE, "Carillon"},
    {82, u"Marshal's Cape", u"Somebody has to know where the parade is going.", PARADE, "Marshal"},
    {83, u"Pageant Set", u"The whole head of the parade.", PARADE, {}, {80, 81, 82}},
    {84, u"Peacock Glass", u"Made for one summer's fair, and talked about ever since.", RETIRED, "Peacock"},
    {85, u"Ember Apron", u"Made for the night on which the great kiln was lit.", RETIRED, "Ember"},
    {86, u"Magpie Wraps", u"Nobody remembers having sold these.", RETIRED, "Magpie"},
    {90, u"Admiral's Scales", u"For the master of a fleet of three rowing boats.", SEA, "Admiral"},
    {91, u"Figurehead's Gown", u"Always the first over the line.", SEA, "Figurehead"},
    {92, u"Regatta Set", u"For a day on the water.", SEA, {}, {90, 91}},
    {93, u"Champion's Plate", u"Not a dent in it, so far.", LISTS, "Champion"},
    {94, u"Challenger's Plate", u"Red, so that nothing shows.", LISTS, "Challenger"},
    {95, u"Tourney Set", u"Both sides of the last round.", LISTS, {}, {93, 94}},
    {96, u"Crimson Domino", u"Nobody saw you come, and nobody will see you go.", MASQUE, "Domino"},
    {97, u"Conjuror's Robe", u"There is nothing up its sleeves. Look again.", MASQUE, "Conjuror"},
    {98, u"Masque Set", u"For a night without names.", MASQUE, {}, {96, 97}},
    {99, u"Wardrobe of the Long Nights", u"Six costumes, from the first lantern to the last dance.", GOLD, {}, {70, 79, 98}},
};
// clang-format on

const WareCostume* WareFindCostume(uint32_t index) {
    const WareCostume* const costume = std::ranges::find(COSTUMES, index, &WareCostume::index);
    return costume == std::end(COSTUMES) ? nullptr : costume;
}
