#include "Vq/Const/ConstEffect.h"

#include <algorithm>

namespace {

constexpr FileId FIRST_EFFECT_FILE = 0x204000, FIRST_AURA_FILE = 0x204A00, FIRST_BANG_FILE = 0x204B00;

constexpr uint32_t s_glow[GLOWS] = {0x005E94, 0x409400, 0xC00000, 0x008000, 0x800080, 0x0000C0,
                                    0xE987A7, 0xC8C800, 0x848EB5, 0x8CF7F7, 0x606000};

constexpr StreakData Streak(float fadeSeconds, int8_t hue, int8_t saturation, int8_t value, uint8_t alpha) {
    return {128, fadeSeconds, STREAK_TEXTURE, hue, saturation, value, alpha};
}
// From row 9 on, the streaks of conjured weapons: three by form, then ten by kind.
constexpr StreakData s_streakClass[STREAK_CLASSES] = {
    {},
    Streak(0.15f, 0, -100, 100, 110),
    Streak(0.25f, 0, -100, 100, 90),
    Streak(0.3f, 20, 20, 100, 190),
    Streak(0.3f, 0, 20, 50, 190),
    Streak(0.3f, 66, 0, 60, 190),
    Streak(0.3f, -80, 0, 80, 190),
    Streak(0.3f, -40, 0, 60, 190),
    Streak(0.1f, 30, 20, 100, 190),
    Streak(1.5f, -85, -40, 60, 200),
    Streak(0.5f, 25, -20, 100, 200),
    Streak(1, 100, -20, 80, 160),
    Streak(1, 0, -100, 100, 160),
    Streak(1, 0, 20, 60, 160),
    Streak(1, 15, 20, 80, 160),
    Streak(1, 30, 20, 100, 160),
    Streak(1, 60, 0, 70, 160),
    Streak(1, 90, 0, 80, 160),
    Streak(1, -90, 0, 80, 160),
    Streak(1, -70, 0, 60, 160),
    Streak(1, -45, 0, 60, 160),
    Streak(1, -20, 0, 70, 160),
};

constexpr uint32_t s_musicKeys[MUSICS] = {
    0x3060A72D, 0x30000644, 0xDEC204ED, 0x301455B5, 0x8F9F524F, 0x38971ACC, 0x38AD32DA, 0x746F4345,
    0x8F7126FE, 0x9CF5CEBB, 0x30028B4E, 0xF87CE8BA, 0x36E8942E, 0x30034C44, 0x30079165, 0x300BD686,
    0x36F128D3, 0x3FC40204, 0x4896DB35, 0x5169B466, 0x5A3C8D97, 0x5443E1CD, 0x3000074B,
};

}  // namespace

EffectData ConstEffectGet(uint32_t effect) {
    ASSERT(effect < EFFECTS);
    const bool isComposed = effect >= EFFECT_FIRST_COMPOSED && effect < ConstEffectCompose(EFFECT_SHAPES, 0);
    return {isComposed || std::ranges::count(EFFECT_SINGLES, effect) ? FIRST_EFFECT_FILE + effect : 0};
}

AuraData ConstAuraGet(uint32_t aura) {
    ASSERT(aura < AURAS);
    if (aura >= AURA_FIRST_OF_HATS) aura = AURA_FESTIVE;
    return {aura < AURAS_WITH_FILES ? FIRST_AURA_FILE + aura : 0};
}

GlowData ConstGlowGet(uint32_t glow) {
    ASSERT(glow < GLOWS);
    return {s_glow[glow]};
}

NpcBangData ConstNpcBangGet(uint32_t bang) {
    ASSERT(bang < NPC_BANGS);
    if (bang == NPC_BANG_NEXT_STEP) bang = NPC_BANG_REWARD;
    if (bang == NPC_BANG_STORY_QUEST) bang = NPC_BANG_QUEST;
    const FileId first = FIRST_BANG_FILE + bang * uint32_t(std::extent_v<decltype(NpcBangData::files)>);
    return {{first, first + 1, first + 2}};
}

const StreakData& ConstStreakGet(uint32_t streakClass) {
    ASSERT(streakClass < STREAK_CLASSES);
    return s_streakClass[streakClass];
}

MusicData ConstMusicGet(uint32_t music) {
    constexpr int32_t STATE_NORMAL = 0, STATE_CHOSEN = 4;
    ASSERT(music < MUSICS);
    return {music == MUSICS - 1 ? STATE_NORMAL : STATE_CHOSEN, s_musicKeys[music]};
}
