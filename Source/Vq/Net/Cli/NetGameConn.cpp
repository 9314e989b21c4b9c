// The game connection on the interactive thread: messages in both directions.
#include <numeric>
#include <thread>

#include "Base/File/File.h"
#include "Base/Os/Exe.h"
#include "Base/Rtl/Time.h"
#include "Vq/Net/Cli/NetState.h"

namespace {

constexpr size_t PINGS_KEPT = 10;
constexpr char MACHINE_ID_FILE[] = "/etc/machine-id";

// A hash of the machine's id, so that other programs' records of that id don't match it.
NetGuid GetMachineId() {
    NetGuid id = {};
    if (const auto systemId = FileRead(FilePath::FromDisk(MACHINE_ID_FILE)))
        std::copy_n(CptHmac(*systemId, CptBytes("Tessarine")).begin(), id.size(), id.begin());
    return id;
}

struct GameState {
    std::optional<uint32_t> connection;  // while it is open
    bool hasReported = false;
    ByteArray waiting;
    int32_t flushMs = 0;
    std::optional<uint32_t> flushedAtMs;
    EventTimer flushTimer;
    TArray<uint32_t> pings;
    NetServerStats stats;
} s_game;

void Flush() {
    s_game.flushTimer.reset();
    if (s_game.waiting.IsEmpty()) return;
    s_game.flushedAtMs = TimeGetMs();
    NetRun([connection = *s_game.connection, messages = std::exchange(s_game.waiting, {})](
               CNetClient& client) { client.game.Send(connection, messages); });
}

// Messages that wait still go to the server that they were meant for.
void StopSending() {
    Flush();
    s_game.connection.reset();
}

class GameConn final : public IMsgConn {
    void Send(const MsgDef& def, std::span<const std::byte> bytes) override {
        if (IMsgConn* recorder = NetGetRecorder()) return recorder->Send(def, bytes);
        if (!s_game.connection) return;
        s_game.waiting.Append(bytes);
        if (s_game.flushMs <= 0) return Flush();
        if (s_game.flushTimer) return;
        // After a pause, a message is sent in the same step.
        const auto intervalMs = static_cast<uint32_t>(s_game.flushMs);
        const uint32_t sinceMs = s_game.flushedAtMs ? TimeGetMs() - *s_game.flushedAtMs : intervalMs;
        const uint32_t waitMs = intervalMs - std::min(sinceMs, intervalMs);
        // Timers round up, and the float may be slightly above the millisecond.
        s_game.flushTimer = EventTimerAdd(std::max(static_cast<float>(waitMs) - 0.5f, 0.0f) / 1000, Flush);
    }
} s_conn;

void OnConnect(const NetGameConnectResult& connect) {
    if (connect.result != NET_SUCCESS) return;
    s_game.connection = connect.connection;
    if (NetGetRecorder() || std::exchange(s_game.hasReported, true)) return;
    const NetGuid machine = GetMachineId();
    MsgConnSend(s_conn, GameMsgGraphicsReport{.machine = machine});
    MsgConnSend(s_conn, GameMsgMachineReport{.machine = machine,
                                             .memoryMiB = ExeMemGetStatus().physicalMiB,
                                             .processors = std::thread::hardware_concurrency(),
                                             .systemName = u"Linux"});
}

void OnClosed() {
    StopSending();
    s_game.pings.Clear();
    s_game.stats = {};
}

void OnMessages(std::span<const std::byte> messages) {
    NetRun([bytes = messages.size()](CNetClient& client) { client.game.Acknowledge(bytes); });
    while (!messages.empty()) {
        const MsgExtent extent = MsgChannelGet().Dispatch(messages);
        // The network's thread has checked the sizes, so this is a damaged recording.
        if (!extent.bytes) return;
        messages = messages.subspan(extent.bytes);
    }
}

bool OnPing(uint32_t roundTripMs) {
    if (s_game.pings.Count() == PINGS_KEPT) s_game.pings.RemoveAt(0);
    s_game.pings.Add(roundTripMs);
    return true;
}

struct GameListener {
    ~GameListener() {
        StopSending();
        s_game = {};
    }

    EventHandler onConnect = EventRegister(NET_EVENT_GAME_CONNECT, OnConnect, NET_HANDLER_PRIORITY);
    EventHandler onClosed = EventRegister(NET_EVENT_GAME_CLOSED, OnClosed, NET_HANDLER_PRIORITY);
    EventHandler onPing = EventRegister(NET_POSTED_PING, OnPing, NET_HANDLER_PRIORITY);
    EventHandler onMessages = NetRegisterBytes(NET_POSTED_GAME_MESSAGES, OnMessages);
};

}  // namespace

std::shared_ptr<void> NetGameConnStart() { return std::make_shared<GameListener>(); }

void NetGameClientMissionQuery(const NetGameTarget& target) {
    StopSending();
    MsgConnSend(NetGetRecorder(), AuthMsgGetTicket{.seat = target.seat});
    NetRun([target, defs = MsgChannelGet().GetDefs()](CNetClient& client) {
        client.game.Connect(target, defs);
    });
}

void NetGameClientGameDisconnect(bool asLost) {
    StopSending();
    if (!asLost) MsgConnSend(NetGetRecorder(), GameMsgLeave{});
    NetRun([asLost](CNetClient& client) {
        client.game.Disconnect(asLost ? NET_ERR_CONNECTION_LOST : NET_ERR_CANCELED);
    });
}

IMsgConn* NetGameClientGetGameConn() { return &s_conn; }

void NetGameClientSetQueueFlushMs(int32_t ms) {
    s_game.flushMs = ms;
    if (ms <= 0) Flush();
}

NetPing NetGameClientGetPing() {
    const TArray<uint32_t>& pings = s_game.pings;
    if (pings.IsEmpty()) return {};
    return {pings.Top(),
            std::accumulate(pings.begin(), pings.end(), 0u) / static_cast<uint32_t>(pings.Count())};
}

void NetGameClientSetServerStats(const NetServerStats& stats) { s_game.stats = stats; }

NetServerStats NetGameClientGetServerStats() { return s_game.stats; }
