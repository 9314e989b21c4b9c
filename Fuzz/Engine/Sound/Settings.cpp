#include "Base/Rtl/Prop.h"
#include "Base/Rtl/Str.h"
#include "Engine/Sound/SndCategory.h"
#include "Engine/Sound/SndReverb.h"
#include "Fuzz/Fuzz.h"

// The same text as categories and as the presets of rooms, with a sound that marks a place of each.
void FuzzInput(std::span<const std::byte> input) {
    static PropContext s_context(true);
    static const CPropScope s_scope(&s_context);
    CProfile profile;
    profile.AddText(FuzzGetText(input));

    SndCategoriesRead(profile);
    for (const float availability : {0.0f, 0.5f, 1.0f}) SndCategoriesUpdate(availability);
    for (const ProfileSection& section : profile.GetSections()) {
        const SndCategory& category = SndCategoryGet(SndKeyFromName(StrToUtf8(section.name)));
        ASSERT(category.limit >= 0 && category.soundType < static_cast<int32_t>(SND_NUM_TYPES));
    }
    SndReverbReadPresets(profile);
    const SndReverbZone zones[] = {{0, 1}, {1, 0.5f}, {0, 1}, {-1, 1}};
    SndReverbBlend(zones);
    const SndReverbProps& room = SndGetState().environment;
    ASSERT(room.reverb <= 2000 && room.decayTime >= 0.1f && room.decayTime <= 20.1f);
    SndReverbClear();
    SndCategoriesClear();
}

std::vector<ByteArray> FuzzSeeds() {
    return {FuzzSeedText(u"[fire]\r\nVolume=-300\r\nEffects=-500\r\nMinSounds=2\r\nMaxSounds=12\r\n"
                         u"SoundType=1\r\n3DMode=2\r\nSolo=1\r\n[toolongname]\r\nMute=1\r\n"),
            FuzzSeedText(u"[cave]\nRoomEffect=-500\nDecayTime=2.9\nReflections=-602\nReflectionsPan=0,1,-1\n"
                         u"Reverb=-302\nReverbDelay=0.022\nEnvironmentDiffusion=1\nAirAbsorptionHF=-5\n")};
}
