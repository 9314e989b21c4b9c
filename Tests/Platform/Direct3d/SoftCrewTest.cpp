#include "Platform/Direct3d/Soft/SoftRenderer.h"

#include <gtest/gtest.h>

// A job's work waits for its own preparations and for all jobs before it, but its preparations wait for
// nobody.
TEST(SoftCrew, PreparesAheadAndWorksInOrder) {
    for (const uint32_t members : {1, 2, 8}) {
        CSoftCrew crew(members);
        std::atomic<uint32_t> prepared = 0, worked = 0, ended = 0, mistakes = 0;
        constexpr uint32_t jobs = 200, preparations = 3, tasks = 5;
        uint64_t last = 0;
        for (uint32_t job = 0; job < jobs; ++job) {
            last = crew.Add(
                {.preparations = preparations,
                 .prepare = [&](uint32_t, uint32_t member) { ++prepared, mistakes += member >= members; },
                 .tasks = tasks,
                 .work =
                     [&, job](uint32_t, uint32_t) {
                         mistakes += ended != job || prepared < (job + 1) * preparations;
                         ++worked;
                     },
                 .end = [&, job] { mistakes += worked != (job + 1) * tasks || ended++ != job; }});
            if (job == jobs / 2) crew.Wait(last);
        }
        crew.Wait(last);
        EXPECT_TRUE(crew.HasEnded(last));
        EXPECT_EQ(ended, jobs);
        EXPECT_EQ(mistakes, 0u) << members;
    }
}

TEST(SoftCrew, PreparationsGoOnWhileAnEarlierJobIsHeldUp) {
    CSoftCrew crew(3);
    std::atomic<bool> isPrepared = false;
    crew.Add({.tasks = 1, .work = [&](uint32_t, uint32_t) { isPrepared.wait(false); }});
    crew.Wait(crew.Add({.preparations = 1,
                        .prepare = [&](uint32_t, uint32_t) { isPrepared = true, isPrepared.notify_all(); },
                        .tasks = 1,
                        .work = [](uint32_t, uint32_t) {}}));
    EXPECT_TRUE(isPrepared);
}

TEST(SoftRenderer, FinishWaitsForRowsToo) {
    CSoftRenderer renderer(2);
    std::atomic<bool> isDone = false;
    renderer.AddForRows(1, [&](uint32_t, uint32_t) {
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        isDone = true;
    });
    renderer.Finish();
    EXPECT_TRUE(isDone);
}
