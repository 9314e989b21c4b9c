#include "Vq/Ui/Root/UiNetGraphs.h"

#include "Engine/Gr/Device/GrDevice.h"
#include "Net/Conn/MsgPerf.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetGameClient.h"

static HGrPerfGraph CreateGraph(std::u16string title, GrPerfSeries first, GrPerfSeries second, float high) {
    return GrPerfGraphCreate(std::move(title), std::array{std::move(first), std::move(second)}, 0, high);
}

static void SetValues(const HGrPerfGraph& graph, auto first, auto second) {
    if (graph) GrPerfGraphSetValues(graph, std::array{static_cast<float>(first), static_cast<float>(second)});
}

void CUiNetGraphs::Toggle() {
    constexpr uint32_t staffAccount = 1;
    const bool shows = GrDeviceGetDebugMode() != GR_DEBUG_PERF;
    GrDeviceSetDebugMode(shows ? GR_DEBUG_PERF : GR_DEBUG_NONE);
    if (!shows || m_overlay) return;
    m_overlay.emplace();
    m_traffic = CreateGraph(u"Network Traffic", {u"Bytes in", 0xFFCDCD00}, {u"Bytes out", 0xFF00CDCD}, 2000);
    if (MissionCliIsGameMaster())
        m_ping = CreateGraph(u"Ping (ms)", {u"Current", 0xFF00CDCD}, {u"Average", 0xFFFFFF00}, 1000);
    if (NetGameClientGetAccountType() == staffAccount)
        m_server =
            CreateGraph(u"Srv Context Cpu", {u"Last CPU", 0xFFCDCD00}, {u"Last Tick Rate", 0xFF00C8E1}, 100);
    Sample();
}

void CUiNetGraphs::Sample() {
    m_timer = EventTimerAdd(1, [this] { Sample(); });
    SetValues(m_traffic, MsgPerfGetRate(MSG_PERF_IN), MsgPerfGetRate(MSG_PERF_OUT));
    SetValues(m_ping, NetGameClientGetPing().currentMs, NetGameClientGetPing().averageMs);
    SetValues(m_server, NetGameClientGetServerStats().cpuShare * 100, NetGameClientGetServerStats().tickRate);
}
