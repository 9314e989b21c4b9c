// Trials: lists of steps that are played in a process of their own, so that a client that crashes or hangs is
// a finding like any other. From one that fails, steps are left out for as long as the same fault shows.
//
//     const auto play = [](std::span<const TrialStep> steps) {
//         for (const TrialStep& step : steps) {
//             TrialReach(step);
//             TrialTell("turns left by %u", step.seed % 90);
//         }
//     };
//     if (const TrialFault fault = TrialFind(steps, play)) std::puts(fault.GetText().c_str());
#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

#include "Base/Rtl/Format.h"

// Must do something sensible in any state, since any of the steps before it may be left out.
struct TrialStep {
    uint32_t deed;
    uint32_t seed;  // for all that it chooses
};
using TrialSteps = std::vector<TrialStep>;
// Fails by an assertion, a failure of the test library, TrialFail or any other end of the process.
using Trial = std::function<void(std::span<const TrialStep> steps)>;

struct TrialFault {
    std::string what;   // empty: there is none
    std::string story;  // a line for each step, as TrialTell has it
    TrialSteps steps;   // up to the one that showed it

    explicit operator bool() const { return !what.empty(); }
    // The same for faults that differ only in numbers.
    std::string GetKind() const;
    // With the steps as code, for a test.
    std::string GetText() const;
};

TrialFault TrialRun(const TrialSteps& steps, const Trial& trial);
// Runs it, and shortens the list if it fails, in at most so many further trials.
TrialFault TrialFind(const TrialSteps& steps, const Trial& trial, uint32_t shorteningsMax = 200);

// For the trial itself: that it has come to this one of its steps, what the player is about to do, that it is
// over, and what is wrong. The last two end the process.
void TrialReach(const TrialStep& step);
void TrialWrite(std::string_view line);
[[noreturn]] void TrialEnd();
[[noreturn]] void TrialFail(std::string_view what);
template <class... Args>
void TrialTell(FormatText<Args...> format, const Args&... args) {
    TrialWrite(StrPrintf(format, args...));
}
