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
        m_conn->SendEncoded(bytes);
        if (!messagesLeft || --*messagesLeft) return;
    }
    messagesLeft.reset();
    Close("the line is cut");
}
