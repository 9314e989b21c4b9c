#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Controls/List/CtlDropList.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Text/Assets.h"
#include "Tests/Vq/ClientStage/ClientStage.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Common/DistrictCounts.h"
#include "Vq/Ui/Widgets/Assets.h"
#include "Vq/Ui/Widgets/UiCtlDistrict.h"
#include "Vq/Ui/Widgets/UiNameCreator.h"
#include "Vq/Ui/Widgets/UiPlacementContainer.h"
#include "Vq/Ui/Widgets/UiStatus.h"

namespace {

struct Widgets : testing::Test {
    CClientStage stage{{.screens = {}}};
    UiTest& ui = stage.ui;

    UiTarget OpenPicker(uint32_t styles = 0) {
        stage.Choose(stage.MakeCharacter(u"Ada Quill"));
        const UiTarget picker =
            ui.Open(UiCtlDistrictProc(), {100, 400, 500, 450}, FRAME_STYLE_POPUP | styles);
        UiCtlDistrictSet(picker, {MISSION_TOWN, TERRITORY_AMERICA, 0, 3});
        return picker.Find("0");
    }
    void Open(const UiTarget& list) {
        list.Click();
        ui.WaitFor([&] { return CtlDropListIsOpen(list); });
    }
};

FrameRecipe Note(std::u16string_view text) { return CtlTextProc(TextEncodeId(TEXT_ID_LITERAL, text)); }

class CItem final : public CFrameClass {};
constinit const TFrameProc<> ItemProc = FrameProcOf<CItem>("Item");

}  // namespace

TEST_F(Widgets, ANameIsValidWhenItKeepsAllRules) {
    stage.Choose(stage.MakeCharacter(u"Ada Quill"));
    ui.LongTexts();
    const UiTarget creator = ui.Open(UiNameCreatorProc(NAME_CREATOR_CHARACTER));
    const auto& changes = ui.Spy(UI_NAME_CREATOR_NOTIFY_CHANGED);
    FrameSetFocus(creator);
    const std::pair<std::u16string_view, bool> steps[] = {{u"ben", false}, {u" marl", true}, {u"7", false}};
    for (const auto& [typed, isValid] : steps) {
        ui.Type(typed);
        EXPECT_EQ(UiNameCreatorIsValid(creator), isValid);
        EXPECT_EQ(ui.Audit(), "");
    }
    ui.Key(KEY_BACKSPACE);
    ui.Type(u" ");
    EXPECT_EQ(UiNameCreatorGetName(creator), u"Ben Marl");
    EXPECT_FALSE(changes.empty());
}

TEST_F(Widgets, ThePickerWaitsForCountsAndLeadsToOtherRegions) {
    const UiTarget list = OpenPicker();
    const auto& chosen = ui.Spy(UI_CTL_DISTRICT_NOTIFY_CHOSEN);
    Open(list);
    ui.FindText(u"America, English – Any District").Click();
    Open(list);
    ui.FindText(TEXT_DISTRICT_OTHERS).Click();
    EXPECT_EQ(ui.Audit(), "");
    ui.Find("UiCtlDistrictSelect/4").Click();
    ui.FindText(TEXT_REGION_EUROPE).Click();
    ui.FindText(TEXT_ACCEPT).Click();
    EXPECT_EQ(chosen,
              (std::vector<UiDistrict>{{MISSION_TOWN, TERRITORY_AMERICA}, {MISSION_TOWN, TERRITORY_EUROPE}}));
    EXPECT_TRUE(FrameIsEnabled(list));
}

TEST_F(Widgets, ThePickerSurvivesFailedAndHugeCounts) {
    const UiTarget list = OpenPicker(UI_CTL_DISTRICT_STYLE_TRAVEL);
    FrameNotify(list, CTL_DROPLIST_NOTIFY_OPENED);
    EXPECT_FALSE(FrameIsEnabled(list));
    NetGameClientCancel(NET_TRANSACTION_DISTRICT_COUNTS);
    stage.Settle();
    EXPECT_TRUE(FrameIsEnabled(list));

    DistrictCountsRequest(MISSION_ARENA, TERRITORY_AMERICA);
    stage.Settle();
    EventPost(NET_EVENT_DISTRICT_COUNTS,
              {.mission = MISSION_ARENA, .key = TERRITORY_AMERICA, .counts = {UINT32_MAX}});
    stage.Settle();
    EXPECT_EQ(DistrictCountsGet(MISSION_ARENA, TERRITORY_AMERICA, 0), DISTRICT_COUNT_MAX);

    ui.FindText(u"America, English – District 1").Click();
    ui.FindText(TEXT_NO).Click();
    EXPECT_EQ(list.GetText(), u"America, English – District 3");
}

TEST_F(Widgets, QueuesShowOneChildAtATimeByOrderAndAge) {
    const auto open = [&](uint32_t order, uint32_t styles = 0) {
        return ui.Open(UiFrameQueueProc({order}), {0, 0, 100, 100}, styles);
    };
    const FrameId first = open(1), second = open(1, UI_FRAME_QUEUE_STYLE_END_WHEN_EMPTY), urgent = open(2);
    const FrameId items[] = {UiFrameQueueAdd(first, {ItemProc()}), UiFrameQueueAdd(second, {ItemProc()}),
                             UiFrameQueueAdd(first, {ItemProc(), 1}), UiFrameQueueAdd(urgent, {ItemProc()})};
    const auto getShown = [&] {
        std::string shown;
        for (const FrameId item : items) shown += FrameIsValid(item) && FrameIsShown(item) ? '1' : '0';
        return shown;
    };
    EXPECT_EQ(getShown(), "1000");
    FrameNotify(items[0], UI_QUEUED_NOTIFY_HIDE);
    EXPECT_EQ(getShown(), "0000");
    FrameNotify(items[0], UI_QUEUED_NOTIFY_FINISHED);
    EXPECT_EQ(getShown(), "0001");
    FrameDestroy(urgent);
    EXPECT_EQ(getShown(), "0100");
    FrameDestroy(items[1]);
    EXPECT_EQ(getShown(), "0010");
    EXPECT_FALSE(FrameIsValid(second));
}

TEST_F(Widgets, AContainerAlignsTowardsTheNearestEdges) {
    const UiTarget container = ui.Open(UiPlacementContainerProc(), {1200, 20, 1500, 220}, 0);
    const UiTarget note(ui, UiPlacementContainerAdd(container, {Note(u"Hello")}));
    ui.Wait(0.1f);
    EXPECT_NEAR(note.GetRect().x1, 1500, 1);
    EXPECT_NEAR(note.GetRect().y0, 20, 1);
}

TEST_F(Widgets, TheClockFollowsItsPreferenceAtOnce) {
    const UiTarget clock = ui.Open(StClockProc(), {0, 0, 100, 30});
    PrefSetValue(PREF_VALUE_CLOCK_MODE, 0);
    EXPECT_FALSE(ui.Shows("StClock/0"));
    PrefSetValue(PREF_VALUE_CLOCK_MODE, 1);
    EXPECT_NE(clock.GetText().find(u':'), std::u16string::npos);

    ui.Open(DnStatProc(), {200, 200, 216, 216}).Hover();
    ui.Wait(1.5f);
    EXPECT_NE(ui.Find("UiTipText").GetText().find(u"a second"), std::u16string::npos);
}
