// What a player shows his side without typing: call-outs, and strokes on the compass. And a game master's
// leap.
#pragma once

#include "Sandbox/Server/World/World.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Protocol/CharSceneMsg.h"

class CSignals final : public CWorldRules {
public:
    explicit CSignals(CGameServer& server);

private:
    void OnCallout(CPlayer& player, const CharMsgCallout& msg);
    void OnCalloutEffect(CPlayer& player, const CharMsgCalloutEffect& msg);
    void OnCalloutSkill(CPlayer& player, const CharMsgCalloutSkill& msg);
    void OnCalloutWeapons(CPlayer& player, const CharMsgCalloutWeapons& msg);
    void OnDraw(CPlayer& player, const CharMsgCompassDraw& msg);
    void OnTeleport(CPlayer& player, const CharMsgTeleport& msg);
};
