// The sounds of fights, steps, voices and spells. Sounds that the views play have the ids of AvSoundIds.h and
// AvFiles.h, and models use the ids here. Each is a script that picks one of a few clips and varies the
// pitch.
//
//     wolf.soundKeys = FoleyListVoice(FOLEY_VOICE_WOLF);
//     burst.sequences[0].sounds.Add({FoleyGetFile(FOLEY_BLAST)});
#pragma once

#include "Base/File/FilePath.h"
#include "Base/Rtl/Array.h"

enum EFoley : uint32_t {
    FOLEY_SWING,
    FOLEY_BOWSTRING,
    FOLEY_CAST,
    FOLEY_BOLT,
    FOLEY_FIRE,
    FOLEY_FROST,
    FOLEY_SPARK,
    FOLEY_BLAST,
    FOLEY_HEAL,
    FOLEY_BOON,
    FOLEY_BURDEN,
    FOLEY_CALL,
    FOLEY_FANFARE,
    FOLEY_FIZZLE,
    FOLEY_SPLASH,
    FOLEY_CREAK,
    FOLEY_RATCHET,
    FOLEY_COINS,
    FOLEY_RUSTLE,
    FOLEY_JINGLE,
    FOLEY_STEP_EARTH,
    FOLEY_STEP_STONE,
    FOLEY_STEP_WATER,
    FOLEY_KINDS,
};
constexpr FileId FoleyGetFile(EFoley sound) { return 0x206000 + uint32_t(sound); }
// The same sounds without a position in the world, for models in windows.
constexpr FileId FoleyGetWindowFile(EFoley sound) { return 0x206040 + uint32_t(sound); }

// A map's music, which plays only during fights.
constexpr FileId FOLEY_FILE_COMBAT_MUSIC = 0x2060F0;

enum EFoleyVoice : uint32_t {
    FOLEY_VOICE_MAN,
    FOLEY_VOICE_WOMAN,
    FOLEY_VOICE_WOLF,
    FOLEY_VOICE_BOAR,
    FOLEY_VOICE_CRAB,
    FOLEY_VOICE_GIANT,
    FOLEY_VOICE_WISP,
    FOLEY_VOICES,
};
enum EFoleyCry : uint32_t { FOLEY_CRY_EFFORT, FOLEY_CRY_PAIN, FOLEY_CRY_DEATH, FOLEY_CRIES };
constexpr FileId FoleyGetCry(EFoleyVoice voice, EFoleyCry cry) {
    return 0x206080 + voice * uint32_t(FOLEY_CRIES) + cry;
}

// A list for ModelDesc::soundKeys.
using FoleyKeys = TArray<std::pair<uint32_t, FileId>>;
FoleyKeys FoleyListVoice(EFoleyVoice voice);
FoleyKeys FoleyListSteps();
FoleyKeys FoleyListSwing(EFoley swing);
