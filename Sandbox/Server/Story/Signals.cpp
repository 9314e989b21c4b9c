#include "Sandbox/Server/Story/Signals.h"

#include "Sandbox/Server/Char/Body.h"
#include "Sandbox/Server/Items/Owner.h"
#include "Sandbox/Server/Social/Party.h"
#include "Sandbox/Server/Social/Reach.h"
#include "Sandbox/Server/Story/Assets.h"
#include "Sandbox/Server/World/Words.h"
#include "Vq/Protocol/CharTalkMsg.h"

namespace {

// In an outpost everybody is of one team, so there a signal goes to the player alone.
TArray<CPlayer*> GetSide(CPlayer& player) {
    TArray<CPlayer*> side = player.game.GetPlayers();
    side.RemoveIf([&](const CPlayer* other) {
        return other != &player &&
               (player.game.desc.isOutpost || !other->HasEntered() || other->teamToken != player.teamToken);
    });
    return side;
}

void Say(CPlayer& player, const CodedWords& text) {
    if (text.empty()) return;
    for (CPlayer* listener : ReachFilter(player, GetSide(player))) {
        WordsSendPieces<CharMsgChatText>(*listener, text);
        MsgConnSend(*listener, CharMsgChatOfPlayer{uint16_t(player.id), COMM_TYPE_PARTY});
    }
}

CodedWords GetName(const CActor* actor) {
    if (actor && actor->player) return Words(TEXT_ID_LITERAL, actor->player->GetName());
    return Words(actor ? FolkGetData(FolkGetKind(*actor)).name : TEXT_ID_UNKNOWN);
}

CodedWords WordCallout(CPlayer& player, const CharMsgCallout& msg) {
    CActor& actor = *player.GetActor();
    const BodyState& body = BodyOf(actor);
    const CodedWords other = GetName(player.game.FindActor(msg.agent));
    switch (msg.kind) {
        case CHAR_CALLOUT_DEAD: return actor.isDead ? Words(TEXT_CALL_DEAD) : CodedWords();
        case CHAR_CALLOUT_ENERGY:
            return Words(TEXT_CALL_ENERGY, int32_t(BodyGetEnergy(actor)), int32_t(body.energy.GetMax()));
        case CHAR_CALLOUT_HEALTH:
            return Words(TEXT_CALL_HEALTH, int32_t(BodyGetHealth(actor)), int32_t(body.health.GetMax()));
        case CHAR_CALLOUT_EXPERIENCE:
            return Words(TEXT_CALL_EXPERIENCE, body.level, player.profile.experience);
        case CHAR_CALLOUT_MORALE: return Words(TEXT_CALL_MORALE, body.morale);
        case CHAR_CALLOUT_FOLLOWING: return Words(TEXT_CALL_FOLLOWING, other);
        case CHAR_CALLOUT_CALLED_TARGET:
        case CHAR_CALLOUT_TARGET: return Words(TEXT_CALL_TARGET, other);
        case CHAR_CALLOUT_MISSION:
            return Words(TEXT_CALL_PLACE, Words(ConstMissionGetClientData(player.game.desc.mission).name));
        default: return {};
    }
}

}  // namespace

CSignals::CSignals(CGameServer& server) : CWorldRules(server) {
    Listen(&CSignals::OnCallout, &CSignals::OnCalloutEffect, &CSignals::OnCalloutSkill,
           &CSignals::OnCalloutWeapons, &CSignals::OnDraw, &CSignals::OnTeleport);
}

void CSignals::OnCallout(CPlayer& player, const CharMsgCallout& msg) {
    Say(player, WordCallout(player, msg));
}

void CSignals::OnCalloutEffect(CPlayer& player, const CharMsgCalloutEffect& msg) {
    Say(player, Words(TEXT_CALL_EFFECT, Words(ConstSkillGetData(msg.skill).name)));
}

void CSignals::OnCalloutSkill(CPlayer& player, const CharMsgCalloutSkill& msg) {
    Say(player, Words(TEXT_CALL_SKILL, Words(ConstSkillGetData(msg.skill).name)));
}

void CSignals::OnCalloutWeapons(CPlayer& player, const CharMsgCalloutWeapons& msg) {
    TArray<CodedWords> names;
    for (const ItemId item : {msg.weapon, msg.offhand})
        if (const Pocket place = OwnerGet(player).Find(item))
            names.Add(Words(WareGetFacts(place->ware).name));
    if (names.Count() == 2) return Say(player, Words(TEXT_CALL_WEAPONS, names[0], names[1]));
    if (names.Count() == 1) Say(player, Words(TEXT_CALL_WEAPON, names[0]));
}

void CSignals::OnDraw(CPlayer& player, const CharMsgCompassDraw& msg) {
    for (CPlayer* other : ReachFilter(player, PartyOf(player).players))
        if (other != &player)
            MsgConnSend(*other, CharMsgCompassStroke{uint16_t(player.id), msg.stroke, msg.knots});
}

void CSignals::OnTeleport(CPlayer& player, const CharMsgTeleport& msg) {
    AgentPoint point = msg.point;
    if (!player.IsGameMaster() || !PathLocatePoint(player.game.GetMoves().GetPaths(), point)) return;
    player.GetActor()->Interrupt();
    player.game.GetMoves().Teleport(player.GetActor()->agent, point);
}
