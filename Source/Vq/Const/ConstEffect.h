// Effects around characters: single effects, auras, glows, signs over townsfolk, weapons' streaks, and the
// music that a server may request. An effect or aura without a file shows nothing.
//
//     ModelPreload(ConstEffectGet(ConstEffectCompose(EFFECT_SHAPE_BOLT, profession)).GetFile(isRegional));
#pragma once

#include "Base/File/FilePath.h"
#include "Vq/Const/ConstSkill.h"

// Effects with a look of their own.
enum EEffect : uint16_t {
    EFFECT_ARROW = 1,
    EFFECT_STONE,  // from a catapult
    EFFECT_SPIT,   // a monster's projectile
    EFFECT_DUST,   // where something heavy lands
    EFFECT_REVIVAL,
    EFFECT_PUFF,           // for a transformation
    EFFECT_JAVELIN = 143,  // a thrown weapon; its own model is used if there is one
    EFFECT_ATTACK_SKILL = 620,
    // Around a character who activates a skill: for less than 1.5 seconds, and for longer.
    EFFECT_SHORT_WARM_UP = 1587,
    EFFECT_LONG_WARM_UP,
};
constexpr EEffect EFFECT_SINGLES[] = {
    EFFECT_ARROW, EFFECT_STONE,   EFFECT_SPIT,         EFFECT_DUST,          EFFECT_REVIVAL,
    EFFECT_PUFF,  EFFECT_JAVELIN, EFFECT_ATTACK_SKILL, EFFECT_SHORT_WARM_UP, EFFECT_LONG_WARM_UP};

// Composed effects: each shape in the colours of each profession, and of none.
enum EEffectShape : uint8_t {
    EFFECT_SHAPE_CAST,   // around the hands of a character who uses a skill
    EFFECT_SHAPE_BOLT,   // a projectile
    EFFECT_SHAPE_HIT,    // on the victim
    EFFECT_SHAPE_BLAST,  // on the ground around the victim
    EFFECT_SHAPE_BEAM,   // between two characters
    EFFECT_SHAPE_HEAL,
    EFFECT_SHAPE_BOON,    // rises around an ally
    EFFECT_SHAPE_BURDEN,  // sinks onto a foe
    EFFECT_SHAPE_CALL,    // spreads from a character who shouts
    EFFECT_SHAPES,
};
constexpr uint16_t EFFECT_FIRST_COMPOSED = 200;
constexpr uint16_t ConstEffectCompose(EEffectShape shape, uint32_t profession) {
    return static_cast<uint16_t>(EFFECT_FIRST_COMPOSED + shape * CHAR_PROFESSIONS + profession);
}

struct EffectData {
    FileId file = 0;
    FileId regionalFile = 0;  // used instead in territories 5 and 6, if there is one

    FileId GetFile(bool isRegional) const { return isRegional && regionalFile ? regionalFile : file; }
};
EffectData ConstEffectGet(uint32_t effect);

// Lasting effects, linked to a character.
enum EAura : uint8_t {
    AURA_MEND,
    AURA_SHIELD,
    AURA_HASTE,
    AURA_RALLY,
    AURA_SAP,
    AURA_HINDER,
    AURA_BLEEDING,
    AURA_LEADER,   // of a pack's leader
    AURA_FESTIVE,  // of a festive costume hat
    AURAS_WITH_FILES,
    AURA_FIRST_OF_HATS = 41,  // the hats' auras look alike
    AURAS = 44,               // also stands for none
};
struct AuraData {
    FileId file;
};
AuraData ConstAuraGet(uint32_t aura);

constexpr uint32_t GLOWS = 11;
struct GlowData {
    uint32_t rgb;
};
GlowData ConstGlowGet(uint32_t glow);

// The sign over a character who has something for the player.
enum ENpcBang : uint8_t {
    NPC_BANG_QUEST,
    NPC_BANG_TALK,
    NPC_BANG_TRADE,
    NPC_BANG_REWARD,
    NPC_BANG_NEXT_STEP,    // looks like the reward
    NPC_BANG_STORY_QUEST,  // looks like a quest
    NPC_BANG_TRAINER,
    NPC_BANG_TRAVEL,
    NPC_BANGS,
};
struct NpcBangData {
    FileId files[3];  // for people of normal, small and large height
};
NpcBangData ConstNpcBangGet(uint32_t bang);

enum EStreakClass : uint8_t {
    STREAK_NONE,
    STREAK_WEAPON,
    STREAK_MISSILE,
    STREAK_SKILL,  // of an attack skill
    STREAK_CLASSES = 22,
};
struct StreakData {
    uint32_t segments = 0;
    float fadeSeconds = 0;
    FileId texture = 0;                         // without one, a plain texture in CONST_COLOR_DYE_BASE
    int8_t hue = 0, saturation = 0, value = 0;  // for ConstColorAdjustHsv
    uint8_t alpha = 0;
};
constexpr FileId STREAK_TEXTURE = 0x204F00;
const StreakData& ConstStreakGet(uint32_t streakClass);

constexpr uint32_t MUSICS = 23;
// Parameters for SndSetMusicContext.
struct MusicData {
    int32_t state;
    uint32_t key;
};
MusicData ConstMusicGet(uint32_t music);
