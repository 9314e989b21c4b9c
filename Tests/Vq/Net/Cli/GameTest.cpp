// Game connections, and playing a session back without its servers.
#include "Tests/Vq/Net/Cli/Fixture.h"

MSG_TO_SERVER(GAME, 0x3f0, EchoMsgAsk) { uint32_t number; };
MSG_TO_CLIENT(GAME, 0x3f0, EchoMsgAnswer) { uint32_t number; };
MSG_TO_CLIENT(GAME, 0x3f1, EchoMsgTransfer) { NetGameTarget target; };
MSG_TO_CLIENT(GAME, 0x3f2, EchoMsgLoad) { TMsgBytes<50'000> bytes; };

namespace {

std::string s_diary;

void OnAnswer(const EchoMsgAnswer& answer) { StrAppendf(s_diary, "%u ", answer.number); }
void OnTransfer(const EchoMsgTransfer& transfer) { NetGameClientMissionQuery(transfer.target); }
void OnLoad(const EchoMsgLoad&) { s_diary += '#'; }

std::string TakeDiary() { return std::exchange(s_diary, {}); }
void Ask(uint32_t number) { MsgConnSend(NetGameClientGetGameConn(), EchoMsgAsk{number}); }

// The client's side: it writes down what it hears.
struct Diarist {
    Diarist() {
        s_diary.clear();
        MsgChannelRegister(MsgHandlers<OnAnswer, OnTransfer, OnLoad>());
    }
    const EventHandler onConnect = EventRegister(
        NET_EVENT_GAME_CONNECT,
        [](const NetGameConnectResult& connect) { StrAppendf(s_diary, "connect:%u ", connect.result); });
    const EventHandler onClosed = EventRegister(NET_EVENT_GAME_CLOSED, [](const NetGameClosed& closed) {
        StrAppendf(s_diary, "closed:%u ", closed.reason);
    });
};

// Greets with the mission's number, and echoes.
struct Echo : IGameRules {
    explicit Echo(CGameServer& game) {
        game.GetChannel().On([](CGamePlayer& player, const EchoMsgAsk& ask) {
            MsgConnSend(player, EchoMsgAnswer{ask.number});
        });
    }
    ENetError OnRequest(GameSeat& seat) override {
        return seat.game.mission == 13 ? NET_ERR_GAME_FULL : NET_SUCCESS;
    }
    void OnEnter(CGamePlayer& player) override {
        MsgConnSend(player, EchoMsgAnswer{player.GetSeat().game.mission});
    }
};

struct Game : NetTest, Diarist {
    Game() {
        sandbox->game->AddRules<Echo>();
        LogIn(ada);
    }
    CGamePlayer& Player() { return *sandbox->game->GetPlayers().front(); }
};

TEST_F(Game, IsEnteredChangedAndLeft) {
    Ask(1);
    Connect(RequestGame(u"Ada Quill", 0, 100));
    Ask(2);
    Settle();
    EXPECT_EQ(TakeDiary(), "connect:0 100 2 ");

    const GameSeat next = *sandbox->game->Reserve(ada.id, [&] {
        NetGameRequest request = Player().GetSeat().game;
        request.mission = 200;
        return request;
    }());
    MsgConnSend(Player(), EchoMsgTransfer{{0, 200, sandbox->game->GetAddress(), next.id}});
    Settle();
    EXPECT_EQ(TakeDiary(), "closed:1 connect:0 200 ");
    ASSERT_EQ(sandbox->game->GetPlayers().size(), 1u);

    // Messages leave together, but the first after a pause at once.
    NetGameClientSetQueueFlushMs(16);
    Advance(100);
    Ask(3);
    Settle();
    Ask(4);
    Advance(15);
    EXPECT_EQ(TakeDiary(), "3 ");
    Advance(1);
    EXPECT_EQ(TakeDiary(), "4 ");

    sandbox->game->GetLine().delayMs = 40;
    Advance(60'000, 1'000);
    EXPECT_EQ(NetGameClientGetPing().averageMs, 80u);
    NetGameClientGameDisconnect();
    Advance(100);
    EXPECT_EQ(TakeDiary(), "closed:1 ");
    EXPECT_TRUE(sandbox->game->GetPlayers().empty());
    EXPECT_EQ(Connect({0, 200, sandbox->game->GetAddress(), next.id}), NET_ERR_NO_SUCH_GAME);
}

TEST_F(Game, TurnsAwayACharacterThatWasDeletedOnTheWay) {
    const NetGameTarget target = RequestGame(u"Ada Quill");
    sandbox->auth->GetLine().Lie([&](AuthMsgTicket&) {
        EXPECT_TRUE(sandbox->accounts->DeleteCharacter(NetGameClientFindCharacter(u"Ada Quill")->id));
    });
    EXPECT_EQ(Connect(target), NET_ERR_NO_SUCH_CHARACTER);
}

TEST_F(Game, AdmitsOnlyByTheAccountsOwnTicketAndOnlyOnce) {
    const Account bo = AddAccount(u"bo@example.com", {u"Bo Fenn"});
    const NetGuid boFenn = sandbox->accounts->FindCharacter(u"Bo Fenn")->info.id;
    const auto request = [&](const NetGameRequest& game) {
        return ResultOf(NET_EVENT_GAME_SERVER, [&] { NetGameClientRequestGameServer(game); });
    };
    EXPECT_EQ(request({.characterId = boFenn}), NET_ERR_NO_SUCH_CHARACTER);
    EXPECT_EQ(request({.mission = 13, .characterId = NetGameClientGetCharacter(0)->id}), NET_ERR_GAME_FULL);
    EXPECT_EQ(ResultOf(NET_EVENT_GAME_SERVER, NetGameClientRequestGameServerDefault), NET_SUCCESS);
    const GameSeat his =
        *sandbox->game->Reserve(bo.id, {.territory = TERRITORY_AMERICA, .characterId = boFenn});
    EXPECT_EQ(Connect({0, 0, sandbox->game->GetAddress(), his.id}), NET_ERR_NO_SUCH_GAME);

    const NetGameTarget target = RequestGame(u"Ada Quill");
    std::optional<NetToken> first;
    sandbox->auth->GetLine().Lie([&](AuthMsgTicket& answer) { first = answer.ticket; });
    EXPECT_EQ(Connect(target), NET_SUCCESS);
    // As if it had been overheard.
    TArray<ENetError> results;
    CMsgChannel channel;
    channel.On([&](const GameMsgAdmission& admission) { results.Add(admission.result); });
    for (const bool showsTicket : {true, false}) {
        CMsgConn thief(loop, NetConnect(loop, sandbox->port->GetHost()),
                       {.onMessage = [&](auto stream) { return channel.Dispatch(stream); }});
        thief.StartClient(MSG_CHANNEL_GAME, sandbox->port->GetPublicKey());
        if (showsTicket) MsgConnSend(thief, GameMsgEnter{*first});
        MsgConnSend(thief, EchoMsgAsk{1});
        Settle();
        EXPECT_FALSE(thief.IsOpen());
    }
    EXPECT_EQ(results, TArray<ENetError>{NET_ERR_BAD_TICKET});
    EXPECT_TRUE(Player().IsOpen());
}

TEST_F(Game, EachEndIsToldOnceAndALostSeatIsKept) {
    const NetGameTarget target = RequestGame(u"Ada Quill", 0, 100);
    CBadLine& line = sandbox->game->GetLine();
    const std::pair<uint64_t, const char*> cuts[] = {
        {0, "connect:7 "}, {1, "connect:0 closed:7 "}, {2, "connect:0 100 closed:7 "}};
    for (const auto& [messages, diary] : cuts) {
        line.cutAfterMessagesOut = messages;
        Connect(target);
        EXPECT_EQ(TakeDiary(), diary);
    }

    Connect(target);
    line.Stall(40'000);
    Advance(41'000, 1'000);
    EXPECT_EQ(TakeDiary(), "connect:0 100 closed:7 ");

    // A client that has been restarted returns too.
    StartClient(sandbox->GetServersForClient());
    LogIn(ada);
    Connect(target);
    MsgConnSend(Player(), EchoMsgAnswer{5});
    MsgConnSend(Player(), GameMsgMachineReport{});  // unknown in this direction
    Settle();
    EXPECT_EQ(TakeDiary(), "connect:0 100 5 closed:12 ");

    line.delayMs = 50;
    NetGameClientMissionQuery(target);
    Advance(50);
    NetGameClientCancel(NET_TRANSACTION_GAME_CONNECT);
    Advance(1'000);
    EXPECT_EQ(TakeDiary(), "connect:1 ");
    EXPECT_TRUE(sandbox->game->GetPlayers().empty());

    line.delayMs = 0;
    EnterGame(u"Ada Quill");
    Player().Dismiss(NET_ERR_ACCOUNT_SUSPENDED);
    Settle();
    EXPECT_EQ(Connect({}), NET_ERR_CONNECT_FAILED);
    EXPECT_EQ(TakeDiary(), "connect:0 0 closed:45 connect:5 ");
}

TEST_F(Game, AFloodWaitsForTheInteractiveThread) {
    EnterGame(u"Ada Quill");
    TakeDiary();
    ByteArray load;
    load.SetCount(50'000);
    for (int i = 0; i < 60; ++i) MsgConnSend(Player(), EchoMsgLoad{{load}});
    loop.Settle();
    context.Step();
    EXPECT_LT(s_diary.size(), 30u);
    Settle();
    EXPECT_EQ(s_diary.size(), 60u);
}

TEST(NetPlayback, RepeatsASessionWithoutServersOrSecrets) {
    const Home home;
    const std::string path = home.folder + "/Session.evtr";
    // A game that plays by itself.
    const auto play = [] {
        return std::array{
            EventRegister(NET_EVENT_LOGIN,
                          [] {
                              const NetCharacterInfo character = *NetGameClientGetCharacter(0);
                              s_diary += StrToUtf8(character.name) + ' ';
                              NetGameClientRequestGameServer({.mission = 100, .characterId = character.id});
                          }),
            EventRegister(
                NET_EVENT_GAME_SERVER,
                [](const NetGameServerResult& game) {
                    NetGameClientMissionQuery({game.gameType, game.mission, game.server, game.seat});
                }),
            EventRegister(NET_EVENT_GAME_CONNECT, [] { Ask(2); }),
        };
    };

    TArray<std::string> secrets;
    {
        CNetStage stage(home.folder, {.recorder = *EventRecorder::Create(path, {})});
        const Diarist diarist;
        const auto handlers = play();
        stage.sandbox->game->AddRules<Echo>();
        stage.sandbox->auth->GetLine().lie = [&](const MsgDef&, ByteArray& bytes) {
            const auto keep = [&](const NetToken& token) {
                secrets.Emplace(reinterpret_cast<const char*>(&token), sizeof(token));
            };
            if (const auto session = MsgDecode<AuthMsgSession>(bytes))
                keep(session->token), keep(session->signature);
            if (const auto ticket = MsgDecode<AuthMsgTicket>(bytes)) keep(ticket->ticket);
        };
        stage.LogIn(stage.AddAccount(u"ada@example.com", {u"Ada Quill"}));
    }
    const std::string session = TakeDiary();
    EXPECT_EQ(session, "Ada Quill connect:0 100 2 ");
    const std::string file = home.ReadFile("Session.evtr");
    EXPECT_TRUE(Holds(file, u"Ada Quill"));
    EXPECT_FALSE(Holds(file, NET_STAGE_PASSWORD));
    ASSERT_EQ(secrets.Count(), 3u);
    for (const std::string& secret : secrets) EXPECT_EQ(file.find(secret), file.npos);

    CNetLoop loop(NET_LOOP_STEPPED);
    EventContext context({.interactive = true, .player = *EventPlayer::Open(path)});
    const EventScope scope(context);
    const auto client = NetGameClientInitialize(loop, {});
    const Diarist diarist;
    const auto handlers = play();
    context.Run();
    EXPECT_EQ(TakeDiary(), session);
    EXPECT_TRUE(context.GetPlayback());
}

}  // namespace
