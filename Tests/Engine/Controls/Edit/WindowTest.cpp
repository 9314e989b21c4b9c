// Typing and pasting in a real window, on a screen of its own.
#include "Base/Os/Window/Window.h"

#include <thread>

#include "Tests/Engine/Controls/Edit/EditTest.h"
#include "Tests/VirtualScreen.h"

namespace {

class CWarningSkin final : public CFrameClass {
public:
    static FrameRecipe Base() { return CtlEditProc(); }
    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_EDIT_MSG_GET_CAPS_WARNING,
               [](CtlEditCapsWarning& warning) { warning.text = Literal(u"Caps"); });
    }
};
constinit const TFrameProc<> WarningSkinProc = FrameProcOf<CWarningSkin>("WarningSkin");

TEST_F(EditTest, WorksInARealWindowWithOtherLayouts) {
    VirtualScreen::Open();
    const auto window = WindowCreate({"Edit"});
    ASSERT_TRUE(window) << window.Error();
    ASSERT_TRUE((*window)->SetPlacement({WINDOW_FRAMED, {10, 10}, {1024, 768}}));
    (*window)->Show();
    const auto waitFor = [&](const std::function<bool()>& condition) {
        return ui.WaitFor(
            [&] { return std::this_thread::sleep_for(std::chrono::milliseconds(5)), condition(); }, 60);
    };
    ASSERT_TRUE(waitFor(EventHasWindowFocus));

    const FrameId edit = AddFocused(CTL_EDIT_STYLE_ENABLE_IME);
    // Numbers are places on the keyboard: 24 is right of Tab, 38 below it, and 53 to 55 are in the lowest
    // row.
    const std::pair<const char*, std::u16string_view> steps[] = {
        {"xdotool type 'Salt road'; xdotool key ctrl+shift+Left ctrl+x Home ctrl+v", u"roadSalt "},
        {"setxkbmap fr; xdotool key End 24 38 11 34 26", u"roadSalt aqéê"},
        {"xdotool key ctrl+38 BackSpace", u"roadSalt aqé"},
        {"xdotool key ctrl+24 24", u"a"},
        {"setxkbmap ru; xdotool key 24 ctrl+38 ctrl+54 End ctrl+55", u"aйaй"},
    };
    for (const auto& step : steps) {
        VirtualScreen::Run(step.first);
        ASSERT_TRUE(waitFor([&] { return CtlEditGetText(edit) == step.second; }))
            << step.first << " gave " << StrToUtf8(CtlEditGetText(edit));
    }

    const FrameId password = Add(WarningSkinProc(), CTL_EDIT_STYLE_PASSWORD, RectF{300, 300, 500, 330});
    FrameSetFocus(password);
    VirtualScreen::Run("setxkbmap us; xdotool key Caps_Lock");
    EXPECT_TRUE(waitFor([&] { return ui.ShowsText(u"Caps"); }));
    VirtualScreen::Run("xdotool key 38");
    EXPECT_TRUE(waitFor([&] { return CtlGetChildren(password).IsEmpty(); }));
    EXPECT_EQ(CtlEditGetText(password), u"A");
    VirtualScreen::Run("xdotool key Caps_Lock");
}

}  // namespace
