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
    if (IsFree(*player.GetActor()) && !player.GetActor()->GetActivity()) Note(player, message);
}

template <class Message>
void CWalking::Note(CPlayer& player, const Message& message) {
    player.GetWalker()->On(message);
}
