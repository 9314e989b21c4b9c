#include "Vq/Ui/Game/Actions/GmCharAction.h"

#include "Base/Rtl/Math.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Actions/Assets.h"
#include "Vq/Ui/Widgets/Assets.h"

namespace {

constexpr TextId TEXTS[CHAR_ACTIONS] = {TEXT_CHAR_WHISPER.id,       TEXT_CHAR_BEFRIEND.id,
                                        TEXT_CHAR_UNFRIEND.id,      TEXT_CHAR_IGNORE.id,
                                        TEXT_CHAR_STOP_IGNORING.id, TEXT_RENAME_ACCEPT.id};

constexpr TFrameMsg<bool> ACTION_MSG_HIGHLIGHT;
constexpr TFrameNotify<> ENTRY_NOTIFY_CHOSEN;

class CActionEntry final : public CUiPanel {
    enum { TEXT };

public:
    void OnFrameCreate(const CodedString& text) {
        AddText(TEXT, text, {.fontFlags = GR_FONT_FLAG_SHADOW, .styles = CTLTEXT_STYLE_VCENTER});
        Highlight(false);
    }
    void OnFrameGetInsets(FrameInsets& insets) override { insets = {1, 0, 1, 2}; }
    void Arrange(CFrameMargins& margins) override { margins.Place(Child(TEXT), FRAME_MARGINS_FILL); }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_DECORATION))
            UiArtDrawHighlight(m_frame, update.frameRect, FRAME_CONTENT_DECORATION, false, m_isHighlighted);
    }

    void OnFrameMouseFocus(bool isOver) override { Highlight(isOver); }
    void OnFrameMouseUp(const FrameMsgMouse& mouse) override {
        if (mouse.isOver && !(mouse.flags & FRAME_MOUSE_CANCELLED)) FrameNotify(m_frame, ENTRY_NOTIFY_CHOSEN);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(ACTION_MSG_HIGHLIGHT, [&](bool isOn) { Highlight(isOn); });
    }

private:
    void Highlight(bool isOn) {
        m_isHighlighted = isOn;
        CtlTextSetColor(Child(TEXT), isOn ? UI_COLOR_GOLD : UI_COLOR_TEXT);
        FrameClearContentLayers(m_frame, FrameContentMask(FRAME_CONTENT_DECORATION));
    }

    bool m_isHighlighted = false;
};
constinit const TFrameProc<CodedString> GmCharActionEntryProc =
    FrameProcOf<CActionEntry>("GmCharActionEntry");

// The button is checked while its menu is open. The entries' codes are their actions.
class CCharAction final : public CFrameClass {
    enum { MENU };

public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= CTL_BTN_STYLE_CHECK | CTL_BTN_STYLE_CLICK_ON_PRESS | UI_CTL_BTN_STYLE_FACE;
        return UiCtlBtnProc();
    }

    void OnFrameCreate(const GmCharActionMenu& menu) { m_menu = menu; }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        if (!Child(MENU)) return;
        const Coord2f size = FrameMeasureUnbounded(Child(MENU));
        FrameSetPosSize(Child(MENU), {layout.frameRect.x0, layout.frameRect.y0 - size.y}, size);
    }

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        m_pressPoint = mouse.point;
        m_hasDragged = false;
    }
    void OnFrameMouseMove(const FrameMsgMouse& mouse) override {
        constexpr float dragDistance = 4;
        if (!mouse.buttons || !Child(MENU)) return;
        m_hasDragged |= MathLengthSq(mouse.point - m_pressPoint) >= dragDistance * dragDistance;
        if (!m_hasDragged) return;
        const FrameId hovered = FindEntry(mouse.point);
        for (const FrameId entry : CtlGetChildren(Child(MENU)))
            FrameSendMsg(entry, ACTION_MSG_HIGHLIGHT, entry == hovered);
    }
    void OnFrameMouseUp(const FrameMsgMouse& mouse) override {
        if (!m_hasDragged || !Child(MENU) || mouse.flags & FRAME_MOUSE_CANCELLED) return;
        if (const FrameId entry = FindEntry(mouse.point)) Choose(FrameGetChildCode(entry));
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CHAR_ACTION_MSG_SET_MENU, [&](const GmCharActionMenu& menu) { m_menu = menu; });
    }
    void OnFrameNotifySelf(FrameNotifyMsg& notify) override {
        notify.On(CTL_BTN_NOTIFY_CHECKED, [&] { Open(); });
        notify.On(CTL_BTN_NOTIFY_UNCHECKED, [&] { FrameDestroy(Child(MENU)); });
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(MENU, FRAME_NOTIFY_DESTROYED, [&] { CtlBtnSetChecked(m_frame, false); });
        notify.On(MENU, CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& item) {
            item.On(ENTRY_NOTIFY_CHOSEN, [&] { Choose(item.childCode); });
        });
    }

private:
    void Open() {
        if (!(m_menu.actions & ((1u << CHAR_ACTIONS) - 1))) return CtlBtnSetChecked(m_frame, false);
        const FrameId menu = Create(MENU, CtlFrameListProc(),
                                    CTL_FRAMELIST_STYLE_OWN_WIDTH | FRAME_STYLE_POPUP |
                                        FRAME_STYLE_EPHEMERAL | FRAME_STYLE_PARENT_LAYOUT);
        FrameAddClass(menu, UiCtlTipProc());
        for (uint32_t action = 0; action < CHAR_ACTIONS; ++action)
            if (m_menu.actions >> action & 1)
                CtlFrameListAddItem(menu, 0, action,
                                    GmCharActionEntryProc(TextEncodeId(TEXTS[action], m_menu.name)));
    }

    FrameId FindEntry(Coord2f point) const {
        const Coord2f at = FrameConvertPoint(m_frame, point, {});
        for (const FrameId entry : CtlGetChildren(Child(MENU)))
            if (MathRectContains(FrameGetScreenRect(entry), at)) return entry;
        return {};
    }

    void Choose(uint32_t action) const {
        FrameDestroy(Child(MENU));
        FrameNotify(m_frame, CHAR_ACTION_NOTIFY_CHOSEN, ECharAction{action});
    }

    GmCharActionMenu m_menu;
    Coord2f m_pressPoint = {};
    bool m_hasDragged = false;
};

}  // namespace

constinit const TFrameProc<GmCharActionMenu> GmCharActionProc = FrameProcOf<CCharAction>("GmCharAction");
