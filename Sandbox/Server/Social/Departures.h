// The rules of setting out together: the leader chooses a mission, or a battle from the list, and the party
// is locked while a countdown runs that he may cancel.
#pragma once

#include "Sandbox/Server/Social/Parties.h"

constexpr uint32_t DEPARTURE_SECONDS = 5;

class CDepartures final : public CWorldRules, private IPartyWatcher {
public:
    explicit CDepartures(CGameServer& server);

    void OnActorDeath(CActor& victim, CActor* killer) override;

private:
    void OnPartyChange(CParty&) override {}
    void OnPartyLeave(CParty& party, CPlayer& player) override;

    void SetOut(CPlayer& player, uint32_t mission);
    void Depart(CParty& party, uint32_t mission);
    void Update(CParty& party, bool isChoosing, bool isCounting);

    void OnEnterHall(CPlayer& player, const PartyMsgEnter&);
    void OnCancelEnter(CPlayer& player, const PartyMsgCancelEnter&);
    void OnChoose(CPlayer& player, const PartyMsgBattleChoose& message);
    void OnJoin(CPlayer& player, const PartyMsgBattleJoin& message);
    void OnJoinMission(CPlayer& player, const PartyMsgBattleJoinMission& message);
    void OnLeaveBattle(CPlayer& player, const PartyMsgBattleLeave&);
    void OnAskChoice(CPlayer& player, const PartyMsgAskMissionChoice&);
    void OnRedirect(CPlayer& player, const PartyMsgRedirect&);

    CParties& m_parties;
};
