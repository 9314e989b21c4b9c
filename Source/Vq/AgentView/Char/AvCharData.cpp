#include "Vq/AgentView/Char/AvCharData.h"

#include "Vq/AgentView/Core/AvUtil.h"
#include "Vq/AgentView/Fx/AvMap.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"

float AvCharStatAdd(float fraction, float change) {
    return std::clamp(fraction + change, std::min(fraction, 0.0f), 1.0f);
}

float AvCharStat::Change(float change) {
    const float before = GetShown();
    target = AvCharStatAdd(before, change);
    return target - before;
}

void AvCharStat::Advance(float seconds) {
    if (targetRate) target = AvCharStatAdd(target, targetRate * seconds);
    if (currentRate) current = AvCharStatAdd(current, currentRate * seconds);
}

void AvCharStat::SetMax(uint32_t newMaximum) {
    if (!newMaximum) {
        *this = {};
    } else if (maximum) {
        const float ratio = static_cast<float>(maximum) / static_cast<float>(newMaximum);
        for (float* fraction : {&current, &target}) *fraction = std::min(1 - (1 - *fraction) * ratio, 1.0f);
        currentRate *= ratio;
        targetRate *= ratio;
    }
    maximum = newMaximum;
}

AvStat AvCharData::GetStat(EAvCharStat which) const {
    const AvCharStat& stat = stats[which];
    const float fraction = IsDead() ? 0 : std::clamp(stat.GetShown(), 0.0f, 1.0f);
    return {fraction, stat.maximum, IsDead() ? 0 : stat.targetRate, std::max(stat.current, 0.0f), status};
}

void AvCharData::Advance(float seconds) {
    for (AvCharStat& stat : stats) stat.Advance(seconds);
}

void AvCharData::Drain() {
    for (AvCharStat& stat : stats) stat.target = stat.targetRate = 0;
}

float AvCharData::Take(const AvEffect& effect) {
    float applied = 0;
    std::visit(TAvOverload{
                   [&](const Av::ChangeHealth& damage) {
                       if (!(damage.flags & AV_DAMAGE_HARMLESS)) applied = GetHealth().Change(damage.delta);
                   },
                   [&](const Av::ChangeStat& change) { applied = stats[change.stat].Change(change.delta); },
                   [&](const Av::ChangeEnergy& change) {
                       applied = stats[AV_CHAR_STAT_ENERGY].Change(change.delta);
                   },
                   [&](const Av::SetStat& set) {
                       stats[set.stat].current = set.fraction;
                       stats[set.stat].currentRate = set.rate;
                   },
                   [&](const Av::SetStatMaximum& set) {
                       AvCharStat& stat = stats[set.stat];
                       if (IsDead())
                           stat.maximum = set.maximum;
                       else
                           stat.SetMax(set.maximum);
                       if (AvMapGetKind() == MISSION_MAP_OUTPOST) stat.target = 1;
                   },
                   [&](const Av::SetStatPendingRate& set) { stats[set.stat].targetRate = set.rate; },
                   [&](const Av::SetStatus& set) {
                       if (set.status & CHAR_STATUS_DEAD && !(set.keepBits && IsDead())) Drain();
                       status = set.status;
                   },
                   [&](const Av::ChangeLevel& change) { level = change.level; },
                   [](const auto&) {},
               },
               effect);
    return applied;
}

bool AvCharData::IsChangedBy(const AvEffect& effect) {
    using namespace Av;
    return AvIsAny<ChangeHealth, ChangeStat, ChangeEnergy, SetStat, SetStatMaximum, SetStatPendingRate,
                   SetStatus, ChangeLevel>(effect);
}

void AvCharAnnounceStatus(AgentId agent, uint32_t before, uint32_t now) {
    constexpr uint32_t shown = 0x8000'8892;
    if (const uint32_t changed = (before ^ now) & shown)
        FrameBroadcastMsg(UI_MSG_CHAR_STATUS_CHANGED, {agent, now & shown, changed});
}

const AvCharData* CAvCharDataTable::Find(AgentId agent) const {
    const auto found = m_data.find(agent);
    return found == m_data.end() ? nullptr : &found->second;
}

void CAvCharDataTable::Advance(float seconds) {
    for (auto& [agent, data] : m_data) data.Advance(seconds);
}
