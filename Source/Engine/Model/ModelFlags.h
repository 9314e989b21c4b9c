// The flags and modes that the functions of Model.h take and return.
#pragma once

#include "Engine/Model/Anim/ModelPlayFlags.h"

enum EModelCreateFlags : uint32_t {
    // Blit textures come from the caller alone, and parts that need one that wasn't given are left out.
    MODEL_CREATE_GIVEN_TEXTURES = 0x1,
    MODEL_CREATE_NO_IMPOSTOR = 0x2,
    MODEL_CREATE_NO_SOUNDS = 0x4,
    MODEL_CREATE_PRIORITY_SOUNDS = 0x8,
    MODEL_CREATE_FULL_DETAIL = 0x10,      // at any distance; linked models take it on
    MODEL_CREATE_NO_TEXTURE_WAIT = 0x20,  // drawn at once, and doesn't fade in when its textures arrive
    MODEL_CREATE_NO_DIRECTIONAL_LIGHTS = 0x40,
    MODEL_CREATE_NO_HAZE = 0x80,
    MODEL_CREATE_WRAP_LIGHTING = 0x100,  // light reaches round to the far side, as it does on skin
    MODEL_CREATE_FLAGS = 0x1FF,
};

// A model's state, in one word with the flags that it was created with.
enum EModelFlags : uint32_t {
    MODEL_FLAG_DISPLAY_FOLLOWS = 0x400,  // the display mode's model has the same submodels and bones
    MODEL_FLAG_PROJECTION_EFFECT = 0x800,
    MODEL_FLAG_COLOR_EFFECT = 0x1000,  // which replaces tint, colour tracks and fading
    MODEL_FLAG_FOLLOWS_ALPHA = 0x2000,
    MODEL_FLAG_FOLLOWS_SEQUENCE = 0x4000,
    MODEL_FLAG_WORLD_SPACE = 0x8000,
    MODEL_FLAG_ORIENTED = 0x20000,
    MODEL_FLAG_ANIMATED = 0x40000,  // has something that moves by itself
    MODEL_FLAG_REMOVE_WHEN_DONE = 0x80000,
    MODEL_FLAG_RETIRING = 0x100000,
    MODEL_FLAG_IGNORES_HIDING = 0x200000,
    MODEL_FLAG_SOUNDS_PLAYING = 0x400000,
    MODEL_FLAG_LINKED = 0x800000,
    MODEL_FLAG_LOADED = 0x1000000,
    MODEL_FLAG_POSED = 0x2000000,
    MODEL_FLAG_CHANGED = 0x4000000,
    MODEL_FLAG_IMPOSTOR = 0x8000000,  // may become one
    MODEL_FLAG_PARTICLES_ALIVE = 0x10000000,
    MODEL_FLAG_COLOR_CHANGED = 0x20000000,
    MODEL_FLAG_COLOR_TRACKS = 0x40000000,
    MODEL_FLAG_ANIMATED_CONSTANTS = 0x80000000,
};

enum EModelAnimateFlags : uint32_t {
    MODEL_ANIMATE_NO_IMPOSTOR_FADE = 0x1,
    MODEL_ANIMATE_KEEP_DETAIL = 0x2,  // for a second view of the same frame, such as a reflection
    MODEL_ANIMATE_HIDE_PARTICLES = 0x4,
    MODEL_ANIMATE_NO_DRAW = 0x8,         // all is posed, and nothing is added to the list
    MODEL_ANIMATE_HIDE_GEOMETRY = 0x10,  // all but particles
};

// The sequence at whose start a model sits for the pictures of its impostor.
constexpr uint32_t MODEL_SEQUENCE_IMPOSTOR = 0x8985FC36;

enum EModelLinkFlags : uint32_t {
    MODEL_LINK_REMOVE_WHEN_DONE = 0x1,  // plays once, and goes with its last particle
    MODEL_LINK_OWN_ALPHA = 0x2,
    MODEL_LINK_IGNORE_HIDING = 0x4,  // goes on while its attachment point is hidden
    MODEL_LINK_WORLD_SPACE = 0x8,    // is only placed by the parent; its owner calls ModelAnimate
    MODEL_LINK_OWN_SEQUENCE = 0x10,
};

enum EModelShaderParam : uint32_t {
    MODEL_PARAM_EFFECT_COLOR,  // red, green and blue of a colour effect, from 0 to 1
    // Places in the world, for lightning that asks for them.
    MODEL_PARAM_LIGHTNING_SOURCE,
    MODEL_PARAM_LIGHTNING_TARGET,
    MODEL_PARAM_TINT,  // for materials that take the model's colour
    MODEL_PARAMS,
};

enum EModelDisplayMode : uint32_t {
    MODEL_DISPLAY_NONE,
    MODEL_DISPLAY_SIGHT,
    MODEL_DISPLAY_COLLISION,  // its meshes, and the walls that paths go round
    MODEL_DISPLAY_COLLISION_AND_SIGHT,
    MODEL_DISPLAY_PATHS,
    MODEL_DISPLAY_NORMALS,
    MODEL_DISPLAY_SKIN_WEIGHTS,
    MODEL_DISPLAY_BOUNDS_0,
    MODEL_DISPLAY_BOUNDS_1,
    MODEL_DISPLAY_LIGHTS,
    MODEL_DISPLAY_SOUNDS,
    MODEL_DISPLAY_MODES,
};

enum EModelTextureView : uint32_t {
    MODEL_VIEW_TEXTURES,
    MODEL_VIEW_MIP_LEVELS,  // the second is red, the third green, and all others are blue
    MODEL_VIEW_FLAT,        // from white over green and yellow to red, by the number of submodels
    MODEL_TEXTURE_VIEWS,
};
