// Validates reports for the views. The clients pass on what a server has sent, which may be anything.
#pragma once

#include "Vq/AgentView/Link/AvEvents.h"

// Whether all numbers are finite and within limits, and all table indexes valid.
bool AvIsSound(const Av::Event& event);
