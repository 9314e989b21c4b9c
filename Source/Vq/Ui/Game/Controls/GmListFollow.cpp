#include "Vq/Ui/Game/Controls/GmListFollow.h"

#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"

namespace {

FrameId GetFirstItem(FrameId list) { return CtlFrameListGetRelativeItem(list, CTL_FRAMELIST_FIRST); }

bool HasJustThese(FrameId list, std::span<const uint32_t> ids) {
    FrameId item = GetFirstItem(list);
    for (const uint32_t id : ids) {
        if (!item || FrameGetChildCode(item) != id) return false;
        item = CtlGetNextSibling(item);
    }
    return !item;
}

// The ids that the list shall have, and which of them are placed already.
class CWanted {
public:
    explicit CWanted(std::span<const uint32_t> ids) : m_ids(ids) {
        std::ranges::sort(m_ids);
        m_isTaken.SetCount(m_ids.Count());
    }
    bool Has(uint32_t id) const { return std::ranges::binary_search(m_ids, id); }
    // True only the first time for each id.
    bool Take(uint32_t id) {
        const auto index = static_cast<size_t>(std::ranges::lower_bound(m_ids, id) - m_ids.begin());
        return !std::exchange(m_isTaken[index], true);
    }

private:
    TArray<uint32_t> m_ids;  // sorted
    TArray<uint8_t> m_isTaken;
};

}  // namespace

void GmListFollow(FrameId list, std::span<const uint32_t> ids, const CGmListMaker& make) {
    if (HasJustThese(list, ids)) {
        for (FrameId item = GetFirstItem(list), next; item; item = next) {
            next = CtlGetNextSibling(item);
            FrameSendMsg(item, GM_CTL_ROW_MSG_REFRESH);
        }
        return;
    }
    CWanted wanted(ids);
    for (FrameId item = GetFirstItem(list), next; item; item = next) {
        next = CtlGetNextSibling(item);
        if (!wanted.Has(FrameGetChildCode(item))) FrameDestroy(item);
    }
    FrameId next = GetFirstItem(list);
    for (const uint32_t id : ids) {
        if (!wanted.Take(id)) continue;
        // An item that has moved down is skipped until its turn comes; otherwise all others would be moved
        // before it.
        if (const FrameId after = next ? CtlGetNextSibling(next) : FrameId();
            after && FrameGetChildCode(next) != id && FrameGetChildCode(after) == id)
            next = after;
        const bool isNext = next && FrameGetChildCode(next) == id;
        FrameId item = isNext ? next : CtlFrameListGetItemFrameId(list, id);
        const bool isNew = !item;
        if (isNew) {
            const GmListItem made = make(id);
            item = CtlFrameListAddItem(list, made.styles, id, made.recipe);
        }
        if (item == next) {
            next = CtlGetNextSibling(item);
        } else if (next || !isNew) {
            FrameSetOrder(item, FRAME_ORDER_BEFORE, next);
            FrameInvalidateLayout(FrameGetParent(item));
        }
        // The last step, since the item may answer by destroying itself.
        if (!isNew) FrameSendMsg(item, GM_CTL_ROW_MSG_REFRESH);
    }
}
