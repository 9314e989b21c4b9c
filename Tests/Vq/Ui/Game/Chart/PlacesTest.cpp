// What the maps know of places, in a client that is in town.
#include "Net/Msg/MsgChannel.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Protocol/CharQuestMsg.h"
#include "Vq/Protocol/GuildMsg.h"
#include "Vq/Ui/Game/Chart/GmMapChart.h"
#include "Vq/Ui/Game/Chart/GmMapMarkers.h"
#include "Vq/Ui/Game/Chart/GmMapPlaces.h"

namespace {

class MapRules : public testing::Test {
protected:
    template <class Message>
    static void Hear(const Message& message) {
        MsgChannelGet().Deliver(message);
    }
    static void Unlock(std::initializer_list<uint32_t> missions) {
        Hear(CharMsgMissionSets{});
        for (const uint32_t mission : missions) Hear(CharMsgMissionUnlock{mission, false});
    }

    CPlayStage stage;
};

TEST_F(MapRules, OfferJourneysToWhatIsOpen) {
    constexpr uint32_t ALL = MAP_TRAVEL_MASK_TRAVEL | MAP_TRAVEL_MASK_ICON | MAP_TRAVEL_MASK_NAME;
    struct Case {
        uint32_t mission, locked, unlocked, ofQuest;  // of the quest's mission, while it is locked
    };
    constexpr Case CASES[] = {
        {MISSION_TOWN, 0, ALL, MAP_TRAVEL_MASK_NAME},
        {MISSION_RUIN, 0, ALL, MAP_TRAVEL_MASK_NAME},
        // Nobody travels into the open country.
        {MISSION_COUNTRY, 0, MAP_TRAVEL_MASK_NAME, MAP_TRAVEL_MASK_NAME},
        {MISSION_QUAY, ALL, ALL, ALL},
        {MISSION_SEALED, 0, 0, MAP_TRAVEL_MASK_NAME},
        {MISSION_NOWHERE, 0, 0, MAP_TRAVEL_MASK_NAME},
    };
    for (const auto& [mission, locked, unlocked, ofQuest] : CASES) {
        Unlock({});
        EXPECT_EQ(GmMapGetTravelMask(mission), locked) << mission;
        Hear(CharMsgQuestTake{7, {GAME_MSG_NOWHERE, mission}, 0, {}});
        EXPECT_EQ(GmMapGetTravelMask(mission), ofQuest) << mission;
        Hear(CharMsgQuestRemove{7});
        Unlock({mission});
        EXPECT_EQ(GmMapGetTravelMask(mission), unlocked) << mission;
    }
}

TEST_F(MapRules, LetShipsSailBetweenTheWorldsPorts) {
    const auto list = [] {
        const TArray<uint32_t> ports = GmMapGetPortList(0);
        return std::vector(ports.begin(), ports.end());
    };
    const uint32_t first = ConstMissionGetChapterData(0).port;
    Unlock({});
    EXPECT_EQ(list(), std::vector<uint32_t>{});
    Unlock({MISSION_HAVEN});
    std::vector<uint32_t> expected = {MISSION_HAVEN};
    if (first != MISSIONS) expected.push_back(first);
    EXPECT_EQ(list(), expected);
}

TEST_F(MapRules, GivePlacesToFactionsWhereTheyFight) {
    const auto setFrontier = [](uint8_t frontier) { Hear(GuildMsgLocationsEnd{1, frontier}); };
    setFrontier(2);  // below the haven's threshold
    EXPECT_EQ(GmMapGetMissionFaction(MISSION_HAVEN), 1u);
    setFrontier(3);
    EXPECT_EQ(GmMapGetMissionFaction(MISSION_HAVEN), 0u);
    EXPECT_EQ(GmMapGetMissionFaction(MISSION_STAIR), 1u);
    EXPECT_EQ(GmMapGetMissionFaction(MISSION_TOWN), MISSION_FACTION_NONE);
}

TEST_F(MapRules, KnowOnlyWhatTheServerHasSaid) {
    const Coord2f town = *GmMapGetMissionLocation(MISSION_TOWN);
    Hear(CharMsgExploredBegin{0, 0, 0});
    EXPECT_TRUE(GmMapIsExplored(town));
    // A chart that doesn't reach it.
    Hear(CharMsgExploredBegin{32, 16, 0});
    for (const Coord2f point : {town, Coord2f{-5, 3}, Coord2f{NAN, 0}, Coord2f{INFINITY, 1e30f}})
        EXPECT_FALSE(GmMapIsExplored(point));
    Hear(CharMsgExplore{{3, 3}});
    EXPECT_TRUE(GmMapIsExplored({3 * 32, 4 * 32 + 31}));
}

TEST_F(MapRules, KeepRoomForAllMarkers) {
    CGmMapMarkers markers;
    Hear(CharMsgExploredBegin{0, 0, 0});
    // Any number is an id, and there are more of them than cells.
    for (uint32_t round = 0; round < 3; ++round) {
        const TArray<CharMarker> known(CharCliGetMarkers());
        for (const CharMarker& marker : known) Hear(CharMsgMarkerRemove{marker.id});
        for (uint32_t i = 0; i < 4096; ++i)
            Hear(CharMsgMarkerSet{i * 1'000'003 + round + 1, {}, 0, 0, 0, {}});
        markers.Invalidate();
        EXPECT_TRUE(markers.Update());
        EXPECT_FALSE(markers.Update());
        std::set<uint32_t> cells;
        for (const GmMapMarker& marker : markers.GetShown()) cells.insert(marker.cell);
        EXPECT_EQ(cells.size(), 4096u);
        EXPECT_EQ(markers.GetModels().size(), 256u);
    }
}

TEST(MapChart, LeadsFromTheFrameToTheMapAndBack) {
    const GmMapChart chart = {{1000, 2000}, 2, {400, 300}};
    EXPECT_EQ(chart.GetArea(), (RectF{900, 1925, 1100, 2075}));
    // South is down.
    EXPECT_EQ(chart.FromFrame({-1, -1}), (Coord2f{900, 2075}));
    EXPECT_EQ(chart.FromLocal({0, 0}), (Coord2f{900, 2075}));
    EXPECT_EQ(chart.ToLocal({1100, 1925}), (Coord2f{400, 300}));

    const Coord2f points[] = {{0, 0}, {10, 0}, {10, 0}};
    EXPECT_EQ(GmMapFindNearest(points, {8, 0}, 5), 1u);
    EXPECT_EQ(GmMapFindNearest(points, {5, 5}, 5), std::nullopt);
    EXPECT_EQ(GmMapClampCenter(0, 10, 0, 100), 5);
    EXPECT_EQ(GmMapClampCenter(0, 200, 0, 100), 50);
}

}  // namespace
