// The page that arranges the HUD: a switch for each part, and an outline over it.
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlText.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgOptions.h"
#include "Vq/Ui/Options/Assets.h"
#include "Vq/Ui/Options/IOptions.h"
#include "Vq/Ui/Options/OptPage.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

class CPartList final : public COptPage {
public:
    void OnFrameCreate(const UiHudCustomize& hud) {
        std::vector<OptRow> rows;
        for (const UiHudElement& element : hud.elements) {
            const FrameId part = FrameGetChild(hud.view, element.childCode);
            if (!part || element.flags & UiHudElement::ALWAYS_SHOWN) continue;
            const EPrefWindow pref{element.windowPref};
            rows.push_back(OptSwitch({}, CodedView(FrameGetTitle(part)),
                                     {[=] { return PrefIsWindowVisible(pref); },
                                      [=](int32_t isShown) { PrefSetWindowVisible(pref, isShown); }}));
        }
        m_look.gap = 0;
        Build(std::move(rows));
        FrameRegisterMsg(m_frame, UI_MSG_WINDOW_PREF_CHANGED);
    }

    void OnMessage(FrameMsg& msg) override {
        COptPage::OnMessage(msg);
        msg.On(UI_MSG_WINDOW_PREF_CHANGED, [&] { RefreshSoon(); });
    }
};
constinit const TFrameProc<UiHudCustomize> DlgCustomizeListProc = FrameProcOf<CPartList>("DlgCustomizeList");

class CCustomizePage final : public CUiPanel {
    enum { DEFAULTS, UNDO, HOW_TO_SHOW, HOW_TO_MOVE, HEADING, PARTS };
    static constexpr float COLUMN_WIDTH = 210, BUTTON_WIDTH = 140;

public:
    // The outlines are made only when the player opens the page.
    void OnFrameShow(bool show) override {
        if (show && !Child(HEADING)) Build();
    }

    void OnFrameDestroy() override { FrameBroadcastMsg(UI_MSG_CUSTOMIZE_CLOSED); }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(DEFAULTS, CTL_BTN_NOTIFY_CLICKED, [&] {
            for (const Entry& entry : m_entries) PrefResetWindow(entry.pref);
        });
        notify.On(UNDO, CTL_BTN_NOTIFY_CLICKED, [&] {
            for (const Entry& entry : m_entries) PrefSetWindow(entry.pref, entry.original);
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_WINDOW_PREF_CHANGED, [&] { EnableButtons(); });
    }

    void Arrange(CFrameMargins& margins) override {
        const float line = FrameGetFontHeight(m_frame);
        margins.PlaceRow(Child(HEADING));
        margins.Shrink(line / 2, FRAME_MARGINS_TOP);

        CFrameMargins column = margins;
        column.Shrink(std::max(margins.GetRect().Width() - COLUMN_WIDTH + line / 2, 0.0f),
                      FRAME_MARGINS_LEFT);
        for (const uint32_t text : {HOW_TO_SHOW, HOW_TO_MOVE}) {
            column.PlaceRow(Child(text));
            column.Shrink(line, FRAME_MARGINS_TOP);
        }
        for (const uint32_t button : {DEFAULTS, UNDO}) {
            column.Place(Child(button), FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_Y,
                         {.width = FrameExactly(BUTTON_WIDTH)});
            column.Shrink(line, FRAME_MARGINS_TOP);
        }
        margins.Shrink(COLUMN_WIDTH, FRAME_MARGINS_RIGHT);
        margins.Place(Child(PARTS), FRAME_MARGINS_FILL);
    }

private:
    struct Entry {
        EPrefWindow pref;
        PrefWindow original;
    };

    void Build() {
        UiHudCustomize hud;
        FrameBroadcastMsg(UI_MSG_CUSTOMIZE_QUERY, {}, hud);
        uint32_t outlineCode = hud.freeChildCode;
        for (const UiHudElement& element : hud.elements) {
            if (element.flags & UiHudElement::GAMEPAD_ONLY) continue;
            const EPrefWindow pref{element.windowPref};
            m_entries.Add({pref, PrefGetWindow(pref)});
            FrameCreate(hud.view, FRAME_STYLE_HIDDEN, outlineCode++,
                        UiCtlPlaceProc({element.childCode, pref}));
        }

        AddText(HEADING, TEXT_OPT_LAYOUT_HEADING, {.textStyle = TEXT_STYLE_HEADER2});
        AddText(HOW_TO_SHOW, TEXT_OPT_HOW_TO_SHOW);
        AddText(HOW_TO_MOVE, TEXT_OPT_HOW_TO_MOVE);
        AddButton(DEFAULTS, TEXT_OPT_DEFAULTS);
        AddButton(UNDO, TEXT_OPT_UNDO);
        FrameAddClass(
            Create(PARTS, UiCtlViewProc({0, DlgCustomizeListProc(hud)}), CTL_VIEW_STYLE_SCROLL_ON_RIGHT),
            UiCtlPanelProc());
        EnableButtons();
        FrameRegisterMsg(m_frame, UI_MSG_WINDOW_PREF_CHANGED);
    }

    void EnableButtons() const {
        FrameEnable(Child(DEFAULTS), !std::ranges::all_of(m_entries, PrefIsWindowDefault, &Entry::pref));
        FrameEnable(Child(UNDO), std::ranges::any_of(m_entries, [](const Entry& entry) {
                        return !PrefWindowEqual(PrefGetWindow(entry.pref), entry.original);
                    }));
    }

    TArray<Entry> m_entries;
};

}  // namespace

constinit const TFrameProc<> DlgCustomizeProc = FrameProcOf<CCustomizePage>("DlgCustomize");
