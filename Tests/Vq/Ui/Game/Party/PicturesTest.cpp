#include "Sandbox/Server/Fight/Companions.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Protocol/PartyMsg.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

namespace {

TEST(PartyPictures, NothingIsCutOffOrMissing) {
    CPlayStage stage({.size = {800, 600}});
    const auto look = [&](std::string_view name) {
        stage.Wait(1);
        EXPECT_EQ(stage.ui.Audit(), "") << name;
        stage.Photograph(name);
    };
    CBarePlayer &ben = stage.client.AddPlayer(u"Wenceslas Marlowe"),
                &cleo = stage.client.AddPlayer(u"Cleo Varn");
    stage.client.AddPlayer(u"Theodora Finchley");
    PartyCliInviteByName(u"Wenceslas Marlowe");
    stage.Wait(0.5f);
    MsgConnSend(ben, PartyMsgAcceptInvite{ben.heard.Find<PartyMsgInviteReceived>().Top().party});
    MsgConnSend(ben, PartyMsgSetReady{true});
    for (const uint32_t hero : {1, 2}) CharCliHeroAdd(hero);
    stage.Wait(0.5f);
    PartyCliInviteAgent(stage.Find(FOLK_HEALER).agent);
    PartyCliInviteByName(u"Theodora Finchley");
    MsgConnSend(cleo, PartyMsgInviteByName{u"Ada Quill"});
    look("PartyTown");
    FrameBroadcastMsg(UI_MSG_OPEN_REPORT, {false, u"Cleo Varn"});
    look("PartyVote");
    stage.ui.Key(KEY_ESCAPE);
    AvSetTarget(stage.Find(FOLK_SCOUT).agent);
    stage.Command(UI_KEY_PARTY_FOCUS);
    look("PartyQuestion");
    stage.ui.Find("PartyContextMenu/Accept").Click();
    for (const uint32_t hero : {3, 4}) CharCliHeroAdd(hero);
    look("PartyFull");

    stage.SetTouchLayout(true);
    stage.ui.Resize({1280, 720});
    look("PartyTownTouch");
    stage.SetTouchLayout(false);
    stage.ui.Resize({1920, 1080});
    look("PartyTownLarge");
    stage.ui.Resize({800, 600});

    stage.Travel(MISSION_ARENA);
    const AgentId foe = stage.AddAhead(FOLK_BANDIT, 300, TEAM_MONSTERS).agent;
    MsgConnSend(ben, CharMsgAttack{{foe, true}});
    look("PartyFight");

    stage.Travel(MISSION_COUNTRY);
    CompanionAddPet(stage.client.GetPlayer());
    for (const EFolk folk : {FOLK_MITE, FOLK_WISP}) CompanionAddAlly(stage.client.GetPlayer(), folk);
    stage.Command(CONST_KEY_PANEL_MINIONS);
    MsgConnSend(stage.client.GetPlayer(), PartyMsgRedirectOffer{});
    look("PartyCountry");
    stage.ui.Resize({1280, 720});
    stage.SetTouchLayout(true);
    look("PartyTouch");
}

}  // namespace
