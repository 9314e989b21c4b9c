#include "Vq/Main/Agents.h"

#include "Engine/Agent/Agent.h"
#include "Engine/Event/Event.h"

namespace {

struct Agents {
    // While the modules that keep objects for them are still there.
    ~Agents() { AgentClear(true); }

    EventHandler onTick =
        EventRegister(EVENT_TICK, [](const EventStep& step) { AgentUpdate(step.elapsedMs); });
};

}  // namespace

Result<ModuleState> AgentsStart() { return std::make_shared<Agents>(); }
