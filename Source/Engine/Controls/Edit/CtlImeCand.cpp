#include "Base/Os/Window/Ime.h"
#include "Base/Rtl/Format.h"
#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Controls/Basic/CtlTextSelectable.h"
#include "Engine/Controls/Edit/CtlIme.h"
#include "Engine/Controls/Scroll/CtlScroll.h"
#include "Engine/Frame/Layout/FrameRect.h"

namespace {

constexpr uint32_t COLOR_BACKGROUND = 0x80000000;

template <char16_t ARROW>
class TPageBtn final : public CFrameClass {
public:
    static FrameRecipe Base() { return CtlBtnProc(); }
    void OnFrameCreate() { CtlBtnSetText(m_frame, std::u16string(1, ARROW)); }
};

class CItem final : public CFrameClass {
public:
    static FrameRecipe Base() { return CtlTextSelectableProc(); }
    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_TEXTSEL_MSG_DRAW_NUMBER, [&](FrameTextRequest request) {
            Stop();
            request.layoutFlags |= FRAME_TEXT_CENTER;
            SendToBase(CTL_TEXTSEL_MSG_DRAW_NUMBER, request);
        });
    }
};

int32_t ToPosition(int64_t index) {
    return static_cast<int32_t>(std::clamp<int64_t>(index, 0, INT32_MAX - 1));
}

class CCtlImeCand final : public CFrameClass {
public:
    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_POST_CREATE, [&] { CreateChildren(); });
        msg.On(CTL_IMECAND_MSG_SHOW, [&](const ImeCandidates& list) { Show(list); });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CTL_IMECAND_NEXT, CTL_BTN_NOTIFY_CLICKED, [] { InputSendKey(KEY_PAGE_DOWN); });
        notify.On(CTL_IMECAND_PREV, CTL_BTN_NOTIFY_CLICKED, [] { InputSendKey(KEY_PAGE_UP); });
        if (const uint32_t slot = notify.childCode - CTL_IMECAND_FIRST_SLOT; slot < IME_PAGE_SIZE_MAX)
            notify.On(CTL_TEXTSEL_NOTIFY_ACTIVATED, [&] {
                ImeSelectCandidate(m_pageStart + slot);
                ImeCloseCandidateList();
            });
        if (notify.childCode == CTL_IMECAND_SCROLL) OnScroll(notify);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const float height = layout.size.y;
        float right = layout.size.x;
        for (const auto& [side, gap] : GetShownSides()) {
            const float width = FrameMeasure(side, {right, height}).x;
            FrameSetPosSize(side, {right - width, 0}, {width, height});
            right = std::max(right - width - gap, 0.0f);
        }
        float left = 0, top = height;
        for (uint32_t slot = 0; slot < m_slotCount; ++slot) {
            const Coord2f size = FrameMeasure(GetSlot(slot), {right - left, top});
            if (m_isVertical) {
                FrameSetPosSize(GetSlot(slot), {0, top - size.y}, {right, size.y});
                top = std::max(top - size.y, 0.0f);
            } else {
                FrameSetPosSize(GetSlot(slot), {left, 0}, {size.x, height});
                left = std::min(left + size.x, right);
            }
        }
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = {m_isVertical ? CtlImeCandGetMetrics(m_frame).minWidthVertical : 0, 0};
        for (uint32_t slot = 0; slot < m_slotCount; ++slot) {
            const Coord2f size = FrameMeasure(GetSlot(slot), {available.x, 0});
            desired = m_isVertical ? Coord2f{std::max(desired.x, size.x), desired.y + size.y}
                                   : Coord2f{desired.x + size.x, std::max(desired.y, size.y)};
        }
        for (const auto& [side, gap] : GetShownSides()) {
            desired.x += gap;
            desired.x += FrameMeasure(side, {std::max(available.x - desired.x, 1.0f), available.y}).x;
        }
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            FrameAddColor(m_frame, update.frameRect, COLOR_BACKGROUND, FRAME_CONTENT_BACKGROUND);
    }

private:
    struct Side {
        FrameId frame;
        float gap;
    };

    FrameId GetSlot(uint32_t slot) const { return Child(CTL_IMECAND_FIRST_SLOT + slot); }

    // From the right.
    TArray<Side> GetShownSides() const {
        const CtlImeCandMetrics metrics = CtlImeCandGetMetrics(m_frame);
        TArray<Side> sides = {{Child(CTL_IMECAND_PAGE_TEXT), metrics.pageTextGap},
                              {Child(CTL_IMECAND_NEXT), 0},
                              {Child(CTL_IMECAND_PREV), metrics.buttonGap},
                              {Child(CTL_IMECAND_SCROLL), metrics.scrollGap}};
        sides.RemoveIf([](const Side& side) { return !FrameIsShown(side.frame); });
        return sides;
    }

    void CreateChildren() {
        const CtlImeCandMetrics metrics = CtlImeCandGetMetrics(m_frame);
        Create(CTL_IMECAND_NEXT, metrics.next, CTL_BTN_STYLE_PUSH_LIKE);
        Create(CTL_IMECAND_PREV, metrics.prev, CTL_BTN_STYLE_PUSH_LIKE);
        for (uint32_t slot = 0; slot < IME_PAGE_SIZE_MAX; ++slot)
            Create(CTL_IMECAND_FIRST_SLOT + slot, metrics.item,
                   CTL_TEXTSEL_STYLE_SINGLE_LINE | FRAME_STYLE_MEASURED);
        Create(CTL_IMECAND_SCROLL, metrics.scroll);
        Create(CTL_IMECAND_PAGE_TEXT, metrics.pageText, CTLTEXT_STYLE_SINGLE_LINE | CTLTEXT_STYLE_BOTTOM);
    }

    void Show(const ImeCandidates& list) {
        const auto filled = static_cast<uint32_t>(std::min<size_t>(list.strings.Count(), IME_PAGE_SIZE_MAX));
        m_slotCount = std::clamp(list.pageSize ? list.pageSize : filled, 1u, IME_PAGE_SIZE_MAX);
        m_pageStart = list.pageStart;
        m_isVertical = list.vertical;
        ShowSlots(list, filled);
        ShowSides(list, filled);
        FrameInvalidateSize(m_frame);
        FrameInvalidateLayout(m_frame);
    }

    void ShowSlots(const ImeCandidates& list, uint32_t filled) const {
        const CtlImeCandMetrics metrics = CtlImeCandGetMetrics(m_frame);
        for (uint32_t slot = 0; slot < IME_PAGE_SIZE_MAX; ++slot) {
            const FrameId item = GetSlot(slot);
            const uint32_t label = list.firstLabel + slot;
            FrameShow(item, slot < m_slotCount);
            FrameEnable(item, slot < filled);
            CtlTextSelectableSetSelectable(item, list.selection >= 0);
            // The tenth is chosen with the key 0.
            CtlTextSelectableSetNumber(
                item, label == 10 ? 0 : ToPosition(label),
                m_isVertical ? metrics.numberWidthVertical : metrics.numberWidthHorizontal);
            CtlTextSelectableSetText(item, slot < filled ? list.strings[slot] : std::u16string_view());
            const bool isSelected = slot < filled && list.selection == int64_t{m_pageStart} + slot;
            if (isSelected != CtlTextSelectableIsSelected(item))
                isSelected ? CtlItemSelect(item) : CtlItemDeselect(item);
        }
    }

    void ShowSides(const ImeCandidates& list, uint32_t filled) const {
        const bool hasSelection = list.selection >= 0;
        const FrameId next = Child(CTL_IMECAND_NEXT), prev = Child(CTL_IMECAND_PREV);
        FrameShow(next, hasSelection && !m_isVertical);
        FrameShow(prev, hasSelection && !m_isVertical);
        FrameEnable(next, uint64_t{m_pageStart} + filled < list.count);
        FrameEnable(prev, m_pageStart != 0);

        const FrameId bar = Child(CTL_IMECAND_SCROLL);
        FrameShow(bar, hasSelection && m_isVertical);
        CtlScrollSetRange(bar, {0, ToPosition(int64_t{list.count} - 1)});
        CtlScrollSetPage(bar, m_slotCount);
        CtlScrollSetPos(bar, ToPosition(m_pageStart));

        const FrameId text = Child(CTL_IMECAND_PAGE_TEXT);
        const uint32_t pageCount = list.count / m_slotCount + (list.count % m_slotCount != 0);
        FrameShow(text, !m_isVertical);
        CtlTextSetText(text, hasSelection
                                 ? StrPrintf(u"%u/%u", static_cast<uint32_t>(list.selection) + 1, list.count)
                                 : StrPrintf(u"%u/%u", m_pageStart / m_slotCount + 1, pageCount));
    }

    void OnScroll(const FrameNotifyMsg& notify) const {
        const auto scrollTo = [&](int64_t first) {
            CtlScrollSetPos(notify.frame, ToPosition(first));
            ImeSetCandidatePage(static_cast<uint32_t>(CtlScrollGetPos(notify.frame)));
        };
        const int64_t first = m_pageStart, page = m_slotCount - 1;
        notify.On(CTL_SCROLL_NOTIFY_LINE_FORWARD, [&] { scrollTo(first + 1); });
        notify.On(CTL_SCROLL_NOTIFY_LINE_BACK, [&] { scrollTo(first - 1); });
        notify.On(CTL_SCROLL_NOTIFY_PAGE_FORWARD, [&] { scrollTo(first + page); });
        notify.On(CTL_SCROLL_NOTIFY_PAGE_BACK, [&] { scrollTo(first - page); });
        notify.On(CTL_SCROLL_NOTIFY_POSITION, [&](int32_t position) { scrollTo(position); });
    }

    uint32_t m_pageStart = 0;
    uint32_t m_slotCount = 0;  // that are shown
    bool m_isVertical = false;
};

}  // namespace

constinit const TFrameProc<> CtlImeCandProc = FrameProcOf<CCtlImeCand>("CtlImeCand");
constinit const TFrameProc<> CtlImeCandNextBtnProc = FrameProcOf<TPageBtn<u'>'>>("CtlImeCandNextBtn");
constinit const TFrameProc<> CtlImeCandPrevBtnProc = FrameProcOf<TPageBtn<u'<'>>("CtlImeCandPrevBtn");
constinit const TFrameProc<> CtlImeCandItemProc = FrameProcOf<CItem>("CtlImeCandItem");

CtlImeCandMetrics CtlImeCandGetMetrics(FrameId window) {
    CtlImeCandMetrics metrics = {CtlImeCandNextBtnProc(), CtlImeCandPrevBtnProc(), CtlImeCandItemProc(),
                                 CtlScrollProc(), CtlTextProc()};
    FrameSendMsg(window, CTL_IMECAND_MSG_GET_METRICS, {}, metrics);
    return metrics;
}
