// Turns what the network client brings for the chat into lines: whispers, and the authentication server's
// notices.
#pragma once

#include <map>

#include "Vq/Net/Cli/NetEvents.h"

class CChatWhispers {
public:
    // It listens in the current event context for as long as it lives.
    CChatWhispers();
    CChatWhispers(const CChatWhispers&) = delete;

    // Whispers wait while it isn't.
    void SetReady(bool isReady);

private:
    void OnWhisper(NetWhisper whisper);
    void Deliver(const NetWhisper& whisper);

    bool m_isReady = false;
    TArray<NetWhisper> m_waiting;
    std::map<std::u16string, uint32_t> m_lastHeardMs;  // by sender
    TArray<EventHandler> m_handlers;
};
