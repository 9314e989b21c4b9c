#include "Vq/Ui/Game/Chat/GmChatControls.h"

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Chat/ChatLog.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Chat/Assets.h"
#include "Vq/Ui/Game/HudBase/GmHudBase.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

class CTabButton final : public CFrameClass {
public:
    void OnFrameGetInsets(FrameInsets& insets) override {
        insets = {};
        Stop();
    }
    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        Stop();
        if (draw.element == FRAME_ELEMENT_BACKGROUND)
            model = FrameAddArtFrameThirds(m_frame, draw.rect, PICTURE_CHAT_TAB, draw.layer);
    }
};
constinit const TFrameProc<> TabButtonProc = FrameProcOf<CTabButton>("GmChatPageTab");

class CTabs final : public CFrameClass {
public:
    static FrameRecipe Base() { return UiCtlTabPageProc(); }

    void OnFrameCreate() { FrameIgnoreMouse(m_frame); }
    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_PAGE_MSG_GET_METRICS, [&](bool, CtlPageMetrics& metrics) {
            PassOn();
            metrics.pageSkin = {};
            metrics.tabSkin = TabButtonProc();
            metrics.leftMargin = metrics.spaceBelowTabs = 0;
        });
        msg.On(CTL_PAGE_MSG_ADD_PAGE, [&](const CtlPageNewPage&, FrameId& added) {
            PassOn();
            FrameIgnoreMouse(added);
        });
    }
};

class CFilters final : public CFrameClass {
    struct Filter {
        ECommType type;
        TextId caption;
    };
    static constexpr Filter FILTERS[] = {
        {COMM_TYPE_LOCAL, TEXT_CHAT_FILTER_LOCAL},       {COMM_TYPE_GUILD, TEXT_CHAT_FILTER_GUILD},
        {COMM_TYPE_PARTY, TEXT_CHAT_FILTER_PARTY},       {COMM_TYPE_TRADE, TEXT_CHAT_FILTER_TRADE},
        {COMM_TYPE_ALLIANCE, TEXT_CHAT_FILTER_ALLIANCE}, {COMM_TYPE_EMOTE, TEXT_CHAT_FILTER_EMOTES},
    };
    static constexpr uint32_t COUNT = std::size(FILTERS);
    static constexpr float ROW_HEIGHT = 20;

public:
    void OnFrameCreate() {
        for (uint32_t code = 0; const Filter& filter : FILTERS) {
            const bool isCrowd = filter.type == COMM_TYPE_PARTY && MissionCliIsObserver();
            const TextId caption = isCrowd ? TEXT_CHAT_FILTER_OBSERVERS : filter.caption;
            Create(code++, UiCtlBtnProc(TextEncodeId(caption)), CTL_BTN_STYLE_CHECK | FRAME_STYLE_MEASURED);
        }
        Refresh();
        FrameRegisterMsg(m_frame, UI_MSG_PREF_CHANGED);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = {available.x, ROW_HEIGHT * static_cast<float>(COUNT / GetColumns(available.x))};
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const uint32_t columns = GetColumns(layout.size.x);
        const float width = layout.size.x / static_cast<float>(columns);
        for (uint32_t code = 0; code < COUNT; ++code)
            FrameSetPosSize(Child(code),
                            {width * static_cast<float>(code % columns),
                             layout.size.y - ROW_HEIGHT * static_cast<float>(code / columns + 1)},
                            {width, ROW_HEIGHT});
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CTL_BTN_NOTIFY_CLICKED, [&] {
            PrefSetFlag(ChatLogGetChannelPrefId(FILTERS[notify.childCode].type),
                        !CtlBtnIsChecked(notify.frame));
        });
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_PREF_CHANGED, [&] { Refresh(); });
    }

private:
    // In a narrow window the check boxes take two rows.
    uint32_t GetColumns(float width) const {
        for (uint32_t code = 0; code < COUNT; ++code)
            if (FrameMeasureUnbounded(Child(code)).x > width / COUNT) return COUNT / 2;
        return COUNT;
    }

    void Refresh() {
        for (uint32_t code = 0; code < COUNT; ++code)
            CtlBtnSetChecked(Child(code), !ChatLogGetChannelPref(FILTERS[code].type));
    }
};

class CEditLine final : public CFrameClass {
    static constexpr uint32_t WARNING = 0x100'0000;  // a child code that the box doesn't use
    static constexpr float WARNING_WIDTH_MAX = 400;

public:
    void OnFrameKeyDown(const FrameMsgKey& key) override {
        // A hint may have come in front of what keeps the line from being sent.
        if (const FrameId warning = Child(WARNING)) FrameActivate(warning);
        FrameNotify(m_frame, CHAT_EDIT_NOTIFY_KEY, key);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const FrameId warning = Child(WARNING);
        if (!warning) return;
        const GmCorner corner = GmCornerOf(m_frame);
        const Coord2f size = FrameMeasure(warning, {WARNING_WIDTH_MAX, 0});
        const RectF& box = layout.frameRect;
        FrameSetPosSize(warning,
                        {corner.isRight ? box.x0 - size.x : box.x1, corner.isLow ? box.y1 : box.y0 - size.y},
                        size);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CHAT_EDIT_MSG_SET_COLOR, [&](uint32_t color) {
            if (std::exchange(m_color, color) != color) FrameClearContent(m_frame);
        });
        msg.On(CHAT_EDIT_MSG_SET_WARNING, [&](TextId text) {
            FrameDestroy(Child(WARNING));
            if (text == TEXT_ID_NONE) return;
            const FrameId warning = Create(WARNING, CtlTextMlProc(TextEncodeId(text)),
                                           FRAME_STYLE_POPUP | FRAME_STYLE_PARENT_LAYOUT);
            FrameAddClass(FrameIgnoreMouse(warning), UiCtlPanelProc());
        });
        msg.On(CTL_EDIT_MSG_DRAW_TEXT, [&](const FrameTextRequest& request) {
            // An empty box shows its hint, in the skin's grey.
            if (!m_color || !CtlEditGetTextLength(m_frame)) return;
            CtlAddText(m_frame, request, m_color);
            Stop();
        });
    }

private:
    uint32_t m_color = 0;
};

}  // namespace

constinit const TFrameProc<> GmChatTabsProc = FrameProcOf<CTabs>("GmChatTabs");
constinit const TFrameProc<> GmChatFiltersProc = FrameProcOf<CFilters>("GmChatFilters");
constinit const TFrameProc<> GmChatEditClassProc = FrameProcOf<CEditLine>("GmChatEditClass");
