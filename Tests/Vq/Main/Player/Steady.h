// The steady player: he does the same few wild things over and over. Neither the memory nor the time that a
// frame takes may grow by that.
//
//     const TrialFault fault = TrialFind(SteadyChoose(seed), SteadyPlay);
#pragma once

#include "Tests/Vq/Main/Player/Trial.h"

TrialSteps SteadyChoose(uint32_t seed);
void SteadyPlay(std::span<const TrialStep> steps);
