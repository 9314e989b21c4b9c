#include "Base/Os/Window/MessageBox.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/time.h>

#include <array>
#include <filesystem>

#include "Tests/VirtualScreen.h"

TEST(MessageBox, ClosesForASignal) {
    VirtualScreen::Open();
    // SDL's other way to show a box, once its own has failed.
    const std::string folder = testing::TempDir();
    VirtualScreen::Run("cd " + folder + "; echo 'touch " + folder + "again' > zenity; chmod +x zenity");
    setenv("PATH", (folder + ":" + getenv("PATH")).c_str(), true);

    signal(SIGALRM, [](int) { WindowCloseMessageBox(); });
    const itimerval often = {{0, 100'000}, {0, 100'000}}, never = {};
    setitimer(ITIMER_REAL, &often, nullptr);
    EXPECT_FALSE(WindowShowMessageBox("Tessarine", "Go on?", MESSAGE_BOX_WARNING, std::array{"OK"}));
    setitimer(ITIMER_REAL, &never, nullptr);
    EXPECT_FALSE(std::filesystem::exists(folder + "again"));
}
