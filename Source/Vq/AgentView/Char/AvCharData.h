// A character's data. There are two copies: the reported one, which exists even without a view and which
// every report changes at once, and the view's, which changes when the effects are shown.
#pragma once

#include <unordered_map>

#include "Vq/AgentView/Av.h"
#include "Vq/AgentView/Core/AvSequencer.h"
#include "Vq/Protocol/CharEventMsg.h"

// Adds the change. The result doesn't rise above 1, nor fall below the lesser of 0 and the old value.
float AvCharStatAdd(float fraction, float change);

// Health or energy, as fractions of the maximum. The lower of `current` and `target` is shown.
struct AvCharStat {
    float GetShown() const { return std::min(current, target); }
    // Returns the part of the change that fitted within the limits.
    float Change(float change);
    void Advance(float seconds);
    // Keeps the number of missing points.
    void SetMax(uint32_t newMaximum);

    float current = 1, currentRate = 0;
    float target = 1, targetRate = 0;
    uint32_t maximum = 0;
};

struct AvCharData {
    bool IsDead() const { return status & CHAR_STATUS_DEAD; }
    AvCharStat& GetHealth() { return stats[AV_CHAR_STAT_HEALTH]; }
    AvStat GetStat(EAvCharStat stat) const;

    void Advance(float seconds);
    void Drain();
    // Applies the effect to the data. Returns the part of a change that fitted within the limits.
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

// Broadcasts changes of the status bits that the interface shows.
void AvCharAnnounceStatus(AgentId agent, uint32_t before, uint32_t now);

// The reported data of all characters. References stay valid.
class CAvCharDataTable {
public:
    AvCharData& Get(AgentId agent) { return m_data[agent]; }
    const AvCharData* Find(AgentId agent) const;
    void Advance(float seconds);

private:
    std::unordered_map<AgentId, AvCharData> m_data;
};
