#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Controls/Basic/CtlTextBtn.h"
#include "Engine/Controls/Basic/CtlTextSelectable.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Sandbox/Content/Sample/Assets.h"
#include "Tests/Engine/Controls/Host.h"

namespace {

using Button = HostTest;
using Text = HostTest;
using Image = HostTest;

TEST_F(Button, ClicksOnlyWhenReleasedOverIt) {
    const UiTarget button = Add(CtlBtnProc(), CTL_BTN_STYLE_CHECK);
    button.Hover();
    ui.MouseDown();
    CtlBtnClick(button);
    EXPECT_TRUE(CtlBtnIsPushed(button));
    ui.MouseMove({700, 10});
    EXPECT_FALSE(CtlBtnIsPushed(button));
    ui.MouseUp();
    button.Hover();
    ui.MouseDown();
    FrameEnable(button, false);
    ui.MouseUp();
    CtlBtnClick(button);
    FrameEnable(button, true);
    EXPECT_EQ(Heard(), "");
    EXPECT_FALSE(CtlBtnIsPushed(button));

    button.Click();
    button.Click();
    EXPECT_EQ(Heard(), "0:CHECKED 0:CLICKED 0:UNCHECKED 0:CLICKED");
    Add(CtlBtnProc(), CTL_BTN_STYLE_CLICK_ON_PRESS).Hover();
    ui.MouseDown();
    EXPECT_EQ(Heard(), "1:CLICKED");
    ui.MouseUp();
    EXPECT_EQ(Heard(), "");
}

TEST_F(Button, RadioButtonsExcludeEachOtherWithinTheirGroup) {
    constexpr uint32_t radio = CTL_BTN_STYLE_RADIO, first = radio | CTL_BTN_STYLE_GROUP;
    TArray<FrameId> buttons;
    for (const uint32_t styles : {radio, first, CTL_BTN_STYLE_CHECK, radio, radio, first}) {
        buttons.Add(Add(CtlBtnProc(), styles));
        CtlBtnSetChecked(buttons.Top(), true);
    }
    const auto click = [&](size_t index) {
        CtlBtnClick(buttons[index]);
        std::string checked;
        for (const FrameId button : buttons) checked += CtlBtnIsChecked(button) ? 'x' : '-';
        return checked + " " + Heard();
    };
    EXPECT_EQ(click(3), "x-xx-x 3:CLICKED");
    EXPECT_EQ(click(1), "xxx--x 1:CHECKED 1:CLICKED");
    onNotify = [&](const FrameNotifyMsg& notify) { FrameDestroy(notify.frame); };
    CtlBtnClick(buttons[4]);
    EXPECT_EQ(Heard(), "4:CHECKED");
}

TEST_F(Button, KeysFollowItsRoleAndItsCaption) {
    const FrameId yes = Add(CtlBtnProc(TextEncodeId(TEXT_SAMPLE_YES)), CTL_BTN_STYLE_DEFAULT);
    Add(CtlBtnProc(Literal(u"a__b _É_")), CTL_BTN_STYLE_CANCEL);
    const FrameId focused = Add(CtlBtnProc(), CTL_STYLE_FOCUSABLE);
    const auto press = [&](std::initializer_list<uint32_t> keys, uint32_t modifiers = 0) {
        for (const uint32_t key : keys) ui.Key(key, modifiers);
        return Heard();
    };
    ui.FindText(u"Yes");
    EXPECT_EQ(press({KEY_RETURN, KEY_SPACE, KEY_ESCAPE, 'Y', 'B', 'E', u'É'}),
              "0:CLICKED 0:CLICKED 1:CLICKED 0:CLICKED");
    ui.SetLanguage(TEXT_LANGUAGE_GERMAN);
    ui.FindText(u"Ja");
    EXPECT_EQ(press({'Y', 'J'}), "0:CLICKED");
    FrameSetFocus(focused);
    EXPECT_EQ(press({'J', KEY_LEFT, KEY_SPACE, KEY_RETURN}), "2:CLICKED 0:CLICKED");
    EXPECT_EQ(press({'J'}, KEY_MODIFIER_ALT), "0:CLICKED");
    CtlBtnSetText(yes, u"");
    EXPECT_EQ(press({'J'}, KEY_MODIFIER_ALT), "");
}

TEST_F(Button, ShowsItsCaptionWheneverBlinkingStops) {
    const FrameId button = Add(CtlBtnProc(Literal(u"Mail")));
    for (const float seconds : {0.5f, 1.5f, 2.5f}) {
        CtlBtnSetBlink(button, 1.0f);
        ui.Wait(seconds);
        EXPECT_EQ(ui.ShowsText(u"Mail"), seconds == 1.5f);
        CtlBtnSetBlink(button, {});
        EXPECT_TRUE(ui.ShowsText(u"Mail"));
    }
}

TEST_F(Text, KeepsTheOldOneUntilTheNewIsDecodedAndTellsOfEach) {
    const UiTarget label = Add(CtlTextProc(), CTLTEXT_STYLE_SINGLE_LINE);
    EXPECT_EQ(FrameMeasureUnbounded(label), (Coord2f{0, FrameGetFontHeight(label)}));
    CtlTextSetText(label, u"plain");
    EXPECT_EQ(ui.Decode(CtlTextGetCodedText(label)), u"plain");
    ui.LateTexts();
    CtlTextSetCodedText(label, TextEncodeId(TEXT_SAMPLE_HELP));
    EXPECT_EQ(CtlTextGetDecodedText(label), u"plain");
    ui.FindText(u"Help");
    CtlTextSetCodedText(label, TextEncodeId(TEXT_SAMPLE_HELP));
    ui.FindText(u"Help");
    ui.SetLanguage(TEXT_LANGUAGE_GERMAN);
    ui.FindText(u"Hilfe");
    EXPECT_EQ(Heard(), "0:DECODED 0:DECODED 0:DECODED");
}

TEST_F(Text, ButtonClicksByAKeyThatIsReleasedButNotByOneThatIsWithdrawn) {
    const UiTarget link = Add(CtlTextBtnProc(), CTL_STYLE_FOCUSABLE);
    link.Click();
    ui.KeyDown(KEY_SPACE);
    ui.KeyDown(KEY_SPACE);
    CtlTextBtnClick(link);
    ui.KeyUp(KEY_SPACE);
    EXPECT_EQ(Heard(), "0:HOVER 0:CLICKED 0:CLICKED");
    const auto& clicks = ui.Spy(CTL_TEXTBTN_NOTIFY_CLICKED);
    ui.KeyDown(KEY_RETURN);
    FrameEnable(link, false);
    ui.KeyUp(KEY_RETURN);
    EXPECT_TRUE(clicks.empty());
}

TEST(TextSelectable, ComparesNumbersByTheirValues) {
    const std::tuple<const char16_t*, const char16_t*, int> cases[] = {
        {u"item10", u"item9", 1},  {u"same7", u"same7", 0},   {u"a10b", u"a9c", -1},
        {u"2-9", u"10-1", -1},     {u"0x10", u"15", 1},       {u"", u"a", -1},
        {u"99999999999", u"5", 1}, {u"day 09", u"day 08", 1},
    };
    for (const auto& [a, b, order] : cases) {
        EXPECT_EQ(CtlTextSelectableCompare(a, b), order) << StrToUtf8(a);
        EXPECT_EQ(CtlTextSelectableCompare(b, a), -order) << StrToUtf8(a);
    }
}

TEST_F(Image, KeepsItsProportionsAndMapsPoints) {
    const std::tuple<uint32_t, Coord2f, RectF> cases[] = {
        {0, {200, 100}, {0, 0, 100, 100}},
        {CTL_IMG_STYLE_FIT, {200, 100}, {0, 25, 100, 75}},
        {CTL_IMG_STYLE_COVER, {200, 100}, {-50, 0, 150, 100}},
        {CTL_IMG_STYLE_COVER_ORIGIN, {100, 200}, {0, -100, 100, 100}},
        {CTL_IMG_STYLE_FIT, {0, 0}, {0, 0, 100, 100}},
    };
    for (const auto& [styles, natural, rect] : cases) {
        const FrameId image = Add(CtlImgProc({nullptr, natural}), styles, RectF{0, 0, 100, 100});
        EXPECT_EQ(CtlImgFractionToPoint(image, {0, 0}), (Coord2f{rect.x0, rect.y1})) << styles;
        EXPECT_EQ(CtlImgPointToFraction(image, {rect.x1, rect.y0}), (Coord2f{1, 1})) << styles;
        EXPECT_EQ(FrameMeasure(image, {50, 50}), natural * 0.25f);
        EXPECT_EQ(FrameMeasureUnbounded(image), natural);
    }
}

}  // namespace
