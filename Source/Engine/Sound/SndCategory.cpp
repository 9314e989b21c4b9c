#include "Engine/Sound/SndCategory.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"
#include "Engine/Sound/Snd.h"
#include "Engine/Sound/SndReverbProps.h"
#include "Engine/Sound/SndVolume.h"

namespace {

constexpr size_t NAME_MAX_LENGTH = 7;
constexpr int32_t CATEGORY_SOUNDS_MAX = 1000;

std::unordered_map<uint32_t, SndCategory> s_categories;
bool s_hasFile;
bool s_hasSolo;

void UpdateLimit(SndCategory& category, float availability) {
    if ((s_hasSolo && !category.isSolo) || category.isMuted) {
        category.limit = 0;
        return;
    }
    const auto range = static_cast<float>(category.maxSounds - category.minSounds);
    const int32_t limit = category.minSounds + static_cast<int32_t>(std::lround(range * availability));
    // Small changes would switch voices to and fro.
    if (std::abs(limit - category.limit) > 1) category.limit = limit;
}

}  // namespace

SndCategory& SndCategoryGet(uint32_t key) {
    const auto [entry, isNew] = s_categories.try_emplace(key);
    if (isNew && !s_hasFile) entry->second = {.minSounds = 4, .maxSounds = 12, .limit = 8};
    return entry->second;
}

void SndCategoriesLoad(const FilePath& path) {
    s_hasFile = false;
    if (path.IsEmpty()) return;
    CProfile profile;
    if (!profile.AddFile(path)) {
        LogPrintf(LOG_ERROR, "Sound: Failed to load category init file %s", path.GetDisplayName());
        return;
    }
    SndCategoriesRead(profile);
}

void SndCategoriesRead(const CProfile& profile) {
    s_hasFile = true;
    for (const ProfileSection& section : profile.GetSections()) {
        if (section.name.empty()) continue;
        if (section.name.size() > NAME_MAX_LENGTH) {
            LogPrintf(LOG_ERROR, "Sound: Category name '%s' is longer than seven characters", section.name);
            continue;
        }
        const auto get = [&](std::u16string_view key, int32_t fallback, int32_t minimum, int32_t maximum) {
            return std::clamp(profile.Get(section.name, key).ToInt(fallback), minimum, maximum);
        };
        SndCategory& category = s_categories[SndKeyFromName(StrToUtf8(section.name))];
        category.volume = get(u"Volume", 0, SND_SILENT, -SND_SILENT);
        category.effects = get(u"Effects", SND_SILENT, SND_SILENT, SND_ROOM_SEND_MAX);
        category.minSounds = get(u"MinSounds", 4, 0, CATEGORY_SOUNDS_MAX);
        category.maxSounds = get(u"MaxSounds", 8, 0, CATEGORY_SOUNDS_MAX);
        category.soundType = get(u"SoundType", 0, 0, SND_NUM_TYPES - 1);
        category.mode3d = get(u"3DMode", 0, 0, 3);
        category.isSolo = get(u"Solo", 0, 0, 1);
        category.isMuted = get(u"Mute", 0, 0, 1);
        category.limit = category.maxSounds;
        s_hasSolo = s_hasSolo || category.isSolo;
    }
    SndCategoriesUpdate(1);
}

void SndCategoriesUpdate(float availability) {
    for (auto& [key, category] : s_categories) UpdateLimit(category, availability);
}

void SndCategoriesClear() {
    s_categories.clear();
    s_hasFile = s_hasSolo = false;
}
