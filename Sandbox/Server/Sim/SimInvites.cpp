// Simulated players go along with everybody who asks.
#include "Base/Rtl/Find.h"
#include "Sandbox/Server/Sim/SimPlayer.h"
#include "Vq/Protocol/GuildMsg.h"
#include "Vq/Protocol/PartyMsg.h"

namespace {

void OnPartyInvite(CSimPlayer& player, const PartyMsgInviteReceived& invite) {
    player.React(PartyMsgAcceptInvite{invite.party}, player.GetRole().answerMs);
}

void OnSearchRequest(CSimPlayer& player, const PartyMsgSearchRequestAdd& request) {
    player.React(PartyMsgSearchRequest{request.from}, player.GetRole().answerMs);
}
void OnSearchRequestDropped(CSimPlayer& player, const PartyMsgSearchRequestRemove&) {
    player.Forget<PartyMsgSearchRequest>();
}
// Then it is for the advertiser to answer.
void OnAdvert(CSimPlayer& player, const PartyMsgSearchEntry& message) {
    const PartySearchEntry& advert = message.entry;
    if (player.GetRole().joinsAdvertisers && !FindBy(SimGetRoles(), &SimRole::name, advert.leaderName.View()))
        player.React(PartyMsgSearchRequest{advert.id});
}

void OnGuildInvite(CSimPlayer& player, const GuildMsgInviteAdd& invite) {
    player.React(GuildMsgAccept{{0, invite.key, invite.kind}});
}

}  // namespace

void SimAnswerInvites(SimAnswers& answers) {
    answers.Register(
        MsgHandlers<OnPartyInvite, OnSearchRequest, OnSearchRequestDropped, OnAdvert, OnGuildInvite>());
}
