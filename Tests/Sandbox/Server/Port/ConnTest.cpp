// Both ends of message connections, over real sockets on loopback.
#include <gtest/gtest.h>
#include <sys/fsuid.h>
#include <unistd.h>

#include <future>

#include "Base/Os/Exe.h"
#include "Base/Os/Seal.h"
#include "Net/Conn/MsgPerf.h"
#include "Sandbox/Server/Port/MsgServer.h"

MSG_TO_SERVER(TEST, 1, Ask) {
    uint32_t number;
    TMsgBytes<60'000> load = {};
};
MSG_TO_CLIENT(TEST, 1, Answer) {
    TMsgBelow<uint32_t, 1000> number;
    TMsgBytes<60'000> load = {};
};

namespace {

using Numbers = std::vector<uint32_t>;

struct Client {
    CMsgChannel channel;
    Numbers answers;
    size_t loadBytes = 0;
    uint32_t pingMs = 0;
    std::vector<ENetError> ends;
    std::unique_ptr<CMsgConn> conn;

    Client(CNetLoop& loop, const NetHost& host, const DhNumber& key) {
        channel.On([this](const Answer& answer) {
            answers.push_back(answer.number);
            loadBytes += answer.load.size();
        });
        const auto onClose = [this](ENetError error) {
            ends.push_back(error);
            conn.reset();
        };
        conn = std::make_unique<CMsgConn>(
            loop, NetConnect(loop, host),
            MsgConnEvents{.onMessage = [this](auto stream) { return channel.Dispatch(stream); },
                          .onPing = [this](uint32_t ms) { pingMs = ms; },
                          .onClose = onClose});
        conn->StartClient(MSG_CHANNEL_TEST, key);
    }
    void Send(uint32_t number, std::span<const std::byte> load = {}) {
        MsgConnSend(conn.get(), Ask{number, load});
    }
};

struct Conn : testing::Test {
    CNetLoop loop{NET_LOOP_STEPPED};
    std::unique_ptr<CServerPort> port = *CServerPort::Open(loop);
    TMsgServer<CServerPeer> server{*port, MSG_CHANNEL_TEST};
    const ByteArray load = [] {
        ByteArray bytes;
        bytes.SetCount(60'000);
        return bytes;
    }();

    Conn() {
        server.channel.On([](CServerPeer& peer, const Ask& ask) {
            MsgConnSend(peer, Answer{ask.number, ask.load});
        });
    }
    Client Connect() { return Client(loop, port->GetHost(), port->GetPublicKey()); }
    std::vector<ENetError> EndsOf(Client&& client) {
        client.Send(1);
        loop.Settle();
        return client.ends;
    }
};

TEST_F(Conn, TurnsOtherUsersOfTheComputerAway) {
    if (geteuid()) GTEST_SKIP() << "Only root can be somebody else";
    setfsuid(12345);
    Client other = Connect();
    setfsuid(0);
    Client own = Connect();
    for (Client* client : {&other, &own}) client->Send(1);
    loop.Settle();
    EXPECT_EQ(other.answers, Numbers());
    EXPECT_EQ(own.answers, Numbers{1});
}

TEST_F(Conn, KeepsOrderAndTimeOnALongLine) {
    server.line.delayMs = 150;
    Client client = Connect();
    client.Send(1);
    loop.Advance(599);
    EXPECT_EQ(client.answers, Numbers());
    loop.Advance(1);
    EXPECT_EQ(client.answers, Numbers{1});
    EXPECT_EQ(client.pingMs, 300u);

    server.line.jitterMs = 50;
    Numbers expected = {1};
    for (uint32_t number = 2; number < 100; ++number) {
        if (number == 50) server.line.Stall(5'000);
        client.Send(number, std::span(load).first(number * 37));
        expected.push_back(number);
        loop.Advance(7);
    }
    loop.Advance(4'000);
    EXPECT_LT(client.answers.size(), 50u);
    // Long enough for both ends to give up, if keep-alives didn't hold them.
    loop.Advance(100'000);
    EXPECT_EQ(client.answers, expected);
    EXPECT_TRUE(client.conn);
}

TEST_F(Conn, SaysWhyItDoesNotOpen) {
    EXPECT_EQ(EndsOf(Client(loop, port->GetHost(), CptDhGetPublic(CptRandom<DH_BYTES>()))),
              std::vector{NET_ERR_SERVER_NOT_TRUSTED});
    EXPECT_EQ(EndsOf(Client(loop, port->GetHost(), {std::byte{1}})), std::vector{NET_ERR_SERVER_NOT_TRUSTED});
    const NetHost nobody = (*CServerPort::Open(loop))->GetHost();
    EXPECT_EQ(EndsOf(Client(loop, nobody, port->GetPublicKey())), std::vector{NET_ERR_CONNECT_FAILED});
    EXPECT_TRUE(EndsOf(Client(loop, {"localhost", port->GetHost().port}, port->GetPublicKey())).empty());
    server.oldestBuild = ProgramGetBuild() + 1;
    EXPECT_EQ(EndsOf(Connect()), std::vector{NET_ERR_OLD_BUILD});
    const COsSeal seal;
    EXPECT_EQ(EndsOf(Connect()), std::vector{NET_ERR_CONNECT_FAILED});
    EXPECT_FALSE(NetLookUp(port->GetHost()));
}

TEST_F(Conn, EndsOnceWhereverItIsCut) {
    for (auto* cut : {&server.line.cutAfterBytesOut, &server.line.cutAfterBytesIn}) {
        // Past the handshake, a keep-alive and the message.
        for (uint64_t bytes = 0; bytes < (cut == &server.line.cutAfterBytesOut ? 82u : 90u); ++bytes) {
            *cut = bytes;
            Client client = Connect();
            EXPECT_EQ(EndsOf(std::move(client)), std::vector{NET_ERR_CONNECTION_LOST}) << bytes;
            EXPECT_EQ(client.answers, Numbers()) << bytes;
            EXPECT_TRUE(server.GetPeers().empty()) << bytes;
        }
    }
    server.line.cutAfterMessagesOut = 2;
    Client client = Connect();
    for (const uint32_t number : {1, 2, 3}) client.Send(number);
    loop.Settle();
    EXPECT_EQ(client.answers, (Numbers{1, 2}));
    EXPECT_EQ(client.ends, std::vector{NET_ERR_CONNECTION_LOST});
}

TEST_F(Conn, DropsWrongValuesAndEndsAtNonsense) {
    Client client = Connect();
    server.line.Lie([](Answer& answer) { answer.number = answer.number == 2 ? 5000 : *answer.number; });
    for (const uint32_t number : {1, 2, 3}) client.Send(number);
    loop.Settle();
    EXPECT_EQ(client.answers, (Numbers{1, 3}));

    server.line.lie = [](const MsgDef&, ByteArray& bytes) { bytes[0] = std::byte{9}; };
    EXPECT_EQ(EndsOf(std::move(client)), std::vector{NET_ERR_PROTOCOL});
}

TEST_F(Conn, BoundsWhatABadPeerCosts) {
    {  // Says nothing, or too little.
        const NetStream mute = NetConnect(loop, port->GetHost());
        bool hasEnded = false;
        mute->Start({.onEnd = [&](auto, auto&) { hasEnded = true; }});
        mute->Write(std::span(load).first(10));
        loop.Advance(10'000);
        EXPECT_TRUE(hasEnded);
    }
    {  // Trickles a message that never ends.
        Client client = Connect();
        loop.Settle();
        const TMsgEncoded ask(Ask{1, std::span(load)});
        client.conn->SendEncoded(ask.Bytes().first(10));
        loop.Advance(30'000);
        EXPECT_TRUE(server.GetPeers().empty());
    }
    {  // Floods: has to wait, and loses nothing.
        Client client = Connect();
        for (int i = 0; i < 30; ++i) client.Send(1, load);
        loop.Settle();
        EXPECT_LT(client.answers.size(), 10u);
        loop.Advance(10'000);
        EXPECT_EQ(client.loadBytes, 30 * load.Count());
    }
    {  // Never reads.
        Client client = Connect();
        loop.Settle();
        client.conn->SetPaused(true);
        for (int i = 0; i < 1000 && !server.GetPeers().empty(); ++i) {
            MsgConnSend(server.GetPeers().front(), Answer{1, std::span(load)});
            loop.Settle();
        }
        EXPECT_TRUE(server.GetPeers().empty());
    }
}

TEST_F(Conn, LastWordsArriveAfterClosing) {
    Numbers heard;
    TMsgServer<CServerPeer> listener(*port, MSG_CHANNEL_TEST);
    listener.channel.On([&](CServerPeer&, const Ask& ask) { heard.push_back(ask.number); });
    Client client = Connect();
    loop.Settle();
    // Unread data must not turn the closing into a reset.
    MsgConnSend(listener.GetPeers().front(), Answer{1, std::span(load)});
    client.Send(7, load);
    client.conn.reset();
    loop.Settle();
    EXPECT_EQ(heard, Numbers{7});
    EXPECT_TRUE(listener.GetPeers().empty());
}

TEST(NetLoop, RunsTimersAndJobsOnItsThread) {
    CNetLoop loop(NET_LOOP_THREAD);
    std::optional<CNetTimer> timer;
    std::thread::id loopThread, jobThread;
    std::promise<std::thread::id> done;
    loop.Call([&] {
        loopThread = std::this_thread::get_id();
        timer.emplace(loop).Start(2, [&] {
            timer.reset();
            loop.RunAside([&] { jobThread = std::this_thread::get_id(); },
                          [&] { done.set_value(std::this_thread::get_id()); });
        });
    });
    EXPECT_TRUE(done.get_future().get() == loopThread);
    EXPECT_TRUE(jobThread != loopThread);
    loop.Call([] {});
}

TEST(MsgPerf, AveragesTheLastEightSlots) {
    CRateMeter meter;
    meter.Add(10'240, 4096);
    EXPECT_EQ(meter.GetPerSecond(10'751), 0u);
    EXPECT_EQ(meter.GetPerSecond(10'752), 1000u);
    EXPECT_EQ(meter.GetPerSecond(14'847), 1000u);
    meter.Add(14'848, 1);
    EXPECT_EQ(meter.GetPerSecond(14'848), 0u);
}

}  // namespace
