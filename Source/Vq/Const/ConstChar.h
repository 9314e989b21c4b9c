// Tables about characters: professions, titles, heroes, and the names of conditions, types of damage and
// kinds of creatures. Like all of the game's tables they are constant: any thread may call. An index outside
// a table is the caller's mistake.
#pragma once

#include <string_view>

#include "Engine/Text/CodedString.h"
#include "Vq/Const/ConstAppearance.h"

enum ECharProfession : uint8_t {
    CHAR_PROFESSION_NONE,
    CHAR_PROFESSION_MASON,
    CHAR_PROFESSION_DROVER,
    CHAR_PROFESSION_GLAZIER,
    CHAR_PROFESSION_LAMPLIGHTER,
    CHAR_PROFESSION_KILNWRIGHT,
    CHAR_PROFESSION_WEAVER,
    CHAR_PROFESSION_FOWLER,
    CHAR_PROFESSION_TIDEWARDEN,
    CHAR_PROFESSION_CUTLER,
    CHAR_PROFESSION_BELLRINGER,
    CHAR_PROFESSION_ANY = CHAR_PROFESSIONS,
};

TextId ConstCharGetProfessionName(uint32_t profession);
TextId ConstCharGetProfessionAbbrev(uint32_t profession);
TextId ConstCharGetProfessionDescription(uint32_t profession);
// The chapter that introduced the profession; 0 if all chapters have it.
constexpr uint8_t CHAR_PROFESSION_CHAPTERS[CHAR_PROFESSIONS] = {0, 0, 0, 0, 0, 0, 0, 2, 2, 3, 3};
uint32_t ConstCharGetProfessionChapter(uint32_t profession);

constexpr uint32_t CHAR_CONDITIONS = 9, CHAR_DAMAGES = 14, CHAR_FACTIONS = 4, CHAR_KINDS = 12;
constexpr uint32_t CHAR_MISSION_MEDAL_NONE = 0, CHAR_MISSION_MEDALS = 4;

// The kinds of damage that the table names first.
enum ECharDamage : uint8_t {
    CHAR_DAMAGE_CUTTING,
    CHAR_DAMAGE_CRUSHING,
    CHAR_DAMAGE_STABBING,
    CHAR_DAMAGE_HEAT,
    CHAR_DAMAGE_FROST,
    CHAR_DAMAGE_GLASS,
    CHAR_DAMAGE_BRINE,
    CHAR_DAMAGE_GLARE,
};

TextId ConstCharGetConditionText(uint32_t condition);
TextId ConstCharGetDamageText(uint32_t damage);
// The form for the middle of a sentence.
TextId ConstCharGetDamageText2(uint32_t damage);
TextId ConstCharGetFactionText(uint32_t faction);
TextId ConstCharGetKindText(uint32_t kind);
TextId ConstCharGetKindSlayingText(uint32_t kind);
TextId ConstCharGetMissionMedalText(uint32_t missionMedal);

constexpr uint32_t CHAR_TITLES = 48;  // also stands for none

struct TitleClientData {
    uint32_t title;
    TextId name;
};
TitleClientData ConstTitleGetClientData(uint32_t title);

constexpr uint32_t HERO_UNUSED = 0, HEROES = 38, HERO_MERCENARIES = 8;
constexpr uint32_t HERO_APART = 16;  // stays out of matches, and is shown from close up

struct HeroClientData {
    uint32_t hero;
    uint32_t rewardPoints;  // the price of unlocking the hero
    TextId name, epithet, description;
};
HeroClientData ConstHeroGetClientData(uint32_t hero);
// Mercenaries are heroes with the look of the player's own characters.
uint32_t ConstCharGetMercenaryHero(uint32_t id);

// Events that last a week, which the message of the day announces. Weeks begin on Monday at 15:00 UTC.
enum ECharWeek : uint8_t {
    CHAR_WEEK_DYERS = 12,
    CHAR_WEEK_GLAZIERS = 23,
    CHAR_WEEK_SMITHS,
    CHAR_WEEK_POTTERS,
    CHAR_WEEK_MASONS = 128,
    CHAR_WEEK_CARTERS,
    CHAR_WEEK_GARDENERS,
    CHAR_WEEK_SHEPHERDS,
    CHAR_WEEK_MILLERS,
    // The second rotation
    CHAR_WEEK_ARCHERS = 6,
    CHAR_WEEK_NEWCOMERS = 9,
    CHAR_WEEK_GUILDS = 14,
    CHAR_WEEK_DUELS = 28,
    CHAR_WEEK_HEROES = 30,
    CHAR_WEEK_VETERANS = 92,
};
// This week's events.
uint32_t ConstCharGetWeeklyRotationA();
uint32_t ConstCharGetWeeklyRotationB();

// The team tokens of wild animals, and of townsfolk, whom nobody fights.
constexpr uint32_t CHAR_TEAM_ANIMAL = 0x616E'696D, CHAR_TEAM_TOWNSFOLK = 0x6E6F'6E63;
// Whether the token is that of townsfolk, or another that no player can have.
bool ConstCharIsNonPlayerTag(uint32_t tag);

// For the addresses in the store's forms. Indices beyond the lists return an empty code, or TEXT_ID_NONE.
constexpr uint32_t CONST_COUNTRIES = 196, CONST_STATES = 61;
std::u16string_view ConstCharGetCountryCode(uint32_t index);  // ISO 3166
TextId ConstCharGetCountryName(uint32_t index);
std::u16string_view ConstCharGetStateCode(uint32_t index);
TextId ConstCharGetStateName(uint32_t index);
