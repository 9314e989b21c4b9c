#include "Vq/AgentView/Fx/AvMusic.h"

#include "Engine/Sound/Snd.h"
#include "Vq/AgentView/Fx/AvMap.h"
#include "Vq/AgentView/Keys/AvSoundIds.h"
#include "Vq/Const/ConstEffect.h"

namespace {

constexpr float POLL_SECONDS = 1, CALM_SECONDS = 30, SAFE_CALM_SECONDS = 5;
constexpr float DANGER_SAFE = 0.1f, DANGER_SLIGHT = 0.2f, DANGER_COMBAT = 0.5f, DANGER_GREAT = 1.5f;

struct Music {
    float pollSeconds = 0;
    float calmSeconds = CALM_SECONDS;
    float danger = 0;
    bool isCombat = false;
} s_music;

bool WantsCombat(bool isAlerted) {
    const auto& [pollSeconds, calmSeconds, danger, isCombat] = s_music;
    if (!isCombat) return isAlerted && calmSeconds < CALM_SECONDS && danger >= DANGER_COMBAT;
    if (danger <= DANGER_SAFE && calmSeconds >= SAFE_CALM_SECONDS) return false;
    return isAlerted || calmSeconds < CALM_SECONDS;
}

// The two flags tell the music's script what the party has overcome.
void SetContext(int32_t state, bool hadGlowingFoe, bool wasGreatDanger) {
    SndSetVariable(AV_MUSIC_VAR_GLOWING_FOE, hadGlowingFoe);
    SndSetVariable(AV_MUSIC_VAR_GREAT_DANGER, wasGreatDanger);
    SndSetMusicContext(state, 0);
}

void MayCalmDown() {
    if (!s_music.isCombat || SndGetMusicState() != AV_MUSIC_STATE_COMBAT || s_music.danger > DANGER_SLIGHT)
        return;
    s_music.isCombat = false;
    SndSetMusicContext(AV_MUSIC_STATE_NORMAL, 0);
}

}  // namespace

void AvDanger::AddFoe(uint32_t level, float cameraDistance, bool glows) {
    constexpr float NEAR = 1200, FAR = 2400;
    if (cameraDistance > FAR) return;
    const uint32_t weight = glows ? level * 4 : level;
    m_threat += cameraDistance > NEAR ? weight / 3 : weight;
    m_hasGlowingFoe |= glows;
}

float AvDanger::Get() const { return float(m_threat) / float(std::max(m_strength, 1u)); }

void AvMusicInit() {
    s_music = {};
    SndRegisterScriptFunction(AV_MUSIC_FUNCTION_MAY_CALM_DOWN, MayCalmDown);
}

void AvMusicShutdown() { SndUnregisterScriptFunction(AV_MUSIC_FUNCTION_MAY_CALM_DOWN); }

void AvMusicUpdate(float seconds, bool isAlerted, void (*measure)(AvDanger&)) {
    s_music.pollSeconds += seconds;
    s_music.calmSeconds += seconds;
    AvDanger measured;
    if (AvMapGetKind() == MISSION_MAP_OUTPOST) {
        s_music.danger = 0;
    } else if (s_music.pollSeconds >= POLL_SECONDS) {
        s_music.pollSeconds = 0;
        measure(measured);
        s_music.danger = measured.Get();
    }

    s_music.isCombat = WantsCombat(isAlerted);
    if (s_music.isCombat && SndGetMusicState() == AV_MUSIC_STATE_NORMAL)
        SetContext(AV_MUSIC_STATE_COMBAT, false, false);
    if (!s_music.isCombat && SndGetMusicState() == AV_MUSIC_STATE_COMBAT)
        SetContext(AV_MUSIC_STATE_NORMAL, measured.HasGlowingFoe(), s_music.danger >= DANGER_GREAT);
    SndSetVariable(AV_MUSIC_VAR_COMBAT, s_music.isCombat);
}

void AvMusicResetCombatTimer() { s_music.calmSeconds = 0; }

void AvMusicSetByIndex(uint32_t index) {
    if (index >= MUSICS) return;
    const MusicData music = ConstMusicGet(index);
    SndSetMusicContext(music.state, int32_t(music.key));
}
