// The rules of trade between two players. Nothing changes hands until both have accepted, and then all does.
#pragma once

#include "Sandbox/Server/Social/Reach.h"
#include "Sandbox/Server/World/World.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Protocol/TradeMsg.h"

bool TradeIsOpen(const CPlayer& player);
// Whether both have done something in it. Nobody has to wait for an answer that may never come.
bool TradeIsGoingOn(const CPlayer& player);

class CTrades final : public CWorldRules {
public:
    explicit CTrades(CGameServer& server);

    void OnPlayerLeave(CPlayer& player) override;
    void OnBelongingsChange(CPlayer& player) override;

private:
    void OnAsk(CPlayer& player, const CharMsgRequestTrade& message);
    void OnCancel(CPlayer& player, const TradeMsgCancel&);
    void OnAccept(CPlayer& player, const TradeMsgAccept&);
    template <class Message>
    void OnChange(CPlayer& player, const Message& message);

    CReach& m_reach;
};
