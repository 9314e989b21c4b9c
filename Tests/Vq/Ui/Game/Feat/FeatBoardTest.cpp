#include "Sandbox/Server/Match/Feats.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Protocol/MissionBoardMsg.h"
#include "Vq/Ui/Game/Attributes/Assets.h"
#include "Vq/Ui/Game/Feat/Assets.h"

namespace {

struct FeatBoard : testing::Test {
    template <class Message>
    static void Deliver(const Message& message) {
        MsgChannelGet().Deliver(message);
    }
    static void Rank(uint16_t board, uint8_t category, uint8_t rank, std::u16string_view name,
                     size_t members) {
        constexpr std::u16string_view names[] = {u"Ada Quill",  u"Ivo Marsh",      u"Hale Osier",
                                                 u"Wren Tally", u"Odd Cooper",     u"Pia Lund",
                                                 u"Bo Reed",    u"Tessa Underhill"};
        MissionMsgFeat feat = {board, members != 0,     category,
                               rank,  900u - 37 * rank, TextEncodeId(TEXT_ID_LITERAL, name).GetWords(),
                               {}};
        for (size_t i = 0; i < members; ++i) feat.members.Add(names[i]);
        Deliver(feat);
    }
    void Open(uint32_t board) const {
        Deliver(CharMsgOpenWindow{CharCliAgentGetControlled(), CHAR_WINDOW_FEAT_BOARD, board});
    }

    CPlayStage stage;
    UiTest& ui = stage.ui;
};

TEST_F(FeatBoard, RanksTheBestAndNamesTheirCompany) {
    Open(1);
    stage.Wait(1);  // the server has answered
    for (uint8_t rank = 0; rank < 12; ++rank)
        Rank(1, 0, rank, rank ? std::u16string(u"Party ") + char16_t('A' + rank) : u"Ada Quill and company",
             rank == 5 ? 0 : 8);
    Deliver(MissionMsgFeatsEnd{1, 0});
    // There are no more than three categories.
    Rank(1, 3, 0, u"Nobody", 0);
    Deliver(MissionMsgFeatsEnd{1, 3});
    ui.Wait(0.5f);
    stage.Photograph("FeatBoard");
    EXPECT_EQ(ui.Audit(), "");

    // A list that comes again leaves the open tip.
    ui.FindText(u"Ada Quill and company").Hover();
    ui.Wait(1);
    EXPECT_TRUE(ui.ShowsText(u"Tessa Underhill"));
    stage.Photograph("FeatDetail");
    EXPECT_EQ(ui.Audit(), "");
    Rank(1, 0, 0, u"Ada Quill and company", 7);
    Deliver(MissionMsgFeatsEnd{1, 0});
    EXPECT_TRUE(ui.ShowsText(u"Bo Reed"));
    EXPECT_FALSE(ui.ShowsText(u"Tessa Underhill"));
    EXPECT_FALSE(ui.ShowsText(u"Party B"));
    // The first entry of the next answer empties the list that is still shown.
    ui.MouseMove({10, 10});
    ui.Wait(1);
    Rank(1, 0, 1, u"Party B", 8);
    ui.FindText(u"Ada Quill and company").Hover();
    ui.Wait(1);
    EXPECT_EQ(ui.Find("FeatDetail").GetText(), u"");
    Deliver(MissionMsgFeatsEnd{1, 0});

    // Nothing of it is left when another board opens in the same window.
    Open(2);
    EXPECT_FALSE(ui.ShowsText(u"Ada Quill and company"));
    ui.FindText(TEXT_FEAT_PAGE_EVER).Click();
    EXPECT_TRUE(ui.ShowsText(TEXT_FEAT_BEST_EVER));
    ui.Monkey(5, 200);
}

// As it goes with the real server.
TEST(FeatBoardInPlay, HasWhoeverWinsAMatchOnTop) {
    CPlayStage stage({.mission = MISSION_ARENA});
    UiTest& ui = stage.ui;
    stage.client.Teleport(GameGetPoint(stage.GetOwn().game.GetPlace().GetSpot("middle")));
    const auto holdTheRing = [&] {
        if (MissionCliIsInOutpost()) return true;
        if (stage.client.GetPlayer().GetActor())
            for (CActor* actor : stage.GetOwn().game.GetActors())
                if (actor->teamToken == TEAM_MONSTERS) actor->game.RemoveActor(*actor);
        return false;
    };
    ASSERT_TRUE(stage.WaitFor(holdTheRing, 150));
    stage.client.WaitForGame();

    stage.Command(CONST_KEY_PANEL_ATTRIBUTES);
    ui.FindText(TEXT_PAGE_FACTIONS).Click();
    constexpr uint32_t yard = 2;
    EXPECT_TRUE(ui.ShowsText(TextEncodeId(TEXT_FACTION_POINTS, 500u, CharCliGetFactionMax(yard))));
    ui.FindText(ConstCharGetFactionText(yard)).Hover();
    ui.Wait(1);
    EXPECT_NE(ui.Find("UiTipFactory").GetText().find(u"500"), std::u16string::npos);
    MsgChannelGet().Deliver(
        CharMsgOpenWindow{CharCliAgentGetControlled(), CHAR_WINDOW_FEAT_BOARD, FEAT_BOARD_ARENA});
    stage.Wait(1);
    EXPECT_TRUE(ui.ShowsText(u"Ada Quill and company"));
    stage.Photograph("FeatBoardInPlay");

    // Others read it too.
    CBarePlayer& ben = stage.client.AddPlayer(u"Ben Marl");
    MsgConnSend(ben, MissionMsgFeatRequest{FEAT_BOARD_ARENA, 0});
    stage.client.Settle();
    const TArray<MissionMsgFeat> feats = ben.heard.Find<MissionMsgFeat>();
    ASSERT_FALSE(feats.IsEmpty());
    EXPECT_EQ(feats[0].members[0].View(), u"Ada Quill");
}

}  // namespace
