#include "Sandbox/Server/Fight/Companions.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Protocol/PartyMsg.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

namespace {

TEST(PartyPictures, NothingIsCutOffOrMissing) {
    CPlayStage stage({.draws = std::getenv("TESSARINE_PICTURES") != nullptr, .size = {800, 600}});
    const auto look = [&](std::string_view name) {
        stage.Wait(1);
        EXPECT_EQ(stage.ui.Audit(), "") << name;
        stage.Photograph(name);
    };
    CBarePlayer &ben = stage.client.AddPlayer(u"Ben Marl"), &cleo = stage.client.AddPlayer(u"Cleo Varn");
    stage.client.AddPlayer(u"Dora Finch");
    PartyCliInviteByName(u"Ben Marl");
    stage.Wait(0.5f);
    MsgConnSend(ben, PartyMsgAcceptInvite{ben.heard.Find<PartyMsgInviteReceived>().Top().party});
    MsgConnSend(ben, PartyMsgSetReady{true});
    CharCliHeroAdd(1);
    stage.Wait(0.5f);
    PartyCliInviteAgent(stage.Find(FOLK_HEALER).agent);
    PartyCliInviteByName(u"Dora Finch");
    MsgConnSend(cleo, PartyMsgInviteByName{u"Ada Quill"});
    look("PartyTown");
    FrameBroadcastMsg(UI_MSG_OPEN_REPORT, {false, u"Cleo Varn"});
    look("PartyVote");
    stage.ui.Key(KEY_ESCAPE);

    stage.SetTouchLayout(true);
    stage.ui.Resize({1280, 720});
    look("PartyTownTouch");
    stage.SetTouchLayout(false);
    stage.ui.Resize({1920, 1080});
    look("PartyTownLarge");
    stage.ui.Resize({800, 600});

    stage.Travel(MISSION_COUNTRY);
    CompanionAddPet(stage.client.GetPlayer());
    look("PartyCountry");
    stage.ui.Resize({1280, 720});
    stage.SetTouchLayout(true);
    look("PartyTouch");
}

}  // namespace
