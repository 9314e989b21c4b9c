#include <gtest/gtest.h>

#include "Base/File/File.h"
#include "Engine/Agent/Agent.h"
#include "Engine/Map/Map.h"
#include "Sandbox/Server/Entry/Assets.h"
#include "Sandbox/Server/World/Words.h"
#include "Tests/Vq/GameStage/GameStage.h"
#include "Vq/Char/CharData.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

namespace {

struct Entry : testing::Test, CGameStage {
    void WalkInto(std::string_view exit) {
        Advance(300);
        Teleport(GameGetPoint(GetPlayer().game.GetPlace().GetSpot(exit)));
        Advance(300);
    }
    void Send(const auto& message) {
        MsgConnSend(NetGameClientGetGameConn(), message);
        Settle();
    }
};

}  // namespace

TEST(EntryWithMaps, APlayerGetsIntoTheTown) {
    CGameStage stage({.loadsMaps = true});
    stage.Play(u"Ada Quill");
    stage.Advance(200);
    EXPECT_TRUE(stage.errors.IsEmpty());
    EXPECT_EQ(MissionCliGetMap(), MISSION_MAP_OUTPOST);
    EXPECT_EQ(MissionCliGetCharacterName(), u"Ada Quill");
    EXPECT_TRUE(MapPathIsSynced());
    EXPECT_EQ(AgentGetPosition(stage.GetPlayer().GetActor()->agent), PLACES[PLACE_TOWN].start.at);
}

TEST_F(Entry, ExitsLeadRoundTheWorld) {
    Play();
    WalkInto("exit to the downs");
    EXPECT_EQ(MissionCliGetMissionId(), MISSION_COUNTRY);
    EXPECT_EQ(MissionCliGetMap(), MISSION_MAP_GAME);
    WalkInto("exit to the yard");
    EXPECT_EQ(MissionCliGetMissionId(), MISSION_ARENA);
    // She arrives in the exit that leads back.
    WalkInto("exit to the downs");
    Advance(1000);
    EXPECT_EQ(MissionCliGetMissionId(), MISSION_COUNTRY);

    Send(PartyMsgTravelDefault{});
    EXPECT_EQ(MissionCliGetMissionId(), MISSION_ARENA);
    Advance(300);
    for (const CGame* game : GetWorld().GetGames()) EXPECT_TRUE(game->desc.isOutpost);
    EXPECT_TRUE(errors.IsEmpty());
}

TEST_F(Entry, WhoeverWasMadeForMatchesStaysInTheTown) {
    Play();
    GetPlayer().profile.MakeForMatches();
    WalkInto("exit to the downs");
    EXPECT_EQ(MissionCliGetMissionId(), MISSION_TOWN);
}

TEST_F(Entry, WhoeverArrivesFindsRoomBesideTheOthers) {
    Play();
    for (const char16_t last : std::u16string_view(u"abcdefgh"))
        AddPlayer(u"Ben Mar" + std::u16string(1, last));
    const TArray<CPlayer*> players = GetPlayer().game.GetPlayers();
    for (const CPlayer* player : players)
        for (const CPlayer* other : players) {
            const float distance = player->GetActor()->GetDistance(*other->GetActor());
            EXPECT_TRUE(player == other || (distance > 50 && distance < 300)) << distance;
        }
}

TEST_F(Entry, DistrictsAreApart) {
    Play();
    const CBarePlayer& ben = AddPlayer(u"Ben Marl");
    EXPECT_EQ(&GetPlayer().game, &GetPlayer(ben).game);
    Send(PartyMsgTravelToMission{MISSION_TOWN, TERRITORY_CURRENT, 2, NET_LANGUAGE_ANY, true});
    EXPECT_EQ(MissionCliGetDistrict(), 2);
    EXPECT_NE(&GetPlayer().game, &GetPlayer(ben).game);

    Send(PartyMsgTravelToMission{MISSION_TOWN, TERRITORY_EUROPE, 1, TEXT_LANGUAGE_GERMAN, true});
    EXPECT_EQ(NetGameClientGetDistrictTerritory(), TERRITORY_EUROPE);
    EXPECT_EQ(MissionCliGetDistrictLanguage(), uint32_t{TEXT_LANGUAGE_GERMAN});
    EXPECT_NE(&GetPlayer().game, &GetPlayer(ben).game);
    // She comes back from the wilds to where she set out.
    const TravelRegion europe = GetPlayer().game.desc.region;
    Travel({MISSION_COUNTRY, true});
    Send(PartyMsgTravelDefault{});
    EXPECT_EQ(GetPlayer().game.desc.region, europe);
}

TEST_F(Entry, WhoAsksForNoSuchPlaceGetsToHisLastOutpost) {
    Play(u"Ada Quill", MISSION_RUIN);
    MissionCliLeaveGame();
    Settle();
    EXPECT_TRUE(Enter(MISSION_TOWN, TRAVEL_DISTRICTS + 1));
    EXPECT_EQ(MissionCliGetMissionId(), MISSION_RUIN);
}

TEST_F(Entry, ARefusedMapIsOfferedOnceMore) {
    Choose(MakeCharacter(u"Ada Quill"));
    mapsToRefuse = 2;
    EXPECT_FALSE(Enter());
    EXPECT_EQ(errors, TArray{NET_ERR_INTERNAL});
    mapsToRefuse = 1;
    EXPECT_TRUE(Enter());
}

TEST_F(Entry, ABrokenStepEndsTheLoading) {
    Choose(MakeCharacter(u"Ada Quill"));
    CBadLine& line = sandbox->game->GetLine();
    const auto expectFailure = [&] {
        EXPECT_FALSE(Enter());
        EXPECT_EQ(std::exchange(errors, {}), TArray{NET_ERR_PROTOCOL});
        EXPECT_FALSE(MissionCliIsConnected());
    };
    line.Lie([](MissionMsgManifestPiece& piece) { piece.bytes = {std::byte{1}}; });
    expectFailure();
    line.Lie([](MissionMsgManifestEnd& end) { end.type = MANIFEST_TYPES; });
    expectFailure();
    line.Lie([](MissionMsgManifestEnd& end) { end.mission = MISSIONS; });
    expectFailure();
    line.Lie([](MissionMsgEnter& enter) { enter.place.map = MISSION_MAPS; });
    expectFailure();
    line.Lie([](MissionMsgOffer& offer) { offer.map.file = 0; });
    expectFailure();
}

TEST_F(Entry, ACutAfterAnyMessageIsReportedAndTheNextTryWorks) {
    Choose(MakeCharacter(u"Ada Quill"));
    CBadLine& line = sandbox->game->GetLine();
    // Once the agents begin, one message is much like another.
    for (uint64_t count = 0;; count += 1 + count / 16) {
        line.cutAfterMessagesOut = count;
        if (Enter()) break;
        EXPECT_EQ(std::exchange(errors, {}).Count(), 1u) << count;
        EXPECT_FALSE(MissionCliIsConnected() || MissionCliIsMapPending()) << count;
    }
    EXPECT_TRUE(line.cutAfterMessagesOut);
    EXPECT_TRUE(errors.IsEmpty());
}

TEST_F(Entry, WhoIsCutOffReturnsToWhereHeStood) {
    const Character ada = Play();
    EXPECT_FALSE(MissionCliIsReconnectTarget(ada.info.id));
    Travel({MISSION_COUNTRY, true});
    const uint32_t gameId = GetPlayer().game.id;
    const AgentPoint hamlet = GameGetPoint(PLACES[PLACE_COUNTRY].GetSpot("hamlet"));
    Teleport(hamlet);
    // This is what a killed client would find.
    EXPECT_TRUE(MissionCliIsReconnectTarget(ada.info.id));

    sandbox->game->GetLine().Cut();
    Advance(5 * 60'000, 5000);
    EXPECT_EQ(errors, TArray{NET_ERR_CONNECTION_LOST});
    ASSERT_TRUE(MissionCliReconnect());
    Settle();
    EXPECT_EQ(GetPlayer().game.id, gameId);
    // Or a step beside it, when somebody else stands there by now.
    EXPECT_NEAR(GetPlayer().GetActor()->GetPoint().x, hamlet.x, 60);

    sandbox->game->GetLine().Cut();
    Advance(12 * 60'000, 5000);
    EXPECT_FALSE(MissionCliReconnect());
    EXPECT_FALSE(GetWorld().FindGame(gameId));
}

TEST_F(Entry, WhoIsCutOffWhileAGameLoadsGetsIntoIt) {
    Play();
    CBadLine& line = sandbox->game->GetLine();
    // The map never comes: neither on the way there nor on the way back.
    line.lie = [](const MsgDef& def, ByteArray& bytes) {
        if (&def == &MSG_DEF<MissionMsgOffer>) bytes.Clear();
    };
    ASSERT_TRUE(TravelSend(GetPlayer(), {MISSION_COUNTRY, true}));
    Settle();
    const uint32_t gameId = GetPlayer().game.id;
    for (int returns = 0; returns < 2; ++returns) {
        line.Cut();
        Advance(1000);
        ASSERT_TRUE(MissionCliReconnect()) << returns;
        if (returns) line.lie = {};
        Settle();
    }
    EXPECT_EQ(GetPlayer().game.id, gameId);
    EXPECT_TRUE(GetPlayer().HasEntered());
}

TEST_F(Entry, WhoseGameEndsWithTheServersFindsHimselfWhereHeSetOut) {
    const Character ada = Play(u"Ada Quill", MISSION_ARENA);
    Travel({MISSION_COUNTRY, true});
    RestartServers();
    ASSERT_TRUE(sandbox->AddGameRules());
    TArray<std::u16string> lines;
    const FrameSubscription onLine =
        FrameSubscribe(UI_MSG_CHAT_TEXT, [&](const auto& line) { lines.Emplace(line.text.GetWords()); });
    Choose(ada);
    // His client repeats its last request, which is older than his journey. The next one counts again.
    for (const uint32_t mission : {MISSION_ARENA, MISSION_TOWN}) {
        ASSERT_TRUE(Enter(MISSION_TOWN));
        EXPECT_EQ(MissionCliGetMissionId(), mission);
        MissionCliLeaveGame();
        Settle();
    }
    const auto tells = [](const std::u16string& line) {
        return line.starts_with(Words(TEXT_ENTRY_OUTING_LOST));
    };
    EXPECT_EQ(std::ranges::count_if(lines, tells), 1);
}

TEST_F(Entry, ACharacterIsMadeAndPlayed) {
    MakeCharacter(u"Ben Marl");
    LogIn(AddAccount(u"ada@example.com"));
    bool isOpen = false;
    TArray<ENetError> refusals;
    std::optional<CharacterSummary> summary;
    const FrameSubscription subscriptions[] = {
        FrameSubscribe(UI_MSG_MISSION_MAP_READY, [&] { isOpen = true; }),
        FrameSubscribe(UI_MSG_MISSION_CHAR_CREATE_FAILED, [&](ENetError reason) { refusals.Add(reason); }),
        FrameSubscribe(UI_MSG_MISSION_CHAR_CREATED, [&](const UiCharacterCreated& created) {
            MissionCliSetCharacterId(created.id);
            summary = *MissionCliDecodeCharacterSummary(created.summary);
        })};
    MissionCliRequestGameDefault(false);
    Settle();
    ASSERT_TRUE(isOpen && MissionCliIsMapLoaded());

    Send(CharMsgCreationProfession{1, ECharProfession{1}});
    Send(CharMsgCreationProfession{1, ECharProfession{3}});
    ItemCliSendEquipColor(ITEM_EQUIP_CHEST, 5);
    const uint32_t appearance = CharDataAppearanceSet(CHAR_APPEARANCE_PROFESSION, 3);
    MissionCliSendCharCreateInfo(u"Ben Marl", appearance, 0);
    MissionCliSendCharCreateInfo(u"Ada Quill", 0, 0);
    MissionCliSendCharCreateInfo(u"Ada Quill", appearance, 0);
    Settle();
    EXPECT_EQ(refusals, (TArray{NET_ERR_CHARACTER_NAME_TAKEN, NET_ERR_BAD_REQUEST}));
    ASSERT_TRUE(summary);
    EXPECT_EQ(summary->appearance, appearance);
    EXPECT_EQ(summary->items[0].color, 5);

    ASSERT_TRUE(Enter(summary->mission));
    EXPECT_EQ(GetPlayer().profile.GetProfession(), 3u);
    EXPECT_FALSE(MissionCliIsMapLoaded());
    EXPECT_TRUE(errors.IsEmpty());
}
