#include "Net/Msg/MsgChannel.h"

#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Log.h"

TArray<const MsgDef*> CMsgChannelBase::GetDefs() const {
    TArray<const MsgDef*> defs;
    for (const Entry& entry : m_entries)
        if (entry.def) defs.Add(entry.def);
    return defs;
}

void CMsgChannelBase::Ignore(std::span<const MsgDef* const> defs) {
    for (const MsgDef* def : defs) {
        const MsgHandler handler = {def, [](void*, void*, const std::byte*) { return true; }};
        if (!FindDef(def->id.code)) Add({&handler, 1}, nullptr);
    }
}

void CMsgChannelBase::Delegate(std::span<const MsgDef* const> defs, const CMsgChannelBase& (*find)()) {
    for (const MsgDef* def : defs) {
        const MsgHandler handler = {def, nullptr};
        Add({&handler, 1}, nullptr);
        m_entries[def->id.code].findDelegate = find;
    }
}

void CMsgChannelBase::Add(std::span<const MsgHandler> handlers, void* object) {
    for (const MsgHandler& handler : handlers) {
        const uint16_t code = handler.def->id.code;
        if (code >= m_entries.Count()) m_entries.SetCount(code + 1u);
        Entry& entry = m_entries[code];
        ASSERT((!entry.def || (entry.call == handler.call && entry.object == object)) &&
               "one handler for a code");
        entry = {handler, object};
    }
}

MsgExtent CMsgChannelBase::Dispatch(std::span<const std::byte> stream, void* sender) const {
    const std::optional<uint16_t> code = ByteCursor(stream).Read<uint16_t>();
    if (!code) return {MSG_INCOMPLETE};
    if (!FindDef(*code)) {
        LogPrintfThrottled(LOG_ERROR, "Message %#x is unknown", *code);
        return {MSG_UNKNOWN_CODE};
    }
    // Copied, since the handler may register other handlers.
    const Entry entry = m_entries[*code];
    if (entry.findDelegate) return entry.findDelegate().Dispatch(stream, sender);
    const MsgExtent extent = MsgMeasure(*entry.def, stream);
    if (extent.status == MSG_MALFORMED) LogPrintfThrottled(LOG_ERROR, "%s is malformed", entry.def->id.name);
    if (extent.status != MSG_OK) return extent;

    if (entry.call(entry.object, sender, stream.data() + MSG_CODE_BYTES)) return extent;
    // The values aren't logged: different texts would evade the throttle, and they may be a player's private
    // words.
    LogPrintfThrottled(LOG_ERROR, "%s has a wrong value and is dropped", entry.def->id.name);
    return {MSG_REFUSED, extent.bytes};
}

CMsgChannel& MsgChannelGet() {
    static CMsgChannel channel;
    return channel;
}
