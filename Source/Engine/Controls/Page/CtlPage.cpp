#include "Engine/Controls/Page/CtlPage.h"

#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Frame/Layout/FrameRect.h"

namespace {

// The tab of the page that is shown lies over that page's edge, and the others under it.
constexpr int32_t LAYER_TAB = -1, LAYER_CURRENT_TAB = 1;
// A length of 0 would be measured.
constexpr float LEAST_LENGTH = 0.01f;

// The widest tabs give way first, down to an equal share of the room.
float FindWidthCap(std::span<const float> widths, float gap, float room) {
    const float share = room / static_cast<float>(widths.size());
    for (float cap = INFINITY;;) {
        float sum = 0, widestBelow = 0;
        for (const float width : widths) {
            sum += std::min(width, cap) + gap;
            if (width < cap) widestBelow = std::max(widestBelow, width);
        }
        if (sum <= room) return cap;
        if (share > widestBelow || widestBelow == 0) return share;
        cap = widestBelow;
    }
}

class CCtlPage final : public CFrameClass {
public:
    static FrameRecipe Base() { return CtlDefProc(); }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_PAGE_MSG_ADD_PAGE, [&](const CtlPageNewPage& page, FrameId& frame) { frame = Add(page); });
        msg.On(CTL_PAGE_MSG_DISABLE_TAB, [&](uint32_t code) { EnableTab(code, false); });
        msg.On(CTL_PAGE_MSG_ENABLE_TAB, [&](uint32_t code) { EnableTab(code, true); });
        msg.On(CTL_PAGE_MSG_GET_CURRENT, [&](std::optional<uint32_t>& code) { code = m_current; });
        msg.On(CTL_PAGE_MSG_GET_PAGE, [&](uint32_t code, FrameId& page) { page = GetPage(code); });
        msg.On(CTL_PAGE_MSG_GET_PAGE_CODE, [](uint32_t btnCode, uint32_t& code) {
            ASSERT(CtlPageIsBtnCode(btnCode));
            code = ~btnCode;
        });
        msg.On(CTL_PAGE_MSG_IS_TAB_ENABLED, [&](uint32_t code, bool& isEnabled) {
            isEnabled = GetTab(code) && FrameIsEnabled(GetTab(code));
        });
        msg.On(CTL_PAGE_MSG_SHOW_PAGE, [&](uint32_t code) { Show(code); });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        if (!CtlPageIsBtnCode(notify.childCode)) return FrameNotify(m_frame, CTL_PAGE_NOTIFY_PAGE, notify);
        notify.On(CTL_BTN_NOTIFY_CLICKED, [&] {
            if (Show(~notify.childCode)) FrameNotify(m_frame, CTL_PAGE_NOTIFY_SHOWN, ~notify.childCode);
        });
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        if (!IsStripHidden()) {
            const uint32_t rows = PlaceTabs(layout.size, GetMetrics());
            if (std::exchange(m_rowCount, rows) != rows) FrameInvalidateSize(m_frame);
        }
        const float height = layout.size.y - GetStripHeight();
        for (const FrameId child : CtlGetChildren(m_frame))
            if (!IsTab(child))
                FrameSetPosSize(child, {0, 0}, {layout.size.x, std::max(height, LEAST_LENGTH)});
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = {};
        for (const FrameId child : CtlGetChildren(m_frame)) {
            if (IsTab(child)) continue;
            const Coord2f size = FrameMeasure(child, available);
            const bool isCurrent = FrameGetChildCode(child) == m_current;
            if (isCurrent || !HasStyle(CTL_PAGE_STYLE_WIDTH_OF_PAGE)) desired.x = std::max(desired.x, size.x);
            if (isCurrent || !HasStyle(CTL_PAGE_STYLE_HEIGHT_OF_PAGE))
                desired.y = std::max(desired.y, size.y);
        }
        if (!IsStripHidden()) desired.y += static_cast<float>(m_rowCount) * GetMetrics().tabHeight;
    }

private:
    // Where the skins lie among the classes of a page and its tab.
    struct Skinned {
        uint32_t code, pageClass, tabClass;
    };

    static bool IsTab(FrameId child) { return CtlPageIsBtnCode(FrameGetChildCode(child)); }
    FrameId GetPage(uint32_t code) const { return CtlPageIsBtnCode(code) ? FrameId() : Child(code); }
    FrameId GetTab(uint32_t code) const {
        return CtlPageIsBtnCode(code) ? FrameId() : Child(CtlPageGetBtnCode(code));
    }
    bool IsStripHidden() const {
        return HasStyle(CTL_PAGE_STYLE_HIDE_SINGLE_TAB) &&
               std::ranges::count_if(CtlGetChildren(m_frame), IsTab) < 2;
    }
    CtlPageMetrics GetMetrics() const { return CtlPageGetMetrics(m_frame, IsStripHidden()); }
    float GetStripHeight() const {
        const CtlPageMetrics metrics = GetMetrics();
        return IsStripHidden() ? 0
                               : static_cast<float>(m_rowCount) * metrics.tabHeight + metrics.spaceBelowTabs;
    }

    void EnableTab(uint32_t code, bool enable) const {
        if (const FrameId tab = GetTab(code)) FrameEnable(tab, enable);
    }

    FrameId Add(const CtlPageNewPage& item) {
        ASSERT(!CtlPageIsBtnCode(item.code));
        const FrameRecipe button = CtlBtnProc(item.caption);
        const FrameId page = Create(item.code, item.recipe, item.styles | FRAME_STYLE_PARENT_SIZE);
        FrameShow(page, false);
        const FrameId tab = Create(CtlPageGetBtnCode(item.code), button,
                                   CTL_BTN_STYLE_CLICK_ON_PRESS | FRAME_STYLE_PARENT_LAYOUT);
        FrameSetLayer(tab, LAYER_TAB);

        const CtlPageMetrics metrics = GetMetrics();
        const Skinned skinned = {item.code, FrameAddClass(page, metrics.pageSkin),
                                 FrameAddClass(tab, metrics.tabSkin)};
        if (IsStripHidden()) {
            FrameShow(tab, false);
            m_single = skinned;
        } else if (const std::optional<Skinned> first = std::exchange(m_single, {})) {
            GiveTab(*first, metrics);
        }
        if (!m_current) Show(item.code);
        FrameInvalidateLayout(m_frame);
        CtlInvalidate(m_frame);
        return page;
    }

    // The page that was alone gets the look of one among others.
    void GiveTab(const Skinned& skinned, const CtlPageMetrics& metrics) const {
        const FrameId page = GetPage(skinned.code), tab = GetTab(skinned.code);
        if (!page || !tab) return;
        FrameSetClass(page, skinned.pageClass, metrics.pageSkin);
        FrameSetClass(tab, skinned.tabClass, metrics.tabSkin);
        FrameShow(tab, true);
        CtlInvalidate(page);
    }

    // Whether that is another page.
    bool Show(uint32_t code) {
        if (code == m_current || !GetPage(code)) return false;
        if (const std::optional<uint32_t> before = std::exchange(m_current, code)) UpdatePage(*before);
        UpdatePage(code);
        FrameClearContent(m_frame);
        FrameInvalidateLayout(m_frame);
        if (HasStyle(CTL_PAGE_STYLE_HEIGHT_OF_PAGE | CTL_PAGE_STYLE_WIDTH_OF_PAGE))
            FrameInvalidateSize(m_frame);
        FrameActivate(m_frame);
        return true;
    }

    void UpdatePage(uint32_t code) const {
        if (const FrameId page = GetPage(code)) FrameShow(page, code == m_current);
        if (const FrameId tab = GetTab(code)) {
            CtlBtnSetChecked(tab, code == m_current);
            FrameSetLayer(tab, code == m_current ? LAYER_CURRENT_TAB : LAYER_TAB);
        }
    }

    // Returns how many rows they take.
    uint32_t PlaceTabs(Coord2f size, const CtlPageMetrics& metrics) const {
        TArray<FrameId> tabs = CtlGetChildren(m_frame);
        tabs.RemoveIf([](FrameId child) { return !IsTab(child) || !FrameIsShown(child); });
        TArray<float> widths;
        for (const FrameId tab : tabs) widths.Add(FrameMeasureUnbounded(tab).x);
        const bool wraps = HasStyle(CTL_PAGE_STYLE_MULTI_ROW);
        const float room = std::max(size.x - metrics.leftMargin, 0.0f);
        const float cap = wraps || tabs.IsEmpty() ? INFINITY : FindWidthCap(widths, metrics.tabGap, room);

        uint32_t rows = 1;
        float x = metrics.leftMargin;
        for (size_t i = 0; i < tabs.Count(); ++i) {
            const float width = std::max({std::min(widths[i], cap), metrics.minTabWidth, LEAST_LENGTH});
            if (wraps && i && x + metrics.tabGap + width > size.x) {
                ++rows;
                x = metrics.leftMargin;
            }
            FrameSetPosSize(tabs[i], {x, size.y - static_cast<float>(rows) * metrics.tabHeight},
                            {width, metrics.tabHeight});
            x += width + metrics.tabGap;
        }
        return rows;
    }

    std::optional<uint32_t> m_current;
    std::optional<Skinned> m_single;  // while its tab is hidden
    uint32_t m_rowCount = 1;
};

}  // namespace

constinit const TFrameProc<> CtlPageProc = FrameProcOf<CCtlPage>("CtlPage");
