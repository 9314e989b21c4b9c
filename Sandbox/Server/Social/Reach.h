// Whether one player may reach another, and how often he may ask her for something. All that goes from player
// to player passes here first: what he says, where she is, and whatever waits for her answer. Players are
// named by their accounts.
//
//     for (CPlayer* listener : ReachFilter(speaker, present)) Tell(*listener, line);
//     if (!m_reach.Ask(REQUEST_TRADE, player, partner)) return Refuse();  // after all other checks
#pragma once

#include "Sandbox/Server/Auth/AuthServer.h"
#include "Sandbox/Server/World/Player.h"

// Whoever has been refused waits so long before he may ask for the same again.
constexpr uint32_t REACH_REFUSED_MS = 20'000;

enum ERequest : uint8_t { REQUEST_PARTY, REQUEST_CHALLENGE, REQUEST_TRADE, REQUEST_GUILD };

class CReach final : public IGameRules {
public:
    CReach(CGameServer& server, CAuthServer& auth);

    bool MayReach(const NetGuid& from, const NetGuid& to) const;
    bool MayReach(const CPlayer& from, const CPlayer& to) const {
        return MayReach(from.character.account, to.character.account);
    }
    // Whoever has a character of that name, whether he plays it now or not. Nobody can always be reached.
    bool MayReach(const CPlayer& from, std::u16string_view name) const;

    // Notes that he asks her, unless he may not: she ignores him, has just refused, or was asked too often.
    bool Ask(ERequest request, const NetGuid& from, const NetGuid& to);
    bool Ask(ERequest request, const CPlayer& from, const CPlayer& to) {
        return Ask(request, from.character.account, to.character.account);
    }
    // She answers.
    void Answer(ERequest request, const NetGuid& from, const NetGuid& to, bool accepts);
    void Answer(ERequest request, const CPlayer& from, const CPlayer& to, bool accepts) {
        Answer(request, from.character.account, to.character.account, accepts);
    }

private:
    using Question = std::tuple<ERequest, NetGuid, NetGuid>;

    CAuthServer& m_auth;
    std::map<Question, uint64_t> m_paidUntilMs;  // each question costs him some time
};

// Those of them whom he may reach.
TArray<CPlayer*> ReachFilter(const CPlayer& from, std::span<CPlayer* const> to);
