#include "Base/Rtl/Random.h"
#include "Engine/Controls/Scroll/CtlScroll.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Protocol/CharStatMsg.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Ui/Game/Score/ScoreBand.h"
#include "Vq/Ui/Game/Score/ScoreChartTop.h"

namespace {

float GetArea(Coord2f a, Coord2f b, Coord2f c) {
    return ((b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y)) / 2;
}

TEST(ScoreBand, IsAsWideInSteepPlacesAsInLevelOnes) {
    CRandom random(3);
    for (uint32_t round = 0; round < 200; ++round) {
        TArray<float> heights;
        for (uint32_t i = 0; i < 40; ++i) heights.Add(float(random.GetRange(0, round % 3 ? 250 : 8)));
        ScoreBand band;
        ScoreBandBuild(heights, band);
        ASSERT_EQ(band.indices.Count() % 3, 0u);
        for (const Coord2f point : band.points) {
            // A sharp bend is cut off, never drawn out to a spike.
            EXPECT_GT(point.x, -6);
            EXPECT_LT(point.x, 40 * SCORE_BAND_STEP + 6);
            EXPECT_GT(point.y, -3);
            EXPECT_LT(point.y, 253);
        }
    }
    ScoreBand level;
    ScoreBandBuild(std::array{50.f, 50.f, 50.f, 50.f}, level);
    float area = 0;
    for (size_t i = 0; i < level.indices.Count(); i += 3)
        area -= GetArea(level.points[level.indices[i]], level.points[level.indices[i + 1]],
                        level.points[level.indices[i + 2]]);
    EXPECT_NEAR(area, 2 * SCORE_BAND_STEP * 3, 0.01f);
}

struct Score : testing::Test {
    static auto Literal(std::u16string_view text) { return TextEncodeId(TEXT_ID_LITERAL, text).GetWords(); }

    void SendHistory(uint32_t teamMask, uint32_t slices) {
        TArray<uint32_t> values;
        for (uint32_t team = 0; team < 32; ++team)
            if (teamMask >> team & 1)
                for (uint32_t slice = 0; slice < slices; ++slice)
                    for (uint32_t type = 0; type < 3; ++type)
                        values.Add(static_cast<uint32_t>(
                            128 + 100 * std::sin(float(slice) / (9 + float(team)) + float(type + team))));
        for (size_t i = 0; i < values.Count();) {
            CharMsgScoreValues message;
            while (i < values.Count() && message.values.Count() < 64) message.values.Add(values[i++]);
            MsgChannelGet().Deliver(message);
        }
        MsgChannelGet().Deliver(CharMsgScoreHistory{slices, teamMask});
    }

    CPlayStage stage;
    UiTest& ui = stage.ui;
};

TEST_F(Score, TheChartShowsTeamsAsTheyComeAndFollowsTheNewest) {
    SendHistory(0b10, 40);
    stage.Command(CONST_KEY_PANEL_SCORES);
    SendHistory(0b1111'1110, 600);
    ui.Wait(0.3f);
    stage.Photograph("ScoreChart");
    EXPECT_EQ(ui.Audit(), "");
    ui.Monkey(5, 200);
}

TEST_F(Score, TheChartDoesNotFollowThePlayerIntoTheTown) {
    const auto isOpen = [&] { return bool(stage.GetDialog(DLG_SCORE_CHART)); };
    stage.Travel(MISSION_ARENA);
    stage.Command(CONST_KEY_PANEL_SCORES);
    ASSERT_TRUE(isOpen());
    stage.Wait(5);
    stage.Travel(MISSION_TOWN);
    stage.Wait(1);
    EXPECT_FALSE(isOpen());
    stage.Travel(MISSION_ARENA);
    stage.Wait(1);
    EXPECT_TRUE(isOpen()) << "as it was left in the last one";
}

TEST_F(Score, AChartWithRoomForAllShowsTheBeginning) {
    const FrameId chart = FrameCreate({}, FRAME_STYLE_POPUP, 0, ScoreChartTopProc());
    SendHistory(0b110, 25);  // before it has a size
    FrameSetPosSize(chart, {300, 200}, {560, 400});
    const auto getPosition = [&] {
        ui.Wait(0.3f);
        return CtlScrollGetPos(FrameGetChild(chart, 2));
    };
    EXPECT_EQ(getPosition(), 0);
    stage.Photograph("ScoreChartBegun");
    SendHistory(0b110, 600);
    EXPECT_GT(getPosition(), 600);
    // Another match
    SendHistory(0b110, 25);
    EXPECT_EQ(getPosition(), 0);
    FrameDestroy(chart);
}

TEST_F(Score, BoxesAndSummaryFollowTheMission) {
    const auto set = [&](uint8_t box, std::u16string_view value, uint8_t icon) {
        MsgChannelGet().Deliver(MissionMsgScoreSet{.box = box,
                                                   .flags = SCORE_FLAG_LARGE,
                                                   .limitMs = 0,
                                                   .label = {Literal(u"Foxes")},
                                                   .labelColor = 0xFFFFFFFF,
                                                   .value = {Literal(value)},
                                                   .valueColor = 0xFFFFFFFF,
                                                   .icon = icon,
                                                   .iconColorId = {icon % 2u}});
    };
    for (uint8_t box = 0; box < 8; ++box) set(box, StrPrintf(u"%u", 10 + box), box);
    MsgChannelGet().Deliver(MissionMsgScoreRemove{5});
    ui.Wait(0.3f);
    EXPECT_TRUE(ui.ShowsText(u"10"));
    EXPECT_FALSE(ui.ShowsText(u"15"));
    EXPECT_FALSE(ui.ShowsText(u"16"));  // has no place
    set(0, u"11", 3);
    ui.Wait(0.3f);
    stage.Photograph("ScoreBoxes");
    EXPECT_TRUE(ui.Find("ScoreBoxList/0/CompassQuestEffect").Exists());
    ui.Wait(1.2f);
    EXPECT_FALSE(ui.Shows("CompassQuestEffect"));
}

TEST_F(Score, ABoxHoldsItsIconBelowALongLabel) {
    MissionMsgScoreSet message = {};
    message.box = 4;
    message.flags = SCORE_FLAG_TIP;
    message.label = {Literal(u"Friends who have fallen")};
    message.value = {Literal(u"0")};
    message.icon = 1;
    MsgChannelGet().Deliver(message);
    ui.Wait(0.3f);
    const RectF box = ui.Find("ScoreBoxList/4").GetRect(), icon = ui.Find("ScoreBoxList/4/1").GetRect();
    EXPECT_GE(icon.y0, box.y0);
    EXPECT_GE(icon.Height(), 50);
}

TEST_F(Score, TheSummaryTellsWhoLeadsAlsoAfterAChangeOfLayout) {
    const auto tell = [&](std::array<uint32_t, 2> colorIds, std::u16string_view a, std::u16string_view b) {
        MsgChannelGet().Deliver(CharMsgScoreSummary{colorIds, 0, {{{Literal(a)}, {Literal(b)}}}});
        ui.Wait(0.3f);
    };
    tell({}, u"Nobody leads", u"");
    tell({}, u"Still nobody", u"");
    EXPECT_TRUE(ui.ShowsText(u"Still nobody"));
    tell({1, 2}, u"Blue leads", u"Red");
    // The line stays below the teams, and only what changes is marked.
    EXPECT_TRUE(ui.ShowsText(u"Still nobody"));
    EXPECT_FALSE(ui.Shows("CompassQuestEffect"));
    tell({1, 2}, u"Blue", u"Red");
    stage.Photograph("ScoreSummary");
    EXPECT_TRUE(ui.Find("ScoreSummary/2").Exists());
    EXPECT_FALSE(FrameGetChild(ui.Find("ScoreSummary"), 3));
    for (const bool isTouch : {true, false}) {
        stage.SetTouchLayout(isTouch);
        ui.Wait(0.3f);
        EXPECT_TRUE(ui.ShowsText(u"Blue"));
    }
}

}  // namespace
