// The rules of the party search: a party's advert is shown in all districts of its outpost, and two of one
// district that have asked for each other become one.
#pragma once

#include "Sandbox/Server/Social/Parties.h"

class CPartySearch final : public CWorldRules, private IPartyWatcher {
public:
    explicit CPartySearch(CGameServer& server);

    void OnPlayerEnter(CPlayer& player) override;

private:
    void OnPartyChange(CParty& party) override;
    void OnPartyLeave(CParty& party, CPlayer& player) override;
    void OnPartyEnd(CParty& party) override;

    void OnPublish(CPlayer& player, const PartyMsgSearchPublish& message);
    void OnUnpublish(CPlayer& player, const PartyMsgSearchUnpublish&);
    void OnSetCategory(CPlayer& player, const PartyMsgSearchSetCategory& message);
    void OnAsk(CPlayer& player, const PartyMsgSearchRequest& message);
    void OnDropRequest(CPlayer& player, const PartyMsgSearchDropRequest& message);

    uint32_t TakeId(const CGame& game);
    void TellEntry(CPlayer& reader, CParty& party) const;

    CParties& m_parties;
    CReach& m_reach;
    uint32_t m_lastId = 0, m_lastOrder = 0;
};
