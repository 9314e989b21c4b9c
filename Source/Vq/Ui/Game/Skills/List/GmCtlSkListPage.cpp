// A list may hold all skills of the game. So only visible entries have frames, and entries are sorted once
// for each layout, however many names have arrived since the last.
#include "Vq/Ui/Game/Skills/List/GmCtlSkListPage.h"

#include <map>

#include "Base/Rtl/Str.h"
#include "Engine/Controls/Scroll/CtlView.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Ui/Controls/UiCtlGroupHeader.h"
#include "Vq/Ui/Game/Controls/GmDrag.h"
#include "Vq/Ui/Game/Skills/List/Assets.h"
#include "Vq/Ui/Game/Skills/List/GmCtlSkListItem.h"
#include "Vq/Ui/Msg/UiMsgChar.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

struct Item {
    Item(FrameId page, const GmSkListEntry& itsEntry, uint32_t itsCode, std::function<void()> onName)
        : entry(itsEntry), code(itsCode), name(page, std::move(onName)) {}

    const GmSkListEntry entry;
    const uint32_t code;  // the child code of the entry's frame
    CFrameText name;
};

constexpr uint32_t GetItemCode(uint32_t skill, uint32_t copy) { return copy << 16 | skill; }

struct PageGroup {
    GmSkGroup place;
    FrameId header;
    bool isExpanded = false;
    TArray<const Item*> items = {};
    size_t countInHeader = 0;
};

// The grid of a group's entries.
struct Grid {
    static constexpr float INDENT = 10;

    Grid(ESkillListView viewMode, float width) {
        const float room = std::max(width - INDENT, 1.f), height = SKILL_LIST_ITEM_HEIGHTS[viewMode];
        cell = {viewMode == SKILL_LIST_VIEW_ROWS ? room : height, height};
        columns = std::max(static_cast<size_t>(room / cell.x), size_t{1});
        left = INDENT + std::floor(std::max(room - static_cast<float>(columns) * cell.x, 0.f) / 2);
    }

    float GetHeight(const PageGroup& group) const {
        return group.isExpanded ? static_cast<float>((group.items.Count() + columns - 1) / columns) * cell.y
                                : 0;
    }
    // The entry's upper left corner, from the top left.
    Coord2f GetOffset(size_t index) const {
        return {left + static_cast<float>(index % columns) * cell.x,
                static_cast<float>(index / columns) * cell.y};
    }

    Coord2f cell;
    size_t columns;
    float left;
};

class CSkListPage final : public CFrameClass {
    static constexpr uint32_t HEADER = GetItemCode(SKILL_EMPTY, 0);  // the child code of all headers
    static constexpr float HEADER_HEIGHT = 26;

public:
    void OnFrameCreate() {
        FrameRegisterMsg(m_frame, FRAME_MSG_RENDER, UI_MSG_PREF_VALUE_CHANGED, UI_MSG_PROFESSIONS_CHANGED,
                         UI_MSG_SKILL_LIST_GROUP_EXPANDED);
    }

    void OnMessage(FrameMsg& msg) override {
        OnSkillMessage(msg);
        OnOrderMessage(msg);
        m_drag.OnMessage(msg);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        if (notify.childCode == HEADER) {
            notify.On(HEADER, UI_CTL_GROUP_HEADER_NOTIFY_DECODED, [&] { InvalidateOrder(); });
            notify.On(HEADER, UI_CTL_GROUP_HEADER_NOTIFY_OPEN, [&] { Toggle(notify.frame); });
            return;
        }
        // The drag belongs to the page, since an entry's frame is destroyed when it is scrolled away.
        notify.On(CTL_ITEM_NOTIFY_WANTS_SELECTION, [&] {
            Select(notify.childCode);
            GmSkListEntryDrag(m_drag, GetSelection(), m_user);
        });
    }

    void OnFrameRender(const FrameMsgRender&) override {
        if (GetSight() != m_sight) FrameInvalidateLayout(m_frame);
        if (!m_isSorted) CountInHeaders();
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        const Grid grid(m_viewMode, available.x);
        desired = {available.x, 0};
        for (const PageGroup& group : m_groups) desired.y += HEADER_HEIGHT + grid.GetHeight(group);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        if (!m_isSorted) Sort();
        m_sight = GetSight();
        const Grid grid(m_viewMode, layout.size.x);
        const auto put = [&](FrameId frame, Coord2f offset, Coord2f size) {
            FrameSetPosSize(frame, {offset.x, layout.size.y - offset.y - size.y}, size);
        };
        TArray<FrameId> unseen = std::exchange(m_itemFrames, {});
        float top = 0;
        for (const PageGroup& group : m_groups) {
            put(group.header, {0, top}, {layout.size.x, HEADER_HEIGHT});
            top += HEADER_HEIGHT;
            for (size_t index = 0; group.isExpanded && index < group.items.Count(); ++index) {
                const Coord2f offset = grid.GetOffset(index) + Coord2f{0, top};
                // One more row on each side has frames, for the gamepad to step to.
                if (offset.y + 2 * grid.cell.y <= m_sight.first || offset.y - grid.cell.y >= m_sight.second)
                    continue;
                const FrameId frame = GetItemFrame(*group.items[index]);
                m_itemFrames.Add(frame);
                put(frame, offset, grid.cell);
            }
            top += grid.GetHeight(group);
        }
        for (const FrameId frame : unseen)
            if (!std::ranges::count(m_itemFrames, frame)) FrameDestroy(frame);
    }

private:
    void OnSkillMessage(const FrameMsg& msg) {
        msg.On(GM_CTL_SKILL_LIST_MSG_CLEAR, [&] { Clear(); });
        msg.On(GM_CTL_SKILL_LIST_MSG_ADD, [&](const GmSkListEntry& entry) { Add(entry); });
        msg.On(GM_CTL_SKILL_LIST_MSG_REMOVE, [&](uint32_t skill) { Remove(skill); });
        msg.On(GM_CTL_SKILL_LIST_MSG_IS_EMPTY, [&](bool& isEmpty) { isEmpty = m_items.empty(); });
        msg.On(GM_CTL_SKILL_LIST_MSG_GET_SELECTION, [&](GmSkListEntry& entry) { entry = GetSelection(); });
        msg.On(GM_CTL_SKILL_LIST_MSG_GET_COPY_COUNT,
               [&](uint32_t skill, uint32_t& count) { count = CountCopies(skill); });
        msg.On(GM_CTL_SKILL_LIST_MSG_SELECT, [&](uint32_t skill) {
            if (CountCopies(skill)) Select(GetItemCode(skill, 0));
        });
    }

    void OnOrderMessage(const FrameMsg& msg) {
        msg.On(GM_CTL_SKILL_LIST_MSG_SET_USER, [&](AgentId user) {
            if (std::exchange(m_user, user) != user) Regroup();
        });
        msg.On(GM_CTL_SKILL_LIST_MSG_SET_PREF_TYPE, [&](ESkillListPrefType prefType) {
            m_prefType = prefType;
            RecallExpansion();
        });
        msg.On(UI_MSG_SKILL_LIST_GROUP_EXPANDED, [&] { RecallExpansion(); });
        msg.On(UI_MSG_PROFESSIONS_CHANGED, [&](const UiProfessions& change) {
            if (change.agent == m_user && m_sortMethod == SKILL_LIST_SORT_BY_PROFESSION) Regroup();
        });
        msg.On(UI_MSG_PREF_VALUE_CHANGED, [&](const UiPrefValue& change) {
            if (change.pref == PREF_VALUE_SKILL_LIST_SORT_METHOD) {
                m_sortMethod = ESkillListSort{change.value};
                Regroup();
            } else if (change.pref == PREF_VALUE_SKILL_LIST_VIEW_MODE) {
                m_viewMode = ESkillListView{change.value};
                DropItemFrames();
            }
        });
    }

    // The skills

    uint32_t CountCopies(uint32_t skill) const {
        uint32_t count = 0;
        while (m_items.contains(GetItemCode(skill, count))) ++count;
        return count;
    }

    void Add(const GmSkListEntry& entry) {
        ASSERT(entry.skill != SKILL_EMPTY);
        const uint32_t code = GetItemCode(entry.skill, CountCopies(entry.skill));
        Item& item =
            m_items.try_emplace(code, m_frame, entry, code, [this] { InvalidateOrder(); }).first->second;
        item.name.SetCoded(TextEncodeId(ConstSkillGetData(entry.skill).name));
        Enter(item);
        if (m_items.size() == 1) Select(code);
    }

    void Remove(uint32_t skill) {
        const uint32_t copies = CountCopies(skill);
        if (!copies) return;
        const uint32_t code = GetItemCode(skill, copies - 1);
        if (!m_isSorted) Sort();
        // When the selected group goes, the next one's first skill is selected, or else the previous one's.
        std::optional<uint32_t> neighbour;
        for (size_t i = 0; i < m_groups.Count(); ++i) {
            PageGroup& group = m_groups[i];
            group.items.RemoveIf([&](const Item* item) { return item->code == code; });
            if (!group.items.IsEmpty()) continue;
            if (m_groups.Count() > 1)
                neighbour = m_groups[i + 1 < m_groups.Count() ? i + 1 : i - 1].items[0]->code;
            FrameDestroy(group.header);
            m_groups.RemoveAt(i);
            break;
        }
        m_items.erase(code);
        FrameDestroy(Child(code));
        InvalidateOrder();
        Invalidate();
        if (m_selected == code) Select(neighbour);
    }

    void Clear() {
        m_items.clear();
        Regroup();
        Select(std::nullopt);
    }

    GmSkListEntry GetSelection() const {
        return m_selected ? m_items.at(*m_selected).entry : GmSkListEntry{};
    }

    void Select(std::optional<uint32_t> code) {
        if (m_selected == code) return;
        if (m_selected && Child(*m_selected)) CtlItemDeselect(Child(*m_selected));
        m_selected = code;
        ShowSelection();
        FrameNotify(m_frame, GM_CTL_SKILL_LIST_NOTIFY_SELECTED, GetSelection());
    }

    void ShowSelection() const {
        if (m_selected && Child(*m_selected) && !HasStyle(GM_CTL_SKILL_LIST_STYLE_NO_CARD))
            CtlItemSelect(Child(*m_selected));
    }

    // Groups

    GmSkListGroupKey GetKey(const PageGroup& group) const {
        return {m_user, m_prefType, m_sortMethod, group.place.code};
    }

    void Enter(const Item& item) {
        const GmSkGroup place = GmSkGetGroup(m_sortMethod, item.entry.skill, m_user);
        auto group =
            std::ranges::find(m_groups, place.code, [](const PageGroup& other) { return other.place.code; });
        if (group == m_groups.end()) {
            const FrameId header = Create(HEADER, UiCtlGroupHeaderProc());
            m_groups.Add({place, header});
            group = m_groups.end() - 1;
            RecallExpansion(*group);
        }
        group->items.Add(&item);
        InvalidateOrder();
        Invalidate();
    }

    void Regroup() {
        m_groups.Clear();
        FrameDestroyChildren(m_frame);
        DropItemFrames();
        for (const auto& [code, item] : m_items) Enter(item);
    }

    void Toggle(FrameId header) {
        GmCtlSkListContextToggle(GetKey(*std::ranges::find(m_groups, header, &PageGroup::header)));
        RecallExpansion();  // a group that isn't remembered stays open
    }

    void RecallExpansion(PageGroup& group) const {
        group.isExpanded = GmCtlSkListContextQuery(GetKey(group));
        UiCtlGroupHeaderSetOpen(group.header, group.isExpanded);
    }

    void RecallExpansion() {
        for (PageGroup& group : m_groups) RecallExpansion(group);
        Invalidate();
    }

    void CountInHeaders() {
        for (PageGroup& group : m_groups) {
            if (std::exchange(group.countInHeader, group.items.Count()) == group.items.Count()) continue;
            const CodedView title = GmSkGetGroupTitle(m_sortMethod, group.items[0]->entry.skill, m_user);
            UiCtlGroupHeaderSetName(group.header,
                                    TextEncodeId(TEXT_GROUP_COUNTED, title, group.items.Count()));
        }
    }

    void Sort() {
        CountInHeaders();
        m_isSorted = true;
        std::ranges::sort(m_groups, {}, [](const PageGroup& group) {
            return std::tuple(group.place.sortCode, UiCtlGroupHeaderGetName(group.header), group.place.code);
        });
        for (PageGroup& group : m_groups)
            std::ranges::sort(group.items, [](const Item* a, const Item* b) {
                const int order = StrCmpI(a->name.Get(), b->name.Get());
                return order ? order < 0 : a->code < b->code;
            });
    }

    // Frames

    // The visible part, from the page's top. Without a scroll bar that is all of it.
    std::pair<float, float> GetSight() const {
        const FrameId holder = FrameGetParent(m_frame);
        const auto top = static_cast<float>(CtlViewGetScrollDataV(FrameGetParent(holder)).position);
        return {top, top + FrameGetClientSize(holder).y};
    }

    FrameId GetItemFrame(const Item& item) const {
        if (const FrameId frame = Child(item.code)) return frame;
        const FrameId frame = Create(item.code, GmCtlSkListEntryProc({item.entry, m_user, m_viewMode}));
        if (m_selected == item.code) ShowSelection();
        return frame;
    }

    void DropItemFrames() {
        for (const FrameId frame : std::exchange(m_itemFrames, {})) FrameDestroy(frame);
        Invalidate();
    }

    void Invalidate() const {
        FrameInvalidateSize(m_frame);
        FrameInvalidateLayout(m_frame);
    }

    void InvalidateOrder() {
        if (std::exchange(m_isSorted, false)) FrameInvalidateLayout(m_frame);
    }

    AgentId m_user = 0;
    CGmDrag m_drag{m_frame};
    ESkillListPrefType m_prefType = GM_CTL_SKILL_LIST_PREF_TYPES;
    ESkillListSort m_sortMethod{PrefGetValue(PREF_VALUE_SKILL_LIST_SORT_METHOD)};
    ESkillListView m_viewMode{PrefGetValue(PREF_VALUE_SKILL_LIST_VIEW_MODE)};

    std::map<uint32_t, Item> m_items;  // by child code
    std::optional<uint32_t> m_selected;
    TArray<PageGroup> m_groups;  // without empty groups
    bool m_isSorted = true;

    TArray<FrameId> m_itemFrames;
    std::pair<float, float> m_sight;
};

}  // namespace

constinit const TFrameProc<> GmCtlSkListPageProc = FrameProcOf<CSkListPage>("GmCtlSkListPage");
