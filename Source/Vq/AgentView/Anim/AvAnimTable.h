// The animations of characters, and the sequences that can show them. A character shows one at a time.
#pragma once

#include <span>

#include "Engine/Model/Anim/ModelPlayFlags.h"
#include "Vq/AgentView/Keys/AvModelKeys.h"

enum ECharAnim : uint8_t {
    ANIM_CROUCH_IDLE,
    ANIM_SIT_IDLE,
    ANIM_IDLE,
    ANIM_ALERT,
    ANIM_CROUCH_FIDGET,
    ANIM_SIT_FIDGET,
    ANIM_FIDGET,
    ANIM_ALERT_FIDGET,
    ANIM_CROUCH,
    ANIM_CROUCH_END,
    ANIM_SIT,
    ANIM_SIT_END,
    ANIM_EMOTE,
    ANIM_EMOTE_LOOP,
    ANIM_LURK,
    ANIM_FORM,
    ANIM_UNLURK,
    ANIM_WALK,
    ANIM_WALK_BACK,
    ANIM_WALK_BACK_LEFT,
    ANIM_WALK_BACK_RIGHT,
    ANIM_RUN_ALERT,
    ANIM_RUN_ALERT_LEFT,
    ANIM_RUN_ALERT_RIGHT,
    ANIM_RUN,
    ANIM_STRAFE_LEFT,
    ANIM_STRAFE_RIGHT,
    ANIM_RUN_LEFT,
    ANIM_RUN_RIGHT,
    ANIM_LIMP,
    ANIM_SPRINT,
    ANIM_TURN_LEFT,
    ANIM_TURN_RIGHT,
    ANIM_PICK_UP,
    ANIM_RISE,
    ANIM_LEAD_IN,
    ANIM_CAST,
    ANIM_CAST_AT,
    ANIM_CAST_RITUAL,
    ANIM_CAST_TRAP,
    ANIM_SKILL_READY,
    ANIM_ATTACK,
    ANIM_ATTACK_DUAL,
    ANIM_ATTACK_MELEE,
    ANIM_ATTACK_FOLLOW,
    ANIM_ATTACK_SKILL,
    ANIM_RELEASE_RITUAL,
    ANIM_RELEASE_TRAP,
    ANIM_RELEASE_SLOW,
    ANIM_RELEASE_SLOW_AT,
    ANIM_RELEASE,
    ANIM_RELEASE_AT,
    ANIM_RELEASE_FAST,
    ANIM_STRUCK,
    ANIM_STRUCK_CROUCHED,
    ANIM_STAGGER,
    ANIM_FALL,
    ANIM_DOWN,
    ANIM_GET_UP,
    ANIM_NAMED,
    ANIM_NAMED_LOOP,
    ANIM_DEAD,
    ANIM_DYING,
    CHAR_ANIMATIONS,
    ANIM_NONE = CHAR_ANIMATIONS,
};

enum ECharAnimFlags : uint32_t {
    ANIM_FLAG_SKILL = 0x1,
    ANIM_FLAG_EMOTE = 0x2,
    ANIM_FLAG_MOVING = 0x4,
    ANIM_FLAG_DOWN = 0x8,
    ANIM_FLAG_BLOCKS = 0x10,  // the character's actions wait for the animation's end
    // After such an animation, the next attack needs no wind-up.
    ANIM_FLAG_SETS_POSE = 0x20,
    ANIM_FLAG_KEEPS_POSE = 0x40,
    ANIM_FLAG_OWN_STYLE = 0x80,  // the row's class is used only in the character's own style
};

struct CharAnimRow {
    ECharAnim animation;
    EAvClass sequenceClass;  // none if the sequence is always given
    uint32_t priority;       // an animation with a lower priority can't replace this one, with few exceptions
    uint32_t playFlags;      // EModelPlayFlags
    uint32_t flags = 0;
    EAvClass secondClass = AV_CLASS_NONE;
};
// Also for ANIM_NONE, which has the lowest priority.
const CharAnimRow& AvAnimGet(ECharAnim animation);

// The letters of the styles whose sequences may be used, the best first, beginning with the style itself.
std::string_view AvStyleGetPreferences(EAvStyle style);
EAvStyle AvStyleFromLetter(char letter);

constexpr uint32_t SEQ_FALLBACKS = 2;
struct SeqFallbackRow {
    EAvClass sequenceClass;
    EAvClass fallbacks[SEQ_FALLBACKS];
    bool isMotion;  // linked models without the sequence play AV_SEQUENCE_MOTION
};
std::span<const SeqFallbackRow> AvSeqGetFallbacks();
// Attempt 0 returns the class itself.
EAvClass AvSeqFallback(EAvClass sequenceClass, uint32_t attempt);
