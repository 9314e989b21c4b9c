#include "Vq/Ui/Game/StartMenu/GmStartMenu.h"

#include "Base/Rtl/Find.h"
#include "Base/Rtl/Math.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiInput.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/HudBase/GmHudBase.h"
#include "Vq/Ui/Game/Panels/GmStartMenuMsg.h"
#include "Vq/Ui/Game/StartMenu/Assets.h"
#include "Vq/Ui/Game/StartMenu/GmStartMenuIcon.h"
#include "Vq/Ui/Game/StartMenu/GmStartMenuItems.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"

namespace {

// A row notifies of START_MENU_NOTIFY_CHOSEN and START_MENU_NOTIFY_PIN, with a point of the screen, and of
// this. The popup forwards them.
constexpr TFrameNotify<> NOTIFY_CANCELLED;
constexpr TFrameMsg<bool> ROW_MSG_LIGHT;

class CRow final : public CUiPanel {
    enum { NAME = 2, KEY };

public:
    void OnFrameCreate(const GmMenuItem* item) {
        m_item = item;
        AddLabel(NAME, GmStartMenuGetItemName(*item), UI_COLOR_GOLD);
        const uint32_t command = item->key;
        if (!FrameIsGamepadActive() && UiInputGetKey(command)) AddLabel(KEY, UiInputGetKeyName(command));
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_ACTION, 0);
    }

    void Arrange(CFrameMargins& margins) override {
        constexpr uint32_t beside = FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X;
        // The usual short names of keys are centred in a column.
        constexpr float columnWidth = 26;
        margins.Shrink(START_MENU_ICON_EDGE + 4, FRAME_MARGINS_LEFT);
        margins.Place(Child(NAME), FRAME_MARGINS_LEFT | beside,
                      {.height = FrameExactly(START_MENU_ICON_EDGE)});
        margins.Shrink(4, FRAME_MARGINS_LEFT);
        if (Child(KEY) && FrameMeasureUnbounded(Child(KEY)).x > columnWidth)
            margins.Shrink(4, FRAME_MARGINS_RIGHT);
        margins.Place(Child(KEY), FRAME_MARGINS_RIGHT | beside,
                      {FrameAtLeast(columnWidth), FrameExactly(START_MENU_ICON_EDGE)});
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            UiArtDrawHighlight(m_frame, update.frameRect, FRAME_CONTENT_BACKGROUND, false, m_isLit);
        if (update.HasLayer(FRAME_CONTENT_IMAGE)) GmStartMenuDrawIcon(m_frame, *m_item, {}, m_isLit);
    }

    void OnFrameMouseFocus(bool isOver) override { Light(isOver); }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override { m_drag.Press(mouse); }
    void OnFrameMouseMove(const FrameMsgMouse& mouse) override {
        const bool canDrag =
            !(mouse.flags & FRAME_MOUSE_BY_GAMEPAD) && PrefGetFlag(PREF_FLAG_START_MENU_DRAGGING);
        if (canDrag && m_drag.IsPulled(mouse)) GmStartMenuDragIcon(m_drag, *m_item, MOUSE_OP_DRAG_MENU_ITEM);
        m_drag.ShowTakeable(canDrag && mouse.point.x < START_MENU_ICON_EDGE);
    }
    void OnFrameMouseUp(const FrameMsgMouse& mouse) override {
        if (mouse.isOver && !(mouse.flags & FRAME_MOUSE_CANCELLED) && !m_drag.HasBegun())
            FrameNotify(m_frame, START_MENU_NOTIFY_CHOSEN, m_item);
    }
    void OnFrameGamepadAction(const FrameMsgGamepadAction& action, bool& isHandled) override {
        isHandled = action.action == FRAME_GAMEPAD_ACTION_CANCEL;
        if (isHandled) FrameNotify(m_frame, NOTIFY_CANCELLED);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(ROW_MSG_LIGHT, [&](bool isLit) { Light(isLit); });
        m_drag.OnMessage(msg, [&](const FrameMsgDrag& drag) {
            if (drag.result)
                FrameNotify(m_frame, START_MENU_NOTIFY_PIN,
                            {m_item, FrameConvertPoint(m_frame, GmStartMenuGetDroppedCorner(drag), {})});
        });
    }

private:
    void AddLabel(uint32_t code, CodedView text, uint32_t color = 0) {
        AddText(
            code, text,
            {TEXT_STYLE_HEADER1, GmStartMenuIsItemEnabled(*m_item) ? color : UI_COLOR_DISABLED,
             GR_FONT_FLAG_SHADOW, CTLTEXT_STYLE_VCENTER | CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_SINGLE_LINE});
    }

    void Light(bool isLit) {
        if (std::exchange(m_isLit, isLit) != isLit) FrameClearContent(m_frame);
    }

    const GmMenuItem* m_item = nullptr;
    bool m_isLit = false;
    CGmDrag m_drag{m_frame, 4};
};
constinit const TFrameProc<const GmMenuItem*> RowProc = FrameProcOf<CRow>("GmStartMenuRow");

// The codes of the rows are their items' places, and that of a line is the first place above it.
class CPopup final : public CFrameClass {
    static bool IsLine(uint32_t code) { return code % 10 == 0; }

public:
    void OnFrameCreate() {
        for (uint32_t above = 0; const GmMenuItem* item : GmStartMenuGetItems()) {
            if (!GmStartMenuIsItemVisible(*item)) continue;
            const uint32_t group = item->place / 10 * 10;
            if (above && group != above) Create(group, UiCtlSeparatorProc(), FRAME_STYLE_MEASURED);
            above = group;
            Create(item->place, RowProc(item), FRAME_STYLE_MEASURED);
        }
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_DIALOG | FRAME_GAMEPAD_FLAG_SCOPE, 0);
        FrameGamepadRegister(m_frame);
    }

    void OnFrameGetInsets(FrameInsets& insets) override { insets = {14, 14, 14, 14}; }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        desired = {180, 0};
        for (const FrameId child : CtlGetChildren(m_frame)) {
            desired.y += GetHeight(child);
            if (!IsLine(FrameGetChildCode(child)))
                desired.x = std::max(desired.x, FrameMeasureUnbounded(child).x);
        }
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        for (float y = 0; const FrameId child : CtlGetChildren(m_frame))
            FrameSetPosSize(child, {0, std::exchange(y, y + GetHeight(child))},
                            {layout.size.x, GetHeight(child)});
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            FrameAddArtFrameThirds(m_frame, update.frameRect, PICTURE_START_POPUP, FRAME_CONTENT_BACKGROUND);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        if (!notify.IsOfEngine()) FrameNotify(m_frame, notify.GetContent());
    }

private:
    static float GetHeight(FrameId child) {
        return IsLine(FrameGetChildCode(child)) ? FrameMeasure(child, {180, 0}).y : START_MENU_ICON_EDGE;
    }
};
constinit const TFrameProc<> PopupProc = FrameProcOf<CPopup>("GmStartMenuPopup");

class CButton final : public CFrameClass {
    enum { POPUP };
    static constexpr Coord2f SIZE = {84, 21};

public:
    struct Shared {
        HFrameImageList faces = UiArtCreateImageList(PICTURE_START_BUTTON);
    };

    void OnFrameCreate() {
        m_caption.SetCoded(TextEncodeId(TEXT_START_MENU));
        FrameSetTextStyle(m_frame, TEXT_STYLE_HEADER1);
        FrameSetTip(m_frame, 0, UiTipTextProc(TextEncodeId(TEXT_START_MENU)));
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_DROP, 0);
        FrameRegisterMsg(m_frame, FRAME_MSG_GAMEPAD_USER);
    }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override { desired = SIZE; }
    void OnFrameRect(const FrameMsgRectChanged&) override {
        FrameInvalidateLayout(m_frame);
        FrameClearContent(m_frame);
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        if (!Child(POPUP)) return;
        const GmCorner corner = GmCornerOf(m_frame);
        const Coord2f size = FrameMeasureUnbounded(Child(POPUP));
        FrameSetPosSize(Child(POPUP),
                        {corner.isRight ? layout.size.x - size.x : 0, corner.isLow ? layout.size.y : -size.y},
                        size);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const RectF& rect = update.frameRect;
        // The button's face lies in the middle of its cell.
        const float x = rect.Width() * (128 / SIZE.x - 1) / 2, y = rect.Height() * (32 / SIZE.y - 1) / 2;
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            FrameAddImage(m_frame, UiRectGrow(rect, {x, y, x, y}), FrameGetShared<Shared>().faces,
                          FrameHasMouseFocus(m_frame) + (m_isOpen ? 2 : 0), FRAME_CONTENT_BACKGROUND);
        // The glyph stands at the outer end, and the caption beside it.
        const GmCorner corner = GmCornerOf(m_frame);
        if (update.HasLayer(FRAME_CONTENT_TEXT)) {
            constexpr float inner = 9;
            const float length = FrameMeasureText(m_frame, m_caption.Get(), rect).x;
            const float outer = std::min(rect.Width() - inner - length, 22.0f);
            FrameAddText(
                m_frame, m_caption.Get(),
                UiRectGrow(rect, {corner.isRight ? -inner : -outer, 0, corner.isRight ? -outer : -inner, 0}),
                {.layoutFlags = FRAME_TEXT_VCENTER | FRAME_TEXT_SINGLE_LINE,
                 .fontFlags = GR_FONT_FLAG_GLOW,
                 .color = UI_COLOR_TEXT});
        }
        if (!update.HasLayer(FRAME_CONTENT_TOP) || !FrameIsGamepadActive()) return;
        constexpr float edge = 17;
        const float left = corner.isRight ? rect.x1 - 4 - edge : rect.x0 + 4,
                    low = corner.isLow ? rect.y0 + 2 : rect.y1 - 2 - edge;
        if (const std::optional<UiInputGlyph> glyph = UiInputGetCommandGlyph(UI_KEY_START_MENU))
            FrameAddImage(m_frame, {left, low, left + edge, low + edge}, glyph->list, glyph->image,
                          FRAME_CONTENT_TOP);
    }

    // Pressing opens the menu. The player can then release over an item, or release here and click an item.
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button != MOUSE_LEFT) return;
        // A popup closes by itself when the press is outside of it, as here.
        if (!m_hasJustClosed) Toggle();
        m_choosesOnRelease = !(mouse.flags & FRAME_MOUSE_BY_GAMEPAD);
    }
    void OnFrameMouseMove(const FrameMsgMouse& mouse) override {
        if (!(mouse.buttons & 1 << MOUSE_LEFT) || !m_isOpen) return;
        const FrameId under = FindRow(mouse.point);
        for (const FrameId row : CtlGetChildren(Child(POPUP))) FrameSendMsg(row, ROW_MSG_LIGHT, row == under);
    }
    void OnFrameMouseUp(const FrameMsgMouse& mouse) override {
        if (!m_isOpen || !m_choosesOnRelease || mouse.flags & FRAME_MOUSE_CANCELLED) return;
        if (const FrameId row = FindRow(mouse.point))
            Choose(**FindBy(GmStartMenuGetItems(), &GmMenuItem::place, FrameGetChildCode(row)));
    }
    void OnFrameMouseFocus(bool) override { FrameClearContent(m_frame); }
    void OnFrameTimer(const FrameMsgTimer&) override { m_hasJustClosed = false; }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(POPUP, FRAME_NOTIFY_DESTROYED, [&] {
            m_isOpen = false;
            m_hasJustClosed = true;
            FrameRestartTimer(m_frame, 0, 0);
            FrameClearContent(m_frame);
        });
        notify.On(START_MENU_NOTIFY_CHOSEN, [&](const GmMenuItem* item) { Choose(*item); });
        notify.On(START_MENU_NOTIFY_PIN, [&](const StartMenuPin& pin) {
            FrameNotify(m_frame, START_MENU_NOTIFY_PIN,
                        {pin.item, FrameConvertPoint({}, pin.point, FrameGetParent(m_frame))});
            FrameDestroy(Child(POPUP));
        });
        notify.On(NOTIFY_CANCELLED, [&] { FrameDestroy(Child(POPUP)); });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(START_MENU_MSG_TOGGLE, [&] { Toggle(); });
        msg.On(FRAME_MSG_GAMEPAD_USER, [&] { FrameClearContent(m_frame); });
        // An icon that is dropped here becomes an item of the menu again.
        for (const auto* offer : {&FRAME_MSG_DRAG_OVER, &FRAME_MSG_DROP})
            msg.On(*offer, [](const FrameMsgDrag& drag, int32_t& answer) {
                if (drag.kind == MOUSE_OP_DRAG_MENU_ICON) answer = MOUSE_OP_DRAG_MENU_ITEM;
            });
    }

private:
    void Toggle() {
        if (m_isOpen) return FrameDestroy(Child(POPUP));
        m_isOpen = true;
        Create(POPUP, PopupProc(), FRAME_STYLE_POPUP | FRAME_STYLE_EPHEMERAL | FRAME_STYLE_PARENT_LAYOUT);
        FrameClearContent(m_frame);
    }

    FrameId FindRow(Coord2f point) const {
        const Coord2f at = FrameConvertPoint(m_frame, point, {});
        for (const FrameId row : CtlGetChildren(Child(POPUP)))
            if (FrameHasClass(row, RowProc) && MathRectContains(FrameGetScreenRect(row), at)) return row;
        return {};
    }

    void Choose(const GmMenuItem& item) {
        if (!GmStartMenuIsItemEnabled(item)) return;
        FrameDestroy(Child(POPUP));
        FrameNotify(m_frame, START_MENU_NOTIFY_CHOSEN, &item);
    }

    CFrameText m_caption{m_frame};
    bool m_isOpen = false, m_hasJustClosed = false, m_choosesOnRelease = false;
};

}  // namespace

constinit const TFrameProc<> GmStartMenuProc = FrameProcOf<CButton>("GmStartMenu");
