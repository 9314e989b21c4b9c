// Places on the world map and what is told of them, in the whole client. With TESSARINE_PICTURES set, they
// leave pictures in Build/Gallery.
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Text/Assets.h"
#include "Net/Msg/MsgChannel.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Protocol/CharMapMsg.h"
#include "Vq/Protocol/GuildMsg.h"
#include "Vq/Protocol/PartyMsg.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Map/Assets.h"
#include "Vq/Ui/Game/Map/GmMapInfo.h"
#include "Vq/Ui/Game/Map/GmMapLocation.h"
#include "Vq/Ui/Game/Map/GmMapTagPicture.h"
#include "Vq/Ui/Widgets/Assets.h"

namespace {

constexpr uint32_t PLACES_WITH_TAGS[] = {MISSION_TOWN,  MISSION_ARENA,  MISSION_RUIN,     MISSION_HALL,
                                         MISSION_QUAY,  MISSION_HAVEN,  MISSION_FAR_QUAY, MISSION_PANS,
                                         MISSION_STAIR, MISSION_COUNTRY};

class Locations : public testing::Test {
protected:
    Locations() {
        for (const uint32_t mission : PLACES_WITH_TAGS)
            MsgChannelGet().Deliver(CharMsgMissionUnlock{mission, false});
    }

    CPlayStage stage{{.panels = {}}};  // without other windows
    UiTest& ui = stage.ui;
};

TEST_F(Locations, TakeClicksUnlessTheMapIsFarAway) {
    const auto& clicks = ui.Spy(MAP_LOCATION_NOTIFY_CLICK);
    const auto& doubleClicks = ui.Spy(MAP_LOCATION_NOTIFY_DOUBLE_CLICK);
    const UiTarget town = ui.Open(GmMapCtlLocationProc(MISSION_TOWN), {300, 300, 500, 450});
    const UiTarget tag = town.Find("GmMapCtlLocationTag");
    const std::u16string name = ui.Decode(TextEncodeId(ConstMissionGetClientData(MISSION_TOWN).name));
    EXPECT_EQ(town.GetText(), name);
    tag.Click();
    const size_t count = clicks.size();
    EXPECT_GT(count, 0u);
    tag.DoubleClick();
    EXPECT_FALSE(doubleClicks.empty());

    FrameSendMsg(town, MAP_LOCATION_MSG_SET_SMALL, true);
    EXPECT_FALSE(ui.ShowsText(name));
    const size_t before = clicks.size();
    ui.ClickAt(tag.GetPoint());
    EXPECT_EQ(clicks.size(), before);
}

TEST_F(Locations, SayThatLandIsReachedOnFootAndLetPressesThrough) {
    const auto& clicks = ui.Spy(MAP_LOCATION_NOTIFY_CLICK);
    const UiTarget land = ui.Open(GmMapCtlLocationProc(MISSION_COUNTRY), {300, 300, 500, 450});
    land.Find("1").Hover();
    ui.Wait(1);
    EXPECT_TRUE(ui.ShowsText(TEXT_WORLD_MAP_ON_FOOT));
    ui.ClickAt(land.GetPoint());
    EXPECT_TRUE(clicks.empty());
}

TEST_F(Locations, FollowWhatThePlayerDoesThere) {
    const UiTarget ruin = ui.Open(GmMapCtlLocationProc(MISSION_RUIN), {300, 300, 500, 500});
    const auto countImages = [&] {
        uint32_t count = 0;
        const UiTarget tag = ruin.Find("GmMapCtlLocationTag");
        while (FrameGetChild(tag, count)) ++count;
        return count;
    };
    EXPECT_EQ(countImages(), 2u);  // it shines while there is something to do
    MsgChannelGet().Deliver(CharMsgMissionGoals{MISSION_RUIN, CharMsgMissionGoals::FIRST_GOAL});
    ui.Wait(2);
    EXPECT_EQ(countImages(), 2u);  // swords in place of the light
    MsgChannelGet().Deliver(CharMsgMissionGoals{
        MISSION_RUIN, CharMsgMissionGoals::FIRST_GOAL | CharMsgMissionGoals::SECOND_GOAL});
    EXPECT_EQ(countImages(), 3u);
}

class MapInfo : public Locations {
protected:
    UiTarget Open(uint32_t mission) { return ui.Open(GmMapInfoProc({mission, {100, 100}})); }
    static void Hold(const GuildName& guild) {
        MsgChannelGet().Deliver(GuildMsgLocation{MISSION_HAVEN, 0, 1, 1200, guild, u"RR", {}});
        MsgChannelGet().Deliver(GuildMsgLocationsEnd{1, 2});
    }
};

TEST_F(MapInfo, TellsWhoHoldsAPlaceWhateverHisNameIs) {
    Hold(u"<a=1>Rooks");
    Open(MISSION_HAVEN);
    EXPECT_EQ(ui.Audit(), "");
    EXPECT_NE(ui.Find("GmMapInfo").GetText().find(u"Held by <a=1>Rooks ‹RR›."), std::u16string::npos);
    Hold(u"Late Owls");
    EXPECT_NE(ui.Find("GmMapInfo").GetText().find(u"Held by Late Owls"), std::u16string::npos);
}

TEST_F(MapInfo, SailsToAPortAndNowhereWithoutOne) {
    const auto& journeys = ui.Spy(MAP_INFO_NOTIFY_TRAVEL);
    const UiTarget quay = Open(MISSION_QUAY);
    EXPECT_EQ(ui.Audit(), "");
    EXPECT_EQ(FrameSendMsg(quay, MAP_INFO_MSG_GET_TARGET).mission, MISSION_HAVEN);
    ui.FindText(TEXT_TRAVEL).Click();
    EXPECT_EQ(journeys.size(), 1u);
    ui.FindText(TEXT_CANCEL).Click();
    EXPECT_FALSE(quay.Exists());

    MsgChannelGet().Deliver(CharMsgMissionSets{});
    Open(MISSION_QUAY);
    EXPECT_TRUE(ui.ShowsText(TEXT_MAP_NO_PORTS));
    EXPECT_FALSE(FrameIsTreeEnabled(ui.FindText(TEXT_TRAVEL)));
    EXPECT_EQ(ui.Audit(), "");
}

TEST(MapPlaces, Pictures) {
    if (!std::getenv("TESSARINE_PICTURES")) GTEST_SKIP() << "Only for looking at.";
    CPlayStage stage({.draws = true, .size = {1920, 1080}});
    UiTest& ui = stage.ui;
    MsgChannelGet().Deliver(
        GuildMsgLocation{MISSION_HAVEN, 0, 1, 1200, u"Rooks of the Rim", u"RR", {168, 92, 250, 4, 4, 28, 4}});
    MsgChannelGet().Deliver(GuildMsgLocationsEnd{1, 2});
    for (const uint32_t mission : PLACES_WITH_TAGS)
        MsgChannelGet().Deliver(CharMsgMissionUnlock{mission, false});
    const auto showAll = [&](float y, bool isSmall) {
        for (float x = 100; const uint32_t mission : PLACES_WITH_TAGS) {
            const UiTarget place = ui.Open(GmMapCtlLocationProc(mission), {x - 80, y - 80, x + 80, y + 80});
            if (isSmall) FrameSendMsg(place, MAP_LOCATION_MSG_SET_SMALL, true);
            x += 150;
        }
    };
    showAll(900, false);
    showAll(800, true);
    // There is one at a time.
    for (const uint32_t mission : {MISSION_HALL, MISSION_TOWN, MISSION_HAVEN, MISSION_QUAY}) {
        constexpr Coord2f AT = {700, 300};
        const FrameId info = FrameCreate({}, 0, mission, GmMapInfoProc({mission, AT - Coord2f{30, 30}}));
        FrameSetPosSize(info, AT, FrameMeasureUnbounded(info));
        ui.Wait(1);
        stage.Photograph(StrPrintf("MapPlace%u", mission));
        FrameDestroy(info);
    }
    MsgChannelGet().Deliver(PartyMsgHardMode{true});
    MsgChannelGet().Deliver(CharMsgMissionGoals{
        MISSION_RUIN, CharMsgMissionGoals::FIRST_GOAL | CharMsgMissionGoals::SECOND_GOAL});
    ui.Wait(2);
    stage.Photograph("MapPlacesHard");
}

// Every kind, a picture for each world: plain, under the pointer, half done, done and small, first in normal
// mode and then in hard mode.
TEST(MapTags, Pictures) {
    if (!std::getenv("TESSARINE_PICTURES")) GTEST_SKIP() << "Only for looking at.";
    CPlayStage stage({.panels = {}, .draws = true, .size = {1920, 1080}});
    stage.ui.Open(UiCtlPanelProc().WithFlags(UI_CTL_PANEL_DARK), {0, 0, 3000, 2000});
    for (const uint32_t world : {0u, 2u, 4u, 5u}) {
        TArray<FrameId> tags;
        for (uint32_t row = 0; row < 10; ++row) {
            const uint32_t look = row % 5;
            Coord2f at = {70, 1010 - float(row) * 105};
            for (uint32_t icon = 0; icon < MISSION_TYPES; ++icon) {
                const TArray<GmMapTagImage> images = GmMapGetTagImages({.mission = icon,
                                                                        .world = world,
                                                                        .icon = icon,
                                                                        .isSmall = look == 4,
                                                                        .isHovered = look == 1,
                                                                        .inHardMode = row >= 5,
                                                                        .hasFirstGoal = look > 1,
                                                                        .hasSecondGoal = look > 2,
                                                                        .isCleared = look > 1,
                                                                        .medal = look > 1 ? look : 0,
                                                                        .faction = icon % 2});
                if (images.IsEmpty() || images[0].kind == MAP_TAG_UNKNOWN) continue;
                const FrameId tag = FrameCreate({}, FRAME_STYLE_POPUP, 0, GmMapTagPictureProc());
                FrameSendMsg(tag, MAP_TAG_PICTURE_MSG_SHOW, {images, icon % 2, 3 + icon});
                const Coord2f size = FrameMeasureUnbounded(tag);
                FrameSetPosSize(tag, at - size * 0.5f, size);
                tags.Add(tag);
                at.x += 140;
            }
        }
        stage.ui.Wait(1);
        stage.Photograph(StrPrintf("MapTags%u", world));
        for (const FrameId tag : tags) FrameDestroy(tag);
    }
}

}  // namespace
