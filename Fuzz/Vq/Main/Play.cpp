// Players who never tire: two wild ones, a clumsy and a steady one. Each input is the seed of another hour of
// theirs. What they find is printed as the shortest list of steps that still shows it.
#include "Fuzz/Fuzz.h"

#include <csignal>
#include <thread>

#include "Base/Rtl/Hash.h"
#include "Tests/Vq/Main/Player/Clumsy.h"
#include "Tests/Vq/Main/Player/Steady.h"
#include "Tests/Vq/Main/Player/Wild.h"

namespace {

constexpr struct {
    const char* name;
    TrialSteps (*choose)(uint32_t seed);
    void (*play)(std::span<const TrialStep> steps);
} PLAYERS[] = {
    {"wild", [](uint32_t seed) { return WildChoose(seed); }, WildPlay},
    {"wild", [](uint32_t seed) { return WildChoose(seed); }, WildPlay},
    {"clumsy", [](uint32_t seed) { return ClumsyChoose(seed); }, ClumsyPlay},
    {"steady", SteadyChoose, SteadyPlay},
};

}  // namespace

std::vector<ByteArray> FuzzSeeds() { return {FuzzSeedText(u"some"), FuzzSeedText(u"others")}; }

void FuzzInput(std::span<const std::byte> input) {
    // The fuzzer would take a long play for an input that hangs. Trials have a limit of their own.
    std::signal(SIGALRM, SIG_IGN);
    // Nor may a trial begin while the fuzzer's own thread still starts: it would inherit the locks held
    // there.
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    const uint32_t seed = HashBytes(input);
    const auto& [name, choose, play] = PLAYERS[seed % std::size(PLAYERS)];
    const TrialFault fault = TrialRun(choose(seed), play);
    if (!fault) return;
    std::fprintf(stderr, "Seed %u of the %s player: %s\nLooking for the steps that it takes...\n", seed, name,
                 fault.what.c_str());
    std::fprintf(stderr, "%s\n", TrialFind(fault.steps, play).GetText().c_str());
    std::abort();
}
