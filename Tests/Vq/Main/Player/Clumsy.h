// The clumsy player: he means one thing after the other, and does each badly. Afterwards either just this has
// happened, or nothing has.
//
//     const TrialFault fault = TrialFind(ClumsyChoose(seed), ClumsyPlay);
#pragma once

#include "Tests/Vq/Main/Player/Trial.h"

// Deeds, each with its mistakes behind it.
TrialSteps ClumsyChoose(uint32_t seed, uint32_t deeds = 15);
// Each deed once, done well.
TrialSteps ClumsyChooseCareful();
void ClumsyPlay(std::span<const TrialStep> steps);
