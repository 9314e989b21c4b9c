// Switches to combat music while the party fights against enough danger, and back.
//
//     AvMusicUpdate(seconds, isAlerted, [](AvDanger& danger) { for (...) danger.AddFoe(...); });
#pragma once

#include <cstdint>

// Sums up the levels of the living characters.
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
// Calls `measure` once a second, except in outposts.
void AvMusicUpdate(float seconds, bool isAlerted, void (*measure)(AvDanger&));
// Call it when the party attacks or is attacked.
void AvMusicResetCombatTimer();
// `index` is a row of ConstMusicGet; other numbers do nothing.
void AvMusicSetByIndex(uint32_t index);
