#include "Sandbox/Server/Char/Talk.h"

#include "Vq/Protocol/CharEventMsg.h"

namespace {

constexpr float TALKING_DISTANCE = 140, HEARING_DISTANCE = 600;

// Replies are numbered on from page to page, so that a late one is known. The client gives its own meaning to
// the low numbers.
struct Conversation {
    AgentId speaker = 0;
    uint32_t firstReply = 0x100;
    TArray<CTalk::Page> replies;
};

void TellBang(CActor& actor, CPlayer& viewer) {
    const Speaker* speaker = actor.FindState<Speaker>();
    if (!speaker || !speaker->getBang) return;
    const ENpcBang bang = speaker->getBang(viewer);
    MsgConnSend(viewer, bang == NPC_BANGS ? CharMsgEvent{CHAR_EVENT_MARKER_OFF, actor.agent, 0}
                                          : CharMsgEvent{CHAR_EVENT_MARKER_ON, actor.agent, bang});
}

}  // namespace

void CTalk::Say(const CodedWords& text) {
    m_hasSaid = true;
    WordsSendPieces<CharMsgDialogText>(player, text);
    MsgConnSend(player, CharMsgDialogOpen{speaker.agent});
}

void CTalk::Offer(ETalkIcon icon, const CodedWords& text, Page page, uint32_t skill) {
    ASSERT(m_hasSaid);
    Conversation& conversation = player.GetState<Conversation>();
    const auto reply = conversation.firstReply + uint32_t(conversation.replies.Add(std::move(page)));
    MsgConnSend(player, CharMsgDialogOption{icon, text, reply, skill});
}

void CTalk::OfferWindow(ETalkIcon icon, const CodedWords& text, ECharWindow window, uint32_t value) {
    Offer(icon, text, [=](CTalk& next) {
        MsgConnSend(next.player, CharMsgOpenWindow{next.speaker.agent, window, value});
    });
}

void TalkAnswer(CPlayer& player, ECharTransaction service, const std::optional<uint32_t>& error) {
    if (error)
        MsgConnSend(player, CharMsgTransactFailed{service, *error});
    else
        MsgConnSend(player, CharMsgTransactDone{service});
}

CActor& TalkAddSpeaker(CGame& game, EFolk folk, const PlaceSpot& spot, ENpcBang bang, CTalk::Page greet) {
    return FolkAdd(game, folk, spot, CHAR_TEAM_TOWNSFOLK, [&](CActor& actor) {
        actor.GetState<Speaker>() = {std::move(greet), [bang](CPlayer&) { return bang; }};
    });
}

void TalkRefreshBangs(CPlayer& player) {
    for (CActor* actor : player.game.GetActors()) TellBang(*actor, player);
}

void TalkRefreshBang(CActor& speaker) {
    for (CPlayer* viewer : speaker.game.GetPlayers())
        if (viewer->HasEntered()) TellBang(speaker, *viewer);
}

CTalks::CTalks(CGameServer& server) : CWorldRules(server) { Listen(&CTalks::OnTalk, &CTalks::OnReply); }

void CTalks::OnActorShow(CActor& actor, CPlayer& viewer) { TellBang(actor, viewer); }

void CTalks::Turn(CPlayer& player, CActor& speaker, const CTalk::Page& page) {
    Conversation& conversation = player.GetState<Conversation>();
    conversation = {speaker.agent, conversation.firstReply + uint32_t(conversation.replies.Count()), {}};
    const AgentId agent = speaker.agent;
    CTalk talk(player, speaker);
    if (page) page(talk);
    if (!talk.m_hasSaid) MsgConnSend(player, CharMsgDialogOpen{agent});
}

void CTalks::OnTalk(CPlayer& player, const CharMsgTalk& msg) {
    const CActor* target = player.game.FindActor(msg.action.target);
    if (!target || !target->IsCharacter()) return;
    player.GetActor()->Approach(*target, TALKING_DISTANCE, [](CActor& actor, CActor& speaker) {
        if (!speaker.FindState<Speaker>()) return;
        if (!actor.game.GetMoves().IsWalking(speaker.agent))
            actor.game.GetMoves().TurnTowards(speaker.agent, actor.GetPoint().Xy());
        Turn(*actor.player, speaker, CTalk::Page(speaker.GetState<Speaker>().greet));
    });
}

void CTalks::OnReply(CPlayer& player, const CharMsgDialogReply& msg) {
    const Conversation& conversation = player.GetState<Conversation>();
    CActor* speaker = player.game.FindActor(conversation.speaker);
    if (!speaker) return;
    const bool isHeard = player.GetActor()->GetDistance(*speaker) <= HEARING_DISTANCE;
    if (msg.reply >= TALK_FIRST_CODE) {
        if (const auto& onCode = speaker->GetState<Speaker>().onCode; onCode && isHeard)
            onCode(player, msg.reply);
        return;
    }
    const uint32_t index = msg.reply - conversation.firstReply;
    if (index >= conversation.replies.Count()) return;
    Turn(player, *speaker, isHeard ? CTalk::Page(conversation.replies[index]) : CTalk::Page());
}
