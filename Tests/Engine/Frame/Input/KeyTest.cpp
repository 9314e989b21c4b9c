#include "Tests/Engine/Frame/Input/InputFixture.h"

namespace {

constexpr uint32_t KEY_B = KEY_A + 1;

struct Keys : InputFixture {
    UiTarget low = Open("low", {0, 0, 50, 50}), high = Open("high", {0, 0, 50, 50});
    UiTarget edit = Open("edit", {0, 0, 50, 50});
};

}  // namespace

TEST_F(Keys, TheStrongestClaimGetsTheKey) {
    constexpr uint32_t none = ~0u;
    const struct {
        uint32_t key, modifiers, lowFlags, highFlags;
        bool hasFocus;
        std::string receiver;
    } cases[] = {
        {KEY_A, 0, 0, 0, false, "high"},
        {KEY_A, 0, 0, FRAME_KEY_ANY_MODIFIERS, false, "low"},
        {KEY_A, 0, 0, 0, true, "edit"},
        {KEY_A, 0, FRAME_KEY_PRIORITY, 0, true, "low"},
        {KEY_F1, 0, 0, none, true, "low"},
        {KEY_A, KEY_MODIFIER_CTRL, FRAME_KEY_CTRL, 0, false, "low"},
        {KEY_A, KEY_MODIFIER_CTRL | KEY_MODIFIER_SHIFT, FRAME_KEY_CTRL, 0, false, ""},
        {KEY_CTRL, 0, 0, none, false, "low"},
    };
    for (const auto& [key, modifiers, lowFlags, highFlags, hasFocus, receiver] : cases) {
        FrameRegisterHotKey(low, key, lowFlags);
        if (highFlags != none) FrameRegisterHotKey(high, key, highFlags);
        FrameSetFocus(hasFocus ? FrameId(edit) : FrameId());
        ui.Key(key, modifiers);
        EXPECT_EQ(Trace(), receiver.empty() ? "" : StrPrintf("%s:+%u %s:-%u", receiver, key, receiver, key));
        FrameUnregisterHotKey(low, key, lowFlags);
        FrameUnregisterHotKeys(high);
    }
}

TEST_F(Keys, AReleaseGoesWhereItsPressWent) {
    TArray<uint32_t> remap{FrameGetKeyRemap()};
    remap[KEY_A] = 300;
    FrameSetKeyRemap(std::span(remap).first<KEYS>());
    FrameRegisterHotKey(low, 300);
    FrameRegisterHotKey(low, KEY_MOUSE_4 - 1);
    ui.KeyDown(KEY_A);
    ui.KeyDown(KEY_A);
    ui.ClickAt({500, 500}, MOUSE_EXTRA_1);
    FrameSetFocus(edit);
    ui.KeyUp(KEY_A);
    EXPECT_EQ(Trace(), "low:+300 low:+110 low:-110 low:-300");

    ui.KeyDown(KEY_B);
    ui.KeyDown(KEY_B);
    FrameEnable(edit, false);
    ui.KeyUp(KEY_B);
    ui.Key(KEY_B);
    EXPECT_EQ(Trace(), "edit:+66 edit:again66 edit:taken66");
}

TEST_F(Keys, CharactersGoToACaptureOrToTheFocusThatHasTheirKey) {
    const UiTarget chat = Open("chat", {0, 0, 50, 50}, 0, [&](FrameId, FrameMsg& msg) {
        msg.On(FRAME_MSG_KEY_DOWN, [&] { FrameSetFocus(edit); });
    });
    FrameRegisterHotKey(chat, KEY_A);
    ui.Type(u"ab");
    ui.Commit(u"語");
    EXPECT_EQ(Trace(), "chat:+65 chat:-65 edit:+66 edit:'b' edit:-66 edit:'語'");
    FrameSetKeyCapture(low);
    ui.Type(u"b");
    EXPECT_EQ(Trace(), "edit:+66 low:'b' edit:-66");
}

TEST_F(Keys, ModalFramesConfineKeysAndGiveTheFocusBack) {
    const auto openModal = [&](const char* name) {
        const UiTarget modal = Open(name, {0, 0, 50, 50}, FRAME_STYLE_POPUP | FRAME_STYLE_MODAL);
        EXPECT_EQ(FrameGetFocus(), FrameId());
        FrameSetFocus(modal);
        return modal;
    };
    FrameRegisterHotKey(low, KEY_F1);
    FrameSetFocus(edit);
    const FrameId lower = openModal("lower"), upper = openModal("upper");
    FrameDestroy(lower);
    ui.Key(KEY_F1);
    EXPECT_EQ(Trace(), "upper:+32 upper:-32");
    FrameDestroy(upper);
    EXPECT_TRUE(FrameHasFocus(edit));

    // A screen that comes up behind it asks for the focus.
    const FrameId question = openModal("question");
    FrameSetFocus(high);
    ui.Key(KEY_A);
    EXPECT_EQ(Trace(), "question:+65 question:-65");
    // A window that has opened in front of it takes clicks, so it takes the keys after one.
    const UiTarget window = Open("window", {0, 0, 50, 50}, FRAME_STYLE_POPUP);
    FrameSetFocus(window);
    EXPECT_TRUE(FrameHasFocus(window));
    FrameDestroy(question);
    EXPECT_TRUE(FrameHasFocus(high));
    FrameSetFocus(edit);

    const FrameId last = openModal("last");
    FrameShow(edit, false);
    FrameDestroy(last);
    EXPECT_EQ(FrameGetFocus(), FrameId());

    FrameShow(openModal("hidden"), false);
    ui.Key(KEY_F1);
    EXPECT_EQ(Trace(), "low:+32 low:-32");
}
