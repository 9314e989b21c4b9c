// A short while with the players who never tire. ./fuzz Vq/Main/Play plays for as long as it is told to, with
// other seeds.
#include <gtest/gtest.h>

#include "Tests/Vq/Main/Player/Clumsy.h"
#include "Tests/Vq/Main/Player/Wild.h"

namespace {

void ExpectNoFault(uint32_t seed, const TrialSteps& steps, const Trial& trial) {
    if (const TrialFault fault = TrialFind(steps, trial))
        ADD_FAILURE() << "Seed " << seed << ":\n" << fault.GetText();
}

TEST(Play, AllIsInOrderWhateverAWildPlayerDoes) { ExpectNoFault(5, WildChoose(5, 30), WildPlay); }

TEST(Play, WhatIsMeantHappensAndNothingElse) {
    ExpectNoFault(0, ClumsyChooseCareful(), ClumsyPlay);
    ExpectNoFault(1, ClumsyChoose(1, 6), ClumsyPlay);
}

}  // namespace
