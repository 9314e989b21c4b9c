#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Controls/List/CtlDropList.h"
#include "Engine/Controls/Scroll/CtlScroll.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Tests/Engine/Controls/Host.h"

namespace {

// A name that begins with a minus is disabled.
CtlListItem Item(std::u16string_view name) {
    return {.text = CodedString(Literal(name)),
            .flags = name[0] == u'-' ? CtlListItem::FLAG_DISABLED : 0,
            .param = name.back()};
}

class ListTest : public HostTest {
protected:
    ListTest() { ui.Decode(Literal(u"loads the strings")); }

    // With room for so many rows.
    UiTarget AddList(std::initializer_list<const char16_t*> names, float rows, uint32_t styles = 0) {
        const UiTarget list = Add(CtlListProc({.headerItems = {Item(u"Head")}}), styles | CTL_STYLE_FOCUSABLE,
                                  RectF{10, 10, 210, 10 + rows * FrameGetFontHeight(host)});
        for (const char16_t* name : names) CtlListInsertRow(list, {Item(name)});
        return list;
    }
    static std::u16string GetSelected(FrameId list) {
        return CtlListGetItem(list, {}).value_or(CtlListContent{}).text;
    }

    UiTarget AddDropList(std::initializer_list<const char16_t*> names, std::optional<RectF> rect = {}) {
        const UiTarget drop = Add(CtlDropListProc(), CTL_STYLE_FOCUSABLE, rect);
        for (const char16_t* name : names)
            (name[0] == u'-' ? CtlDropListAddDisabledItem : CtlDropListAddItem)(drop, Literal(name), name);
        return drop;
    }
};

TEST_F(ListTest, RowsThatAreAddedBringUpTheBarAndScrollUnderTheHeader) {
    const UiTarget list = AddList({u"a", u"b", u"c"}, 4, CTL_LIST_STYLE_HEADER);
    EXPECT_FALSE(ui.Shows("CtlScroll"));
    for (const char16_t* name : {u"d", u"e", u"f", u"g"}) CtlListInsertRow(list, {Item(name)});
    const UiTarget bar = list.Find("CtlScroll");
    list.Wheel(-0.5f);
    list.Wheel(-0.5f);
    EXPECT_EQ(list.GetText(), u"Headbcd");
    FrameNotify(bar, CTL_SCROLL_NOTIFY_PAGE_FORWARD);
    EXPECT_EQ(list.GetText(), u"Headefg");
    EXPECT_EQ(CtlScrollGetPos(bar), 4);
    CtlListSelect(list, 2);
    EXPECT_EQ(list.GetText(), u"Headbcd");
    CtlListSelect(list, 5);
    EXPECT_EQ(list.GetText(), u"Headcde");

    ui.MouseLeave();
    Heard();
    CtlListClear(list);
    CtlListInsertRow(list, {Item(u"z")});
    EXPECT_EQ(list.GetText(), u"Headz");
    EXPECT_EQ(Heard(), "0:DELETING 0:DELETING 0:DELETING 0:DELETING 0:DELETING 0:DELETING 0:DELETING");
    EXPECT_FALSE(ui.Shows("CtlScroll"));
}

TEST_F(ListTest, RowsCanBeStackedUpwards) {
    const UiTarget list = AddList({u"a", u"b", u"c", u"d", u"e"}, 2, CTL_LIST_STYLE_ORIGIN_BOTTOM);
    EXPECT_EQ(CtlScrollGetPos(list.Find("CtlScroll")), 3);
    EXPECT_EQ(CtlListHitTest(list, {5, 1})->row, 0u);
    list.Wheel(1);
    EXPECT_EQ(CtlListHitTest(list, {5, 1})->row, 1u);
    FrameNotify(list.Find("CtlScroll"), CTL_SCROLL_NOTIFY_POSITION, 0);
    EXPECT_EQ(CtlListGetTop(list), 3u);
}

TEST_F(ListTest, TheSelectionStaysWithItsRowOrPassesToANeighbour) {
    const UiTarget list = AddList({u"a", u"-b", u"c", u"d", u"e"}, 9);
    CtlListSelect(list, 2);
    for (const CtlListMove move : {CtlListMove{0, 2}, {2, 0}, {2, 4}, {4, 2}, {4, 3}, {3, 4}}) {
        CtlListMoveRow(list, move.from, move.to);
        EXPECT_EQ(GetSelected(list), u"c");
    }
    CtlListInsertRow(list, {Item(u"new")}, 2);
    CtlListDeleteRow(list, 2);
    CtlListDeleteRow(list, 99);
    EXPECT_EQ(Heard(), "0:DELETING");

    std::u16string selected;
    for (int row = 0; row < 5; ++row) {
        selected += GetSelected(list);
        CtlListDeleteRow(list);
    }
    EXPECT_EQ(selected, u"cdea");
    EXPECT_EQ(Heard(),
              "0:DELETING 0:SELECTED 0:DELETING 0:SELECTED 0:DELETING 0:SELECTED 0:DELETING 0:SELECTED");
}

TEST_F(ListTest, MouseAndKeysChooseRowsThatAreEnabled) {
    const UiTarget list = AddList({u"a", u"-b", u"c"}, 5, CTL_LIST_STYLE_HEADER);
    const auto& presses = ui.Spy(CTL_LIST_NOTIFY_PRESSED);
    ui.FindText(u"-b").Click();
    EXPECT_EQ(Heard(), "0:ENTERED");
    ui.FindText(u"c").DoubleClick();
    EXPECT_EQ(Heard(),
              "0:LEFT 0:ENTERED 0:SELECTED 0:PRESSED 0:RELEASED 0:SELECTED 0:DOUBLE_CLICKED 0:RELEASED");
    EXPECT_EQ(presses.at(0).param, u'c');
    ui.FindText(u"c").RightClick();
    ui.MouseLeave();
    EXPECT_EQ(Heard(), "0:SELECTED 0:RIGHT_RELEASED 0:LEFT");
    for (int press = 0; press < 2; ++press) {
        ui.Key(KEY_UP);
        EXPECT_EQ(GetSelected(list), u"a");
    }

    FrameSetMouseFlags(list, FRAME_MOUSE_FLAG_DROP, 0);
    uint32_t droppedOn = 0;
    onNotify = [&](const FrameNotifyMsg& notify) {
        notify.On(CTL_LIST_NOTIFY_PRESSED, [&] { FrameBeginDrag(list, MOUSE_LEFT, 0, 1); });
        notify.On(CTL_LIST_NOTIFY_DRAG_OVER, [](const CtlListDrag&, int32_t& result) { result = 1; });
        notify.On(CTL_LIST_NOTIFY_DROP, [&](const CtlListDrag& drop, int32_t&) { droppedOn = drop.param; });
    };
    ui.FindText(u"a").DragTo(ui.FindText(u"c"));
    EXPECT_EQ(droppedOn, u'c');
}

TEST_F(ListTest, CellsAreFoundReadAndChanged) {
    ui.LateTexts();
    const UiTarget list = Add(CtlListProc({.widths = {0.5f, 0.3f}}), 0, RectF{0, 0, 200, 200});
    CtlListInsertRow(list, {Item(u"a"), Item(u"b"), {}});
    CtlListInsertRow(list, {Item(u"b"), Item(u"a"), {.data = Coord2i{1, 2}}});
    EXPECT_EQ(CtlListFind(list, {Item(u"a"), 1}), 1u);
    EXPECT_EQ(CtlListFind(list, {{.param = u'z'}}), std::nullopt);
    EXPECT_EQ(CtlListFind(list, {{}, 2, [](const FrameValue& data) { return data.Get<Coord2i>(); }}), 1u);

    CtlListSetItem(list, {0, 1}, {.text = CodedString(Literal(u"takes several lines"))});
    EXPECT_TRUE(ui.ShowsText(u"takes several lines"));
    EXPECT_EQ(CtlListGetItem(list, 0, 1)->param, u'b');
    EXPECT_EQ(CtlListHitTest(list, {161, 199 - FrameGetFontHeight(list)}), (CtlListCell{0, 2}));
    EXPECT_EQ(CtlListHitTest(list, {50, 50}), std::nullopt);
}

TEST_F(ListTest, ItsParentMayDrawTheCellsAndChangeTheRowsMeanwhile) {
    const UiTarget list = AddList({u"a", u"b", u"c", u"d"}, 9, CTL_LIST_STYLE_OWNER_DRAW);
    TArray<float> heights;
    onNotify = [&](const FrameNotifyMsg& notify) {
        notify.On(CTL_LIST_NOTIFY_MEASURE_CELL, [](const CtlListMeasureCell&, Coord2f& size) {
            size = {9, 30};
        });
        notify.On(CTL_LIST_NOTIFY_DRAW_CELL, [&](const CtlListDrawCell& draw, TArray<HGrModel>& models) {
            models.Add(FrameAddColor(list, draw.rect, 0xFF102030, FRAME_CONTENT_TEXT));
            heights.Add(FrameGetClientSize(list).y - draw.position.y);
        });
        notify.On(CTL_LIST_NOTIFY_DELETING, [&] { CtlListClear(list); });
    };
    ui.Step();
    EXPECT_EQ(heights, (TArray<float>{30, 60, 90, 120}));
    CtlListDeleteRow(list, 2);
    EXPECT_EQ(CtlListGetCount(list), 0u);
}

// The drop list

TEST_F(ListTest, ADropListIsChosenFromByMouse) {
    const UiTarget drop = AddDropList({u"one", u"-two", u"three"});
    drop.Click();
    ui.FindText(u"-two").Click();
    EXPECT_EQ(Heard(), "0:OPENED");
    ui.FindText(u"three").Click();
    EXPECT_EQ(Heard(), "0:SELECTED 0:CLOSED");
    EXPECT_EQ(drop.GetText(), u"three");

    // In one stroke.
    const float row = FrameGetFontHeight(drop);
    drop.At({20, 0}).DragBy({0, -1.5f * row});
    EXPECT_EQ(Heard(), "0:OPENED");
    drop.Click();
    drop.At({20, 0}).DragBy({0, -0.5f * row});
    EXPECT_EQ(Heard(), "0:CLOSED 0:OPENED 0:SELECTED 0:CLOSED");
    EXPECT_EQ(CtlDropListGetSelection(drop), 0u);

    // Neither a stroke nor a press in the list chooses when it is broken off.
    ui.TouchDown(drop.GetPoint());
    ui.TouchMove(ui.FindText(u"three").GetPoint());
    ui.TouchCancel();
    ui.TouchDown(ui.FindText(u"three").GetPoint());
    ui.Key(KEY_ESCAPE);
    ui.TouchUp();
    EXPECT_EQ(Heard(), "0:OPENED 0:CLOSED");
}

TEST_F(ListTest, ADropListIsChosenFromByKeys) {
    const UiTarget drop = AddDropList({u"Bay", u"-Bridge", u"brook", u"Ford"});
    Add(CtlBtnProc(), CTL_STYLE_FOCUSABLE);
    FrameSetFocus(drop);
    ui.Key(KEY_UP);
    ui.Key(KEY_DOWN);
    EXPECT_EQ(Heard(), "0:OPENED");
    std::string walked;
    for (const uint32_t key : {KEY_DOWN, KEY_DOWN, KEY_RIGHT, KEY_DOWN, KEY_DOWN, KEY_LEFT}) {
        ui.Key(key);
        walked += std::to_string(*CtlDropListGetSelection(drop));
    }
    EXPECT_EQ(walked, "012332");
    EXPECT_EQ(Heard(), "0:SELECTED 0:SELECTED 0:SELECTED 0:SELECTED 0:SELECTED");
    ui.Type(u"BRf");
    EXPECT_EQ(drop.GetText(), u"brook");
    ui.Wait(1.1f);
    ui.Key(KEY_TAB);  // which is the list's own
    ui.Type(u"f");
    EXPECT_EQ(GetSelected(drop.Find("0")), u"Ford");
    EXPECT_EQ(Heard(), "0:SELECTED 0:SELECTED 0:SELECTED");
    ui.Key(KEY_ESCAPE);
    EXPECT_EQ(drop.GetText(), u"Ford");
    for (const uint32_t key : {KEY_DOWN, KEY_RETURN, KEY_TAB}) ui.Key(key);
    EXPECT_EQ(Heard(), "0:CLOSED 0:OPENED 0:CLOSED");
    EXPECT_FALSE(FrameHasFocus(drop));
}

TEST_F(ListTest, SortingLeavesTheChoiceWithItsItem) {
    for (const bool isLate : {false, true}) {
        if (isLate) ui.LateTexts();
        const UiTarget drop = AddDropList({u"d", u"b"});
        CtlDropListSetSortFunc(
            drop, [](const CtlDropListEntry& a, const CtlDropListEntry& b) { return a.text >= b.text; });
        CtlDropListOpen(drop);
        CtlDropListAddItem(drop, Literal(u"c"), 7);
        CtlDropListSelect(drop, CTL_DROPLIST_LAST);
        CtlDropListAddItem(drop, Literal(u"a"));
        CtlDropListSelect(drop, 99);
        EXPECT_EQ(drop.Find("0").GetText(), u"abcd");
        EXPECT_EQ(GetSelected(drop.Find("0")), u"c");
        EXPECT_EQ(CtlDropListGetItemData<int>(drop, *CtlDropListGetSelection(drop)), 7);
        FrameDestroy(drop);
    }
}

TEST_F(ListTest, ALongDropListOpensWhereThereIsRoomAndAtItsSelection) {
    const UiTarget drop = AddDropList({}, RectF{10, 100, 210, 120});
    for (uint32_t number = 0; number < 200; ++number)
        CtlDropListAddItem(drop, TextEncodeId(TEXT_ID_NUMBER, number));
    CtlDropListSelect(drop, 150);
    drop.Click();
    EXPECT_EQ(Heard(), "0:OPENED");
    EXPECT_EQ(drop.Find("0").GetRect().y0, 120);
    EXPECT_TRUE(drop.Find("0").GetText().ends_with(u"150"));

    AddList({u"a", u"-b", u"c", u"d", u"e"}, 3, CTL_LIST_STYLE_HEADER | CTL_LIST_STYLE_SCROLL_ON_LEFT);
    AddDropList({u"a", u"-b"}, RectF{300, 200, 800, 600});
    ui.Monkey(1, 3000);
}

}  // namespace
