#include "Sandbox/Server/Fight/Companions.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Protocol/PartyMsg.h"

namespace {

TEST(PartyGallery, Window) {
    CPlayStage stage({.draws = true, .size = {1280, 720}});
    CBarePlayer& ben = stage.client.AddPlayer(u"Ben Marl");
    PartyCliInviteByName(u"Ben Marl");
    stage.Wait(0.3f);
    MsgConnSend(ben, PartyMsgAcceptInvite{ben.heard.Find<PartyMsgInviteReceived>().Top().party});
    stage.Wait(1);
    stage.Photograph("PartyTown");
}

}  // namespace
