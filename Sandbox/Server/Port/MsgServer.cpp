#include "Sandbox/Server/Port/MsgServer.h"

void CServerPeer::Send(const MsgDef& def, std::span<const std::byte> bytes) {
    if (!IsOpen()) return;
    std::optional<uint64_t>& messagesLeft = m_line->cutAfterMessagesOut;
    if (messagesLeft != 0u) {
        ByteArray changed;
        if (m_line->lie) {
            changed.Assign(bytes);
            m_line->lie(def, changed);
            bytes = changed;
        }
        const bool isLate =
            m_line->swapEvery && m_late.IsEmpty() && m_line->random.GetUnsigned() % m_line->swapEvery == 0;
        if (isLate)
            m_late.Assign(bytes);
        else
            m_conn->SendEncoded(bytes);
        if (!isLate && !m_late.IsEmpty()) m_conn->SendEncoded(std::exchange(m_late, {}));
        if (!messagesLeft || --*messagesLeft) return;
    }
    messagesLeft.reset();
    Close("the line is cut");
}
