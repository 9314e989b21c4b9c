#include "Vq/Main/Agents.h"

#include "Engine/Agent/Agent.h"
#include "Engine/Event/Event.h"
#include "Vq/Net/Cli/NetGameClient.h"

namespace {

struct Agents {
    Agents() { AgentSetConnection(NetGameClientGetGameConn()); }
    // While the modules that keep objects for them are still there.
    ~Agents() {
        AgentClear(true);
        AgentSetConnection(nullptr);
    }

    EventHandler onTick =
        EventRegister(EVENT_TICK, [](const EventStep& step) { AgentUpdate(step.elapsedMs); });
};

}  // namespace

Result<ModuleState> AgentsStart() { return std::make_shared<Agents>(); }
