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

// The shortest time that one call takes, over at least `runs` calls and half a second.
template <class Function>
double BenchSeconds(Function&& function, int runs = 5) {
    using Clock = std::chrono::steady_clock;
    double best = 1e9;
    const auto start = Clock::now();
    for (int run = 0; run < runs || Clock::now() - start < std::chrono::milliseconds(500); ++run) {
        const auto before = Clock::now();
        function();
        best = std::min(best, std::chrono::duration<double>(Clock::now() - before).count());
    }
    return best;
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
