// Steers the music into combat while the party fights against enough danger, and out of it again.
//
//     AvMusicUpdate(seconds, isAlerted, [](AvDanger& danger) { for (...) danger.AddFoe(...); });
#pragma once

#include <cstdint>

// Gathered over the living characters.
class AvDanger {
public:
    void AddPartyMember(uint32_t level) { m_strength += level; }
    void AddFoe(uint32_t level, float cameraDistance, bool glows);

    float Get() const;
    bool HasGlowingFoe() const { return m_hasGlowingFoe; }

private:
    uint32_t m_strength = 0, m_threat = 0;
    bool m_hasGlowingFoe = false;
};

void AvMusicInit();
void AvMusicShutdown();
// `measure` is called once a second, outside outposts.
void AvMusicUpdate(float seconds, bool isAlerted, void (*measure)(AvDanger&));
// An attack has passed between the party and someone outside it.
void AvMusicResetCombatTimer();
bool AvMusicIsCombat();
// A row of ConstMusicGet; any other number does nothing.
void AvMusicSetByIndex(uint32_t index);
