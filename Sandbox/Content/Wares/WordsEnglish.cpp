#include "Sandbox/Content/Wares/Words.h"

namespace {

#define MORTAR                                                                                       \
    u"<li>The Failing Mortar: Kilnford, the Tessel Downs and the Broken Rotunda, and the first six " \
    u"crafts.</li>"
#define SEAM                                                                                      \
    u"<li>The Salt Seam: the drowned arches of the lagoon, and the crafts of the Fowler and the " \
    u"Tidewarden.</li>"
#define BORDER                                                                                       \
    u"<li>The Far Border: the last harbour of the laid world, and the crafts of the Cutler and the " \
    u"Bellringer.</li>"
#define UNDERLAY u"<li>The Underlay: the sequel to every chapter, in the dark beneath the tiles.</li>"
#define GILDING u"<li>The Gilding: seven gilded keepsakes for your account.</li>"
#define FOR_ALL u"<brx>It opens to every character of your account."
#define NEEDS_CHAPTER u"<brx>You need a chapter, in your account or in your cart."
#define RETIRED u"This keepsake is no longer made. Those who have it keep it."
#define PATTERN_BOOK                                                                                     \
    u"Unlocks %num3% skills for your heroes, and for characters that are made for matches:<brx>"         \
    u"<li>%num4% skills that all chapters share.</li><li>%num5% skills of this chapter alone.</li><brx>" \
    u"Characters that travel the world still learn their skills on the road."
#define SKILL_PACK(needs)                                                                                    \
    u"Unlocks %num3% skills for your heroes, and for characters that are made for matches. Characters that " \
    u"travel the world still learn their skills on the road.<brx>You "                                       \
    u"need " needs u", or the Proving Pass in the same order."
#define MERCENARIES                                                                                      \
    u"Enrol one of your characters in a slot, and your other characters can take him or her along as a " \
    u"hero, "                                                                                            \
    u"with the same face, name and armour. An account has eight slots at most."
#define MERCENARIES_LINK u" <a=2>How mercenaries work</a>" NEEDS_CHAPTER

// clang-format off
constexpr WareEntry ENTRIES[] = {
    {0, u"The Failing Mortar", u"The first chapter",
     u"The land was laid tile by tile, and now the joints are opening. Take up a craft in Kilnford, and find out who has been prising up the floor of the world.<brx>"
     u"<li>Kilnford, the Tessel Downs and the Broken Rotunda.</li><li>Six crafts, from the Mason to the Weaver.</li><li>Matches in the Proving Yard.</li>" FOR_ALL},
    {6, u"The Failing Mortar, Match Edition", u"The first chapter, for those who come to fight",
     u"Make a character for matches and walk straight into the Proving Yard. The road will be there when you want it.<brx>" MORTAR FOR_ALL},
    {7, u"The Salt Seam", u"The second chapter",
     u"The sea has found a way in between two tiles, and a whole coast is going under with great dignity. Wade out to its arches before the tide does.<brx>"
     u"<li>The lagoon and its drowned towns.</li><li>Two more crafts: the Fowler and the Tidewarden.</li><li>It can be played without any other chapter.</li>" FOR_ALL},
    {13, u"The Salt Seam, Match Edition", u"The second chapter, for those who come to fight",
     u"Bring bow and tide to the Proving Yard. The lagoon will be there when you want it.<brx>" SEAM FOR_ALL},
    {14, u"The Far Border", u"The third chapter",
     u"Every mosaic has an edge. In the last harbour the bells ring all night, so that nobody sails over it.<brx>"
     u"<li>The harbour at the end of the laid world.</li><li>Two more crafts: the Cutler and the Bellringer.</li><li>It can be played without any other chapter.</li>" FOR_ALL},
    {15, u"The Far Border, Match Edition", u"The third chapter, for those who come to fight",
     u"Bring knives and bells to the Proving Yard. The harbour will be there when you want it.<brx>" BORDER FOR_ALL},
    {16, u"A Glimpse of the Underlay", u"One lantern's worth of the sequel",
     u"Lift one tile and look beneath. This admits your account to the preview of the Underlay. It is not the sequel itself, and needs no chapter."},
    {17, u"The Underlay", u"The sequel to every chapter",
     u"Something was here before the first tile was set, and it has begun to turn over in its sleep. Take a lantern.<brx>"
     u"<li>The dark beneath the tiles, and the clay giants who keep it.</li><li>New skills for all ten crafts.</li>" NEEDS_CHAPTER},
    {18, u"The Newcomer's Box", u"The first chapter and the sequel, to begin with",
     u"All that a new account needs for a long winter.<brx>" MORTAR UNDERLAY FOR_ALL},
    {19, u"Character Slot", u"Room for one more",
     u"Adds a free card to your characters, for as long as your account lasts. Try another craft without parting from anybody.<brx>You can buy up to 26." NEEDS_CHAPTER},
    {20, u"Founder's Hammer", u"For those who were there when the mortar was wet.", RETIRED},
    {21, u"Founder's Sword", u"For those who stood the first watch.", RETIRED},
    {22, u"Founder's Shield", u"For those who held the first gate.", RETIRED},
    {23, u"Founder's Lantern", u"For those who stayed up for the opening.", RETIRED},
    {24, u"Founder's Jug", u"From the first firing of the great kiln.", RETIRED},
    {25, u"Founder's Satchel", u"It carried the first tiles.", RETIRED},
    {26, u"Founder's Purse", u"Struck before anybody had settled what they were worth.", RETIRED},
    {27, u"Pattern Book of the Failing Mortar", u"The common skills, and those of the first chapter", PATTERN_BOOK},
    {28, u"Pattern Book of the Salt Seam", u"The common skills, and those of the second chapter", PATTERN_BOOK},
    {29, u"Pattern Book of the Far Border", u"The common skills, and those of the third chapter", PATTERN_BOOK},
    {30, u"Founder's Madder", u"The red of the first banners.", RETIRED},
    {31, u"The Failing Mortar, Gilded", u"The first chapter, with its keepsakes",
     u"The story from its beginning, with gold leaf on it.<brx>" MORTAR GILDING FOR_ALL},
    {37, u"The Gilding", u"Gold leaf for your first chapter",
     u"Turns the Failing Mortar that you own into the gilded one.<brx>" GILDING u"<brx>You need the Failing Mortar in your account."},
    {43, u"The Failing Mortar, Guild Edition", u"The gilded first chapter, under the guilds' seal",
     u"As the guilds hand it to their new masters.<brx>" MORTAR GILDING FOR_ALL},
    {49, u"Skills of the Common Crafts", u"What every apprentice is taught", SKILL_PACK(u"a chapter")},
    {50, u"Skills of the Failing Mortar", u"What is learned in Kilnford and on the Downs", SKILL_PACK(u"the Failing Mortar")},
    {51, u"Skills of the Salt Seam", u"What is learned between two tides", SKILL_PACK(u"the Salt Seam")},
    {52, u"Skills of the Far Border", u"What is learned at the edge", SKILL_PACK(u"the Far Border")},
    {53, u"Skills of the Underlay", u"What is learned in the dark", SKILL_PACK(u"the Underlay")},
    {54, u"The Proving Pass", u"Into the matches, without a chapter",
     u"Admits your account to the Proving Yard. With the pass in your cart you can add any pack of skills and the Armourer's Patterns, whichever chapters you own.<brx>An account that has the skills of all chapters has no need of it."},
    {55, u"The Armourer's Patterns", u"Every fitting, grip and lining",
     u"Unlocks the upgrades of weapons and armour for characters that are made for matches.<brx>You need a chapter, or the Proving Pass in the same order."},
    {56, u"Tales from the Kiln", u"Missions that are told while the tiles cool",
     u"The kilnwrights have all night, and they remember everything. Play their stories as the people to whom they happened." NEEDS_CHAPTER},
    {57, u"The Drover's Whistles", u"One for every beast",
     u"Unlocks all beasts as companions for your heroes, and for characters that are made for matches.<brx>You need a chapter in your account. Buy it in an order without chapters."},
    {58, u"A Visit to the Barber", u"New hair, and a new outlook",
     u"Changes the hair, face and colours of one character, once. Name, craft and belongings stay as they are.<brx><li><a=2>What the barber can do</a></li><li><a=3>Where to find him</a></li>" NEEDS_CHAPTER},
    {59, u"A Whole New Face", u"Not even your guild will know you",
     u"Changes all of one character's looks, once, and whether it is a man or a woman. Name, craft and belongings stay as they are.<brx><li><a=2>What can be changed</a></li><li><a=3>Where to have it done</a></li>" NEEDS_CHAPTER},
    {60, u"A New Name", u"Signed, sealed and entered in the rolls",
     u"Renames one character, once. Choose the character where you choose whom to play, and press Rename.<brx><li><a=2>How renaming works</a></li><li><a=3>Which names are allowed</a></li>" NEEDS_CHAPTER},
    {61, u"Storage Pane", u"For all that may come in useful",
     u"Adds a pane to the storage that all your characters share. You can buy up to four. <a=2>How storage works</a>" NEEDS_CHAPTER},
    {62, u"Five Visits to the Barber", u"For those who can't decide",
     u"Changes the hair, face and colours of a character five times, or of five characters once.<brx><li><a=2>What the barber can do</a></li><li><a=3>How visits are counted</a></li>" NEEDS_CHAPTER},
    {63, u"The Three Chapters", u"From Kilnford to the edge of the world",
     u"All lands and all ten crafts.<brx>" MORTAR SEAM BORDER u"<brx>For accounts that have one chapter at most."},
    {64, u"The Failing Mortar and the Underlay", u"The first chapter and the sequel",
     u"Find out who is prising up the floor, and then what is under it.<brx>" MORTAR UNDERLAY FOR_ALL},
    {65, u"The Salt Seam and the Underlay", u"The second chapter and the sequel",
     u"Follow the water down.<brx>" SEAM UNDERLAY FOR_ALL},
    {66, u"The Far Border and the Underlay", u"The third chapter and the sequel",
     u"Go to the edge, and look over it.<brx>" BORDER UNDERLAY FOR_ALL},
    {67, u"The Whole Mosaic", u"All three chapters and the sequel",
     u"Not a tile is missing.<brx>" MORTAR SEAM BORDER UNDERLAY u"<brx>For accounts that have one chapter at most."},
    {87, u"Mercenary Slot", u"Good company, at last", MERCENARIES MERCENARIES_LINK},
    {88, u"Three Mercenary Slots", u"A party of your own making", MERCENARIES MERCENARIES_LINK},
    {89, u"Eight Mercenary Slots", u"The whole family", MERCENARIES u" These are for an account that has none yet." MERCENARIES_LINK},
};
// clang-format on

}  // namespace

constinit const WareLanguage WARE_ENGLISH = {
    .wording = &Wording::english,
    .entries = ENTRIES,
    .ofSet = u"This set holds:",
    .ofCostume =
        u"A costume is worn over any armour, by any of your characters. It takes dye, and changes "
        u"nothing but your looks. <a=2>How costumes work</a>",
    .ofRetiredCostume = u"<brx>This one is no longer made.",
    .needsChapter = NEEDS_CHAPTER,
    .terms = u"Terms of sale",
};
