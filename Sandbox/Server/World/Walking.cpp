#include "Sandbox/Server/World/Walking.h"

namespace {

bool IsFree(CActor& actor) { return !actor.isDead && !actor.GetState<WalkingHolds>().count; }

}  // namespace

CWalking::CWalking(CGameServer& server) : CWorldRules(server) {
    Listen(&CWalking::Walk<CharMsgWalkDirection>, &CWalking::Walk<CharMsgWalkToPoint>,
           &CWalking::Steer<CharMsgTurn>, &CWalking::Steer<CharMsgReportPosition>,
           &CWalking::Note<AgentMsgLagBegin>, &CWalking::Note<AgentMsgLagEnd>);
}

template <class Message>
void CWalking::Walk(CPlayer& player, const Message& message) {
    if (IsFree(*player.GetActor())) player.GetActor()->Interrupt();
    Steer(player, message);
}

// The late report of where he let go of the keys must not call back a character that has set out since.
template <class Message>
void CWalking::Steer(CPlayer& player, const Message& message) {
    CActor& actor = *player.GetActor();
    const bool turns = std::is_same_v<Message, CharMsgTurn>;
    if (turns && IsFree(actor) && actor.GetActivity() && actor.GetActivity()->IsPastime()) actor.Interrupt();
    if (IsFree(actor) && !actor.GetActivity()) Note(player, message);
}

template <class Message>
void CWalking::Note(CPlayer& player, const Message& message) {
    player.GetWalker()->On(message);
}
