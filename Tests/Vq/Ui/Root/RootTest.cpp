#include <filesystem>
#include <fstream>

#include "Base/Os/Exe.h"
#include "Base/Os/Worker.h"
#include "Engine/Frame/Input/FrameCursor.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Text/Assets.h"
#include "Tests/Vq/ClientStage/ClientStage.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Common/UiLanguage.h"
#include "Vq/Ui/Display/UiDisplay.h"
#include "Vq/Ui/Link/UiLink.h"
#include "Vq/Ui/Loading/LdFrame.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"
#include "Vq/Ui/Root/Assets.h"
#include "Vq/Ui/Root/UiScreenCapture.h"

namespace {

uint32_t GetKey(uint32_t command) { return FrameEnumKeyRemap(command)[0]; }

struct Root : testing::Test {
    CClientStage stage{{.screens = {}}};
    UiTest& ui = stage.ui;
};

}  // namespace

TEST_F(Root, ALinkShowsItsAddressAndOnlyTheWikisHostPassesForTheWiki) {
    const auto& opened = ui.Spy(UI_MSG_URL_OPENED);
    PrefSetFlag(PREF_FLAG_CONFIRM_WEB, true);
    PrefSetFlag(PREF_FLAG_CONFIRM_WIKI, false);
    const std::string wiki = UrlGetPage(URL_ID_WIKI, std::string(400, 'x'));
    UiOpenUrl(wiki);
    UiOpenUrl("");
    for (const char* address :
         {"https://evil.example/wiki.tessarine.example", "https://wiki.tessarine.example@evil.example/"}) {
        UiOpenUrl(address);
        EXPECT_NE(StrToUtf8(ui.Find("UiQuestion").GetText()).find(address), std::string::npos);
        EXPECT_EQ(ui.Audit(), "");
        ui.FindText(TEXT_CANCEL).Click();
    }
    EXPECT_EQ(stage.openedAddresses, std::vector{wiki});

    UiOpenUrlById(17);
    ui.FindText(TEXT_LINK_DONT_ASK).Click();
    ui.FindText(TEXT_OK).Click();
    EXPECT_FALSE(PrefGetFlag(PREF_FLAG_CONFIRM_WEB));
    EXPECT_EQ(opened.size(), 2u);

    UiBrowserSet([](std::string_view) { return false; });
    UiOpenUrlById(17);
    EXPECT_EQ(opened.size(), 2u);
    EXPECT_TRUE(ui.Shows("UiMsgBox"));
}

TEST_F(Root, AScreenshotIsSavedOnceAndAFailureIsTold) {
    const std::string folder = InGetUserDataPath() + "/Screens";
    std::vector<std::string> told;
    const FrameSubscription onChat = FrameSubscribe(
        UI_MSG_CHAT_TEXT, [&](const UiChatText& line) { told.push_back(StrToUtf8(line.text.GetWords())); });
    const auto shoot = [&] {
        for (int press = 0; press < 2; ++press) {
            InputPost(INPUT_KEY_DOWN, {GetKey(CONST_KEY_SCREENSHOT), {}, {}});
            InputPost(INPUT_KEY_UP, {GetKey(CONST_KEY_SCREENSHOT), {}, {}});
        }
        ui.Wait(0.1f);
        WorkerStop();
        ui.Step();
        EXPECT_TRUE(FrameIsCursorShown());
    };
    std::ofstream{folder};
    shoot();
    EXPECT_EQ(told, std::vector{StrToUtf8(TextEncodeId(TEXT_SCREENSHOT_FAILED).GetWords())});
    ui.ExpectError("can't be saved");

    std::filesystem::remove(folder);
    shoot();
    EXPECT_GT(std::filesystem::file_size(folder + "/vq001.jpg"), 0u);
    EXPECT_EQ(*UiScreenGetFileName(folder), folder + "/vq002.jpg");
    std::ofstream{folder + "/vq007.bmp"};
    EXPECT_EQ(*UiScreenGetFileName(folder), folder + "/vq008.jpg");
    std::ofstream{folder + "/vq999.jpg"};
    EXPECT_EQ(*UiScreenGetFileName(folder), folder + "/vq002.jpg");
}

TEST_F(Root, TheLanguageKeyShowsEnglishWhileItIsHeld) {
    // One isn't offered, and one has no texts.
    for (const uint32_t language : {uint32_t{TEXT_LANGUAGE_CHINESE_SIMPLIFIED}, TEXT_LANGUAGE_RUSSIAN + 1u})
        EXPECT_EQ(UiLanguageSet(language, LANGUAGE_USE_TEXT), UI_LANGUAGE_NOT_AVAILABLE);
    EXPECT_EQ(UiLanguageSet(TEXT_LANGUAGE_GERMAN, LANGUAGE_USE_TEXT), UI_LANGUAGE_ALLOWED);
    FrameBroadcastMsg(UI_MSG_SHOW_GAME_MENU);
    ui.KeyDown(GetKey(CONST_KEY_LANGUAGE_TOGGLE));
    ui.Wait(0.2f);
    EXPECT_TRUE(ui.ShowsText(u"Abmelden")) << "a modal window keeps the key";
    ui.ReleaseAll();
    ui.Key(KEY_ESCAPE);

    ui.KeyDown(GetKey(CONST_KEY_LANGUAGE_TOGGLE));
    ui.Wait(0.2f);
    EXPECT_EQ(ui.Decode(TextEncodeId(TEXT_YES)), u"Yes");
    ui.ReleaseAll();
    EXPECT_EQ(ui.Decode(TextEncodeId(TEXT_YES)), u"Ja");
    EXPECT_EQ(PrefGetValue(PREF_VALUE_LANGUAGE), TEXT_LANGUAGE_GERMAN);
}

TEST_F(Root, AHiddenInterfaceComesBackForAModalWindowAndBeforeTheGame) {
    for (const auto* message : {&UI_MSG_SHOW_GAME_MENU, &UI_MSG_LOGIN_ENTERED}) {
        ui.Key('H', KEY_MODIFIER_CTRL | KEY_MODIFIER_SHIFT);
        EXPECT_FALSE(FrameIsUiShown());
        FrameBroadcastMsg(*message);
        EXPECT_TRUE(FrameIsUiShown());
        ui.Key(KEY_ESCAPE);
    }
}

TEST(RootWithoutInterface, TheKeyShowsItAndHidesItAgain) {
    CClientStage stage{{.switches = {"-noui"}, .screens = {}}};
    for (const bool isShown : {false, true, false}) {
        EXPECT_EQ(FrameIsUiShown(), isShown);
        stage.ui.Key('H', KEY_MODIFIER_CTRL | KEY_MODIFIER_SHIFT);
    }
}

TEST_F(Root, TheFrameRateFollowsPreferenceAndDisplay) {
    constexpr struct {
        int32_t preference;
        uint32_t requested;
        bool isSynced;
        uint32_t rate;
    } cases[] = {
        {0, 0, false, 400}, {0, 60, false, 60}, {1, 0, true, 30}, {3, 0, false, 144}, {3, 0, true, 162}};
    for (const auto& [preference, requested, isSynced, rate] : cases) {
        PrefSetEnum(PREF_ENUM_FPS_LIMIT, preference);
        EXPECT_EQ(UiGetFrameRateLimit(requested, 144, isSynced), rate);
    }
}

TEST_F(Root, TheLoadingScreenCountsInKilobytesAndThenInMegabytes) {
    const auto describe = [&](uint64_t kb) {
        return ui.Decode(LdGetStateText({.state = DOWNLOAD_STATE_DOWNLOADING,
                                         .receivedBytes = kb * 1024,
                                         .bytesPerSecond = 1536,
                                         .remainingSeconds = {}}));
    };
    EXPECT_EQ(describe(999), u"Downloading: 999 KB, at 2 KB/s");
    EXPECT_EQ(describe(1000), u"Downloading: 1.0 MB, at 2 KB/s");
}
