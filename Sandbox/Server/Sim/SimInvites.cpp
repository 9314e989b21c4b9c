// Simulated players go along with everybody who asks, and see where he points.
#include "Base/Rtl/Find.h"
#include "Base/Rtl/Math.h"
#include "Sandbox/Server/Sim/SimPlayer.h"
#include "Vq/Protocol/CharSceneMsg.h"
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
// Asks to join the advertiser's party, whose leader then has to answer.
void OnAdvert(CSimPlayer& player, const PartyMsgSearchEntry& message) {
    const PartySearchEntry& advert = message.entry;
    if (player.GetRole().joinsAdvertisers && !FindBy(SimGetRoles(), &SimRole::name, advert.leaderName.View()))
        player.React(PartyMsgSearchRequest{advert.id});
}

void OnGuildInvite(CSimPlayer& player, const GuildMsgInviteAdd& invite) {
    player.React(GuildMsgAccept{{0, invite.key, invite.kind}});
}

// Who points at a place is shown that he was understood: with a ring around it.
void OnStroke(CSimPlayer& player, const CharMsgCompassStroke& message) {
    constexpr uint32_t KNOTS = CHAR_MAX_DRAW_MINIMAP_KNOT_COUNT;
    constexpr float RADIUS = 6;  // samples
    if (message.knots.Count() != 1) return;
    CharMsgCompassDraw ring = {.stroke = message.stroke, .knots = {}};
    for (uint32_t knot = 0; knot < KNOTS; ++knot) {
        const float radians = 2 * MATH_PI * float(knot) / (KNOTS - 1);
        ring.knots.Add({int16_t(message.knots[0].x + std::lround(RADIUS * std::cos(radians))),
                        int16_t(message.knots[0].y + std::lround(RADIUS * std::sin(radians)))});
    }
    player.React(ring);
}

}  // namespace

void SimAnswerInvites(SimAnswers& answers) {
    answers.Register(MsgHandlers<OnPartyInvite, OnSearchRequest, OnSearchRequestDropped, OnAdvert,
                                 OnGuildInvite, OnStroke>());
}
