#include "Vq/Ui/Game/View/GmProximity.h"

#include <ranges>

#include "Base/Rtl/Find.h"
#include "Base/Rtl/Math.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Ui/Game/Actions/GmCoreAction.h"

namespace {

// Things leave the list further away than they join it, so that nothing flickers at the edge.
constexpr float JOIN_RADIUS = 138, KEEP_RADIUS = 156;
constexpr float SCAN_SECONDS = 0.2f;
constexpr uint32_t FILTER = AV_FILTER_FRIEND | AV_FILTER_COMPANION | AV_FILTER_HENCHMAN | AV_FILTER_NPC |
                            AV_FILTER_GADGET | AV_FILTER_ITEM | AV_FILTER_NO_DEAD |
                            AV_FILTER_NO_RESERVED_ITEM | AV_FILTER_NO_CONTROLLED;

bool IsWithin(AgentId agent, const Coord3f& player, float radius) {
    return AvValidate(agent) && MathLengthSq(AvGetPosition(agent) - player) <= radius * radius;
}

}  // namespace

template <class Test>
void CGmProximity::RemoveIf(Test&& test) {
    for (size_t i = m_list.Count(); i--;) {
        const UiProximity entry = m_list[i];
        if (!test(entry.agent)) continue;
        m_list.RemoveAt(i);
        FrameBroadcastMsg(UI_MSG_PROXIMITY_LEAVE, entry);
    }
}

void CGmProximity::Clear() {
    RemoveIf([](AgentId) { return true; });
    m_secondsSinceScan = 0;
}

void CGmProximity::Update(float seconds) {
    const AgentId own = AvGetControlledAgent();
    if (!AvValidate(own)) return Clear();
    const Coord3f player = AvGetPosition(own);
    RemoveIf([&](AgentId agent) { return !IsWithin(agent, player, KEEP_RADIUS); });

    m_secondsSinceScan += seconds;
    if (m_secondsSinceScan < SCAN_SECONDS) return;
    m_secondsSinceScan = std::fmod(m_secondsSinceScan, SCAN_SECONDS);
    Scan(player);
}

void CGmProximity::Scan(const Coord3f& player) {
    m_found.Clear();
    AvFindAgentsInRect(
        {player.x - KEEP_RADIUS, player.y - KEEP_RADIUS, player.x + KEEP_RADIUS, player.y + KEEP_RADIUS},
        FILTER, m_found);
    RemoveIf([&](AgentId agent) { return !std::ranges::count(m_found, agent); });

    for (const AgentId agent : m_found | std::views::reverse) {
        if (FindBy(m_list, &UiProximity::agent, agent) || !IsWithin(agent, player, JOIN_RADIUS)) continue;
        const UiProximity entry = {agent, GmCoreActionGetDefault(agent)};
        if (!GmProximityIsInteractionKind(entry.action)) continue;
        m_list.Add(entry);
        FrameBroadcastMsg(UI_MSG_PROXIMITY_JOIN, entry);
    }
}
