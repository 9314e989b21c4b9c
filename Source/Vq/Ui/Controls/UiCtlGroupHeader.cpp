#include "Vq/Ui/Controls/UiCtlGroupHeader.h"

#include "Engine/Controls/Basic/CtlTextBtn.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Vq/Ui/Controls/IUiSkin.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"

namespace {

class CGroupHeader final : public CUiSkin {
    enum : uint32_t { CHECK = UI_CTL_GROUP_HEADER_CHECK, NAME = UI_CTL_GROUP_HEADER_NAME };

public:
    struct Shared {
        Shared() { FrameLoadForms(FORM_CONTROLS); }
    };

    void OnFrameCreate(const CodedString& caption) {
        Create(CHECK, UiCtlBtnExpandProc(), 0, u"CheckOpen");
        const FrameId name = Create(NAME, CtlTextBtnProc(caption), 0, u"TxtName");
        FrameSetForm(m_frame, HasStyle(UI_CTL_GROUP_HEADER_STYLE_FIXED) ? u"UiCtlGroupHeader-Fixed"
                                                                        : u"UiCtlGroupHeader");
        CtlTextBtnSetColor(name, UI_COLOR_GOLD);
        CtlTextBtnSetHoverColor(name, UI_COLOR_HOVERED);
        CtlTextBtnSetFontFlags(name, GR_FONT_FLAG_SHADOW);
        FrameSetTextStyle(name, TEXT_STYLE_HEADER2);
        if (HasStyle(UI_CTL_GROUP_HEADER_STYLE_INERT_NAME)) FrameIgnoreMouse(name);
        if (HasStyle(UI_CTL_GROUP_HEADER_STYLE_FIXED)) {
            FrameShow(Child(CHECK), false);
            FrameEnable(name, false);
        } else {
            FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
        }
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CHECK, CTL_BTN_NOTIFY_CHECKED,
                  [&] { FrameNotify(m_frame, UI_CTL_GROUP_HEADER_NOTIFY_OPEN, true); });
        notify.On(CHECK, CTL_BTN_NOTIFY_UNCHECKED,
                  [&] { FrameNotify(m_frame, UI_CTL_GROUP_HEADER_NOTIFY_OPEN, false); });
        notify.On(NAME, CTL_TEXTBTN_NOTIFY_DECODED,
                  [&] { FrameNotify(m_frame, UI_CTL_GROUP_HEADER_NOTIFY_DECODED); });
        notify.On(NAME, FRAME_NOTIFY_MOUSE_DOWN, [&](const FrameMsgMouse& mouse) {
            if (mouse.button == MOUSE_LEFT && !HasStyle(UI_CTL_GROUP_HEADER_STYLE_FIXED))
                CtlBtnClick(Child(CHECK));
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_CTL_GROUP_HEADER_MSG_IS_OPEN,
               [&](bool& isOpen) { isOpen = CtlBtnIsChecked(Child(CHECK)); });
        msg.On(UI_CTL_GROUP_HEADER_MSG_GET_NAME,
               [&](std::u16string& name) { name = CtlTextBtnGetText(Child(NAME)); });
        msg.On(UI_CTL_GROUP_HEADER_MSG_SET_OPEN,
               [&](bool isOpen) { CtlBtnSetChecked(Child(CHECK), isOpen); });
        msg.On(UI_CTL_GROUP_HEADER_MSG_SET_NAME,
               [&](CodedView name) { CtlTextBtnSetCodedText(Child(NAME), name); });
    }
};

}  // namespace

constinit const TFrameProc<CodedString> UiCtlGroupHeaderProc = FrameProcOf<CGroupHeader>("UiCtlGroupHeader");
