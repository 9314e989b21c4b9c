// Simulated players go along with everybody who asks.
#include "Sandbox/Server/Sim/SimPlayer.h"
#include "Vq/Protocol/GuildMsg.h"
#include "Vq/Protocol/PartyMsg.h"

namespace {

void OnPartyInvite(CSimPlayer& player, const PartyMsgInviteReceived& invite) {
    player.React(PartyMsgAcceptInvite{invite.party}, player.GetRole().answerMs);
}

void OnSearchRequest(CSimPlayer& player, const PartyMsgSearchRequestAdd& request) {
    player.React(PartyMsgSearchRequest{request.from});
}

void OnGuildInvite(CSimPlayer& player, const GuildMsgInviteAdd& invite) {
    player.React(GuildMsgAccept{{0, invite.key, invite.kind}});
}

}  // namespace

void SimAnswerInvites(SimAnswers& answers) {
    answers.Register(MsgHandlers<OnPartyInvite, OnSearchRequest, OnGuildInvite>());
}
