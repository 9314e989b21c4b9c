#include "Net/Msg/MsgConn.h"

void CMsgRecorder::Send(const MsgDef& def, std::span<const std::byte> bytes) {
    m_sent.Add({&def, ByteArray(bytes)});
}

TArray<CMsgRecorder::Sent> CMsgRecorder::Take() { return std::exchange(m_sent, {}); }

std::string CMsgRecorder::TakeDump() {
    std::string dump;
    for (const Sent& sent : Take()) dump += MsgDump(*sent.def, sent.bytes) + '\n';
    return dump;
}
