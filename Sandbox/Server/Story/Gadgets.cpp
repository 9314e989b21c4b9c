#include "Sandbox/Server/Story/Gadgets.h"

#include "Sandbox/Content/Props/Props.h"
#include "Sandbox/Server/Char/Talk.h"
#include "Sandbox/Server/Fight/Harm.h"
#include "Sandbox/Server/Fight/Skills.h"
#include "Sandbox/Server/Story/Assets.h"
#include "Vq/Protocol/CharSceneMsg.h"

namespace {

constexpr TextId NAMES[GADGET_KINDS] = {TEXT_GADGET_CHEST, TEXT_GADGET_LEVER, TEXT_GADGET_CATAPULT};
constexpr float REACH = 150;
constexpr uint32_t REPLY_LOOSE = 1;
constexpr uint32_t THROW_MS = 2200, RELOAD_MS = 6000;
constexpr float THROW_DAMAGE = 90;

struct Gadget {
    bool isOpen = false;  // a lever's is pulled, and a catapult's is empty
    uint32_t resetMs = 0;
};

struct GadgetTalk {
    AgentId gadget = 0;
};

bool Is(const CActor& actor, EGadget kind) {
    return actor.def == VQ_AGENTDEF_GADGET && actor.defData == kind;
}

void TellState(CActor& actor, IMsgConn& to, bool isMoving) {
    const bool isOpen = actor.GetState<Gadget>().isOpen;
    uint32_t state = isMoving ? GADGET_STATE_OPENING | GADGET_STATE_SHUTTING : 0;
    if (isOpen)
        state |= Is(actor, GADGET_CHEST) ? GADGET_STATE_OPEN | GADGET_STATE_UNTARGETABLE : GADGET_STATE_OPEN;
    if (!Is(actor, GADGET_CATAPULT)) MsgConnSend(to, GadgetMsgState{actor.agent, state});
    if (!Is(actor, GADGET_LEVER) || !(isOpen || isMoving)) return;
    const uint32_t flags = GadgetMsgPropPlay::ONCE | (isMoving ? 0 : GadgetMsgPropPlay::AT_ITS_END);
    MsgConnSend(to, GadgetMsgPropPlay{PLACE_ID_GATE, isOpen ? PROP_GATE_SHUTS : PROP_GATE_OPENS, flags});
    MsgConnSend(to, GadgetMsgPropShut{PLACE_ID_GATE, isOpen, 1});
}

void SetOpen(CActor& actor, bool isOpen, uint32_t forMs = 0) {
    actor.GetState<Gadget>() = {isOpen, actor.game.GetTime() + forMs};
    if (Is(actor, GADGET_LEVER))
        (isOpen ? PathMapDisable : PathMapEnable)(actor.game.GetMoves().GetPaths(), TOWN_PLANE_GATE);
    TellState(actor, actor.game, true);
}

void PullLever(CActor& user, CActor& lever) {
    const auto isInGate = [](const CActor* actor) { return actor->GetPoint().plane == TOWN_PLANE_GATE; };
    if (std::ranges::any_of(user.game.GetActors(), isInGate))
        return PlayerNotify(*user.player, Words(TEXT_GATE_BLOCKED), COMM_TYPE_ERROR);
    SetOpen(lever, !lever.GetState<Gadget>().isOpen, GADGET_GATE_SHUT_MS);
}

void Use(CActor& user, CActor& gadget) {
    if (Is(gadget, GADGET_LEVER)) return PullLever(user, gadget);
    if (gadget.GetState<Gadget>().isOpen) return;
    if (Is(gadget, GADGET_CHEST)) {
        user.game.world.Tell(&CWorldRules::OnChestOpen, gadget, *user.player);
        return SetOpen(gadget, true);
    }
    user.player->GetState<GadgetTalk>().gadget = gadget.agent;
    WordsSendPieces<GadgetMsgDialogText>(*user.player, Words(TEXT_CATAPULT_ASKS));
    MsgConnSend(*user.player, GadgetMsgDialogOpen{gadget.agent});
    MsgConnSend(*user.player,
                GadgetMsgDialogOption{TALK_ICON_ACCEPT, Words(TEXT_CATAPULT_LOOSE), REPLY_LOOSE, 0});
}

void Throw(CActor& user, CActor& catapult) {
    constexpr float SHAKE = 12, SHAKE_SECONDS = 0.6f;
    CGame& game = user.game;
    const AgentPoint at = GameGetPoint(game.GetPlace().GetSpot("stone ring"));
    const uint32_t key = game.GetTime();
    SetOpen(catapult, true, RELOAD_MS);
    MsgConnSend(game, GadgetMsgLaunch{catapult.agent});
    MsgConnSend(game,
                CharMsgProjectile{catapult.agent, at.Xy(), 0, THROW_MS / 1000.0f, EFFECT_STONE, key, false});
    game.Later(THROW_MS, [=, &game, catapultAgent = catapult.agent, userAgent = user.agent] {
        MsgConnSend(game, CharMsgImpact{catapultAgent, key, CHAR_DAMAGE_CRUSHING});
        MsgConnSend(game, CharMsgGroundEffect{at.Xy(), 0, catapultAgent, EFFECT_DUST, 0, 0});
        MsgConnSend(game, CharMsgShakeAtPoint{SHAKE, SHAKE_SECONDS, at.Xy(), 0});
        if (CActor* thrower = game.FindActor(userAgent))
            for (CActor* foe : HarmFindAround(*thrower, at, 2 * SKILL_CLOSE_BY, true))
                HarmDamage(*foe, thrower, THROW_DAMAGE);
    });
}

}  // namespace

CActor& GadgetAdd(CGame& game, EGadget kind, const PlaceSpot& spot) {
    AgentMsgCreate description = MoveDescribePerson(GameGetPoint(spot), kind);
    description.def = VQ_AGENTDEF_GADGET;
    description.direction = Coord2f{std::cos(spot.facingRadians), std::sin(spot.facingRadians)};
    description.flags = AGENT_FLAG_INVISIBLE;
    description.teamToken = CHAR_TEAM_TOWNSFOLK;
    return game.AddActor(description, [](CActor& actor) { actor.GetState<Gadget>(); });
}

CGadgets::CGadgets(CGameServer& server) : CWorldRules(server) {
    Listen(&CGadgets::OnUse, &CGadgets::OnReply);
}

void CGadgets::OnListFiles(const GameDesc&, WorldManifest& manifest) {
    for (uint32_t kind = 0; kind < GADGET_KINDS; ++kind)
        manifest.files.Add(GadgetGetModelFile(EGadget(kind)));
}

void CGadgets::OnPlayerLoad(CPlayer& player) {
    for (uint32_t kind = 0; kind < GADGET_KINDS; ++kind)
        MsgConnSend(player, GadgetMsgSet{kind, GadgetGetModelFile(EGadget(kind)), GADGET_FLAG_USABLE, 100,
                                         Words(NAMES[kind])});
}

void CGadgets::OnActorShow(CActor& actor, CPlayer& viewer) {
    if (actor.FindState<Gadget>()) TellState(actor, viewer, false);
}

void CGadgets::OnGameTick(CGame& game) {
    for (CActor* actor : game.GetActors()) {
        const Gadget* gadget = actor->FindState<Gadget>();
        if (gadget && gadget->isOpen && !Is(*actor, GADGET_CHEST) &&
            AgentTimeDiff(game.GetTime(), gadget->resetMs) >= 0)
            SetOpen(*actor, false);
    }
}

void CGadgets::OnUse(CPlayer& player, const CharMsgUseGadget& msg) {
    const CActor* actor = player.game.FindActor(msg.action.target);
    const Gadget* gadget = actor ? actor->FindState<Gadget>() : nullptr;
    // An emptied chest stays the client's target, wherever the player has gone since.
    if (gadget && !(gadget->isOpen && Is(*actor, GADGET_CHEST)))
        player.GetActor()->Approach(*actor, REACH, Use);
}

void CGadgets::OnReply(CPlayer& player, const GadgetMsgDialogReply& msg) {
    CActor* catapult = player.game.FindActor(std::exchange(player.GetState<GadgetTalk>().gadget, 0));
    if (!catapult) return;
    MsgConnSend(player, GadgetMsgDialogOpen{catapult->agent});
    const bool isNear = player.GetActor()->GetDistance(*catapult) <= 3 * REACH;
    if (msg.reply == REPLY_LOOSE && isNear && !catapult->GetState<Gadget>().isOpen)
        Throw(*player.GetActor(), *catapult);
}
