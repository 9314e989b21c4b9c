// What is known of a character. There are two copies: the target, which each report changes at once and which
// needs no view, and the one in the view, which follows as the changes are shown.
#pragma once

#include <unordered_map>

#include "Vq/AgentView/Av.h"
#include "Vq/AgentView/Core/AvSequencer.h"
#include "Vq/Protocol/CharEventMsg.h"

// The sum, kept from rising above 1, and from falling below 0 or where it was.
float AvCharStatAdd(float fraction, float change);

// Health or energy, as fractions of the maximum. What counts is the lower of the two.
struct AvCharStat {
    float GetShown() const { return std::min(current, target); }
    // Returns how much of the change there was room for.
    float Change(float change);
    void Advance(float seconds);
    // The points that are missing stay the same.
    void SetMax(uint32_t newMaximum);

    float current = 1, currentRate = 0;
    float target = 1, targetRate = 0;
    uint32_t maximum = 0;
};

struct AvCharData {
    bool IsDead() const { return status & CHAR_STATUS_DEAD; }
    AvCharStat& GetHealth() { return stats[AV_CHAR_STAT_HEALTH]; }
    const AvCharStat& GetHealth() const { return stats[AV_CHAR_STAT_HEALTH]; }
    AvStat GetStat(EAvCharStat stat) const;

    void Advance(float seconds);
    void Drain();
    // Takes what the effect means for the data. Returns what was applied of a change.
    float Take(const AvEffect& effect);
    static bool IsChangedBy(const AvEffect& effect);
    void Reset() { *this = AvCharData{.pose = pose}; }

    uint16_t guild = 0;
    ECharProfession primary = CHAR_PROFESSION_NONE, secondary = CHAR_PROFESSION_NONE;
    uint8_t level = AV_LEVEL_UNKNOWN;
    uint8_t teamColor = 0;
    uint8_t pose = 0;
    uint32_t status = 0;
    AvCharStat stats[AV_CHAR_STATS] = {};
};

// Tells the interface of the bits that it shows, if any have changed.
void AvCharAnnounceStatus(AgentId agent, uint32_t before, uint32_t now);

// The target copies, which stay where they are.
class CAvCharDataTable {
public:
    AvCharData& Get(AgentId agent) { return m_data[agent]; }
    const AvCharData* Find(AgentId agent) const;
    void Advance(float seconds);

private:
    std::unordered_map<AgentId, AvCharData> m_data;
};
