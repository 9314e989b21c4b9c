#include <filesystem>
#include <fstream>

#include "Base/Os/Exe.h"
#include "Tests/Vq/Ui/Account/LoginStage.h"

namespace {

// The test itself never holds the password whole, so whatever a search finds is the client's.
constexpr size_t LENGTH = 24;
char16_t GetLetter(size_t index) { return static_cast<char16_t>(u'a' + index * index * 7 % 23); }

// In UTF-8 or UTF-16. Its start doesn't count, since the allocator overwrites that of a free block.
bool HoldsPassword(std::span<const char> bytes) {
    constexpr size_t skipped = 16;
    for (const size_t step : {1, 2})
        for (size_t at = 0; at + LENGTH * step <= bytes.size(); ++at) {
            size_t i = skipped;
            while (i < LENGTH && bytes[at + i * step] == GetLetter(i)) ++i;
            if (i == LENGTH) return true;
        }
    return false;
}

// The interactive thread's, on which the stage runs the network too. The sanitizers have none.
bool HeapHoldsPassword() {
    std::ifstream maps("/proc/self/maps");
    for (std::string line; std::getline(maps, line);) {
        void *start = nullptr, *end = nullptr;
        if (line.ends_with("[heap]") && sscanf(line.c_str(), "%p-%p", &start, &end) == 2)
            return HoldsPassword({static_cast<char*>(start), static_cast<char*>(end)});
    }
    return false;
}

TEST(Secrets, APasswordIsInNoFileNorInTheMemoryOfAClientThatHasLoggedOut) {
    CLoginStage stage;
    UiTest& ui = stage.ui;
    const auto typePassword = [&] {
        for (size_t i = 0; i < LENGTH; ++i) ui.Type(std::u16string(1, GetLetter(i)));
    };
    ui.FindText(TEXT_LOGIN_CREATE_ACCOUNT).Click();
    ui.FindText(TEXT_CREATE_NEW).Click();
    ui.Key(KEY_RETURN);
    for (int field = 0; field < 4; ++field) {
        field < 2 ? ui.Type(u"new@example.com") : typePassword();
        ui.Key(KEY_TAB);
    }
    ui.Key(KEY_RETURN);
    stage.CloseBox();
    ui.WaitFor([&] { return !ui.Shows("ActCreate"); });

    stage.SkipLicence(u"new@example.com");
    stage.Fill("EditAccount", u"new@example.com");
    ui.Key(KEY_TAB);
    typePassword();
    ui.Key(KEY_RETURN);
    ASSERT_TRUE(stage.AwaitSelection());
    FrameBroadcastMsg(UI_MSG_GAME_LEAVE, UI_LEAVE_TO_LOGIN);
    ui.Wait(0.1f);

    EXPECT_FALSE(HeapHoldsPassword());
    for (const auto& entry : std::filesystem::recursive_directory_iterator(InGetUserDataPath())) {
        if (!entry.is_regular_file()) continue;
        std::ifstream file(entry.path(), std::ios::binary);
        EXPECT_FALSE(HoldsPassword(std::string(std::istreambuf_iterator<char>(file), {}))) << entry.path();
    }
}

}  // namespace
