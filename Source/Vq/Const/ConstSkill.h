// The skills: their costs, their targets, and which of them fit on a bar together.
//
//     const SkillData& skill = ConstSkillGetData(id);
//     const uint32_t damage = ConstSkillGetProgression(rank, skill.values[0].low, skill.values[0].high);
#pragma once

#include <array>

#include "Base/File/FilePath.h"
#include "Vq/Const/ConstAttrib.h"

constexpr uint32_t SKILLS = 3436, SKILL_NONE = SKILLS;
constexpr uint32_t CHAR_SKILL_HOTKEYS = 8;
constexpr uint32_t EFFECTS = 2077, EFFECT_NONE = EFFECTS;

// Skills that code refers to by name.
enum : uint32_t {
    SKILL_EMPTY = 0,  // an empty slot
    SKILL_REVIVE = 2,
    SKILL_FIRST_CONDITION = 10,  // followed by one for each condition: the buffs that show them
    SKILL_IN_EXAMPLES = 345,     // shows players how a short and a full description look
    SKILL_WITH_SEALED_TWIN = 411,
    SKILL_SEALED_TWIN = 3068,  // replaces the skill above in sealed decks
    // Buffs that only give information to the interface.
    SKILL_MISSION_STATUS = 1912,
    SKILL_HIGH_CAMERA = 2504,
    SKILL_CALLED_TARGET = 2854,
    SKILL_LOW_CAMERA = 3401,
    // Buffs of the games in which two face each other. Of a run, the first and the last are named.
    SKILL_PAIRS_FIRST = 2310,
    SKILL_PAIRS_LAST = 2327,
    SKILL_PAIRS_MORE_FIRST = 2401,
    SKILL_PAIRS_MORE_LAST = 2408,
    SKILL_PAIRS_ALSO = 2410,
};

// The types that rows have or rules refer to, of 30.
enum ESkillType : uint8_t {
    SKILL_TYPE_NONE = 0,
    SKILL_TYPE_GUARD = 3,
    SKILL_TYPE_BURDEN = 4,
    SKILL_TYPE_CRAFT = 5,
    SKILL_TYPE_BOON = 6,
    SKILL_TYPE_CONDITION = 8,
    SKILL_TYPE_PLAIN = 10,
    SKILL_TYPE_ATTACK = 14,
    SKILL_TYPE_CALL = 15,
    SKILL_TYPE_KNACK = 16,
    SKILL_TYPE_PASSIVE = 17,  // can't be used
    SKILL_TYPE_UNSEEN = 18,   // players see no type for it
    SKILL_TYPE_ORDER = 20,
    SKILL_TYPE_GLOBAL = 22,
    SKILL_TYPE_EDGE = 25,
    SKILL_TYPE_CHANT = 27,
    SKILL_TYPE_DISGUISE = 29,
};

enum ESkillFlags : uint32_t {
    SKILLFLAG_EXTRA_COST = 0x1,
    SKILLFLAG_TOUCH = 0x2,
    SKILLFLAG_ELITE = 0x4,
    SKILLFLAG_HALF_RANGE = 0x8,
    SKILLFLAG_MAY_REPEAT = 0x10,  // may be on a bar more than once
    SKILLFLAG_KNEELING = 0x100,   // the character kneels to use it
    SKILLFLAG_LIMITED = 0x80000,  // at most three on a bar, and none in matches
    SKILLFLAG_STANDS_FOR_LINKED = 0x400000,
    SKILLFLAG_WHILE_MOVING = 0x800000,
    SKILLFLAG_NOT_IN_MATCHES = 0x2000000,
};

// Weapons that an attack can use.
enum ESkillWeapons : uint8_t {
    SKILL_WEAPON_HAMMER = 0x1,
    SKILL_WEAPON_BOW = 0x2,
    SKILL_WEAPON_STAFF = 0x4,
    SKILL_WEAPON_KNIVES = 0x8,
    SKILL_WEAPON_GLAIVE = 0x10,
    SKILL_WEAPON_FLAIL = 0x20,
    SKILL_WEAPON_JAVELIN = 0x40,
    SKILL_WEAPON_SWORD = 0x80,
    SKILL_WEAPON_ANY = 0xFF,
};

// What the target must already have.
enum ESkillNeeds : uint8_t {
    // The state of the player's combo on the target.
    SKILL_NEEDS_COMBO_END = 0x1,
    SKILL_NEEDS_COMBO_START = 0x2,
    SKILL_NEEDS_COMBO_MIDDLE = 0x4,
    SKILL_NEEDS_BOON = 0x8,
    SKILL_NEEDS_BURDEN = 0x10,
};

// Targets must be alive unless the name says otherwise.
enum ESkillTarget : uint8_t {
    SKILL_TARGET_SELF,  // needs no target
    SKILL_TARGET_ANY,
    SKILL_TARGET_OTHER,
    SKILL_TARGET_ALLY,
    SKILL_TARGET_OTHER_ALLY,
    SKILL_TARGET_FOE,
    SKILL_TARGET_DEAD_PARTY_MEMBER,
    SKILL_TARGET_OWN_DEAD_PET,
    SKILL_TARGET_TOWNSFOLK = 9,
    SKILL_TARGET_CORPSE = 11,  // not used yet
    SKILL_TARGET_PLAYER,
    SKILL_TARGET_OTHER_PLAYER,
    SKILL_TARGET_ALLIED_MINION,
    SKILL_TARGET_DEAD_ALLY,
    SKILL_TARGET_FOE_AREA,
    SKILL_TARGET_ALLIED_SPIRIT = 18,
    SKILL_TARGET_SPIRIT,
    SKILL_TARGETS,
};

// A skill's effect. The server carries it out; the client only uses it for the description. Of the skill's
// values, the first is then the amount, the second the duration in seconds.
enum ESkillDeed : uint8_t {
    SKILL_DEED_NONE,
    SKILL_DEED_STRIKE,  // an attack with extra damage
    SKILL_DEED_WOUND,   // an attack that also makes the target lose health
    SKILL_DEED_BOLT,    // damage at a distance
    SKILL_DEED_BLAST,   // also hits foes near the target
    SKILL_DEED_SAP,     // loses health each second
    SKILL_DEED_HINDER,  // slower, in per cent
    SKILL_DEED_HEAL,
    SKILL_DEED_MEND,     // gains health each second
    SKILL_DEED_SHIELD,   // less damage from each hit
    SKILL_DEED_BRACE,    // more armour for the user
    SKILL_DEED_HASTE,    // faster, in per cent
    SKILL_DEED_RALLY,    // more damage for the party
    SKILL_DEED_REFRESH,  // energy
    SKILL_DEED_WEATHER,  // slows all foes nearby, in per cent
    SKILL_DEED_REVIVE,   // with this percentage of health
    SKILL_DEED_SUFFER,   // inflicts a condition
    SKILL_DEEDS,
};

// A value at rank 0 and at rank 15.
struct SkillRange {
    uint32_t low, high;
};
// For the third value: the skill costs energy for as long as it is maintained.
constexpr uint32_t SKILL_VALUE_UPKEEP = 0x20000;
constexpr uint32_t SKILL_RECHARGE_NEVER = 0x7FFFFFFF;
constexpr uint32_t SKILL_ADRENALINE_PER_STRIKE = 25;

// Indices of SkillData::effects.
enum ESkillEffect { SKILL_EFFECT_USER, SKILL_EFFECT_TARGET, SKILL_EFFECT_MISSILE, SKILL_EFFECT_GROUND };

struct SkillData {
    uint32_t id = 0;
    uint32_t flags = 0;
    uint32_t linkedSkill = SKILL_NONE;
    uint8_t chapter = 0;
    ESkillType type = SKILL_TYPE_PASSIVE;
    ESkillDeed deed = SKILL_DEED_NONE;
    ESkillTarget targetType = SKILL_TARGET_SELF;
    ECharProfession profession = CHAR_PROFESSION_NONE;
    ECharAttrib attribute = ATTRIB_NONE;
    uint8_t title = CHAR_TITLES;  // the title whose rank replaces an attribute's; CHAR_TITLES for none
    bool isPlayable = false;      // may be in players' lists, bars and templates

    uint8_t attackCompat = 0;
    uint8_t comboState = 0;  // 1 begins a combo, 2 continues it, 3 ends it
    uint8_t needs = 0;       // ESkillNeeds
    uint8_t streakClass = 0;

    uint8_t energyIndex = 0;
    uint8_t healthSacrifice = 0;  // per cent
    uint8_t extraCost = 0;        // with SKILLFLAG_EXTRA_COST
    uint32_t adrenaline = 0;
    float activationSeconds = 0;
    uint32_t rechargeSeconds = 0;

    SkillRange values[3] = {};
    // Sequence keys that are preferred to the usual animations; 0 for none.
    uint32_t animations[2] = {};
    // Indexed by ESkillEffect. The last two are unused.
    uint16_t effects[6] = {EFFECT_NONE, EFFECT_NONE, EFFECT_NONE, EFFECT_NONE, EFFECT_NONE, EFFECT_NONE};

    FileId icon = 0, largeIcon = 0;
    FileId regionalIcon = 0;  // replaces the icon in territories 5 and 6, if there is one
    TextId name = TEXT_ID_UNKNOWN, conciseDescription = TEXT_ID_EMPTY, description = TEXT_ID_EMPTY;
};

const SkillData& ConstSkillGetData(uint32_t skill);
int32_t ConstSkillGetEnergy(uint32_t index);
// Interpolated linearly, also above rank 15, but never below 0.
uint32_t ConstSkillGetProgression(uint32_t rank, uint32_t low, uint32_t high);
// A mask of the slots that must be emptied before the skill can go into `slot`.
uint32_t ConstSkillCanEquipInBar(uint32_t skill, uint32_t slot,
                                 std::span<const uint32_t, CHAR_SKILL_HOTKEYS> barSkills);
// For skills that aren't in the table.
uint32_t ConstSkillCanEquipInBar(const SkillData& skill, uint32_t slot,
                                 const std::array<const SkillData*, CHAR_SKILL_HOTKEYS>& bar);
// Whether skills of this type can be used while walking.
bool ConstSkillTypeIsSpecial(uint32_t type);
