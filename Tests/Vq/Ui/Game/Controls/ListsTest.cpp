#include <map>
#include <random>

#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Tests/UiTest/UiTest.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Game/Controls/GmCtlGroupList.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"

namespace {

CodedString Say(std::u16string_view text) { return CodedString(TextEncodeId(TEXT_ID_LITERAL, text)); }

class CTestRow final : public CGmListRow {
    void Build() override { GmCtlRowSetTitle(m_frame, Create(0, CtlTextProc())); }
    void Refresh() override { CtlTextSetText(Child(0), StrPrintf(u"Row %u", GetId())); }
    void Arrange(CFrameMargins& margins) override { margins.Place(Child(0), FRAME_MARGINS_FILL); }
};
constinit const TFrameProc<uint32_t> TestRowProc = FrameProcOf<CTestRow>("TestRow");

TArray<uint32_t> GetCodes(FrameId list) {
    TArray<uint32_t> codes;
    for (FrameId item = CtlFrameListGetRelativeItem(list, CTL_FRAMELIST_FIRST); item;
         item = CtlGetNextSibling(item))
        codes.Add(FrameGetChildCode(item));
    return codes;
}

// A list of groups in a view, with its owner's data in the open.
class CTestOwner final : public CFrameClass {
public:
    enum { LIST };
    struct Shared {
        TArray<GmCtlGroup> groups;
        std::map<uint32_t, bool> open;  // as the player has left them
        std::vector<uint32_t> selected, activated;
        std::u16string added;
    };

    void OnFrameCreate(uint32_t styles) {
        Create(LIST, UiCtlViewProc({styles, GmCtlGroupListProc(TestRowProc)}),
               CTL_VIEW_STYLE_SCROLL_ON_RIGHT | FRAME_STYLE_FILL_PARENT);
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_DIALOG, 0);
        FrameGamepadRegister(m_frame);
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        Shared& shared = FrameGetShared<Shared>();
        notify.On(LIST, GM_CTL_GROUP_LIST_NOTIFY_FILL,
                  [&](TArray<GmCtlGroup>& groups) { groups = shared.groups; });
        notify.On(LIST, GM_CTL_GROUP_LIST_NOTIFY_OPEN,
                  [&](GmCtlGroupOpen group) { shared.open[group.code] = group.isOpen; });
        notify.On(LIST, CTL_FRAMELIST_NOTIFY_SELECTED, [&](uint32_t id) { shared.selected.push_back(id); });
        notify.On(LIST, CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& row) {
            row.On(GM_CTL_ROW_NOTIFY_ACTIVATED, [&] { shared.activated.push_back(row.childCode); });
        });
        notify.On(LIST, GM_CTL_GROUP_LIST_NOTIFY_PART, [&](const FrameNotifyMsg& part) {
            part.On(ADD_BOX, CTL_EDIT_NOTIFY_ENTER, [&] { shared.added = CtlEditGetText(part.frame); });
        });
    }
    static constexpr uint32_t ADD_BOX = 5;
};
constinit const TFrameProc<uint32_t> TestOwnerProc = FrameProcOf<CTestOwner>("TestOwner");

class GroupList : public testing::Test {
protected:
    void Open(uint32_t styles = 0) {
        m_list = FrameGetChild(m_ui.Open(TestOwnerProc(styles), {100, 100, 400, 700}), CTestOwner::LIST);
        m_ui.Step();
    }
    void Show(TArray<GmCtlGroup> groups) {
        FrameGetShared<CTestOwner::Shared>().groups = std::move(groups);
        GmCtlGroupListRefresh(m_list);
        m_ui.Step();
    }
    FrameId GetRow(uint32_t id) const { return CtlFrameListGetItemFrameId(m_list, id); }

    UiTest m_ui;
    FrameId m_list;
};

}  // namespace

TEST(ListFollow, EndsAsAListMadeAnewAndKeepsTheItemsThatStay) {
    UiTest ui;
    const FrameId list = ui.Open(CtlFrameListSelectProc(), {0, 0, 200, 700});
    std::mt19937 random(7);
    std::map<uint32_t, FrameId> before;
    for (int round = 0; round < 1000; ++round) {
        TArray<uint32_t> ids, once;
        for (size_t count = random() % 12; count--;) ids.Add(random() % 16);
        for (const uint32_t id : ids)
            if (!std::ranges::count(once, id)) once.Add(id);
        GmListFollow(list, ids, TestRowProc);
        ASSERT_EQ(GetCodes(list), once);
        std::map<uint32_t, FrameId> items;
        for (const uint32_t id : once) {
            items[id] = CtlFrameListGetItemFrameId(list, id);
            ASSERT_TRUE(!before.contains(id) || before[id] == items[id]) << "Made again: " << id;
        }
        before = items;
    }
}

TEST_F(GroupList, KeepsItsRowsAndPartsThroughAnyChange) {
    Open();
    std::mt19937 random(8);
    std::map<uint32_t, FrameId> before;
    for (int round = 0; round < 300; ++round) {
        TArray<GmCtlGroup> groups;
        for (uint32_t code = 0; code < 4; ++code)
            groups.Add({.code = code, .title = code ? Say(u"Group") : CodedString()});
        for (uint32_t id = 0; id < 12; ++id)
            if (const uint32_t group = random() % 5; group < 4) groups[group].ids.Add(id);
        if (random() % 2) groups[1].parts.Add({CTestOwner::ADD_BOX, UiCtlEditProc()});
        std::ranges::shuffle(groups, random);
        Show(groups);

        std::map<uint32_t, FrameId> rows;
        float top = 1000;
        for (const GmCtlGroup& group : groups)
            for (const uint32_t id : group.ids) {
                rows[id] = GetRow(id);
                const RectF rect = CtlFrameListGetItemRect(m_list, id);
                ASSERT_LE(rect.y1, top);
                top = rect.y0;
                ASSERT_TRUE(!before.contains(id) || before[id] == rows[id]) << "Made again: " << id;
            }
        before = rows;
    }
}

TEST_F(GroupList, HasOneSelectionThatOutlivesClosingAndMoving) {
    Open(CTL_FRAMELIST_STYLE_SELECT_NEIGHBOUR);
    const GmCtlGroup officers = {.code = 1, .title = Say(u"Officers"), .ids = {1, 2}};
    const GmCtlGroup guests = {.code = 2, .title = Say(u"Guests"), .isOpen = false, .ids = {3}};
    Show({officers, guests});
    EXPECT_FALSE(GetRow(3)) << "Its group is closed";
    m_ui.FindText(u"Row 2").Click();
    EXPECT_EQ(CtlFrameListGetSelection(m_list), 2u);

    m_ui.FindText(u"Officers").Click();
    m_ui.FindText(u"Guests").Click();
    EXPECT_FALSE(m_ui.ShowsText(u"Row 2"));
    EXPECT_EQ(CtlFrameListGetSelection(m_list), 2u);
    EXPECT_EQ(FrameGetShared<CTestOwner::Shared>().open, (std::map<uint32_t, bool>{{1, false}, {2, true}}));
    EXPECT_TRUE(GmCtlGroupListIsOpen(m_list, 2));

    // As a guest he can be seen again.
    Show({{.code = 1, .title = officers.title, .ids = {1}},
          {.code = 2, .title = guests.title, .ids = {3, 2, 4}}});
    EXPECT_NE(CtlTextGetColor(FrameGetChild(GetRow(2), 0)), CtlTextGetColor(FrameGetChild(GetRow(3), 0)));

    // When he goes, the next is selected, and the last of all clears it.
    Show({{.code = 2, .title = guests.title, .ids = {3, 4}}});
    EXPECT_EQ(CtlFrameListGetSelection(m_list), 4u);
    Show({});
    EXPECT_FALSE(CtlFrameListGetSelection(m_list));

    // Selected before it is listed.
    CtlFrameListSelect(m_list, 7);
    Show({{.ids = {6, 7}}});
    EXPECT_EQ(CtlFrameListGetSelection(m_list), 7u);
    EXPECT_EQ(FrameGetShared<CTestOwner::Shared>().selected, (std::vector<uint32_t>{2, 4, 7}));
}

TEST_F(GroupList, HearsItsPartsAndActivatedRows) {
    Open();
    const CTestOwner::Shared& shared = FrameGetShared<CTestOwner::Shared>();
    const GmCtlGroup friends = {
        .code = 1, .title = Say(u"Friends"), .parts = {{CTestOwner::ADD_BOX, UiCtlEditProc()}}};
    Show({friends});
    UiTarget(m_ui, GmCtlGroupListGetPart(m_list, CTestOwner::ADD_BOX)).Click();
    m_ui.Type(u"Maren");
    Show({{.code = 1, .title = friends.title, .parts = friends.parts, .ids = {1}}});
    m_ui.Key(KEY_RETURN);
    EXPECT_EQ(shared.added, u"Maren");

    m_ui.FindText(u"Row 1").DoubleClick();
    EXPECT_EQ(shared.activated, std::vector<uint32_t>{1});
    CtlFrameListClearSelection(m_list);
    UiTarget(m_ui, GetRow(1)).ReachByPad();
    m_ui.Pad(GAMEPAD_BOTTOM);
    EXPECT_EQ(CtlFrameListGetSelection(m_list), 1u);

    Show({{.code = 1, .title = friends.title}});
    EXPECT_FALSE(m_ui.ShowsText(u"Friends")) << "An empty group";
}
