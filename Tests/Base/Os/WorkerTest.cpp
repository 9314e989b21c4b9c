#include "Base/Os/Worker.h"

#include <gtest/gtest.h>

#include <atomic>
#include <future>

#include "Base/Os/Thread.h"

TEST(Worker, FinishesAllJobsBeforeItStops) {
    for (int round = 0; round < 20; ++round) {
        std::atomic<int> count = 0;
        for (int i = 0; i < 100; ++i)
            WorkerPost([&] {
                ++count;
                WorkerPost([&] { ++count; });
            });
        ASSERT_TRUE(WorkerStop());
        ASSERT_EQ(count, 200);
    }
}

TEST(Worker, ReportsAJobThatHangs) {
    std::promise<void> release;
    WorkerPost([wait = release.get_future().share()] { wait.wait(); });
    EXPECT_FALSE(WorkerStop(std::chrono::milliseconds(20)));
    release.set_value();
    EXPECT_TRUE(WorkerStop());
}

TEST(Thread, StopsWhenItsOwnerGoes) {
    bool stopped = false;
    {
        const std::jthread thread = ExeThreadCreate("A name that is too long", [&](std::stop_token stop) {
            while (!stop.stop_requested()) std::this_thread::yield();
            stopped = true;
        });
    }
    EXPECT_TRUE(stopped);
}
