#include "Benchmarks/Bench.h"

#include <ctime>
#include <filesystem>
#include <vector>

#include "Engine/Event/EventContext.h"

namespace {

struct Note {
    std::array<uint32_t, 8> words;
};
constexpr TEventMessage<Note> MSG_NOTE{1};

void BenchSteps() {
    constexpr uint32_t count = 10'000;
    EventContext context({.interactive = true});
    const EventScope scope(context);
    std::vector<EventHandler> handlers;
    uint64_t calls = 0;
    for (int i = 0; i < 20; ++i) handlers.push_back(EventRegister(EVENT_TICK, [&] { ++calls; }));
    for (int i = 0; i < 20; ++i) handlers.push_back(EventRegister(MSG_NOTE, [&] { ++calls; }));

    const double step = BenchSeconds([&] {
        for (uint32_t i = 0; i < count; ++i) context.Step();
    });
    BenchReport("A step with 20 handlers", step / count * 1e9, "ns");

    const double message = BenchSeconds([&] {
        for (uint32_t i = 0; i < count; ++i) EventPost(MSG_NOTE, {});
        context.Step();
    });
    BenchReport("A message to 20 handlers", message / count * 1e9, "ns");

    const double timer = BenchSeconds([&] {
        std::vector<EventTimer> timers;
        for (uint32_t i = 0; i < count; ++i) timers.push_back(EventTimerAdd(0, [&] { ++calls; }));
        context.Step();
    });
    BenchReport("A timer", timer / count * 1e9, "ns");
    BenchKeep(calls);
}

// How late frames come at 60 a second, and what waiting for them costs.
void BenchFrameRate() {
    constexpr uint32_t framesPerSecond = 60, frameCount = 600;
    EventContext context({.interactive = true});
    const EventScope scope(context);
    context.SetFrameRate(framesPerSecond);
    std::vector<double> times;
    const EventHandler tick = EventRegister(EVENT_TICK, [&] {
        times.push_back(static_cast<double>(TimeGetRealNs()) * 1e-6);
        if (times.size() == frameCount) EventQuit();
    });
    const std::clock_t before = std::clock();
    context.Run();
    const double cpuSeconds = static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC;

    // None comes before its time, so the earliest tells when the others were due.
    constexpr double period = 1000.0 / framesPerSecond;
    for (size_t i = 0; i < times.size(); ++i) times[i] -= static_cast<double>(i) * period;
    std::ranges::sort(times);
    const double late = times[times.size() * 99 / 100] - times[0];
    BenchReport("A frame's delay at 60 frames a second, 99th percentile", late, "ms");
    BenchReport("A core's time for waiting", cpuSeconds / (frameCount * period) * 1e5, "%");
}

void BenchPlayback() {
    constexpr uint32_t stepCount = 36'000;  // ten minutes
    const std::string path = std::filesystem::temp_directory_path() / "bench.evtr";
    struct Clock final : IClock {
        uint32_t GetMs() override { return ms; }
        uint64_t GetFileTime() override { return ms; }
        uint32_t ms = 0;
    } clock;
    {
        EventContext context(
            {.interactive = true, .clock = &clock, .recorder = std::move(*EventRecorder::Create(path, {}))});
        for (uint32_t i = 0; i < stepCount; ++i) {
            clock.ms += 1000 / 60;
            for (int n = 0; n < 4; ++n) InputPost(INPUT_MOUSE_MOVE, {BUTTONS, 0, 0.5f, 0.5f, 0, 0});
            for (int n = 0; n < 10; ++n) EventPost(MSG_NOTE, {});
            context.Step();
        }
    }
    const double seconds = BenchSeconds([&] {
        EventContext context({.interactive = true, .player = std::move(*EventPlayer::Open(path))});
        context.Run();
    });
    BenchReport("Play back ten busy minutes", seconds * 1e3, "ms", 600 / seconds,
                "times the speed of the session");
    std::filesystem::remove(path);
}

}  // namespace

int main() {
    BenchSteps();
    BenchPlayback();
    BenchFrameRate();
}
