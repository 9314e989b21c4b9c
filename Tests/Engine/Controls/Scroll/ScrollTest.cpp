#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Controls/Basic/CtlTextSelectable.h"
#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Controls/Scroll/CtlView.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Tests/Engine/Controls/Host.h"

namespace {

// The bar's track runs from 88 down to 12, and its thumb is 32 long.
struct ScrollBar : HostTest {
    UiTarget AddBar(CtlScrollRange range, uint32_t styles = 0) {
        const UiTarget bar = Add(CtlScrollProc(), styles | CTL_STYLE_FOCUSABLE, RectF{100, 100, 112, 200});
        CtlScrollSetRange(bar, range);
        CtlScrollSetPage(bar, 10);
        onNotify = [=](const FrameNotifyMsg& notify) {
            notify.On(CTL_SCROLL_NOTIFY_POSITION, [&](int32_t position) { CtlScrollSetPos(bar, position); });
            notify.On(CTL_SCROLL_NOTIFY_PAGE_FORWARD,
                      [&] { CtlScrollSetPos(bar, CtlScrollGetPos(bar) + 10); });
        };
        return bar;
    }
};

TEST_F(ScrollBar, RepeatsWhileHeldUntilTheThumbComesToThePointer) {
    const UiTarget bar = AddBar({0, 99});
    bar.At({6, 6}).Hover();
    ui.MouseDown();
    ui.Wait(0.4f);
    EXPECT_EQ(Heard(), "0:LINE_FORWARD");
    ui.Wait(0.25f);
    EXPECT_EQ(Heard(), "0:LINE_FORWARD 0:LINE_FORWARD");
    ui.MouseUp();

    bar.At({6, 44}).Hover();
    ui.MouseDown();
    ui.Wait(2);
    ui.MouseUp();
    EXPECT_EQ(Heard(), "0:PAGE_FORWARD 0:PAGE_FORWARD 0:PAGE_FORWARD");
}

TEST_F(ScrollBar, DragsWithinAnyRangeInEitherDirection) {
    const std::tuple<CtlScrollRange, uint32_t, float, int32_t> cases[] = {
        {{0, 99}, 0, -22, 45},
        {{1000, 1099}, 0, -22, 1045},
        {{-50, 49}, CTL_SCROLL_STYLE_REVERSE, 22, -5},
        {{INT32_MIN, INT32_MAX}, 0, -90, INT32_MAX - 9},
        {{5, 9}, 0, -22, 5},
    };
    for (const auto& [range, styles, way, position] : cases) {
        const UiTarget bar = AddBar(range, styles);
        CtlScrollSetPos(bar, range.min);
        bar.At({6, styles ? 30.0f : 70.0f}).DragBy({0, way});
        EXPECT_EQ(CtlScrollGetPos(bar), position);
        FrameDestroy(bar);
    }
    FrameSetFocus(AddBar({0, 99}, CTL_SCROLL_STYLE_REVERSE));
    Heard();
    ui.Key(KEY_DOWN);
    EXPECT_EQ(Heard(), "5:LINE_BACK");
}

TEST_F(ScrollBar, BringsARangeIntoViewByTheShortestWay) {
    const FrameId bar = AddBar({0, 99});
    const std::pair<CtlScrollRange, int32_t> cases[] = {
        {{5, 8}, 5}, {{18, 25}, 15}, {{18, 40}, 18}, {{2, 30}, 10}, {{11, 14}, 10}};
    for (const auto& [range, position] : cases) {
        CtlScrollSetPos(bar, 10);
        CtlScrollBringIntoView(bar, range);
        EXPECT_EQ(CtlScrollGetPos(bar), position);
    }
}

struct List : HostTest {
    void Open(uint32_t styles, std::initializer_list<uint32_t> codes, uint32_t viewStyles = 0) {
        view = Add(CtlViewProc({styles, CtlFrameListSelectProc()}),
                   viewStyles | CTL_VIEW_STYLE_SCROLL_ON_RIGHT, RectF{100, 100, 300, 200});
        for (const uint32_t code : codes) AddItem(code);
        ui.Wait(0.1f);
        Heard();
    }
    FrameId AddItem(uint32_t code) {
        const FrameId item = CtlFrameListAddItem(view, 0, code, CtlTextSelectableProc());
        CtlTextSelectableSetText(item, StrPrintf(u"row %u", code));
        return item;
    }
    UiTarget Item(uint32_t code) { return {ui, CtlFrameListGetItemFrameId(view, code)}; }
    std::string GetOrder() {
        std::string order;
        for (const FrameId item : CtlGetChildren(CtlViewGetPage(view)))
            order += std::to_string(FrameGetChildCode(item));
        return order;
    }

    FrameId view;
};

TEST_F(List, ItsViewHasABarWhileItIsTooLong) {
    Open(0, {0, 1});
    EXPECT_FALSE(ui.Shows("CtlScroll"));
    EXPECT_EQ(Item(0).GetRect().y1, 200);
    for (uint32_t code = 2; code < 30; ++code) AddItem(code);
    EXPECT_EQ(ui.Find("CtlScroll").GetRect(), (RectF{288, 100, 300, 200}));
    EXPECT_EQ(Heard(), "0:PAGE_SIZE");
    const float height = Item(0).GetRect().Height();
    EXPECT_EQ(Item(0).GetRect().x1, 284);
    EXPECT_EQ(CtlViewGetScrollDataV(view).range.max, std::ceil(30 * height));

    Item(0).Wheel(-1);
    EXPECT_LT(CtlViewGetScrollDataV(view).position, 32);
    ui.MouseWheel(-1);
    ui.Wait(1);
    EXPECT_EQ(Item(0).GetRect().y1, 264);
    CtlViewScrollToRect(view, {0, 0, 10, height});
    ui.Step();
    EXPECT_NEAR(CtlFrameListGetItemRect(view, 29).y0, 100, 1);

    for (uint32_t code = 2; code < 30; ++code) CtlFrameListShowItem(view, code, false);
    EXPECT_FALSE(ui.Shows("CtlScroll"));
    EXPECT_EQ(Item(0).GetRect(), (RectF{100, 200 - height, 300, 200}));
}

TEST_F(List, AHeaderTakesRoomAndAShortPageMaySitAtTheBottom) {
    Open(0, {0}, CTL_VIEW_STYLE_PAGE_BOTTOM | CTL_VIEW_STYLE_SCROLL_ALWAYS);
    CtlViewSetHeader(view, 0, CtlTextSelectableProc(Literal(u"Name")));
    const float header = ui.FindText(u"Name").GetRect().Height();
    EXPECT_EQ(CtlViewGetScrollDataV(view).page, 100 - header);
    EXPECT_EQ(Item(0).GetRect().y0, 100);
    CtlViewShowHeader(view, false);
    CtlViewSetOption(view, false);
    EXPECT_FALSE(ui.Shows("CtlScroll"));
    EXPECT_EQ(CtlViewGetScrollDataV(view).page, 100u);
}

TEST_F(List, SortsStablyAndWithAnyHandler) {
    Open(0, {5, 2, 4, 3, 1});
    CtlFrameListSetSortHandler(
        view, [](FrameId a, FrameId b) { return FrameGetChildCode(a) / 2 > FrameGetChildCode(b) / 2; });
    EXPECT_EQ(GetOrder(), "12354");
    AddItem(0);
    AddItem(9);
    AddItem(6);
    EXPECT_EQ(GetOrder(), "01235469");
    CtlFrameListMoveItem(view, 2, CTL_FRAMELIST_FIRST);
    CtlFrameListMoveItem(view, 0, CTL_FRAMELIST_AFTER, 4);
    EXPECT_EQ(GetOrder(), "21354069");
    CtlFrameListSortItem(view, 0);
    CtlFrameListSortItem(view, 2);
    EXPECT_EQ(GetOrder(), "10235469");
    CtlFrameListSetSortHandler(view, [](FrameId, FrameId) { return true; });
    EXPECT_EQ(GetOrder(), "96453201");
}

TEST_F(List, TheSelectionMovesOnHoweverItsItemGoes) {
    Open(CTL_FRAMELIST_STYLE_SELECT_NEIGHBOUR | CTL_FRAMELIST_STYLE_SELECT_FIRST, {0, 1, 2, 3, 4, 5});
    EXPECT_EQ(CtlFrameListGetSelection(view), 0u);
    Item(1).Click();
    CtlFrameListSelect(view, 1);
    EXPECT_EQ(Heard(), "0:DESELECTED 0:SELECTED 0:ITEM");
    EXPECT_TRUE(CtlTextSelectableIsSelected(Item(1)) && !CtlTextSelectableIsSelected(Item(0)));

    CtlFrameListShowItem(view, 2, false);
    CtlFrameListDeleteItem(view, 1);
    EXPECT_EQ(CtlFrameListGetSelection(view), 3u);
    FrameDestroy(Item(3));
    EXPECT_EQ(CtlFrameListGetSelection(view), 4u);
    CtlTextSelectableSetSelectable(Item(4), false);
    EXPECT_EQ(CtlFrameListGetSelection(view), 5u);
    FrameDestroy(Item(4));
    CtlFrameListShowItem(view, 5, false);
    EXPECT_EQ(CtlFrameListGetSelection(view), 0u);

    CtlFrameListShowItem(view, 2, true);
    onNotify = [&](const FrameNotifyMsg& notify) {
        notify.On(CTL_FRAMELIST_NOTIFY_DESELECTED, [&] { CtlFrameListClear(view); });
    };
    CtlFrameListSelect(view, 2);
    EXPECT_FALSE(CtlFrameListGetSelection(view));
}

}  // namespace
