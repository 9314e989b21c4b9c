#include "Tests/SampleUi/SampleDlg.h"

#include "Tests/UiTest/UiTest.h"
#include "Vq/Ui/ControlArt/UiControlArt.h"

namespace {

// Each player calls `meanwhile` when he is half through.
using Player = void (*)(UiTest& ui, const std::function<void()>& meanwhile);

// The gamepad's cursor lands in the middle of a control, so that is where both press. Texts come from a
// keyboard in any case, as from the one on the screen.
void Point(UiTest& ui, const std::function<void()>& meanwhile,
           const std::function<void(const UiTarget&)>& press, const std::function<void()>& chooseSecond) {
    const auto write = [&](const char* box, std::u16string_view text) {
        press(ui.Find(box));
        ui.Type(text);
    };
    write("name", u"old  MILL 2");
    write("password", u"salt");
    write("guide", u"mars");
    write("notes", u"At dawn.");
    for (const char* control : {"remember", "byBoat", "gift"}) press(ui.Find(control));
    meanwhile();
    chooseSecond();
    for (const char* control : {"days", "days", "pages/CtlList", "help"}) press(ui.Find(control));
    press(ui.FindText(u"Camps"));
    press(ui.Find("ok"));
}

void ByMouse(UiTest& ui, const std::function<void()>& meanwhile) {
    Point(
        ui, meanwhile, [](const UiTarget& target) { target.Click(); },
        [&] { ui.Find("gift/CtlList").Click(); });
}

void ByGamepad(UiTest& ui, const std::function<void()>& meanwhile) {
    Point(
        ui, meanwhile,
        [&](const UiTarget& target) {
            target.ReachByPad();
            ui.Pad(GAMEPAD_BOTTOM);
        },
        [&] {
            ui.Find("gift/CtlList").ReachByPad();
            ui.Pad(GAMEPAD_BOTTOM);
        });
}

void ByKeyboard(UiTest& ui, const std::function<void()>& meanwhile) {
    const auto press = [&](std::initializer_list<uint32_t> keys) {
        for (const uint32_t key : keys) ui.Key(key);
    };
    ui.Find("name");
    for (const char16_t* text : {u"old  MILL 2", u"salt", u"mars", u"At dawn."}) {
        ui.Type(text);
        ui.Key(KEY_TAB);
    }
    press({KEY_SPACE, KEY_TAB, KEY_TAB, KEY_SPACE, KEY_TAB, KEY_DOWN});
    meanwhile();
    press({KEY_DOWN, KEY_RETURN, KEY_TAB, KEY_RIGHT, KEY_RIGHT, KEY_TAB, KEY_DOWN, KEY_DOWN, KEY_TAB,
           KEY_SPACE});
    ui.Key('C', KEY_MODIFIER_ALT);
    press({KEY_TAB, KEY_RETURN});
}

// The dialog gives the same values with late texts, and with another language from the middle on.
void FillIn(Player play) {
    const SampleJourney expected = {
        u"Old Mill", u"salt", u"Marsh Warden", u"At dawn.", true, true, true, 1, 2, 2, 1};
    enum { PLAIN_RUN, LATE_TEXTS, LANGUAGE_CHANGE };
    for (const int run : {PLAIN_RUN, LATE_TEXTS, LANGUAGE_CHANGE}) {
        SCOPED_TRACE(run);
        UiTest ui;
        const auto& booked = ui.Spy(SAMPLE_DLG_NOTIFY_BOOKED);
        if (run == LATE_TEXTS) ui.LateTexts();
        ui.Open(SampleDlgProc(true));
        play(ui, [&] {
            if (run == LANGUAGE_CHANGE) ui.SetLanguage(TEXT_LANGUAGE_RUSSIAN);
        });
        ASSERT_EQ(booked.size(), 1u) << ui.Dump();
        EXPECT_TRUE(booked[0] == expected) << ui.Dump();
        EXPECT_EQ(ui.Audit(), "");
    }
}

TEST(SampleDlg, IsFilledInByMouse) { FillIn(ByMouse); }
TEST(SampleDlg, IsFilledInByKeyboard) { FillIn(ByKeyboard); }
TEST(SampleDlg, IsFilledInByGamepad) { FillIn(ByGamepad); }

TEST(SampleDlg, SurvivesTheMonkey) {
    for (uint32_t seed = 0; seed < 4; ++seed) {
        UiTest ui;
        UiControlArtDefine();
        if (seed & 2) ui.LateTexts();
        ui.Open(SampleDlgProc(seed % 2 != 0));
        ui.Monkey(seed, 1500);
    }
}

}  // namespace
