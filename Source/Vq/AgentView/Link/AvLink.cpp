#include "Vq/AgentView/Link/AvLink.h"

#include "Engine/Agent/Agent.h"

namespace {

IAvLink* s_link;

std::optional<AvBody> FindBody(AgentId agent) { return s_link ? s_link->FindBody(agent) : std::nullopt; }

}  // namespace

void AvSetLink(IAvLink* link) { s_link = link; }

void AvReport(AgentId agent, const Av::Event& event) {
    if (s_link) s_link->Report(agent, event);
}

void AvQueueDeferredCall(std::function<void()> call) {
    if (s_link)
        s_link->Defer(std::move(call));
    else
        call();
}

bool AvValidate(AgentId agent) { return FindBody(agent) && AgentValidate(agent); }
bool AvIsChar(AgentId agent) { return FindBody(agent).value_or(AvBody{}).isChar; }
Coord3f AvGetPosition(AgentId agent) { return FindBody(agent).value_or(AvBody{}).position; }
float AvGetHeight(AgentId agent) { return FindBody(agent).value_or(AvBody{}).height; }
AgentId AvGetManualTarget() { return s_link ? s_link->GetManualTarget() : 0; }
bool AvIsCinematic() { return s_link && s_link->IsCinematic(); }
