#include "Vq/Clients/All/Clients.h"

#include "Engine/Agent/Agent.h"
#include "Engine/Event/Event.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetGameClient.h"

namespace {

struct Running {
    Running() { AgentSetConnection(NetGameClientGetGameConn()); }
    // The agents go while the modules that keep objects for them are still there.
    ~Running() {
        AgentClear(true);
        AgentSetConnection(nullptr);
    }

    EventHandler onTick =
        EventRegister(EVENT_TICK, [](const EventStep& step) { AgentUpdate(step.elapsedMs); });
};

}  // namespace

void ClientsRegister() {
    TextContextRegister();
    AgentContextRegister();
    MissionCliRegister();
    ItemCliRegister();
}

std::shared_ptr<void> ClientsStart() { return std::make_shared<Running>(); }

void ClientsResetGame() {
    // The account

    // The cinematic, and the chat's ring

    // The party

    // The characters

    // The items
    ItemCliReset();

    // The guild

    // The trade
}
