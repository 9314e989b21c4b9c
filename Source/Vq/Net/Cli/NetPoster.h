// Posts messages from the network's thread to the interactive one. The client learns of its servers only
// through these messages, so a recording of them can be played back without a server.
#pragma once

#include "Vq/Net/Cli/NetEvents.h"

// Messages for the network client's own files on the interactive thread. NET_POSTED_GAME_MESSAGES and
// NET_POSTED_AUTH_MESSAGE contain messages in their wire format.
constexpr uint32_t NET_POSTED_GAME_MESSAGES = 220;
constexpr uint32_t NET_POSTED_AUTH_MESSAGE = 221;
inline constexpr TEventMessage<uint32_t> NET_POSTED_PING{222};
inline constexpr TEventMessage<InputNothing> NET_POSTED_LOGGED_OUT{223};

struct NetPoster {
    // Tests replace it for a second client, whom nobody here listens to.
    std::function<void(uint32_t id, std::span<const std::byte> data)> postBytes = EventPostBytes;

    template <class Record>
    void operator()(TEventMessage<Record> event, const std::type_identity_t<Record>& record = {}) const {
        postBytes(event.id, MsgEncodeRecord(record));
    }
};
