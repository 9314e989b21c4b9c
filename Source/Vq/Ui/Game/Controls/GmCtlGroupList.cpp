#include "Vq/Ui/Game/Controls/GmCtlGroupList.h"

#include <ranges>

#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Controls/UiCtlGroupHeader.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"

namespace {

// One frame list holds rows, headings and parts. Headings and parts have child codes above all ids.
class CGroupList final : public CFrameClass {
    static constexpr uint32_t FIRST_OTHER = 0xF000'0000;
    struct Other {
        uint32_t code;  // the group's or the part's
        bool isHeading;
        bool isOpen;
    };

public:
    static FrameRecipe Base() { return CtlFrameListProc(); }

    void OnFrameCreate(const GmCtlGroupListCreate& create) { m_create = create; }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        Stop();
        Fill();
        desired = {available.x, 0};
        VisitItems([&](FrameId item, float indent, float below) {
            desired.y += FrameMeasure(item, {available.x - indent, 0}).y + below;
        });
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        Stop();
        Fill();
        float y = layout.size.y;
        VisitItems([&](FrameId item, float indent, float below) {
            const float width = layout.size.x - indent, height = FrameMeasure(item, {width, 0}).y;
            FrameSetPosSize(item, {indent, y -= height}, {width, height});
            y -= below;
        });
    }

    void OnFrameRender(const FrameMsgRender&) override {
        FrameUnregisterMsg(m_frame, FRAME_MSG_RENDER);
        Fill();
    }

    // Other notifications of rows are handled by the base.
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        const uint32_t code = notify.childCode;
        if (code < FIRST_OTHER) {
            if (IsSelectable(notify.frame) &&
                notify.On(CTL_ITEM_NOTIFY_WANTS_SELECTION, [&] { Select(code); }))
                Stop();
            return;
        }
        Stop();
        const size_t index = code - FIRST_OTHER;
        if (m_others[index].isHeading)
            notify.On(UI_CTL_GROUP_HEADER_NOTIFY_OPEN, [&](bool isOpen) {
                m_others[index].isOpen = isOpen;
                List();
                FrameNotify(m_frame, GM_CTL_GROUP_LIST_NOTIFY_OPEN, {m_others[index].code, isOpen});
            });
        else if (!notify.IsOfEngine())
            FrameNotify(m_frame, GM_CTL_GROUP_LIST_NOTIFY_PART,
                        FrameNotifyMsg(notify.frame, m_others[index].code, notify.GetContent()));
    }

    void OnMessage(FrameMsg& msg) override {
        if (std::ranges::count(m_triggers, msg.GetId())) Refresh();
        msg.On(GM_CTL_GROUP_LIST_MSG_REFRESH, [&] { Refresh(); });
        msg.On(GM_CTL_GROUP_LIST_MSG_REFRESH_ON, [&](FrameMsgId message) {
            m_triggers.Add(message);
            FrameRegisterMsg(m_frame, message);
        });
        msg.On(GM_CTL_GROUP_LIST_MSG_GET_PART, [&](uint32_t code, FrameId& part) {
            if (const Other* other = FindOther(code, false)) part = Child(GetItemCode(*other));
        });
        msg.On(GM_CTL_GROUP_LIST_MSG_IS_OPEN, [&](uint32_t code, bool& isOpen) {
            Fill();  // the group may be new
            const Other* heading = FindOther(code, true);
            isOpen = !heading || heading->isOpen;
        });
        msg.On(CTL_FRAMELIST_MSG_CLEAR, [&] {
            Select({});
            FrameDestroyChildren(m_frame);
            m_others.Clear();
            m_groups.Clear();
            m_ids.Clear();
            Refresh();
        });
        msg.On(CTL_FRAMELIST_MSG_CLEAR_SELECTION, [&] { Select({}); });
        msg.On(CTL_FRAMELIST_MSG_GET_SELECTION, [&](std::optional<uint32_t>& id) { id = m_selected; });
        msg.On(CTL_FRAMELIST_MSG_SELECT, [&](uint32_t id) {
            Select(id);
            if (!std::ranges::count(m_ids, id)) Refresh();
        });
    }

private:
    const Other* GetOtherOf(FrameId item) const {
        const uint32_t code = item ? FrameGetChildCode(item) : 0;
        return code >= FIRST_OTHER ? &m_others[code - FIRST_OTHER] : nullptr;
    }

    void VisitItems(const std::function<void(FrameId item, float indent, float below)>& visit) const {
        const float line = m_create.spacesOut ? FrameGetFontHeight(m_frame) : 0;
        float indent = 0;
        for (const FrameId item : CtlGetChildren(m_frame)) {
            const Other *other = GetOtherOf(item), *next = GetOtherOf(CtlGetNextSibling(item));
            const bool isHeading = other && other->isHeading, isBeforePart = next && !next->isHeading;
            const float below = !other      ? 0
                                : isHeading ? (other->isOpen ? line / 2 : 0)
                                            : (isBeforePart ? line / 2 : line);
            if (FrameIsShown(item)) visit(item, isHeading ? 0 : indent, below);
            if (isHeading) indent = m_create.indent;
        }
    }

    const Other* FindOther(uint32_t code, bool isHeading) const {
        const auto found = std::ranges::find_if(
            m_others, [&](const Other& other) { return other.code == code && other.isHeading == isHeading; });
        return found == m_others.end() ? nullptr : &*found;
    }
    uint32_t GetItemCode(const Other& other) const {
        return FIRST_OTHER + static_cast<uint32_t>(&other - m_others.data());
    }
    const Other& GetOther(const Other& wanted) {
        if (const Other* known = FindOther(wanted.code, wanted.isHeading)) return *known;
        return m_others[m_others.Add(wanted)];
    }

    void Refresh() {
        m_isStale = true;
        FrameRegisterMsg(m_frame, FRAME_MSG_RENDER);
    }

    static const GmCtlGroup* FindGroup(const TArray<GmCtlGroup>& groups, uint32_t code) {
        const auto found = std::ranges::find(groups, code, &GmCtlGroup::code);
        return found == groups.end() ? nullptr : &*found;
    }

    void Fill() {
        if (!std::exchange(m_isStale, false)) return;
        const TArray<GmCtlGroup> groupsBefore =
            std::exchange(m_groups, FrameNotify(m_frame, GM_CTL_GROUP_LIST_NOTIFY_FILL));
        for (Other& other : m_others)
            if (other.isHeading && !FindGroup(groupsBefore, other.code))
                if (const GmCtlGroup* group = FindGroup(m_groups, other.code)) other.isOpen = group->isOpen;
        const TArray<uint32_t> before = std::exchange(m_ids, {});
        for (const GmCtlGroup& group : m_groups) m_ids.Append(group.ids);
        List();
        KeepSelection(before);
    }

    void List() {
        TArray<uint32_t> codes;
        TArray<std::pair<uint32_t, const GmCtlGroup*>> headings;
        TArray<std::pair<uint32_t, const GmCtlGroupPart*>> parts;
        for (const GmCtlGroup& group : m_groups) {
            if (group.ids.IsEmpty() && group.parts.IsEmpty() && !group.isFixed) continue;
            if (!group.title.IsEmpty()) {
                const Other& heading = GetOther({group.code, true, group.isOpen});
                headings.Add({codes[codes.Add(GetItemCode(heading))], &group});
                if (!heading.isOpen) continue;
            }
            for (const GmCtlGroupPart& part : group.parts)
                parts.Add({codes[codes.Add(GetItemCode(GetOther({part.code, false, false})))], &part});
            for (const uint32_t id : group.ids)
                if (id < FIRST_OTHER) codes.Add(id);
        }
        GmListFollow(m_frame, codes, [&](uint32_t code) {
            if (code < FIRST_OTHER) return m_create.makeRow(code);
            for (const auto& [partCode, part] : parts)
                if (partCode == code) return GmListItem(part->recipe, part->styles);
            const GmCtlGroup* group =
                std::ranges::find(headings, code, [](auto& each) { return each.first; })->second;
            return GmListItem(UiCtlGroupHeaderProc(),
                              (group->isFixed ? UI_CTL_GROUP_HEADER_STYLE_FIXED : 0) |
                                  (group->hasInertName ? UI_CTL_GROUP_HEADER_STYLE_INERT_NAME : 0));
        });
        for (const auto& [code, group] : headings)
            if (const FrameId heading = Child(code)) {
                UiCtlGroupHeaderSetName(heading, group->title);
                UiCtlGroupHeaderSetOpen(heading, m_others[code - FIRST_OTHER].isOpen);
            }
        LightSelected();
    }

    static bool IsSelectable(FrameId row) { return FrameHasClass(row, GmCtlRowProc); }
    FrameId GetRow(std::optional<uint32_t> id) const {
        return id && *id < FIRST_OTHER ? Child(*id) : FrameId();
    }

    // Closing and opening a group makes the selected row's frame anew.
    void LightSelected() {
        const FrameId row = GetRow(m_selected);
        if (row == m_litRow) return;
        const FrameId before = std::exchange(m_litRow, row);
        if (FrameIsValid(before) && IsSelectable(before)) CtlItemDeselect(before);
        if (row && IsSelectable(row)) CtlItemSelect(row);
    }

    // Each notification may lead to another selection, and the last one holds.
    void Select(std::optional<uint32_t> id) {
        if (id == m_selected) return;
        const std::optional<uint32_t> before = std::exchange(m_selected, id);
        LightSelected();
        if (before) FrameNotify(m_frame, CTL_FRAMELIST_NOTIFY_DESELECTED, *before);
        if (id && m_selected == id) FrameNotify(m_frame, CTL_FRAMELIST_NOTIFY_SELECTED, *id);
    }

    void KeepSelection(const TArray<uint32_t>& before) {
        if (!m_selected && before.IsEmpty() && HasStyle(CTL_FRAMELIST_STYLE_SELECT_FIRST))
            return Select(FindRow(m_ids));
        if (!m_selected || std::ranges::count(m_ids, *m_selected)) return;
        const auto gone = std::ranges::find(before, *m_selected);
        std::optional<uint32_t> next;
        if (gone != before.end() && HasStyle(CTL_FRAMELIST_STYLE_SELECT_NEIGHBOUR)) {
            next = FindRow(std::ranges::subrange(gone, before.end()));
            if (!next) next = FindRow(std::ranges::subrange(before.begin(), gone) | std::views::reverse);
        }
        Select(next);
    }
    // The first of the ids whose row is shown and can be selected.
    template <class Ids>
    std::optional<uint32_t> FindRow(const Ids& ids) const {
        for (const uint32_t id : ids)
            if (const FrameId row = GetRow(id); row && IsSelectable(row)) return id;
        return {};
    }

    GmCtlGroupListCreate m_create;
    TArray<FrameMsgId> m_triggers;
    bool m_isStale = true;
    TArray<GmCtlGroup> m_groups;
    TArray<uint32_t> m_ids;  // of all groups
    TArray<Other> m_others;
    std::optional<uint32_t> m_selected;
    FrameId m_litRow;
};

}  // namespace

constinit const TFrameProc<GmCtlGroupListCreate> GmCtlGroupListProc =
    FrameProcOf<CGroupList>("GmCtlGroupList");
