#include "Tests/Vq/Ui/Game/Sample/SampleRoll.h"

#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Actions/GmCharAction.h"
#include "Vq/Ui/Game/Controls/GmCtlGroupList.h"
#include "Vq/Ui/Game/Controls/GmCtlMenuFace.h"
#include "Vq/Ui/Game/Controls/GmCtlPersonRow.h"
#include "Vq/Ui/Game/Controls/GmCtlPictureBtn.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Controls/GmSortNames.h"
#include "Vq/Ui/Game/Skills/List/Assets.h"

namespace {

constexpr uint32_t ERRAND_FIRST = SAMPLE_ROLL_ERRAND_FIRST;

CodedString Say(std::u16string_view text) { return CodedString(TextEncodeId(TEXT_ID_LITERAL, text)); }

template <class Record>
const Record* Find(const TArray<Record>& records, uint32_t id) {
    const auto found = std::ranges::find(records, id, &Record::id);
    return found == records.end() ? nullptr : &*found;
}

class CFriendRow final : public CGmListRow {
    enum { MENU = GM_CTL_PERSON_ROW_MENU };

public:
    static FrameRecipe Base() { return GmCtlPersonRowProc(); }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        if (m_isMember)
            notify.On(MENU, UI_CTL_DROP_MENU_NOTIFY_FILL,
                      [&] { UiCtlDropMenuAdd(Child(MENU), {.text = Say(u"Promote")}); });
    }

private:
    void Build() override {
        const SampleFriend* record = Find(SampleRollGet().friends, GetId());
        m_isMember = record && record->isMember;
        Create(
            MENU,
            m_isMember ? UiCtlDropMenuProc(GmCtlMenuFaceProc({GM_CTL_PERSON_ROW_LOOK})) : GmCharActionProc(),
            FRAME_STYLE_MEASURED);
    }
    void Refresh() override {
        const SampleFriend* record = Find(SampleRollGet().friends, GetId());
        if (!record) return;
        const uint32_t actions =
            1 << CHAR_ACTION_UNFRIEND | (record->isOnline ? 1 << CHAR_ACTION_WHISPER : 0);
        if (!m_isMember) FrameSendMsg(Child(MENU), CHAR_ACTION_MSG_SET_MENU, {actions, record->name});
        GmCtlPersonRowShow(m_frame, {.name = Say(record->name),
                                     .status = record->isOnline ? CodedString() : Say(u"away"),
                                     .color = record->isOnline ? UI_COLOR_GOLD : UI_COLOR_DISABLED,
                                     .whisperTo = record->isOnline ? record->name : u""});
    }

    bool m_isMember = false;
};
constinit const TFrameProc<uint32_t> FriendRowProc = FrameProcOf<CFriendRow>("SampleFriend");

class CErrandRow final : public CGmListRow {
    enum { NAME, PLACE };

public:
    void OnFrameGetInsets(FrameInsets& insets) override { insets = {0, 2, 0, 2}; }
    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(2, FRAME_MARGINS_EDGES);
        margins.Place(Child(PLACE), FRAME_MARGINS_RIGHT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X);
        margins.Shrink(8, FRAME_MARGINS_RIGHT);
        margins.Place(Child(NAME), FRAME_MARGINS_FILL_X | FRAME_MARGINS_CENTER);
    }

private:
    void Build() override {
        for (const uint32_t code : {NAME, PLACE}) {
            const uint32_t side = code == PLACE ? CTLTEXT_STYLE_RIGHT : 0;
            GmCtlRowSetTitle(m_frame, Create(code, CtlTextProc(),
                                             CTLTEXT_STYLE_SINGLE_LINE | FRAME_STYLE_MEASURED | side));
        }
    }
    void Refresh() override {
        const SampleErrand* record = Find(SampleRollGet().errands, GetId());
        if (!record) return;
        CtlTextSetText(Child(NAME), record->name);
        CtlTextSetText(Child(PLACE), record->place);
        GmCtlRowSetGrey(m_frame, record->isDone);
    }
};
constinit const TFrameProc<uint32_t> ErrandRowProc = FrameProcOf<CErrandRow>("SampleErrand");

constexpr GmCtlMenuLook SORT_LOOK = {
    .ground = {.sheet = PICTURE_SKILL_MENU_GROUNDS, .checked = 2, .disabled = 3},
    .signs = {.sheet = PICTURE_SKILL_MENU_SIGNS, .checked = 1, .disabled = 2},
    .signStep = 3,
    .margin = 4};

class CRoll final : public CFrameClass {
    enum : uint32_t { SORT = SAMPLE_ROLL_SORT, FIRST_VIEW = SAMPLE_ROLL_FIRST_VIEW, LIST = SAMPLE_ROLL_LIST };
    enum { ADD_FRIEND };
    enum EGroup : uint32_t { ONLINE, AWAY, ERRANDS, DONE };
    enum EOrder : uint32_t { BY_PLACE = 6, BY_NAME = 14 };  // their signs

public:
    static FrameRecipe Base() { return UiCtlDlgProc().WithFlags(UI_CTL_DLG_TITLE); }

    void OnFrameCreate() {
        FrameSetTitle(m_frame, Say(u"Friends and errands"));
        Create(SORT, UiCtlDropMenuProc(GmCtlMenuFaceProc({SORT_LOOK, m_order})));
        for (uint32_t view = 0; view < 3; ++view) {
            const uint32_t button = FIRST_VIEW + view;
            Create(button,
                   GmCtlPictureBtnProc({.cells = {.sheet = PICTURE_SKILL_MENU_SIGNS,
                                                  .atRest = 1,
                                                  .checked = 0,
                                                  .disabled = 2,
                                                  .first = 3 * (12 + view)},
                                        .size = {24, 24},
                                        .margin = {4, 4, 4, 4}}),
                   CTL_BTN_STYLE_RADIO | (view ? 0 : CTL_BTN_STYLE_GROUP));
            FrameSetTip(Child(button), 0, UiTipTextProc(Say(u"Another view")));
        }
        CtlBtnClick(Child(FIRST_VIEW));
        const auto makeRow = [](uint32_t id) {
            return id < ERRAND_FIRST ? FriendRowProc(id) : ErrandRowProc(id - ERRAND_FIRST);
        };
        Create(LIST,
               UiCtlViewProc({CTL_FRAMELIST_STYLE_SELECT_NEIGHBOUR, GmCtlGroupListProc({makeRow, 12.0f})}),
               CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
        FrameAddClass(Child(LIST), UiCtlPanelProc());
        GmCtlGroupListRefreshOn(Child(LIST), SAMPLE_MSG_ROLL_CHANGED);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr uint32_t beside = FRAME_MARGINS_LEFT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X;
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size), bar = margins;
        bar.Shrink(layout.size.y - 28, FRAME_MARGINS_BOTTOM);
        for (uint32_t code = SORT; code < LIST; ++code) {
            bar.Place(Child(code), beside);
            bar.Shrink(code == SORT ? 16 : 8, FRAME_MARGINS_LEFT);
        }
        margins.Shrink(32, FRAME_MARGINS_TOP);
        margins.Place(Child(LIST), FRAME_MARGINS_FILL);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(SORT, UI_CTL_DROP_MENU_NOTIFY_FILL, [&] {
            for (const auto& [order, text] : {std::pair(BY_NAME, u"By name"), {BY_PLACE, u"By place"}})
                UiCtlDropMenuAdd(
                    Child(SORT),
                    {.value = order, .icon = GmCtlMenuFaceProc({SORT_LOOK, order}), .text = Say(text)});
        });
        notify.On(SORT, UI_CTL_DROP_MENU_NOTIFY_CHOSEN, [&](uint32_t order) {
            m_order = EOrder{order};
            UiCtlDropMenuSetValue(Child(SORT), order);
            GmCtlGroupListRefresh(Child(LIST));
        });
        notify.On(LIST, GM_CTL_GROUP_LIST_NOTIFY_FILL, [&](TArray<GmCtlGroup>& groups) { Fill(groups); });
        notify.On(LIST, GM_CTL_GROUP_LIST_NOTIFY_PART, [&](const FrameNotifyMsg& part) {
            part.On(ADD_FRIEND, CTL_EDIT_NOTIFY_ENTER, [&] {
                TArray<SampleFriend>& friends = SampleRollGet().friends;
                const uint32_t id = friends.IsEmpty() ? 0 : friends.Top().id + 1;
                friends.Add({id, CtlEditGetText(part.frame), true});
                CtlEditSetText(part.frame, {});
                FrameBroadcastMsg(SAMPLE_MSG_ROLL_CHANGED);
            });
        });
    }

private:
    void Fill(TArray<GmCtlGroup>& groups) {
        const SampleRoll& roll = SampleRollGet();
        for (const auto& [code, title] : {std::pair(ONLINE, u"Friends"),
                                          {AWAY, u"Friends who are away"},
                                          {ERRANDS, u"Errands"},
                                          {DONE, u"Done"}})
            groups.Add({.code = code, .title = Say(title), .isOpen = code != DONE});
        groups[ONLINE].parts.Add({ADD_FRIEND, UiCtlEditProc()});
        for (const SampleFriend& record : roll.friends)
            groups[record.isOnline ? ONLINE : AWAY].ids.Add(record.id);
        for (const SampleErrand& record : roll.errands)
            groups[record.isDone ? DONE : ERRANDS].ids.Add(ERRAND_FIRST + record.id);
        for (GmCtlGroup& group : groups)
            std::ranges::stable_sort(group.ids, {},
                                     [&](uint32_t id) { return m_names.Get(GetSortName(id)); });
    }
    CodedString GetSortName(uint32_t id) const {
        if (id < ERRAND_FIRST) return Say(Find(SampleRollGet().friends, id)->name);
        const SampleErrand& errand = *Find(SampleRollGet().errands, id - ERRAND_FIRST);
        return Say(m_order == BY_NAME ? errand.name : errand.place);
    }

    EOrder m_order = BY_NAME;
    CGmSortNames m_names{m_frame, [this] { GmCtlGroupListRefresh(Child(LIST)); }};
};

}  // namespace

constinit const TFrameProc<> SampleRollProc = FrameProcOf<CRoll>("SampleRoll");

SampleRoll& SampleRollGet() {
    static SampleRoll roll;
    return roll;
}
