// Players who never tire, one wild and one clumsy. Each input is the seed of another hour of theirs. What
// they find is printed as the shortest list of steps that still shows it.
#include "Fuzz/Fuzz.h"

#include <csignal>

#include "Base/Rtl/Hash.h"
#include "Tests/Vq/Main/Player/Clumsy.h"
#include "Tests/Vq/Main/Player/Wild.h"

std::vector<ByteArray> FuzzSeeds() { return {FuzzSeedText(u"wild"), FuzzSeedText(u"clumsy")}; }

void FuzzInput(std::span<const std::byte> input) {
    const uint32_t seed = HashBytes(input);
    const bool isWild = seed % 2;
    const Trial trial = isWild ? WildPlay : ClumsyPlay;
    const TrialFault fault = TrialRun(isWild ? WildChoose(seed) : ClumsyChoose(seed), trial);
    if (!fault) return;
    std::fprintf(stderr, "Seed %u of the %s player: %s\nLooking for the steps that it takes...\n", seed,
                 isWild ? "wild" : "clumsy", fault.what.c_str());
    std::signal(SIGALRM, SIG_IGN);  // the fuzzer would take this for an input that hangs
    std::fprintf(stderr, "%s\n", TrialFind(fault.steps, trial).GetText().c_str());
    std::abort();
}
