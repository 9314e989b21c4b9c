// The script of a cinematic (cut-scene) as the server sends it: statements with up to four values each. A
// single table describes how each kind is stored, for both reader and writer. Any thread may call.
//
//     CineScript script;
//     script.statements.Add({CINE_CAPTION, 1, 2500, script.AddText(words), 4});   // in sequence 1, after 2.5 s
//     const CineScript same = CiScriptParse(CiScriptWrite(script));
#pragma once

#include <string>

#include "Base/Rtl/Array.h"

// The comments name the values from `a` on. Characters and points are tokens, angles are signed degrees,
// volumes and amounts are percentages.
enum ECineStatement : uint8_t {
    CINE_WAIT = 1,                // keeps the script alive until its time
    CINE_POINT = 8,               // token, x, y, z
    CINE_POINT_ON_GROUND,         // token, x, y
    CINE_UNCOVER,                 // ms
    CINE_COVER,                   // ms
    CINE_COVER_TINTED,            // ms, tint
    CINE_FADE_SOUNDS,             // category, volume, ms
    CINE_EFFECT,                  // file, volume
    CINE_EFFECT_AT_CHARACTER,     // character, file, volume
    CINE_MUSIC,                   // file, volume
    CINE_EFFECT_AT_POINT,         // point, file, volume
    CINE_VOICE,                   // file, volume
    CINE_VOICE_OF_CHARACTER,      // character, file, volume
    CINE_FADE_ENVIRONMENT,        // from tag, to tag, ms
    CINE_SHAKE,                   // strength, ms
    CINE_SHAKE_SMOOTH,            // amplitude, period in hundredths of a second, ms
    CINE_ANGLE,                   // distance, yaw, pitch, approach
    CINE_ANGLE_HOLD,              // approach, in `d`
    CINE_FOV,                     // angle, approach
    CINE_FOV_HOLD,                // approach, in `b`
    CINE_HEIGHT_OF_CHARACTER,     // character
    CINE_HEIGHT_RESET,            //
    CINE_LOOK_AT_CHARACTER,       // character, approach
    CINE_LOOK_AT_POINT,           // point, approach
    CINE_LOOK_OVER_POINT,         // point, approach, the character whose height counts
    CINE_LOOK_AT_START,           // approach, in `b`
    CINE_FOLLOW_CHARACTER,        // character
    CINE_CAPTION,                 // text, seconds
    CINE_FADE_CHARACTER = 37,     // character, opacity, ms
    CINE_SAY = 40,                // character, text
    CINE_SAY_TWO,                 // character, text, a second text that the sound's script shows later
    CINE_HIDE_WEAPONS = 44,       // character, whether
    CINE_ANIMATE = 50,            // character, animation
    CINE_ANIMATE_LOOP,            // character, animation
    CINE_ANIMATE_OFFSET,          // character, animation, offset
    CINE_ANIMATE_LOOP_OFFSET,     // character, animation, offset
    CINE_ANIMATE_LOOP_END,        // character
    CINE_MODEL_SEQUENCE_LOOP,     // character, sequence
    CINE_MODEL_SEQUENCE_STOP,     // character, sequence
    CINE_MODEL_SEQUENCE_RATE,     // character, sequence, rate
    CINE_MODEL_SEQUENCE,          // character, sequence
    CINE_LABEL = 76,              // text, smaller text, ms
    CINE_POST_PROC_FADE_IN = 82,  // ms
    CINE_POST_PROC_BLOOM,         // amount
    CINE_POST_PROC_FILTER,        // amount, zoom
    CINE_POST_PROC_FADE_OUT,      // ms
    CINE_POST_PROC_TINT,          // amount, saturation, tint
    CINE_TERRAIN_UPDATES = 89,    // whether
    CINE_REPEAT,                  // how often to repeat the statements with this trigger
    CINE_STATEMENTS = 95,
};

// How the camera reaches a keyframe.
enum ECineApproach : uint32_t {
    CINE_CUT = 0,
    CINE_GLIDE = 0x1,  // also any other bit
    CINE_YAW_DOWN = 0x2,
    CINE_YAW_UP = 0x4,  // without a direction, the shorter way
    CINE_EASE_IN = 0x8,
    CINE_EASE_OUT = 0x10,
};

struct CineStatement {
    ECineStatement kind;
    uint8_t sequence = 0;  // points have no sequence, time or trigger
    uint32_t timeMs = 0;   // from the sequence's start
    uint32_t a = 0, b = 0, c = 0, d = 0;
    uint8_t trigger = 0;

    bool IsPoint() const { return kind == CINE_POINT || kind == CINE_POINT_ON_GROUND; }
    bool operator==(const CineStatement&) const = default;
};

struct CineScript {
    TArray<CineStatement> statements;
    TArray<std::u16string> texts;  // statements refer to them by index

    uint32_t AddText(std::u16string_view text) {
        return static_cast<uint32_t>(texts.Add(std::u16string(text)));
    }
};

// If the stream breaks off or has an unknown statement, this is logged, and the statements before it are
// returned.
CineScript CiScriptParse(std::span<const std::byte> bytes);
ByteArray CiScriptWrite(const CineScript& script);
