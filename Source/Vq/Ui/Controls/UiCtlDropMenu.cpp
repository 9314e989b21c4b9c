#include "Vq/Ui/Controls/UiCtlDropMenu.h"

#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Controls/IUiSkin.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Controls/UiCtlTip.h"

namespace {

constexpr uint32_t GAMEPAD_TARGET = FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP;

class CToggle final : public CUiSkin {
public:
    void OnFrameCreate(uint32_t value) {
        m_value = value;
        if (HasStyle(UI_CTL_TOGGLE_STYLE_DISPLAY))
            FrameIgnoreMouse(m_frame);
        else
            FrameSetGamepadFlags(m_frame, GAMEPAD_TARGET, 0);
    }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        const float side = std::min({available.x, available.y, 24.0f});
        desired = {side, side};
    }
    void OnFrameMouseFocus(bool isOver) override { Set(m_isHovered, isOver); }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button != MOUSE_LEFT || !mouse.isOver || !IsEnabled()) return;
        Set(m_isOn, !m_isOn);
        FrameNotify(m_frame, m_isOn ? UI_CTL_TOGGLE_NOTIFY_ON : UI_CTL_TOGGLE_NOTIFY_OFF, mouse);
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const auto draw = [&](uint32_t layer, uint32_t element, uint32_t state = 0) {
            if (update.HasLayer(layer)) FrameDrawElement(m_frame, element, state, update.frameRect, layer);
        };
        if (!HasStyle(UI_CTL_TOGGLE_STYLE_DISPLAY))
            draw(FRAME_CONTENT_BACKGROUND,
                 m_isOn ? UI_CTL_TOGGLE_ELEMENT_GROUND_ON : UI_CTL_TOGGLE_ELEMENT_GROUND_OFF);
        draw(FRAME_CONTENT_DECORATION,
             m_isOn ? UI_CTL_TOGGLE_ELEMENT_SIGN_ON : UI_CTL_TOGGLE_ELEMENT_SIGN_OFF, m_value);
        if (!m_isOn && (m_isHovered || IsHovered())) draw(UI_LAYER_BUTTONS, UI_CTL_TOGGLE_ELEMENT_HOVER);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_CTL_TOGGLE_MSG_SET_HOVER, [&](bool isHovered) { Set(m_isHovered, isHovered); });
        msg.On(UI_CTL_TOGGLE_MSG_SET_VALUE, [&](uint32_t value) { Set(m_value, value); });
        msg.On(UI_CTL_TOGGLE_MSG_SET_ON, [&](bool isOn) { Set(m_isOn, isOn); });
    }

private:
    template <class T>
    void Set(T& member, T value) {
        if (std::exchange(member, value) != value) FrameClearContent(m_frame);
    }

    uint32_t m_value = 0;
    bool m_isOn = false, m_isHovered = false;
};

class CEntry final : public CUiSkin {
    enum { ICON, TEXT };

public:
    void OnFrameCreate(const UiCtlDropMenuEntry& entry) {
        if (entry.icon) Create(ICON, entry.icon, UI_CTL_TOGGLE_STYLE_DISPLAY | FRAME_STYLE_MEASURED);
        if (!entry.text.IsEmpty())
            CtlTextSetFontFlags(
                Create(TEXT, CtlTextProc(entry.text),
                       CTLTEXT_STYLE_SINGLE_LINE | CTLTEXT_STYLE_VCENTER | FRAME_STYLE_PARENT_SIZE),
                GR_FONT_FLAG_GLOW);
        FrameSetGamepadFlags(m_frame, GAMEPAD_TARGET, 0);
        Refresh();
    }
    void OnFrameEnable(bool) override { Refresh(); }
    void OnFrameMouseFocus(bool) override { Refresh(); }
    void OnFrameGetInsets(FrameInsets& insets) override { Answer(insets, {0, 2, 0, 2}); }
    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(2, FRAME_MARGINS_LEFT | FRAME_MARGINS_RIGHT);
        margins.Place(Child(ICON), FRAME_MARGINS_LEFT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X);
        margins.Shrink(4, FRAME_MARGINS_LEFT);
        margins.Place(Child(TEXT),
                      margins.IsMeasuring() ? FRAME_MARGINS_LEFT | FRAME_MARGINS_CENTER : FRAME_MARGINS_FILL);
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            UiArtDrawHighlight(m_frame, update.clientRect, FRAME_CONTENT_BACKGROUND, false, IsHovered());
    }
    void OnFrameMouseUp(const FrameMsgMouse& mouse) override {
        if (mouse.button != MOUSE_LEFT || !mouse.isOver || mouse.flags & FRAME_MOUSE_CANCELLED ||
            !IsEnabled())
            return;
        FrameNotify(m_frame, UI_CTL_DROP_MENU_ENTRY_NOTIFY_CHOSEN);
    }

private:
    void Refresh() const {
        if (Child(TEXT))
            CtlTextSetColor(Child(TEXT), !IsEnabled()  ? UI_COLOR_DISABLED
                                         : IsHovered() ? UI_COLOR_GOLD
                                                       : UI_COLOR_TEXT);
        if (Child(ICON) && FrameHasClass(Child(ICON), UiCtlToggleProc))
            FrameSendMsg(Child(ICON), UI_CTL_TOGGLE_MSG_SET_HOVER, IsHovered());
        FrameClearContent(m_frame);
    }
};

class CMenu final : public CUiSkin {
    enum : uint32_t { BUTTON = UI_CTL_DROP_MENU_BUTTON, LIST = CTL_LIST_ENTRIES };
    enum : uint32_t { ITEM_ENTRY, ITEM_SEPARATOR };

public:
    void OnFrameCreate(const FrameRecipe& button) { Create(BUTTON, button, FRAME_STYLE_FILL_PARENT); }
    void OnFrameEnable(bool enable) override {
        if (!enable) FrameDestroy(Child(LIST));
        FrameEnable(Child(BUTTON), enable);
    }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = FrameMeasure(Child(BUTTON), available);
    }
    void OnFrameRender(const FrameMsgRender&) override {
        m_hasJustClosed = false;
        FrameUnregisterMsg(m_frame, FRAME_MSG_RENDER);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(BUTTON, UI_CTL_TOGGLE_NOTIFY_ON, [&](const FrameMsgMouse& mouse) { Open(mouse); });
        notify.On(BUTTON, UI_CTL_TOGGLE_NOTIFY_OFF, [&] { FrameDestroy(Child(LIST)); });
        notify.On(LIST, FRAME_NOTIFY_DESTROYED, [&] {
            if (FrameIsDestroying(m_frame)) return;
            m_hasJustClosed = true;
            FrameRegisterMsg(m_frame, FRAME_MSG_RENDER);
            UiCtlToggleSetOn(Child(BUTTON), false);
        });
        notify.On(LIST, CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& item) {
            item.On(ITEM_ENTRY, UI_CTL_DROP_MENU_ENTRY_NOTIFY_CHOSEN, [&] {
                const auto value = FrameGetUserData<uint32_t>(item.frame);
                FrameDestroy(Child(LIST));
                FrameNotify(m_frame, UI_CTL_DROP_MENU_NOTIFY_CHOSEN, value);
            });
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_CTL_DROP_MENU_MSG_ADD, [&](const UiCtlDropMenuEntry& entry) { AddEntry(entry, 0); });
        msg.On(UI_CTL_DROP_MENU_MSG_ADD_DISABLED,
               [&](const UiCtlDropMenuEntry& entry) { AddEntry(entry, FRAME_STYLE_DISABLED); });
        msg.On(UI_CTL_DROP_MENU_MSG_ADD_SEPARATOR, [&](const FrameRecipe& recipe) {
            AddItem(ITEM_SEPARATOR, recipe ? recipe : UiCtlSeparatorProc(), 0);
        });
        msg.On(UI_CTL_DROP_MENU_MSG_GET_BUTTON, [&](FrameId& button) { button = Child(BUTTON); });
        msg.On(UI_CTL_DROP_MENU_MSG_SET_VALUE,
               [&](uint32_t value) { UiCtlToggleSetValue(Child(BUTTON), value); });
        msg.On(UI_CTL_DROP_MENU_MSG_REFILL, [&] {
            if (!Child(LIST)) return;
            CtlFrameListClear(Child(LIST));
            FrameNotify(m_frame, UI_CTL_DROP_MENU_NOTIFY_FILL);
        });
    }

private:
    void Open(const FrameMsgMouse& mouse) {
        // A press outside the list closes it. If that press was on the button, it arrives here afterwards,
        // and mustn't open the list again.
        if (m_hasJustClosed) return UiCtlToggleSetOn(Child(BUTTON), false);
        FrameDestroy(Child(LIST));
        const FrameId list =
            Create(LIST, CtlFrameListProc(),
                   CTL_FRAMELIST_STYLE_OWN_WIDTH | FRAME_STYLE_POPUP | FRAME_STYLE_EPHEMERAL);
        FrameAddClass(list, UiCtlTipProc());
        FrameSetPosSizeAnchored(list, {}, {}, FRAME_PLACE_LEFT | FRAME_PLACE_TOP);
        FrameNotify(m_frame, UI_CTL_DROP_MENU_NOTIFY_FILL);
        if (mouse.flags & FRAME_MOUSE_BY_GAMEPAD) {
            FrameSetGamepadFlags(list, FRAME_GAMEPAD_FLAG_DIALOG, 0);
            FrameGamepadRegister(list);
        }
    }

    FrameId AddItem(uint32_t code, const FrameRecipe& recipe, uint32_t styles) const {
        ASSERT(Child(LIST));
        return CtlFrameListAddItem(Child(LIST), styles, code, recipe);
    }
    void AddEntry(const UiCtlDropMenuEntry& entry, uint32_t styles) const {
        FrameSetUserData(
            AddItem(ITEM_ENTRY, (entry.proc ? *entry.proc : UiCtlDropMenuEntryProc)(entry), styles),
            entry.value);
    }

    bool m_hasJustClosed = false;
};

}  // namespace

constinit const TFrameProc<uint32_t> UiCtlToggleProc = FrameProcOf<CToggle>("UiCtlToggle");
constinit const TFrameProc<UiCtlDropMenuEntry> UiCtlDropMenuEntryProc =
    FrameProcOf<CEntry>("UiCtlDropMenuEntry");
constinit const TFrameProc<FrameRecipe> UiCtlDropMenuProc = FrameProcOf<CMenu>("UiCtlDropMenu");
