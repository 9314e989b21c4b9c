#include "Base/Os/Window/MessageBox.h"

#include <gtest/gtest.h>
#include <signal.h>

#include <array>
#include <thread>

// Nobody waits for the player's answer then.
TEST(MessageBoxDeathTest, EndsWithTheProgramThatIsAskedTo) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(
        {
            signal(SIGTERM, [](int) {});
            alarm(10);
            std::thread([] {
                while (true) {
                    std::this_thread::sleep_for(std::chrono::milliseconds(100));
                    kill(getpid(), SIGTERM);
                }
            }).detach();
            WindowShowMessageBox("Tessarine", "Go on?", MESSAGE_BOX_WARNING, std::array{"OK"});
        },
        testing::KilledBySignal(SIGTERM), "");
}
