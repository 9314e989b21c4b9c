#include <gtest/gtest.h>

#include <filesystem>

#include "Base/File/Archive.h"
#include "Base/File/File.h"
#include "Engine/Event/EventContext.h"
#include "Net/Msg/MsgChannel.h"
#include "Sandbox/Content/Content.h"
#include "Vq/Clients/All/Clients.h"
#include "Vq/Const/ConstColor.h"
#include "Vq/Mission/Cli/Assets.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Mission/Cli/MissionCliBoards.h"
#include "Vq/Mission/Cli/MsReconnect.h"
#include "Vq/Net/Cli/NetGameClient.h"

namespace {

struct Ground : IClock {
    Ground() { ClientsRegister(); }
    uint32_t GetMs() override { return ms; }
    uint64_t GetFileTime() override { return TimeSecondsToFileTime(600'000'000 + minutesLater * 60); }

    int minutesLater = 0;
    uint32_t ms = UINT32_MAX - 1000;  // the millisecond clock is about to wrap
    CContentArchive content;
};

struct Mission : testing::Test, Ground {
    Mission() {
        MissionCliOnGameEvent();
        context.Step();
    }

    void Hear(const auto&... messages) { (ExpectOk(MsgChannelGet().Deliver(messages)), ...); }
    static void ExpectOk(EMsgStatus status) { EXPECT_EQ(status, MSG_OK); }
    void Post(auto event, const auto& record) {
        EventPost(event, record);
        context.Step();
    }
    void Pass(uint32_t passedMs) {
        ms += passedMs;
        context.Step();
    }
    void SetDate(int minutes) {
        minutesLater = minutes;
        context.Step();
    }
    void Enter(EMissionMap map = MISSION_MAP_GAME, bool isObserver = false) {
        Post(NET_EVENT_GAME_CONNECT, NetGameConnectResult{});
        Hear(MissionMsgEnter{{.mission = MISSION_ARENA, .map = map, .isObserver = isObserver}});
        net.sent.Take();
    }
    void Leave() { Post(NET_EVENT_GAME_CLOSED, NetGameClosed{NET_ERR_CANCELED}); }
    template <class Message>
    size_t CountSent() const {
        return net.sent.Find<Message>().Count();
    }

    EventContext context{{.interactive = true, .clock = this}};
    const EventScope scope{context};
    CNetRecording net;
};

}  // namespace

TEST_F(Mission, ATransferWhileConnectingTakesThePlaceOfJoining) {
    Post(NET_EVENT_GAME_SERVER, NetGameServerResult{.mission = MISSION_TOWN, .seat = 1});
    Hear(MissionMsgEnter{{.mission = MISSION_TOWN}}, MissionMsgTransfer{{}, 1, 0, MISSION_COUNTRY, true, 2});
    EXPECT_EQ(CountSent<AuthMsgGetTicket>(), 1u);
    Post(NET_EVENT_GAME_CONNECT, NetGameConnectResult{});
    EXPECT_EQ(net.sent.Find<AuthMsgGetTicket>().Top().seat, 2u);
    EXPECT_EQ(CountSent<MissionMsgJoin>(), 0u);
    // The end of the old game doesn't end the way into the new one.
    Leave();
    EXPECT_TRUE(MissionCliIsMapPending());
}

TEST_F(Mission, ASecondGameOfAForgedRecordingLeavesTheFirstAlone) {
    Enter();
    Post(NET_EVENT_GAME_CONNECT, NetGameConnectResult{});
    EXPECT_EQ(CountSent<MissionMsgJoin>(), 0u);
    EXPECT_EQ(MissionCliGetMissionId(), MISSION_ARENA);
    Leave();
    EXPECT_FALSE(MissionCliIsConnected());
}

TEST_F(Mission, ARefusedMapIsDeletedUnlessItIsTheClientsOwnFile) {
    Enter();
    const std::byte bytes[] = {std::byte{1}};
    constexpr FileId OWN = 3, MAP = 0x700000;
    ASSERT_TRUE(FileWrite(OWN, bytes) && FileWrite(MAP, bytes));
    Hear(MissionMsgOffer{{MAP}, 0});
    EXPECT_TRUE(FileExists(MAP)) << "nobody has looked at it";

    const auto refuse =
        FrameSubscribe(UI_MSG_MISSION_MAP_FILE,
                       [](const UiMapOffer&, std::optional<bool>& isAccepted) { isAccepted = false; });
    Hear(MissionMsgOffer{{OWN}, 0}, MissionMsgOffer{{MAP}, 0});
    EXPECT_TRUE(FileExists(OWN));
    EXPECT_FALSE(FileExists(MAP));
    EXPECT_EQ(CountSent<MissionMsgOfferRefused>(), 3u);
    EXPECT_EQ(CountSent<MissionMsgOfferAccepted>(), 0u);
}

TEST_F(Mission, AChangeOfMapNamesThePlaceAndOffersItsMapAtOnce) {
    std::optional<UiMapOffer> offer;
    const auto accept =
        FrameSubscribe(UI_MSG_MISSION_MAP_FILE, [&](const UiMapOffer& made, std::optional<bool>& isAccepted) {
            offer = made;
            isAccepted = true;
        });
    Enter(MISSION_MAP_OUTPOST);
    Hear(MissionMsgChangeMap{
        {.mission = MISSION_COUNTRY, .map = MISSION_MAP_GAME}, {0x700000, {1, 2}, 3}, u"Ada Quill", 0});
    ASSERT_TRUE(offer);
    EXPECT_EQ(offer->mission, MISSION_COUNTRY);
    EXPECT_EQ(MissionCliGetMap(), MISSION_MAP_GAME);
    EXPECT_EQ(MissionCliGetCharacterName(), u"Ada Quill");
    EXPECT_TRUE(net.sent.Take().IsEmpty());
}

TEST_F(Mission, ANewCharactersSummaryMayBeLongerThanWhatIsUsed) {
    size_t used = 0;
    const auto created = FrameSubscribe(UI_MSG_MISSION_CHAR_CREATED,
                                        [&](const UiCharacterCreated& made) { used = made.summary.size(); });
    Enter();
    constexpr std::byte summary[1024] = {};
    Hear(MissionMsgCreated{{}, u"Ada Quill", MISSION_TOWN, std::span<const std::byte>(summary)});
    EXPECT_EQ(used, NET_CHARACTER_SUMMARY_MAX);
}

TEST_F(Mission, AGameMapThatTurnsIntoAnOutpostHasNoTeams) {
    Enter();
    Hear(MissionMsgTeamAdd{1, 7, 0, 2, TEAM_KIND_NONE, u"Sorrel"});
    EXPECT_EQ(MissionCliFindTeam(7), 1u);
    Hear(MissionMsgEnter{{.mission = MISSION_TOWN, .map = MISSION_MAP_OUTPOST}});
    EXPECT_TRUE(MissionCliEnumTeams().IsEmpty());
    EXPECT_EQ(MissionCliGetTeamColor(1), 0u);
}

TEST_F(Mission, TheWayBackLastsTenMinutes) {
    MsReconnectWrite({});
    const ByteArray record = *FileRead(RECONNECT_FILE);
    EXPECT_EQ(record.Count(), 73u);
    for (const auto& [minutes, isValid] : {std::pair{10, true}, {11, false}, {-1, false}}) {
        SetDate(minutes);
        EXPECT_EQ(MsReconnectRead().has_value(), isValid) << minutes;
    }
    SetDate(0);
    ByteArray damaged = record;
    damaged[20] ^= std::byte{1};
    ASSERT_TRUE(FileWrite(RECONNECT_FILE, damaged));
    EXPECT_FALSE(MsReconnectRead());
}

// Where the next start finds it, even if this client breaks down.
TEST_F(Mission, TheWayBackIsOnTheDiskWhileOneIsInAGame) {
    const std::string path = testing::TempDir() + "tessarine-way-back-" + std::to_string(getpid()) + ".dat";
    std::filesystem::remove(path);
    const HArchive before = ArchiveGetDefault();
    ArchiveSetDefault(*ArchiveCreate(path));
    for (const uint32_t mission : {MISSION_COUNTRY, MISSION_TOWN}) {
        Post(NET_EVENT_GAME_SERVER, NetGameServerResult{.mission = mission, .seat = 1});
        Post(NET_EVENT_GAME_CONNECT, NetGameConnectResult{});
        Hear(MissionMsgEnter{{.mission = mission}}, MissionMsgEntered{});
        EXPECT_EQ(FileExists(*ArchiveOpen(path, ARCHIVE_READ), RECONNECT_FILE), mission == MISSION_COUNTRY);
        Leave();
    }
    ArchiveSetDefault(before);
    std::filesystem::remove(path);
}

// Who closes the client at the question, to restart his router, is asked again at the next start.
TEST_F(Mission, OnlyALostGameOutlastsItsClient) {
    const NetGuid ada = {std::byte{1}};
    MissionCliSetCharacterId(ada);
    constexpr struct {
        std::optional<ENetError> end;  // nothing when the client is closed in the middle of the game
        bool isOpen;
    } cases[] = {{NET_ERR_CONNECTION_LOST, true},
                 {NET_ERR_CANCELED, false},
                 {NET_ERR_NO_SUCH_GAME, false},
                 {{}, false}};
    for (const auto& [end, isOpen] : cases) {
        Post(NET_EVENT_GAME_SERVER, NetGameServerResult{.mission = MISSION_COUNTRY, .seat = 1});
        Post(NET_EVENT_GAME_CONNECT, NetGameConnectResult{});
        Hear(MissionMsgEnter{{.mission = MISSION_COUNTRY, .map = MISSION_MAP_GAME}}, MissionMsgEntered{});
        if (end) Post(NET_EVENT_GAME_CLOSED, NetGameClosed{*end});
        MissionCliResetGame();
        EXPECT_EQ(MissionCliIsReconnectTarget(ada), isOpen) << end.value_or(NET_SUCCESS);
        MissionCliOnGameEvent();
    }
}

TEST_F(Mission, FetchedMapsAreRememberedAndConfirmedDaily) {
    const auto takeMask = [&] {
        const std::byte first = net.sent.Find<MissionMsgMissionMask>().Top().mask[0];
        net.sent.Take();
        return std::to_integer<int>(first);
    };
    const MissionMsgManifestVersions versions = {{{2, 7}, {3, 8}}};
    Enter(MISSION_MAP_OUTPOST);
    Hear(versions, MissionMsgManifestEnd{MANIFEST_BACKGROUND, 2, 7});
    EXPECT_EQ(net.sent.Find<MissionMsgManifestRequest>().Top().mission, 3u);
    Hear(MissionMsgManifestEnd{MANIFEST_BACKGROUND, 3, 8});
    EXPECT_EQ(takeMask(), 0b1100);

    // A new record is checked once more in the next game, and then each day.
    for (const auto& [minutes, mask] : {std::pair(0, 0), {1, 0b1100}, {25 * 60, 0}}) {
        Leave();
        SetDate(minutes);
        Enter(MISSION_MAP_OUTPOST);
        Hear(MissionMsgEntered{});
        EXPECT_EQ(takeMask(), mask) << minutes;
        Hear(versions);
        EXPECT_EQ(CountSent<MissionMsgManifestRequest>(), 0u);
    }
    EXPECT_EQ(takeMask(), 0b1100);
}

TEST_F(Mission, ARunningClockIsOnlySetBack) {
    Hear(MissionMsgClockStart{{}, 0, 0, 10'000});
    Pass(3000);
    Hear(MissionMsgClockTime{4000});
    EXPECT_EQ(MissionCliGetClock(), 7000u);
    Hear(MissionMsgClockTime{500});
    EXPECT_EQ(MissionCliGetClock(), 9500u);
    Pass(20'000);
    EXPECT_EQ(MissionCliGetClock(), 0u);
}

TEST_F(Mission, AScoreTimerGoesOnFromWhereItStopped) {
    Hear(MissionMsgScoreSet{4, SCORE_FLAG_TIMER, 0, {}, 0, {}, 0, 0, 0}, MissionMsgScoreStop{4, 700});
    Pass(5000);
    Hear(MissionMsgScoreStop{4, 1}, MissionMsgScoreResume{4, 9999});
    Pass(300);
    EXPECT_EQ(MissionCliGetScore(4), 1000u);
}

TEST_F(Mission, TeamsWithoutTheirRecordsHaveNothing) {
    Enter();
    Hear(MissionMsgTeamAdd{1, 9, TEAM_PARTY_FLAG_ACCOUNT, 1, 0, u"Ada"},
         MissionMsgTeamAdd{2, 9, TEAM_PARTY_FLAG_GUILD | TEAM_PARTY_FLAG_TABARD, 2, 0, u"Ben"},
         MissionMsgTeamAdd{2, 5, 0, 0, 0, u"Twice"}, MissionMsgTeamAccount{2, 1000, 1, u"No account"});
    EXPECT_EQ(MissionCliFindTeam(9, 1), 2u);
    EXPECT_FALSE(MissionCliValidateTeam(5));
    EXPECT_EQ(MissionCliGetTeamRating(1) + MissionCliGetTeamRating(2), 0u);
    EXPECT_FALSE(MissionCliGetTeamGuildInfo(2));
    Hear(MissionMsgTeamGuild{2, {}, 1200, 3, u"Kiln Keepers", u"Kilns"});
    EXPECT_EQ(MissionCliGetTeamName(2), TextEncodeId(TEXT_TEAM_OF_GUILD, u"Kiln Keepers", u"Kiln"));
}

TEST_F(Mission, AnObserverSeesNoticesInTheTeamsColor) {
    TArray<uint32_t> colors;
    const auto onLabel =
        FrameSubscribe(UI_MSG_LABEL_SHOW, [&](const UiLabel& label) { colors.Add(label.color); });
    Enter(MISSION_MAP_GAME, true);
    Hear(MissionMsgTeamAdd{1, 9, 0, 2, 0, u"Ada"}, MissionMsgTeamNotice{TEAM_NOTICE_TEAM_DEFEATED, 9},
         MissionMsgTeamNotice{TEAM_NOTICE_TEAM_DEFEATED, 8}, MissionMsgTeamNotice{TEAM_NOTICES, 9},
         MissionMsgTeamNotice{TEAM_NOTICE_TIME_UP, 9});
    EXPECT_EQ(colors, TArray{ConstColorGetAgentColorC(2)});
}

TEST_F(Mission, ATextInPiecesIsCheckedWhenWhole) {
    TArray<CodedString> texts;
    const auto onText =
        FrameSubscribe(UI_MSG_MISSION_TEXT, [&](CodedView text) { texts.Add(CodedString(text)); });
    const CodedString whole(TextEncodeId(TEXT_ID_LITERAL, u"Hello"));
    const MissionMsgTextPiece first = {whole.GetWords().substr(0, 4)}, rest = {whole.GetWords().substr(4)};
    Hear(first, MissionMsgTextAsNotice{}, first, rest, MissionMsgTextAsNotice{});
    EXPECT_EQ(texts, TArray{whole});
}

TEST_F(Mission, FeatsAreKeptForAMinuteAndReplacedWhole) {
    Hear(MissionMsgFeat{1, false, 0, 0, 50, {}, {}}, MissionMsgFeat{1, false, 0, 2, 40, {}, {}},
         MissionMsgFeatsEnd{1, 0});
    EXPECT_FALSE(MissionCliGetFeat(1, 0, 1));
    for (const uint32_t passedMs : {59'000, 1000}) {
        Pass(passedMs);
        MissionCliRequestFeat(1, 0);
    }
    EXPECT_EQ(CountSent<MissionMsgFeatRequest>(), 1u);
    Hear(MissionMsgFeat{1, false, 0, 0, 60, {}, {}});
    EXPECT_FALSE(MissionCliGetFeat(1, 0, 2));
}

TEST_F(Mission, ABatchOfTournamentsShowsWhenItIsWhole) {
    int changes = 0;
    const auto onList = FrameSubscribe(UI_MSG_MISSION_TOURN_LIST, [&] { ++changes; });
    Hear(MissionMsgTournAdd{{.id = 1}}, MissionMsgTournBatchBegin{}, MissionMsgTournAdd{{.id = UINT32_MAX}},
         MissionMsgTournRemove{1}, MissionMsgTournParty{}, MissionMsgTournInstance{UINT32_MAX, 1, 6});
    EXPECT_TRUE(MissionCliTournGet(1) && !MissionCliTournGet(UINT32_MAX));
    Hear(MissionMsgTournBatchEnd{});
    EXPECT_FALSE(MissionCliTournGet(1));
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(MissionCliTournGetParties(UINT32_MAX, 1).size(), 1u);

    Pass(1500);
    EXPECT_EQ(MissionCliTournRequestParty(UINT32_MAX, 1), 1500u);
    for (const auto& [passedMs, version] : {std::pair{500, 6}, {60'001, 0}}) {
        Pass(passedMs);
        MissionCliTournRequestParty(UINT32_MAX, 1);
        EXPECT_EQ(net.sent.Find<MissionMsgTournRequestParties>().Top().version, version);
    }
}

TEST_F(Mission, SettingsAndTheCharacterOutlastAGame) {
    const NetGuid id = {std::byte{1}};
    MissionCliSetCharacterId(id);
    Enter();
    Hear(MissionMsgConfigValue{u"Gamepad", 0}, MissionMsgConfigInteger{u"HdUi", 0},
         MissionMsgPlayerFlags{MissionMsgPlayerFlags::GAME_MASTER});
    Leave();
    EXPECT_FALSE(MissionCliGetConfigFlag("Gamepad", true));
    EXPECT_TRUE(MissionCliGetConfigFlag("HdUi", true));
    EXPECT_EQ(MissionCliGetCharacterId(), id);
    EXPECT_EQ(MissionCliGetPlayerMissionId(), MISSION_ARENA);
    EXPECT_FALSE(MissionCliIsGameMaster());
}
