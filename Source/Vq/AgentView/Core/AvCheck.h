// Whether a report can be shown. The clients pass on what a server has said, which may be anything.
#pragma once

#include "Vq/AgentView/Link/AvEvents.h"

// Its numbers are finite and within reason, and all that indexes a table is within that table.
bool AvIsSound(const Av::Event& event);
