#include "Engine/Agent/AgentRate.h"

#include <algorithm>

#include "Engine/Agent/World/AgentMsg.h"
#include "Net/Msg/MsgConn.h"

namespace {

constexpr uint32_t RATE_DENOM = 32;
constexpr uint32_t LAG_SLOWS_MS = 1250, LAG_STOPS_MS = 3250;
constexpr int32_t BEHIND_MAX_MS = 250, AHEAD_MAX_MS = 50;

}  // namespace

// In parts of RATE_DENOM.
uint32_t CAgentRate::GetRate() const {
    if (m_lagMs >= LAG_SLOWS_MS)
        return RATE_DENOM - RATE_DENOM * (m_lagMs - LAG_SLOWS_MS) / (LAG_STOPS_MS - LAG_SLOWS_MS);
    return m_timeDrift > BEHIND_MAX_MS   ? RATE_DENOM + 1
           : m_timeDrift < -AHEAD_MAX_MS ? RATE_DENOM - 1
                                         : RATE_DENOM;
}

uint32_t CAgentRate::Convert(uint32_t elapsedMs, IMsgConn* conn) {
    m_lagMs = std::min(m_lagMs + elapsedMs, LAG_STOPS_MS);
    const bool isLagging = m_lagMs >= LAG_SLOWS_MS;
    if (isLagging && !m_isLagging) MsgConnSend(conn, AgentMsgLagBegin{});
    if (!isLagging && m_isLagging) MsgConnSend(conn, AgentMsgLagEnd{});
    m_isLagging = isLagging;

    const uint32_t parts = GetRate() * elapsedMs + m_remainder;
    m_remainder = parts % RATE_DENOM;
    return parts / RATE_DENOM;
}
