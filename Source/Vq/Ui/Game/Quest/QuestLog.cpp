#include "Vq/Ui/Game/Quest/QuestLog.h"

#include <algorithm>

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Game/Controls/GmCtlGroupList.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Controls/GmSortNames.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Quest/Assets.h"
#include "Vq/Ui/Game/Quest/QuestPage.h"

namespace {

constexpr TFrameNotify<> ROW_NOTIFY_PRESSED;  // before that selects it

CodedView GetLine(uint32_t id) {
    if (id == QUEST_MISSION) return TextEncodeId(TEXT_QUEST_MISSION);
    const CharQuest* quest = CharCliQuestFind(id);
    if (!quest) return TextEncodeId(TEXT_ID_EMPTY);
    return quest->flags & CHAR_CHALLENGE_FLAG_RETURN
               ? TextEncodeId(TEXT_QUEST_RETURNING, QuestGetName(*quest))
               : QuestGetName(*quest);
}

class CRow final : public CGmListRow {
    enum { NAME };

public:
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button == MOUSE_LEFT) FrameNotify(m_frame, ROW_NOTIFY_PRESSED);
    }
    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(4, FRAME_MARGINS_LEFT | FRAME_MARGINS_RIGHT);
        margins.Shrink(2, FRAME_MARGINS_TOP | FRAME_MARGINS_BOTTOM);
        margins.PlaceRow(Child(NAME));
    }

private:
    void Build() override {
        GmCtlRowSetTitle(m_frame, FrameIgnoreMouse(AddMarkup(NAME, CodedView(),
                                                             {.styles = CTL_TEXTML_STYLE_SINGLE_LINE})));
    }
    void Refresh() override { CtlTextMlSetCodedText(Child(NAME), GetLine(GetId())); }
};
constinit const TFrameProc<uint32_t> RowProc = FrameProcOf<CRow>("QuestRow");

class CLog final : public CUiPanel {
    enum { ABANDON, QUESTION, LIST, LIST_TITLE, DETAILS_TITLE, DETAILS };
    // The kinds of groups, in their order.
    enum EKind : uint8_t { OF_MISSION, OF_STORY, OF_KIND, OF_REGION };
    struct Group {
        EKind kind;
        CodedString about, title;
        TArray<uint32_t> ids;
    };

public:
    // Remembers which groups are open, by their titles, as long as the client runs.
    struct Shared {
        struct Known {
            CodedString title;
            bool isOpen;
        };
        TArray<Known> groups;
    };

    void OnFrameCreate() {
        constexpr UiPanelText title = {.textStyle = TEXT_STYLE_HEADER2, .color = UI_COLOR_GOLD};
        AddText(LIST_TITLE, TEXT_QUEST_LIST, title);
        AddText(DETAILS_TITLE, TEXT_QUEST_DETAILS, title);
        AddButton(ABANDON, TEXT_QUEST_ABANDON);
        FrameSetTipPlacement(Child(ABANDON), FRAME_TIP_RIGHT, FRAME_TIP_LEFT);
        const FrameId list = Create(LIST, UiCtlViewProc({0, GmCtlGroupListProc({RowProc})}),
                                    CTL_VIEW_STYLE_SCROLL_ON_RIGHT | FRAME_STYLE_PARENT_LAYOUT);
        FrameAddClass(list, UiCtlPanelProc());
        Create(DETAILS, UiCtlViewProc(), CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
        if (GmViewIsTouchLayout()) FrameAddClass(Child(DETAILS), UiCtlPanelProc());

        GmCtlGroupListRefreshOn(list, UI_MSG_CHAR_CHALLENGE_ADD, UI_MSG_CHAR_CHALLENGE_REMOVE,
                                UI_MSG_CHAR_CHALLENGE_MARKER, UI_MSG_CHAR_MISSION_OBJECTIVE_ADD);
        FrameRegisterMsg(m_frame, UI_MSG_CHAR_CHALLENGE_ADD, UI_MSG_CHAR_CHALLENGE_REMOVE,
                         UI_MSG_CHAR_CHALLENGE_ACTIVE, UI_MSG_CHAR_MISSION_OBJECTIVE_ADD);
        ShowSelected();
        if (const std::optional<uint32_t> first = FindFirst()) Select(*first);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        GmViewIsTouchLayout() ? ArrangeBeside(layout.size) : ArrangeBelow(layout.size);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(LIST, GM_CTL_GROUP_LIST_NOTIFY_FILL, [&](TArray<GmCtlGroup>& groups) { Fill(groups); });
        notify.On(LIST, GM_CTL_GROUP_LIST_NOTIFY_OPEN, [](const GmCtlGroupOpen& group) {
            FrameGetShared<Shared>().groups[group.code].isOpen = group.isOpen;
        });
        for (const auto* change : {&CTL_FRAMELIST_NOTIFY_SELECTED, &CTL_FRAMELIST_NOTIFY_DESELECTED})
            notify.On(LIST, *change, [&](uint32_t) { ShowSelected(); });
        notify.On(LIST, CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& row) {
            row.On(ROW_NOTIFY_PRESSED, [&] { Pursue(row.childCode); });
        });
        notify.On(ABANDON, CTL_BTN_NOTIFY_CLICKED, [&] {
            const CharQuest* quest = m_shown ? CharCliQuestFind(*m_shown) : nullptr;
            if (!quest) return;
            m_asked = m_shown;
            UiQuestionShow(m_frame, QUESTION, TextEncodeId(TEXT_QUEST_ABANDON_ASK, QuestGetName(*quest)),
                           DLG_MSG_STYLE_OK_CANCEL | DLG_MSG_STYLE_ICON_INFO);
        });
        notify.On(QUESTION, DLG_MSG_NOTIFY_OK, [&] { CharCliQuestAbandon(*m_asked); });
    }

    void OnMessage(FrameMsg& msg) override {
        for (const auto* change : {&UI_MSG_CHAR_CHALLENGE_ADD, &UI_MSG_CHAR_CHALLENGE_ACTIVE})
            msg.On(*change, [&](const CharQuest* quest) {
                Select(quest->id);
                UpdateAbandon();
            });
        msg.On(UI_MSG_CHAR_CHALLENGE_REMOVE, [&](uint32_t quest) {
            if (m_asked == quest) FrameDestroy(Child(QUESTION));
            UpdateAbandon();
        });
        msg.On(UI_MSG_CHAR_MISSION_OBJECTIVE_ADD, [&](const CharObjective*) {
            if (!CtlFrameListGetSelection(Child(LIST))) Select(QUEST_MISSION);
        });
    }

private:
    static std::optional<uint32_t> FindFirst() {
        const CharQuest* active = CharCliQuestGetActive();
        if (!CharCliGetObjectives().empty() && !(active && active->marker)) return QUEST_MISSION;
        return active ? std::optional(active->id) : std::nullopt;
    }

    void Select(uint32_t id) const { CtlFrameListSelect(Child(LIST), id); }

    void Pursue(uint32_t id) const {
        const CharQuest* active = CharCliQuestGetActive();
        if (id != QUEST_MISSION) {
            if (!active || active->id != id) CharCliQuestSetActive(id);
        } else if (m_shown != id) {
            CharCliQuestSetMissionActive();
        }
    }

    void ShowSelected() {
        const std::optional<uint32_t> selected = CtlFrameListGetSelection(Child(LIST));
        if (std::exchange(m_shown, selected) != selected)
            CtlViewSetPage(Child(DETAILS), 0, selected ? QuestPageProc(*selected) : FrameRecipe());
        UpdateAbandon();
    }

    void UpdateAbandon() const {
        const FrameId button = Child(ABANDON);
        const CharQuest* quest = m_shown ? CharCliQuestFind(*m_shown) : nullptr;
        const bool isOwn = quest && !(quest->flags & CHAR_CHALLENGE_FLAG_OF_MISSION),
                   isKept = isOwn && quest->flags & CHAR_CHALLENGE_FLAG_KEPT,
                   isInOutpost = MissionCliIsInOutpost();
        FrameShow(button, isOwn);
        FrameEnable(button, isOwn && !isKept && isInOutpost);
        FrameClearTip(button);
        if (isOwn && (isKept || !isInOutpost))
            FrameSetTip(
                button, 0,
                UiTipTextProc(TextEncodeId(isKept ? TEXT_QUEST_ABANDON_NEVER : TEXT_QUEST_ABANDON_WHERE)));
    }

    void Fill(TArray<GmCtlGroup>& listed) {
        TArray<Group> groups;
        if (!CharCliGetObjectives().empty()) Put(groups, OF_MISSION, {}, QUEST_MISSION);
        for (const CharQuest& quest : CharCliGetQuests())
            if (quest.flags & CHAR_CHALLENGE_FLAG_OF_MISSION)
                Put(groups, OF_MISSION, {}, quest.id);
            else if (quest.flags & CHAR_CHALLENGE_FLAG_OF_STORY)
                Put(groups, OF_STORY, {}, quest.id);
            else
                Put(groups, quest.flags & CHAR_CHALLENGE_FLAG_OF_KIND ? OF_KIND : OF_REGION, quest.group,
                    quest.id);

        std::ranges::stable_sort(
            groups, {}, [&](const Group& group) { return std::pair(group.kind, m_names.Get(group.title)); });
        TArray<Shared::Known>& known = FrameGetShared<Shared>().groups;
        for (Group& group : groups) {
            std::ranges::stable_sort(group.ids, {}, [&](uint32_t id) {
                const CharQuest* quest = CharCliQuestFind(id);
                const bool isGuide = quest && quest->flags & CHAR_CHALLENGE_FLAG_GUIDE;
                return std::pair(!isGuide, m_names.Get(GetLine(id)));
            });
            auto state = std::ranges::find(known, group.title, &Shared::Known::title);
            if (state == known.end()) state = known.begin() + known.Add({group.title, true});
            listed.Add({.code = static_cast<uint32_t>(state - known.begin()),
                        .title = group.title,
                        .isOpen = state->isOpen,
                        .ids = std::move(group.ids)});
        }
        m_groups = std::move(groups);
    }
    // Adds an entry to its group. The first quest of a region creates the region's group, which keeps its
    // kind as long as it has quests.
    void Put(TArray<Group>& groups, EKind kind, CodedView about, uint32_t id) const {
        const bool isFixed = kind == OF_MISSION || kind == OF_STORY;
        const auto isIts = [&](const Group& group) {
            return isFixed ? group.kind == kind : group.kind >= OF_KIND && group.about == about;
        };
        auto group = std::ranges::find_if(groups, isIts);
        if (group == groups.end()) {
            if (const auto before = std::ranges::find_if(m_groups, isIts); before != m_groups.end())
                kind = before->kind;
            group = groups.begin() +
                    groups.Add({kind, CodedString(about), CodedString(GetTitle(kind, about)), {}});
        }
        group->ids.Add(id);
    }
    static CodedView GetTitle(EKind kind, CodedView about) {
        const CodedView shown = about.IsEmpty() ? TextEncodeId(TEXT_ID_UNKNOWN) : about;
        switch (kind) {
            case OF_MISSION:
                return TextEncodeId(TEXT_QUEST_GROUP_MISSION,
                                    TextEncodeId(ConstMissionGetClientData(MissionCliGetMissionId()).name));
            case OF_STORY: return TextEncodeId(TEXT_QUEST_GROUP_STORY);
            case OF_KIND: return TextEncodeId(TEXT_QUEST_GROUP_KIND, shown);
            case OF_REGION: return TextEncodeId(TEXT_QUEST_GROUP_REGION, shown);
        }
        ASSERT_NO_CASE(kind);
    }

    void ArrangeBelow(Coord2f size) const {
        CFrameMargins margins = CFrameMargins::ForPlacing(size);
        margins.PlaceRow(Child(LIST_TITLE));
        margins.Shrink(4, FRAME_MARGINS_TOP);
        CFrameMargins inner = margins;
        inner.Shrink(2, FRAME_MARGINS_LEFT | FRAME_MARGINS_RIGHT);
        const Coord2f room = {inner.GetRect().Width(), inner.GetRect().Height() * 0.4f};
        const float height = std::max(80.0f, std::min(room.y, FrameMeasure(Child(LIST), room).y));
        inner.PlaceRow(Child(LIST), {.height = FrameExactly(height)});
        margins.Shrink(height, FRAME_MARGINS_TOP);
        ArrangeDetails(margins);
    }
    void ArrangeBeside(Coord2f size) const {
        CFrameMargins left = CFrameMargins::ForPlacing(size), right = left;
        left.Shrink(size.x / 2, FRAME_MARGINS_RIGHT);
        left.PlaceRow(Child(LIST_TITLE), {.height = FrameAtLeast(FrameMeasure(Child(ABANDON), {}).y + 5)});
        left.Shrink(4, FRAME_MARGINS_TOP);
        left.Shrink(2, FRAME_MARGINS_LEFT | FRAME_MARGINS_RIGHT);
        left.Place(Child(LIST), FRAME_MARGINS_FILL);
        right.Shrink(size.x / 2 + 8, FRAME_MARGINS_LEFT);
        ArrangeDetails(right);
    }
    void ArrangeDetails(CFrameMargins& margins) const {
        constexpr uint32_t beside = FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X;
        margins.Shrink(4, FRAME_MARGINS_TOP);
        CFrameMargins row = margins;
        float height = 0;
        if (FrameIsShown(Child(ABANDON)))
            height = row.Place(Child(ABANDON), beside | FRAME_MARGINS_RIGHT, {.width = FrameAtLeast(100)})
                         .Height();
        height = std::max(height, row.Place(Child(DETAILS_TITLE), beside | FRAME_MARGINS_LEFT).Height());
        margins.Shrink(height + 5, FRAME_MARGINS_TOP);
        margins.Place(Child(DETAILS), FRAME_MARGINS_FILL);
    }

    std::optional<uint32_t> m_shown;  // the id of a quest, or QUEST_MISSION
    std::optional<uint32_t> m_asked;  // the quest that the player is asked to abandon
    TArray<Group> m_groups;           // as they were listed last, but for their ids
    CGmSortNames m_names{m_frame, [this] { GmCtlGroupListRefresh(Child(LIST)); }};
};

}  // namespace

constinit const TFrameProc<> QuestLogProc = FrameProcOf<CLog>("QuestLog");
