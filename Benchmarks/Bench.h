// Measurements for ./bench: one line each, with a ratio where something was compared in the same run.
//
//     const double ours = BenchSeconds([&] { Decode(file); });
//     const double other = BenchSeconds([&] { OtherDecode(file); });
//     BenchReport("Decode a 1 MiB file", ours * 1e3, "ms", other / ours, "times the speed of other");
#pragma once

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <string_view>
#include <utility>

using BenchClock = std::chrono::steady_clock;

template <class Function>
double BenchSecondsOnce(Function&& function) {
    const auto before = BenchClock::now();
    function();
    return std::chrono::duration<double>(BenchClock::now() - before).count();
}

// The shortest time that one call takes, over at least `runs` calls and half a second.
template <class Function>
double BenchSeconds(Function&& function, int runs = 5) {
    double best = 1e9;
    const auto start = BenchClock::now();
    for (int run = 0; run < runs || BenchClock::now() - start < std::chrono::milliseconds(500); ++run)
        best = std::min(best, BenchSecondsOnce(function));
    return best;
}

// The same for two functions that take turns, so that whatever else the machine does meets both.
template <class First, class Second>
std::pair<double, double> BenchSecondsOfTwo(First&& first, Second&& second, int turns = 20) {
    constexpr int calls = 5;  // in a turn, so that each finds the caches as it left them
    double best[2] = {1e9, 1e9};
    for (int turn = 0; turn < turns; ++turn) {
        for (int call = 0; call < calls; ++call) best[0] = std::min(best[0], BenchSecondsOnce(first));
        for (int call = 0; call < calls; ++call) best[1] = std::min(best[1], BenchSecondsOnce(second));
    }
    return {best[0], best[1]};
}

inline void BenchReport(std::string_view name, double figure, const char* unit, double ratio = 0,
                        const char* ratioMeans = "") {
    std::printf("%-60.*s %10.4g %s", static_cast<int>(name.size()), name.data(), figure, unit);
    if (ratio > 0) std::printf("  (%.2f %s)", ratio, ratioMeans);
    std::printf("\n");
    std::fflush(stdout);
}

// Keeps a result from being optimised away.
template <class T>
void BenchKeep(const T& value) {
    asm volatile("" : : "g"(&value) : "memory");
}
