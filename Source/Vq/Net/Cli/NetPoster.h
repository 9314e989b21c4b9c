// The one way from the network's thread to the interactive one. All that the client knows of its servers
// comes as posted messages, so a recording of them plays back without any.
#pragma once

#include "Vq/Net/Cli/NetEvents.h"

// What only the network client's own interactive half listens to. The first two carry messages in their wire
// form.
constexpr uint32_t NET_POSTED_GAME_MESSAGES = 220;
constexpr uint32_t NET_POSTED_AUTH_MESSAGE = 221;
inline constexpr TEventMessage<uint32_t> NET_POSTED_PING{222};
inline constexpr TEventMessage<InputNothing> NET_POSTED_LOGGED_OUT{223};

struct NetPoster {
    // A client that isn't the interactive context's, such as a simulated player, puts its own here.
    std::function<void(uint32_t id, std::span<const std::byte> data)> postBytes = EventPostBytes;

    template <class Record>
    void operator()(TEventMessage<Record> event, std::type_identity_t<Record> record = {}) const {
        // Padding holds whatever was on the stack before, which may have been a key.
        __builtin_clear_padding(&record);
        postBytes(event.id, std::as_bytes(std::span(&record, 1)));
    }
};
