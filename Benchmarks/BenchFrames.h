// What the frames of a user interface take, up to the driver.
//
//     const BenchFrame without = BenchFrames(ui);
//     FrameId window;
//     BenchReport("Open it", BenchOpening(ui, window, [&] { return ui.Open(PtFrameProc()); }), "ms");
//     BenchReport("A frame with it", (BenchFrames(ui) - without).ms, "ms");
#pragma once

#include "Benchmarks/Bench.h"
#include "Tests/Allocations.h"
#include "Tests/UiTest/UiTest.h"

struct BenchFrame {
    double ms = 1e9, allocations = 1e9;

    BenchFrame operator-(const BenchFrame& other) const {
        return {ms - other.ms, allocations - other.allocations};
    }
    // Keeps the lesser time, and the lesser number of allocations.
    void KeepLeast(const BenchFrame& other) {
        ms = std::min(ms, other.ms);
        allocations = std::min(allocations, other.allocations);
    }
};

// Returns the least time and the fewest allocations of a frame, since the game goes on in some. `act` begins
// each frame, and gets its number.
template <class Act>
BenchFrame BenchFrames(UiTest& ui, Act&& act, int frames = 200) {
    BenchFrame least;
    for (int frame = 0; frame < frames; ++frame) {
        const size_t allocations = AllocationsGetCount();
        const double seconds = BenchSecondsOnce([&] {
            act(frame);
            ui.Step(16);
        });
        least.KeepLeast({seconds * 1e3, static_cast<double>(AllocationsGetCount() - allocations)});
    }
    return least;
}
inline BenchFrame BenchFrames(UiTest& ui, int frames = 200) {
    return BenchFrames(
        ui, [](int) {}, frames);
}

// How many milliseconds it takes at best until a new window stands. `open` returns it, and the last one
// stays.
template <class Open>
double BenchOpening(UiTest& ui, FrameId& window, Open&& open) {
    double least = 1e9;
    for (int run = 0; run < 20; ++run) {
        FrameDestroy(window);
        ui.Step(16);
        least = std::min(least, BenchSecondsOnce([&] {
                             window = open();
                             ui.Step(16);
                         }));
    }
    return least * 1e3;
}
