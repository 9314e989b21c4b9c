// The objects that modules keep for their agents, and the notifications on their way to them.
#pragma once

#include "Engine/Agent/Agent.h"
#include "Engine/Agent/World/AgentObject.h"

class CAgentNotifier {
public:
    struct Client {
        std::unique_ptr<IAgentObject> object;
        uint32_t moveCookie = 0;
        uint32_t rotateCookie = 0;
    };

    // `onDestroyed` is called when an agent has had its last notification.
    explicit CAgentNotifier(std::function<void(AgentId)> onDestroyed)
        : m_onDestroyed(std::move(onDestroyed)) {}

    void Register(AgentId agent, std::unique_ptr<IAgentObject> object);
    Client& GetClient(AgentId agent) { return m_clients[agent]; }

    // Dropped when target or source has been removed.
    void Post(EAgentNotify code, const CAgent& target, uint32_t cookie = 0, const CAgent* source = nullptr);
    // Delivers what has been posted so far.
    void Dispatch();

private:
    const std::function<void(AgentId)> m_onDestroyed;
    TArray<Client> m_clients;  // by agent
    TArray<AgentNotify> m_posted, m_delivering;
};
