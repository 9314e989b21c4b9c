// Places on the world map and what is told of them, in the whole client.
#include "Engine/Text/Assets.h"
#include "Net/Msg/MsgChannel.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Protocol/CharMapMsg.h"
#include "Vq/Protocol/GuildMsg.h"
#include "Vq/Ui/Game/Map/Assets.h"
#include "Vq/Ui/Game/Map/GmMapInfo.h"
#include "Vq/Ui/Game/Map/GmMapLocation.h"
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

}  // namespace
