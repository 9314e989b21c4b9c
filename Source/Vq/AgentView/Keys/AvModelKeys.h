// Names inside models that the agent views use: sequences, their events, and attachment points. Constants
// only, so that makers of models can include them.
#pragma once

#include "Engine/Sound/Snd.h"

// A character's sequence belongs to a class and a weapon style. Its id is the hash of the style's letter
// followed by the class: "ustdidl" is standing idle, unarmed.
enum EAvClass : uint32_t {
    // At rest
    AV_CLASS_IDLE = SndKeyFromName("stdidl"),
    AV_CLASS_FIDGET = SndKeyFromName("fididl"),
    AV_CLASS_ALERT = SndKeyFromName("stdalt"),
    AV_CLASS_ALERT_FIDGET = SndKeyFromName("fidalt"),
    AV_CLASS_SIT = SndKeyFromName("sit"),
    AV_CLASS_SIT_IDLE = SndKeyFromName("sitidl"),
    AV_CLASS_SIT_FIDGET = SndKeyFromName("fidsit"),
    AV_CLASS_SIT_FIDGET_2 = SndKeyFromName("sitfdl"),
    AV_CLASS_SIT_END = SndKeyFromName("stdsit"),
    AV_CLASS_CROUCH = SndKeyFromName("turtle"),
    AV_CLASS_CROUCH_IDLE = SndKeyFromName("trtidl"),
    AV_CLASS_CROUCH_FIDGET = SndKeyFromName("fidtrt"),
    AV_CLASS_CROUCH_END = SndKeyFromName("stdtrt"),
    AV_CLASS_LURK = SndKeyFromName("lurk"),
    AV_CLASS_UNLURK = SndKeyFromName("unlurk"),
    AV_CLASS_FORM = SndKeyFromName("form"),
    AV_CLASS_PICK_UP = SndKeyFromName("pickup"),

    // On the move
    AV_CLASS_WALK = SndKeyFromName("wlkfor"),
    AV_CLASS_WALK_BACK = SndKeyFromName("wlkbak"),
    AV_CLASS_WALK_BACK_LEFT = SndKeyFromName("wlkblt"),
    AV_CLASS_WALK_BACK_RIGHT = SndKeyFromName("wlkbrt"),
    AV_CLASS_RUN = SndKeyFromName("runfor"),
    AV_CLASS_RUN_LEFT = SndKeyFromName("runflt"),
    AV_CLASS_RUN_RIGHT = SndKeyFromName("runfrt"),
    AV_CLASS_RUN_ALERT = SndKeyFromName("rnafor"),
    AV_CLASS_RUN_ALERT_LEFT = SndKeyFromName("rnaflt"),
    AV_CLASS_RUN_ALERT_RIGHT = SndKeyFromName("rnafrt"),
    AV_CLASS_STRAFE_LEFT = SndKeyFromName("runlt"),
    AV_CLASS_STRAFE_RIGHT = SndKeyFromName("runrt"),
    AV_CLASS_LIMP = SndKeyFromName("runcrp"),
    AV_CLASS_SPRINT = SndKeyFromName("sprfor"),
    AV_CLASS_RUN_FAST = SndKeyFromName("runfst"),
    AV_CLASS_TURN_LEFT = SndKeyFromName("trnlft"),
    AV_CLASS_TURN_RIGHT = SndKeyFromName("trnrt"),

    // Attacks
    AV_CLASS_ATTACK = SndKeyFromName("attack"),
    AV_CLASS_ATTACK_FOLLOW = SndKeyFromName("attcon"),
    AV_CLASS_ATTACK_DUAL = SndKeyFromName("dual"),
    AV_CLASS_ATTACK_MELEE = SndKeyFromName("melee"),

    // Skills: the pose while a skill warms up, and its release
    AV_CLASS_SKILL_READY = SndKeyFromName("skrdy"),
    AV_CLASS_CAST = SndKeyFromName("spwrm"),
    AV_CLASS_CAST_AT = SndKeyFromName("spwrmd"),
    AV_CLASS_CAST_RITUAL = SndKeyFromName("spwrmr"),
    AV_CLASS_CAST_TRAP = SndKeyFromName("spwrmt"),
    AV_CLASS_RELEASE = SndKeyFromName("spcst"),
    AV_CLASS_RELEASE_AT = SndKeyFromName("spcstd"),
    AV_CLASS_RELEASE_SLOW = SndKeyFromName("spslo"),
    AV_CLASS_RELEASE_SLOW_AT = SndKeyFromName("spslod"),
    AV_CLASS_RELEASE_FAST = SndKeyFromName("spfast"),
    AV_CLASS_RELEASE_FAST_2 = SndKeyFromName("spfst"),
    AV_CLASS_RELEASE_RITUAL = SndKeyFromName("spritl"),
    AV_CLASS_RELEASE_TRAP = SndKeyFromName("sptrap"),
    AV_CLASS_RELEASE_PREPARED = SndKeyFromName("spprep"),
    AV_CLASS_RELEASE_FIXED = SndKeyFromName("spfixx"),

    // Blows taken
    AV_CLASS_STRUCK = SndKeyFromName("struck"),
    AV_CLASS_STRUCK_CROUCHED = SndKeyFromName("trtstr"),
    AV_CLASS_REACT = SndKeyFromName("reacts"),
    AV_CLASS_FALL = SndKeyFromName("fall"),
    AV_CLASS_DOWN = SndKeyFromName("falidl"),
    AV_CLASS_GET_UP = SndKeyFromName("stdfal"),
    AV_CLASS_STAND = SndKeyFromName("stand"),
    AV_CLASS_DEATH = SndKeyFromName("death"),

    AV_CLASS_NONE = ~0u,
};

enum EAvStyle : uint8_t {
    AV_STYLE_UNARMED,
    AV_STYLE_SHIELD,
    AV_STYLE_ONE_HAND,
    AV_STYLE_TWO_HANDS,
    AV_STYLE_BOW,
    AV_STYLE_THROWN,
    AV_STYLE_CARRYING,
    AV_STYLE_ROD,
    AV_STYLE_STAFF,
    AV_STYLE_PAIR,
    AV_STYLE_SWEEPING,
    AV_STYLE_JAVELIN,
    AV_STYLES,
};
constexpr char AV_STYLE_LETTERS[AV_STYLES + 1] = "uswhbtprcdya";

constexpr uint32_t AvSequenceId(uint32_t sequenceClass, EAvStyle style) {
    constexpr uint32_t letters = 23, blank = SndKeyFromName("");
    return (sequenceClass - blank) * letters + SndKeyFromName({&AV_STYLE_LETTERS[style], 1});
}

// Sequences that are requested by their ids.
enum : uint32_t {
    AV_SEQUENCE_AT_EASE = SndKeyFromName("ustdidl"),  // for mannequins and previews
    AV_SEQUENCE_DANCE = SndKeyFromName("edance"),
    AV_SEQUENCE_GRAND_DANCE = SndKeyFromName("edancec"),
    AV_SEQUENCE_TALK = SndKeyFromName("extalk"),  // a layer whose time sets how far the mouth is open
    // Replaces a missing sequence of a model that is linked to a moving character.
    AV_SEQUENCE_MOTION = SndKeyFromName("imotion"),

    AV_SEQUENCE_GADGET_IDLE = SndKeyFromName("ideact"),
    AV_SEQUENCE_GADGET_ACTIVATE = SndKeyFromName("iactiq"),
    AV_SEQUENCE_GADGET_LAUNCH = SndKeyFromName("ilaunch"),
    AV_SEQUENCE_ITEM_DROPPED = SndKeyFromName("idrop"),
    AV_SEQUENCE_FLIGHT = 0xF60D3909,  // of a projectile
    AV_SEQUENCE_RIPPLES_MOVING = SndKeyFromName("waterpe"),
    AV_SEQUENCE_RIPPLES_STILL = SndKeyFromName("watertr"),
};

// Sequences with which idle townspeople pass the time.
constexpr uint32_t AV_IDLE_SEQUENCES[] = {
    SndKeyFromName("eyawn"),   SndKeyFromName("ebored"),  SndKeyFromName("eprimp"),
    SndKeyFromName("estretc"), SndKeyFromName("enodoff"), SndKeyFromName("eponder"),
};

// Ways of coming out of hiding, by the character's pose, which is numbered from 1.
constexpr uint32_t AV_POSE_SEQUENCES[] = {
    SndKeyFromName("uundrop"), SndKeyFromName("uunbust"), SndKeyFromName("uundiqe"),
    SndKeyFromName("uunhop"),  SndKeyFromName("uunrun"),
};

// Gestures by profession, for male and female characters.
constexpr uint32_t AV_GESTURE_SEQUENCES[][2] = {
    {SndKeyFromName("sspcst"), SndKeyFromName("sspcst")},
    {SndKeyFromName("sspcst"), SndKeyFromName("bspcst")},
    {SndKeyFromName("bspcst"), SndKeyFromName("bspcst")},
    {SndKeyFromName("bspcstd"), SndKeyFromName("bspwrmd")},
    {SndKeyFromName("bspcst"), SndKeyFromName("bspslo")},
    {SndKeyFromName("bspslo"), SndKeyFromName("bspslod")},
    {SndKeyFromName("bspcst"), SndKeyFromName("sspcstd")},
    {SndKeyFromName("bspslo"), SndKeyFromName("dspcst")},
    {SndKeyFromName("dspcst"), SndKeyFromName("dspcst")},
    {SndKeyFromName("cskfcht"), SndKeyFromName("bskfcht")},
    {SndKeyFromName("bspfast"), SndKeyFromName("bspfast")},
};

enum EAvSequenceEvent : uint32_t {
    AV_EVENT_STRIKE = 1,  // also when a spell is released, an item reached, or a gadget acts
    AV_EVENT_LEFT_STEP = 2,
    AV_EVENT_RIGHT_STEP = 6,
    AV_EVENT_NOCK = 19,
    AV_EVENT_FOLLOW_THROUGH = 21,
};

enum EAvPoint : uint32_t {
    AV_POINT_ORIGIN = 0x8EBF,  // for everything that names no other point; on people, at the chest
    AV_POINT_HEAD = 0x9A20,
    AV_POINT_LEFT_HAND = 0x932B878,
    AV_POINT_RIGHT_HAND = 0x5F19EA9B,
    AV_POINT_BOTH_HANDS = 0x1D0CF4FE,  // no real point: an effect that names it appears on each hand
    AV_POINT_SHIELD = 0x2AE38F,
    AV_POINT_LEFT_FOOT = 0x932A411,
    AV_POINT_RIGHT_FOOT = 0x5F19F6F2,
    AV_POINT_MISSILE = 0xAFF10225,  // where projectiles start, if not at the right hand
    AV_POINT_GADGET_MISSILE = 0x884E,
    AV_POINT_STREAK_EDGE = 0x5D820664,  // two points: the edges of a weapon's or projectile's streak
};

// Flags of a model's skeleton.
enum EAvSkeletonFlags : uint32_t {
    AV_SKELETON_PITCHES = 0x8,        // pitches with the slope, like a four-legged animal
    AV_SKELETON_FOLLOWS = 0x10,       // an effect that follows its character
    AV_SKELETON_FACES_TARGET = 0x20,  // an effect that faces its target
};

// Class flags of a model's geometry.
enum EAvModelClass : uint32_t {
    AV_MODEL_NO_SHADOW = 0x20,
    AV_MODEL_BEAM = 0x200,
};

// Rows of the models' effects file (ModelEffectsLoad).
enum EAvModelEffect : uint32_t {
    AV_MODEL_EFFECT_SPENT = 3,
    AV_MODEL_EFFECT_SELECTED = 5,
    AV_MODEL_EFFECT_HIT = 8,
    AV_MODEL_EFFECT_COLORED = 10,
};
