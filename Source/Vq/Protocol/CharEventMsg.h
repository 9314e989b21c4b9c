// What characters do, and what happens to them. Views show events in order, and delay a change until the blow
// that caused it lands: a change belongs to the last pending event (…_STRIKE, …_RELEASE, CharMsgImpact),
// whichever character it affects. So a server sends a fight like this, with A attacking B:
//
//   a blow   CharMsgAttackSpeed{A} once;  CHAR_EVENT_ATTACK{A, B} when the swing begins;  when it lands,
//            CHAR_EVENT_ATTACK_STRIKE{A}, then CHAR_CHANGE_DAMAGE{B, A} or CHAR_EVENT_ATTACK_OUTCOME{B, A},
//            then adrenaline, experience, and CharMsgStatus{B} if it killed
//   a shot   CHAR_EVENT_ATTACK;  CharMsgProjectile when it leaves;  CharMsgImpact and the damage on arrival
//   an attack skill   CHAR_EVENT_ATTACK_SKILL;  CHAR_EVENT_ATTACK_SKILL_STRIKE, CHAR_EVENT_CAUSE, the damage
//   another skill     CHAR_CHANGE_ACTIVATION_TIME if it isn't the table's, CHAR_EVENT_SKILL,
//            CHAR_CHANGE_ENERGY_SPENT;  at its end CHAR_EVENT_SKILL_RELEASE, CHAR_EVENT_CAUSE, what it does;
//            for the user's own bar also CharMsgSkillDone and CharMsgRecharge (CharSkillMsg.h)
//   rising   CharMsgStatus without CHAR_STATUS_DEAD, then the fractions and rates, which death set to 0
#pragma once

#include "Vq/Protocol/CharClassMsg.h"

constexpr uint32_t CHAR_LOOK_PARTS = 5;
constexpr uint32_t CHAR_AURAS = 44, CHAR_GLOWS = 11, CHAR_NPC_MARKERS = 8;

// The comments say what the value is, and the source if the event has one.
enum ECharEvent : uint32_t {
    // For a non-player character that is built like a player's: APPEARANCE has the appearance word. The other
    // two have a part below CHAR_LOOK_PARTS as the source, and its composite id with the dye's material in
    // the top bits, or its dye.
    CHAR_EVENT_APPEARANCE = 0,
    CHAR_EVENT_LOOK_MODEL = 14,
    CHAR_EVENT_LOOK_COLOR = 15,
    CHAR_EVENT_HIDE_COMPOSITES = 13,  // a bit for each composite of the class
    CHAR_EVENT_REBUILD_MODEL = 19,

    CHAR_EVENT_ATTACK = 4,  // the source is the attack's target
    CHAR_EVENT_ATTACK_STRIKE = 1,
    CHAR_EVENT_ATTACK_FOLLOW_THROUGH = 2,  // the second strike of a double one
    CHAR_EVENT_ATTACK_STOP = 3,
    CHAR_EVENT_ATTACK_OUTCOME = 38,    // agent: target, source: attacker; 0 blocked, others missed
    CHAR_EVENT_ALTERNATE_ATTACK = 45,  // before the attack: makes it a double attack
    CHAR_EVENT_ALTERNATE_ATTACK_SKILL = 57,

    CHAR_EVENT_ATTACK_SKILL = 50,  // the skill; the source is the skill's target
    CHAR_EVENT_ATTACK_SKILL_STRIKE = 46,
    CHAR_EVENT_ATTACK_SKILL_FOLLOW_THROUGH = 47,
    CHAR_EVENT_ATTACK_SKILL_STOP = 49,
    CHAR_EVENT_SKILL = 60,  // the skill; the source is the skill's target, or 0
    CHAR_EVENT_SKILL_RELEASE = 58,
    CHAR_EVENT_SKILL_STOP = 59,
    CHAR_EVENT_SKILL_USED = 48,  // the skill, which took no time: only the interface is told
    CHAR_EVENT_CAUSE = 10,       // the skill that causes the next change of health

    CHAR_EVENT_HELD = 8,  // if not 0, the player can neither walk nor turn
    CHAR_EVENT_SHAKE = 9,
    CHAR_EVENT_STAGGER = 35,
    CHAR_EVENT_PICK_UP = 39,

    CHAR_EVENT_HEALTH_REFILL = 32,
    CHAR_EVENT_ENERGY_MAX = 41,  // in points
    CHAR_EVENT_HEALTH_MAX = 42,
    CHAR_EVENT_ENERGY_NUMBER = 54,  // floats over the character
    CHAR_EVENT_LEVEL = 36,
    CHAR_EVENT_LEVEL_UP = 37,

    CHAR_EVENT_AURA_ON = 6,  // below CHAR_AURAS
    CHAR_EVENT_AURA_OFF = 7,
    CHAR_EVENT_MARKER_ON = 11,  // over the head of a character with a quest; below CHAR_NPC_MARKERS
    CHAR_EVENT_MARKER_OFF = 12,
    CHAR_EVENT_EFFECT_FROM = 20,  // below EFFECTS; starts from the source
    CHAR_EVENT_EFFECT = 21,
    CHAR_EVENT_GLOW = 29,  // below CHAR_GLOWS
    CHAR_EVENT_GUILD = 30,
    CHAR_EVENT_GUILD_RETINT = 31,  // even if the guild is the same
    CHAR_EVENT_MARKED = 64,
    CHAR_EVENT_TEAM_COLOR = 65,
    CHAR_EVENT_POSE = 66,  // for CHAR_STATUS_POSED

    // An emote: the key of a sequence. The other five come before it, and apply to this emote only.
    CHAR_EVENT_EMOTE = 22,
    CHAR_EVENT_EMOTE_LOOPED = 28,
    CHAR_EVENT_EMOTE_FLAGS = 23,
    CHAR_EVENT_EMOTE_VARIANT = 24,
    CHAR_EVENT_EMOTE_STRENGTH = 25,
    CHAR_EVENT_EMOTE_GESTURE = 26,
    CHAR_EVENT_EMOTE_TROPHY = 27,
};

constexpr bool CharEventIsValid(ECharEvent type, uint32_t source, uint32_t value) {
    switch (type) {
        case CHAR_EVENT_LOOK_MODEL:
        case CHAR_EVENT_LOOK_COLOR: return source < CHAR_LOOK_PARTS;
        case CHAR_EVENT_ATTACK_SKILL:
        case CHAR_EVENT_SKILL:
        case CHAR_EVENT_SKILL_USED:
        case CHAR_EVENT_CAUSE: return value < SKILLS;
        case CHAR_EVENT_ENERGY_MAX:
        case CHAR_EVENT_HEALTH_MAX: return value != 0;
        case CHAR_EVENT_AURA_ON:
        case CHAR_EVENT_AURA_OFF: return value < CHAR_AURAS;
        case CHAR_EVENT_MARKER_ON: return value < CHAR_NPC_MARKERS;
        case CHAR_EVENT_EFFECT_FROM:
        case CHAR_EVENT_EFFECT: return value < EFFECTS;
        case CHAR_EVENT_GLOW: return value < CHAR_GLOWS;
        case CHAR_EVENT_APPEARANCE: return CharMsgIsAppearance(value);
        default: return true;
    }
}

MSG_TO_CLIENT(GAME, 0x9f, CharMsgEvent) {
    ECharEvent type;
    CharMsgAgent agent;
    uint32_t value;

    bool IsValid() const { return CharEventIsValid(type, 0, value); }
};
MSG_TO_CLIENT(GAME, 0xa0, CharMsgEventWith) {
    ECharEvent type;
    CharMsgAgent agent;
    CharMsgAgentOrNone source;
    uint32_t value;

    bool IsValid() const { return CharEventIsValid(type, source, value); }
};

// Amounts are fractions of the maximum, and rates are fractions per second. Losses are negative.
enum ECharChange : uint32_t {
    CHAR_CHANGE_DAMAGE = 16,  // never above 0
    CHAR_CHANGE_DAMAGE_CRITICAL = 17,
    CHAR_CHANGE_DAMAGE_ABSORBED = 18,  // shows the blow without taking health
    CHAR_CHANGE_HEALTH = 55,           // healing, or a loss without a blow
    CHAR_CHANGE_HEALTH_SIGN = 56,      // shows only the glitter
    CHAR_CHANGE_HEALTH_FRACTION = 34,
    CHAR_CHANGE_HEALTH_RATE = 44,

    CHAR_CHANGE_ENERGY = 52,
    CHAR_CHANGE_ENERGY_SIGN = 53,
    CHAR_CHANGE_ENERGY_SPENT = 62,
    CHAR_CHANGE_ENERGY_FRACTION = 33,
    CHAR_CHANGE_ENERGY_RATE = 43,

    // In seconds.
    CHAR_CHANGE_ATTACK_TIME = 5,
    CHAR_CHANGE_ATTACK_SKILL_TIME = 51,
    CHAR_CHANGE_ACTIVATION_TIME = 61,  // of the next CHAR_EVENT_SKILL
    CHAR_CHANGE_KNOCK_DOWN = 63,
};

constexpr bool CharChangeIsValid(ECharChange kind, float value) {
    constexpr float LIMIT = 1e6f;
    switch (kind) {
        case CHAR_CHANGE_DAMAGE:
        case CHAR_CHANGE_DAMAGE_CRITICAL: return value >= -LIMIT && value <= 0;
        case CHAR_CHANGE_ACTIVATION_TIME:
        case CHAR_CHANGE_KNOCK_DOWN: return GameMsgIsDuration(value);
        default: return value >= -LIMIT && value <= LIMIT;
    }
}

MSG_TO_CLIENT(GAME, 0xa2, CharMsgChange) {
    ECharChange kind;
    CharMsgAgent agent;
    float value;

    bool IsValid() const { return CharChangeIsValid(kind, value); }
};
MSG_TO_CLIENT(GAME, 0xa3, CharMsgChangeBy) {
    ECharChange kind;
    CharMsgAgent agent;
    CharMsgAgentOrNone source;
    float value;

    bool IsValid() const { return CharChangeIsValid(kind, value); }
};
// Exhaustion: the present limit of the agent's energy, and how fast it recovers.
MSG_TO_CLIENT(GAME, 0x9d, CharMsgEnergyLimit) {
    CharMsgAgent agent;
    float fraction, rate;

    bool IsValid() const {
        return CharChangeIsValid(CHAR_CHANGE_ENERGY_FRACTION, fraction) &&
               CharChangeIsValid(CHAR_CHANGE_ENERGY_RATE, rate);
    }
};

// Bits 16 to 30 name a weapon that is shown instead of the character's own.
enum ECharStatus : uint32_t {
    CHAR_STATUS_BLEEDING = 0x1,
    CHAR_STATUS_AILING = 0x2,  // has a condition
    CHAR_STATUS_SPENT = 0x4,   // a corpse that has been used
    CHAR_STATUS_LIMPING = 0x8,
    CHAR_STATUS_DEAD = 0x10,
    CHAR_STATUS_MAIMED = 0x20,
    CHAR_STATUS_POISONED = 0x40,
    CHAR_STATUS_BLESSED = 0x80,       // has a boon
    CHAR_STATUS_UNPREDICTED = 0x100,  // moved by the server alone
    CHAR_STATUS_MARKED = 0x200,
    CHAR_STATUS_WITHERING = 0x400,  // a burden drains its health
    CHAR_STATUS_CURSED = 0x800,     // has a burden
    CHAR_STATUS_POSED = 0x1000,
    CHAR_STATUS_SITTING = 0x2000,
    CHAR_STATUS_CROUCHING = 0x4000,
    CHAR_STATUS_KINDLED = 0x8000,  // its weapon is alight
    CHAR_STATUS_WEAPON_KIND = 0xFF'0000,
    CHAR_STATUS_WEAPON_FORM = 0x7F00'0000,
    CHAR_STATUS_OFFICIAL = 0x8000'0000,
};
// CharMsgStatusInit sets the status at once, and CharMsgStatus in order with other events.
MSG_TO_CLIENT(GAME, 0xf0, CharMsgStatusInit) {
    CharMsgAgent agent;
    uint32_t status;
};
MSG_TO_CLIENT(GAME, 0xf1, CharMsgStatus) {
    CharMsgAgent agent;
    uint32_t status;
};

// A blow takes the weapon's seconds times the factor. Comes after the agent.
MSG_TO_CLIENT(GAME, 0x35, CharMsgAttackSpeed) {
    CharMsgAgent agent;
    GameMsgSeconds seconds, factor;
};
// CharMsgProjectile and its CharMsgImpact have the same key. Gadgets can send them too.
MSG_TO_CLIENT(GAME, 0xa4, CharMsgProjectile) {
    CharMsgAgent agent;
    Coord2f target;
    uint16_t plane;
    GameMsgSeconds flightSeconds;
    TMsgBelow<uint32_t, EFFECTS> effect;
    uint32_t impactKey;
    bool unused;
};
MSG_TO_CLIENT(GAME, 0xa7, CharMsgImpact) {
    CharMsgAgent agent;
    uint32_t impactKey;
    uint32_t damageType;  // decides the sound
};
// How far the attacker has come in a combination of attacks on the target.
MSG_TO_CLIENT(GAME, 0x5c, CharMsgComboState) {
    AgentId attacker;
    CharMsgAgent target;
    uint32_t state;
};
