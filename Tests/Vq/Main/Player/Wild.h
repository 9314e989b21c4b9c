// The wild player: he does anything at all, in the game and before it, with any settings, on any line, beside
// somebody who trades, invites, challenges and leaves. Now and then all must be in order.
//
//     const TrialFault fault = TrialFind(WildChoose(seed), WildPlay);
#pragma once

#include "Tests/Vq/Main/Player/Session.h"

// What he does, by a seed.
TrialSteps WildChoose(uint32_t seed, uint32_t steps = 200);
void WildDo(CSession& session, const TrialStep& step);
void WildPlay(std::span<const TrialStep> steps);
