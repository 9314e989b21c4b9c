#include "Sandbox/Content/Tables/Words.h"
#include "Vq/Const/ConstSkillPlan.h"

namespace {

constexpr std::u16string_view ORIGINALS[CHAR_PROFESSIONS - 1][SKILL_ORIGINALS] = {
    {u"Chisel Cut", u"Keystone Blow", u"Scoring Line", u"Spall", u"Set Like Stone", u"Repoint", u"Buttress",
     u"Heave Together", u"Wet Lime", u"Down the Scaffold", u"Bring Down the Arch", u"Curtain Wall"},
    {u"Goad", u"Gathering Fog", u"Swathe", u"Briar Hook", u"Yarrow Poultice", u"Nettle Switch", u"Shortcut",
     u"Oilskin", u"Rest by the Wayside", u"Hup and On", u"Stampede", u"Hail on the Pass"},
    {u"Splinter", u"Burst Pane", u"Ground Glass", u"Burning Lens", u"Dazzle", u"Rose Window",
     u"Silvered Back", u"Hall of Panes", u"Clear Sight", u"Glint", u"Shatter the Sky", u"Noon in a Point"},
    {u"Warm Glow", u"Banked Coals", u"Hearthlight", u"Night Watch", u"Storm Lantern", u"Light the Way Back",
     u"Flare in the Eyes", u"Hot Oil", u"Trim the Wick", u"Beacon Fire", u"First Light",
     u"Lamp That Never Fails"},
    {u"Cinder", u"Open the Kiln", u"Slow Firing", u"Clinker", u"Slip Underfoot", u"Potsherd Rain",
     u"Salt Glaze", u"Fill the Cracks", u"Work the Bellows", u"Updraught", u"White Heat", u"Twice Fired"},
    {u"Pinprick", u"Loose End", u"Moth in the Cloth", u"Slipknot", u"Tangle", u"Neat Stitches", u"Patchwork",
     u"Close Weave", u"Wind the Bobbin", u"Flying Shuttle", u"Unravel", u"Whole Cloth"},
    {u"Goose Feather", u"Lead the Bird", u"Forked Head", u"Birdlime", u"Wire Noose", u"Drop Net",
     u"Dawn Chorus", u"Alarm Call", u"Reed Hide", u"Long Wait", u"One Arrow Left", u"Murmuration"},
    {u"Spindrift", u"Breaker", u"Salt in the Wound", u"Sea Fret", u"Veil of Spray", u"Cupped Hands",
     u"Steady Trickle", u"Ebb", u"Slack Water", u"Washed Ashore", u"Spring Tide", u"Drowned Meadow"},
    {u"Test the Edge", u"Pare", u"Carve", u"Strop", u"Sparks from the Wheel", u"Burr", u"Up the Sleeve",
     u"Cut the Laces", u"Quench", u"Spring Steel", u"Full Set of Knives", u"Hair Splitter"},
    {u"Clapper", u"Full Circle", u"Cracked Bronze", u"Call to Work", u"Wedding Peal", u"Wake the Sleeper",
     u"Curfew", u"Ninth Stroke", u"Lingering Hum", u"Under the Bell", u"Every Bell in Town",
     u"The Great Tenor"},
};

constexpr std::u16string_view MANNERS[SKILL_MANNERS] = {
    u"",       u"Quick",    u"Heavy",  u"Thrifty", u"Patient",   u"Restless", u"Lavish",
    u"Humble", u"Reckless", u"Steady", u"Sudden",  u"Masterful", u"Peerless", u"Fabled"};

constexpr struct {
    const char16_t *full, *concise;
} DEEDS[SKILL_DESCRIPTIONS] = {
    {u"It does nothing.", u"No effect."},
    {u"If this attack lands, it does %str1% more damage.", u"+%str1% damage."},
    {u"If this attack lands, it does %str1% more damage and leaves a gash for %str2% seconds.",
     u"+%str1% damage. Gash (%str2% s)."},
    {u"The foe takes %str1% damage.", u"%str1% damage."},
    {u"The foe and all foes close by take %str1% damage.", u"%str1% damage, also close by."},
    {u"For %str2% seconds the foe loses %str1% health each second.", u"−%str1% health a second (%str2% s)."},
    {u"For %str2% seconds the foe moves %str1% per cent slower.", u"%str1% per cent slower (%str2% s)."},
    {u"An ally regains %str1% health.", u"+%str1% health."},
    {u"For %str2% seconds an ally regains %str1% health each second.",
     u"+%str1% health a second (%str2% s)."},
    {u"For %str2% seconds each blow does %str1% less damage to an ally.",
     u"−%str1% damage from each blow (%str2% s)."},
    {u"For %str2% seconds you have %str1% more armour.", u"+%str1% armour (%str2% s)."},
    {u"For %str2% seconds you move %str1% per cent faster.", u"%str1% per cent faster (%str2% s)."},
    {u"For %str2% seconds the attacks of all your party who hear you do %str1% more damage.",
     u"Party: +%str1% damage (%str2% s)."},
    {u"You regain %str1% energy.", u"+%str1% energy."},
    {u"For %str2% seconds the weather turns, and all foes around move %str1% per cent slower.",
     u"Foes around: %str1% per cent slower (%str2% s)."},
    {u"A fallen member of your party rises with %str1% per cent of their health.",
     u"Revives with %str1% per cent health."},
    {u"It passes with time.", u"Passes with time."},
    {u"For as long as you keep this up, an ally regains %str1% health each second.",
     u"+%str1% health a second, while kept up."},
    {u"For %str2% seconds a foe who already bears a burden loses %str1% health each second.",
     u"−%str1% health a second (%str2% s). The foe must bear a burden."},
};

constexpr std::pair<uint32_t, const char16_t*> COMMONS[] = {
    {SKILL_EMPTY, u"No Skill"},
    {SKILL_REVIVE, u"Helping Hand"},
    {SKILL_HUNTERS_CRY, u"Hunter's Cry"},
    {SKILL_TENDED_FLAME, u"Tended Flame"},
    {SKILL_BORROWED_FIRE, u"Borrowed Fire"},
    {SKILL_GIFT, u"Give of Yourself"},
    {SKILL_LAST_STRAW, u"Last Straw"},
    {SKILL_GIFT_SWORN, u"Give of Yourself, Sworn"},
};

}  // namespace

void WordSkills(CCatalog& catalog) {
    for (uint32_t deed = 0; deed < std::size(DEEDS); ++deed) {
        catalog.AddText(CONST_TEXTS_DEED[deed], DEEDS[deed].full);
        catalog.AddText(CONST_TEXTS_DEED_CONCISE[deed], DEEDS[deed].concise);
    }
    for (const auto& [skill, name] : COMMONS) catalog.AddText(ConstSkillGetData(skill).name, name);
    for (uint32_t skill = 0; skill < SKILLS; ++skill) {
        const std::optional<SkillRecipe> recipe = ConstSkillGetRecipe(skill);
        if (!recipe) continue;
        std::u16string name(ORIGINALS[recipe->profession - 1][recipe->original]);
        if (recipe->manner) name.append(u", ").append(MANNERS[recipe->manner]);
        catalog.AddText(ConstSkillGetData(skill).name, std::move(name));
    }
}
