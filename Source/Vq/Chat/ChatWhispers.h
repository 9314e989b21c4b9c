// Turns the network client's events into chat lines: whispers, and notices of the authentication server.
#pragma once

#include <map>

#include "Vq/Net/Cli/NetEvents.h"

class CChatWhispers {
public:
    // Listens in the current event context, for the object's lifetime.
    CChatWhispers();
    CChatWhispers(const CChatWhispers&) = delete;

    // Whispers wait until the interface is ready.
    void SetReady(bool isReady);

private:
    void OnWhisper(NetWhisper whisper);
    void Deliver(const NetWhisper& whisper);

    bool m_isReady = false;
    TArray<NetWhisper> m_waiting;
    std::map<std::u16string, uint32_t> m_lastHeardMs;  // by sender
    TArray<EventHandler> m_handlers;
};
