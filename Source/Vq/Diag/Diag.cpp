#include "Vq/Diag/Diag.h"

#include <cstdio>
#include <future>

#include "Base/Os/DiskFile.h"
#include "Base/Os/Exe.h"
#include "Base/Os/Worker.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"
#include "Base/Rtl/Time.h"
#include "Net/Conn/Conn.h"
#include "Vq/Alert/Alert.h"
#include "Vq/Const/ConstTxtEmb.h"

namespace {

constexpr uint32_t TIMEOUT_MS = 5'000;
constexpr uint16_t HTTPS_PORT = 443;

struct Server {
    const char* kind;
    NetHost host;
    std::optional<EMsgChannel> channel = {};  // nothing for the portal, where only the connection is tested
};

std::string Describe(ENetError error) {
    switch (error) {
        case NET_ERR_SERVER_NOT_TRUSTED: return "it has another key";
        case NET_ERR_OLD_BUILD: return "it wants a newer version of this program";
        case NET_ERR_TIMEOUT: return "no answer";
        default: return StrPrintf("error %u", error);
    }
}

// The test of one server, on a thread of its own.
class Probe {
public:
    Probe(const Server& server, const DhNumber& key) : m_server(server), m_key(key) {}

    DiagReport Run() {
        m_text = StrPrintf("%s %s, port %u\n", m_server.kind, m_server.host.name, m_server.host.port);
        const Result<TArray<NetAddress>> addresses = NetLookUp(m_server.host);
        if (!addresses)
            return {m_text + StrPrintf("    FAILED to look it up: %s\n", addresses.Error()), 1, 0};
        Note("looked up");
        const bool isReached =
            std::ranges::any_of(*addresses, [this](const NetAddress& address) { return Try(address); });
        return {m_text, 1, isReached};
    }

private:
    // Adds a line with the time since the last one.
    void Note(std::string_view what) {
        const uint64_t nowNs = TimeGetRealNs();
        StrAppendf(m_text, "    %s in %.1f ms\n", what,
                   static_cast<double>(nowNs - std::exchange(m_lastNs, nowNs)) / 1e6);
    }

    bool Try(const NetAddress& address) {
        m_outcome = {};
        std::future<bool> outcome = m_outcome.get_future();
        m_address = NetAddressFormat(address);
        m_loop.Call([&] {
            m_stream = NetConnect(m_loop, NetAddressGetHost(address));
            m_stream->Start({.onConnected = [this] { OnConnected(); },
                             .onEnd = [this](ENetError, const std::string& reason) { End(reason); }});
            m_timer.Start(TIMEOUT_MS, [this] { End(Describe(NET_ERR_TIMEOUT)); });
        });
        return outcome.get();
    }

    void OnConnected() {
        Note("connected to " + m_address);
        if (!m_server.channel) return End({});
        // The key exchange takes one round trip.
        const auto onOpen = [this] {
            Note("keys exchanged");
            End({});
        };
        m_conn = std::make_unique<CMsgConn>(
            m_loop, std::move(m_stream),
            MsgConnEvents{.onOpen = onOpen, .onClose = [this](ENetError error) { End(Describe(error)); }});
        m_conn->StartClient(*m_server.channel, m_key);
    }

    void End(std::optional<std::string> failure) {
        if (failure) StrAppendf(m_text, "    FAILED at %s: %s\n", m_address, *failure);
        m_timer.Stop();
        m_conn.reset();
        m_stream.reset();
        std::exchange(m_outcome, {}).set_value(!failure);
    }

    const Server m_server;
    const DhNumber m_key;
    std::string m_text, m_address;
    uint64_t m_lastNs = TimeGetRealNs();
    std::promise<bool> m_outcome;
    CNetLoop m_loop{NET_LOOP_THREAD, "Diag"};
    CNetTimer m_timer{m_loop};
    NetStream m_stream;
    std::unique_ptr<CMsgConn> m_conn;
};

// The URL has the form "https://host:port/path", with brackets around an IPv6 address.
NetHost GetPortalHost(std::string_view url) {
    url.remove_prefix(url.find("//") + 2);
    url = url.substr(0, url.find('/'));
    const size_t colon = url.ends_with(']') ? url.npos : url.rfind(':');
    std::string_view port = colon == url.npos ? "" : url.substr(colon + 1);
    return {std::string(StrTrim(url.substr(0, colon), "[]")),
            static_cast<uint16_t>(StrToUnsigned(port).value_or(HTTPS_PORT))};
}

}  // namespace

DiagReport DiagTestServers(const NetServers& servers) {
    TArray<Server> tested;
    for (const NetHost& host : servers.auth) tested.Add({"Authentication server", host, MSG_CHANNEL_AUTH});
    for (const NetHost& host : servers.file) tested.Add({"File server", host, MSG_CHANNEL_FILE});
    if (!servers.portal.empty()) tested.Add({"Portal", GetPortalHost(servers.portal)});

    TArray<std::future<DiagReport>> probes;
    for (const Server& server : tested)
        probes.Add(std::async(std::launch::async,
                              [&] { return Probe(server, servers.key.value_or(DhNumber{})).Run(); }));
    DiagReport all;
    for (std::future<DiagReport>& probe : probes) {
        const DiagReport one = probe.get();
        all = {all.text + one.text + '\n', all.serverCount + one.serverCount,
               all.reachedCount + one.reachedCount};
    }
    return all;
}

static Result<DiagReport> WriteReport(const std::string& logPath) {
    DiagReport report = DiagTestServers(TRY(NetReadServers()));
    report.text += report.serverCount ? StrPrintf("%u of %u servers can be reached.", report.reachedCount,
                                                  report.serverCount)
                                      : "No server is configured.";
    const std::string log =
        StrPrintf("%s, build %u\n\n%s\n", ProgramGetShortName(), ProgramGetBuild(), report.text);
    TRY(DiskFileReplace(logPath, std::as_bytes(std::span(log))));
    return report;
}

Result<void> DiagRun(const std::string& logPath) {
    std::puts(ConstTxtEmbGet(TEXTEMB_CHECKING_SERVERS));
    const DiagReport report = TRY(WriteReport(logPath));
    AlertShow(StrPrintf("%s\n\nThis report is in %s", report.text, logPath), MESSAGE_BOX_INFORMATION);
    return {};
}

void DiagStart(const std::string& logPath) {
    WorkerPost([logPath] {
        const Result<DiagReport> report = WriteReport(logPath);
        if (!report) LogPrintf(LOG_ERROR, "The connection can't be tested: %s", report.Error());
        EventPost(DIAG_EVENT_DONE,
                  report ? DiagOutcome{true, report->serverCount, report->reachedCount} : DiagOutcome());
    });
}
