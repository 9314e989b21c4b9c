#include "Sandbox/Server/Social/Reach.h"

#include "Sandbox/Server/Auth/AuthAreas.h"
#include "Sandbox/Server/World/World.h"

// He may ask three times in a row, and then as often as the time passes that each question costs.
static constexpr uint32_t COST_MS = 10'000, CREDIT_MS = 2 * COST_MS;

CReach::CReach(CGameServer&, CAuthServer& auth) : m_auth(auth) {}

bool CReach::MayReach(const NetGuid& from, const NetGuid& to) const { return AuthMayReach(m_auth, from, to); }

bool CReach::MayReach(const CPlayer& from, std::u16string_view name) const {
    const Result<Character> other = m_auth.GetAccounts().FindCharacter(name);
    return !other || MayReach(from.character.account, other->account);
}

bool CReach::Ask(ERequest request, const NetGuid& from, const NetGuid& to) {
    const uint64_t nowMs = m_auth.GetGame().GetLoop().GetMs();
    std::erase_if(m_paidUntilMs, [&](const auto& entry) { return entry.second <= nowMs; });
    if (!MayReach(from, to)) return false;
    uint64_t& paidUntilMs = m_paidUntilMs.try_emplace({request, from, to}, nowMs).first->second;
    if (paidUntilMs > nowMs + CREDIT_MS) return false;
    paidUntilMs += COST_MS;
    return true;
}

void CReach::Answer(ERequest request, const NetGuid& from, const NetGuid& to, bool accepts) {
    const Question question = {request, from, to};
    if (accepts)
        m_paidUntilMs.erase(question);
    else
        m_paidUntilMs[question] = m_auth.GetGame().GetLoop().GetMs() + CREDIT_MS + REACH_REFUSED_MS;
}

TArray<CPlayer*> ReachFilter(const CPlayer& from, std::span<CPlayer* const> to) {
    const CReach& reach = *from.game.world.server.FindRules<CReach>();
    TArray<CPlayer*> reached(to);
    reached.RemoveIf([&](const CPlayer* player) { return !reach.MayReach(from, *player); });
    return reached;
}
