#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Controls/CtlInput.h"
#include "Engine/Controls/CtlLayout.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Tests/Engine/Controls/Host.h"

namespace {

using Dialog = HostTest;

TEST_F(Dialog, TabGoesRoundTheControlsThatCanTakeTheFocus) {
    host.At({700, 10}).Click();
    EXPECT_FALSE(FrameGetFocus());

    const FrameId first = Add(CtlBtnProc(), CTL_STYLE_FOCUSABLE);
    Add(CtlBtnProc());
    Add(CtlBtnProc(), CTL_STYLE_FOCUSABLE | FRAME_STYLE_HIDDEN);
    const FrameId box = Add({});
    const FrameId inner = FrameCreate(box, CTL_STYLE_FOCUSABLE, 0, CtlBtnProc());
    const FrameId last = Add(CtlBtnProc(), CTL_STYLE_FOCUSABLE);
    host.At({700, 10}).Click();
    const auto tab = [&](uint32_t modifiers = 0) {
        ui.Key(KEY_TAB, modifiers);
        return FrameGetFocus();
    };
    EXPECT_EQ(tab(KEY_MODIFIER_CTRL), first);
    EXPECT_EQ(tab(), inner);
    EXPECT_EQ(tab(), last);
    EXPECT_EQ(tab(), first);
    EXPECT_EQ(tab(KEY_MODIFIER_SHIFT), last);
    FrameEnable(box, false);
    EXPECT_EQ(tab(KEY_MODIFIER_SHIFT), first);
    FrameDestroy(last);
    EXPECT_EQ(tab(), first);
    EXPECT_EQ(Heard(), "");
}

TEST_F(Dialog, TakesTheFocusBackOnlyFromAPopupThatHadIt) {
    const FrameId edit = Add(CtlBtnProc(), CTL_STYLE_FOCUSABLE),
                  chat = ui.Open(CtlBtnProc(), {700, 10, 750, 30});
    const auto openAndClose = [&](bool takesFocus) {
        const FrameId popup = ui.Open(CtlBtnProc(), {0, 0, 50, 50}, FRAME_STYLE_POPUP);
        if (takesFocus) FrameSetFocus(popup);
        FrameDestroy(popup);
        return FrameGetFocus();
    };
    FrameActivate(host);
    for (const FrameId typing : {chat, FrameId()}) {
        FrameSetFocus(typing);
        EXPECT_EQ(openAndClose(false), typing);
        EXPECT_EQ(openAndClose(true), edit);
    }
    FrameSetTip(edit, 0, CtlBtnProc());
    UiTarget(ui, edit).Hover();
    ui.Wait(1);
    EXPECT_EQ(openAndClose(true), edit) << "Under a tip too";
}

TEST_F(Dialog, DisablesItsControlsButNotItsPopups) {
    const FrameId inner = FrameCreate(Add({}), 0, 0, CtlBtnProc());
    const FrameId menu = Add(CtlBtnProc(), FRAME_STYLE_POPUP);
    FrameEnable(host, false);
    EXPECT_FALSE(FrameIsEnabled(inner));
    EXPECT_TRUE(FrameIsEnabled(menu));
}

class CBlock final : public CFrameClass {
    Coord2f m_size = {};

public:
    void OnFrameCreate(Coord2f size) { m_size = size; }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override { desired = m_size; }
};
constinit const TFrameProc<Coord2f> BlockProc = FrameProcOf<CBlock>("Block");

struct Layout : HostTest {
    RectF Place() {
        RectF margins = {0, 0, 300, 200};
        layout.Place(margins);
        ui.Step();
        return margins;
    }
    const UiTarget wide = Add(BlockProc({100, 20})), tall = Add(BlockProc({80, 30}));
    Ui::CLayout layout{host};
};

TEST_F(Layout, StacksAColumnWithSpacingAndLimits) {
    EXPECT_EQ(layout.Measure({}), Coord2f{});
    layout.Column(PLACE_CENTER, PLACE_TOP, [&] {
        layout.AddChild(0).SetSpacing({10, 10, 10, 10});
        layout.AddChild(1, PLACE_FILL).SetDims({150, 0}, DIMS_AT_LEAST);
        layout.AddChild(9).SetSpacing({50, 50, 50, 50});
    });
    EXPECT_EQ(layout.Measure({}), (Coord2f{150, 70}));
    EXPECT_EQ(Place(), (RectF{0, 0, 300, 130}));
    EXPECT_EQ(wide.GetRect(), (RectF{85, 170, 185, 190}));
    EXPECT_EQ(tall.GetRect(), (RectF{75, 130, 225, 160}));
    FrameShow(wide, false);
    EXPECT_EQ(layout.Measure({}), (Coord2f{150, 30}));
}

TEST_F(Layout, FillsARowFromBothEnds) {
    FrameShow(tall, false);
    Ui::CLayout::SizeNode& row = layout.Row(PLACE_FILL, PLACE_BOTTOM, [&] {
        layout.AddSpace(4);
        layout.AddChild(0, PLACE_LEFT, PLACE_CENTER);
        layout.AddChild(1, PLACE_RIGHT).SetDims({60, 40}, DIMS_EXACT).SetKeepWhenHidden();
    });
    EXPECT_EQ(layout.Measure({}), (Coord2f{164, 40}));
    EXPECT_EQ(Place(), (RectF{0, 40, 300, 200}));
    EXPECT_EQ(wide.GetRect(), (RectF{4, 10, 104, 30}));
    EXPECT_EQ(tall.GetRect(), (RectF{240, 0, 300, 40}));
    // Being full doesn't make it want all the room there is.
    row.SetDims({120, 0}, DIMS_AT_MOST);
    EXPECT_EQ(layout.Measure({}).x, 120);
}

TEST(Wheel, GivesWholeNotchesAndForgetsTheRestWhenItTurnsBack) {
    CtlWheelAccum wheel;
    const std::pair<float, int32_t> turns[] = {{80, 0}, {80, 1}, {-100, 0}, {-270, -3}, {NAN, 0}, {-110, -1}};
    for (const auto& [amount, notches] : turns) EXPECT_EQ(wheel.Add(amount), notches) << amount;
}

}  // namespace
