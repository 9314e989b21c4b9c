#include "Vq/Ui/Dialog/UiMsgBox.h"

#include "Base/Os/Exe.h"
#include "Base/Rtl/Str.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Text/Assets.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Dialog/UiErrorTables.h"
#include "Vq/Ui/Link/UiLink.h"
#include "Vq/Ui/Screen/UiScreens.h"

namespace {

class CDialog final : public CFrameClass {
public:
    static FrameRecipe Base(const CodedString& text) { return UiCtlDlgMsgProc(text); }

    void OnFrameCreate() {
        DlgMsgSetOkText(m_frame, TextEncodeId(TEXT_OK));
        DlgMsgSetCancelText(m_frame, TextEncodeId(TEXT_CANCEL));
        DlgMsgSetYesText(m_frame, TextEncodeId(TEXT_YES));
        DlgMsgSetNoText(m_frame, TextEncodeId(TEXT_NO));
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_POST_CREATE, [&] { FrameAddClass(m_frame, UiCtlDlgProc()); });
    }
};
constinit const TFrameProc<CodedString> DialogProc = FrameProcOf<CDialog>("UiDialog");

class CQuestion final : public CFrameClass {
public:
    static FrameRecipe Base(const CodedString& text, uint32_t& styles) {
        // A notice takes the keyboard in any case, or it couldn't be closed by that.
        const bool asks =
            styles & DLG_MSG_STYLE_YES_NO || (styles & DLG_MSG_STYLE_OK_CANCEL) == DLG_MSG_STYLE_OK_CANCEL;
        if (asks) styles |= UiCtlEditGetGuardStyle();
        return DialogProc(text);
    }
};

// Hidden at first, so that a quick answer doesn't make a dialog flash.
class CDlgNetCancel final : public CFrameClass {
    static constexpr float HIDDEN_SECONDS = 3;

public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_HIDDEN | DLG_MSG_STYLE_BTN_CANCEL | DLG_MSG_STYLE_STAY_OPEN;
        return DialogProc(TextEncodeId(TEXT_WAITING_FOR_SERVER));
    }
    void OnFrameCreate() { FrameSetTimer(m_frame, 0, HIDDEN_SECONDS); }
    void OnFrameTimer(const FrameMsgTimer&) override {
        FrameShow(m_frame, true);
        FrameSetFocus(m_frame);
        FrameGamepadRegister(m_frame);
    }
};

// The URL ids behind a text's links, beginning with link 1.
constexpr uint32_t LINKED_URLS[] = {17, 8, 37, 13, 14, 16, 18, 11, 12};

enum EBox { BOX_PLAIN, BOX_RETRY, BOX_UPDATE, BOX_REAUTHENTICATE };
struct BoxDesc {
    EBox kind;
    CodedString text;
};

// Translates the dialog's notifications into the box's two.
class CMsgBox final : public CFrameClass {
    enum { DIALOG };

public:
    void OnFrameCreate(const BoxDesc& desc) {
        m_kind = desc.kind;
        FrameIgnoreMouse(m_frame);
        if (m_kind == BOX_REAUTHENTICATE) {
            const FrameRecipe recipe = (*UiScreensGet().reauthenticate)();
            FrameAddClass(Create(DIALOG, recipe, FRAME_STYLE_MODAL | FRAME_STYLE_POPUP), UiCtlDlgProc());
            return;
        }
        Create(DIALOG, DialogProc(desc.text), DLG_MSG_STYLE_STAY_OPEN | GetDialogStyles());
        if (m_kind == BOX_UPDATE) DlgMsgSetOkText(Child(DIALOG), TextEncodeId(TEXT_RESTART));
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        if (m_kind == BOX_REAUTHENTICATE) {
            notify.On(DIALOG, UI_QUESTION_NOTIFY_ACCEPTED, [&] { Answer(UI_MSG_BOX_NOTIFY_RETRY); });
            notify.On(DIALOG, UI_QUESTION_NOTIFY_DECLINED, [&] { Answer(UI_MSG_BOX_NOTIFY_CLOSED); });
            return;
        }
        notify.On(DIALOG, DLG_MSG_NOTIFY_LINK, [](uint32_t link) {
            if (link && link <= std::size(LINKED_URLS)) UiOpenUrlById(LINKED_URLS[link - 1]);
        });
        notify.On(DIALOG, DLG_MSG_NOTIFY_CANCEL, [&] { Answer(UI_MSG_BOX_NOTIFY_CLOSED); });
        notify.On(DIALOG, DLG_MSG_NOTIFY_OK, [&] {
            // If the program can't restart, the screen behind the box goes on.
            if (m_kind == BOX_UPDATE && OsPatchRelaunch()) EventQuit();
            Answer(m_kind == BOX_RETRY ? UI_MSG_BOX_NOTIFY_RETRY : UI_MSG_BOX_NOTIFY_CLOSED);
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_ACTIVATE, [&](bool isActive) {
            if (isActive && Child(DIALOG)) FrameActivate(Child(DIALOG));
        });
    }

private:
    uint32_t GetDialogStyles() const {
        if (m_kind != BOX_PLAIN) return DLG_MSG_STYLE_OK_CANCEL | DLG_MSG_STYLE_ICON_WARNING;
        return DLG_MSG_STYLE_BTN_OK | (HasStyle(UI_MSG_BOX_STYLE_NO_ICON) ? 0 : DLG_MSG_STYLE_ICON_INFO) |
               (HasStyle(UI_MSG_BOX_STYLE_WIDE) ? DLG_MSG_STYLE_WIDE : 0);
    }

    // The dialog is modal, so it goes first; then the parent can set the focus to another child.
    void Answer(const TFrameNotify<>& answer) {
        FrameDestroy(Child(DIALOG));
        FrameNotify(m_frame, answer);
        FrameDestroy(m_frame);
    }

    EBox m_kind = BOX_PLAIN;
};
constinit const TFrameProc<BoxDesc> UiMsgBoxProc = FrameProcOf<CMsgBox>("UiMsgBox");

FrameId CreateBox(FrameId parent, uint32_t childCode, EBox kind, CodedView text, uint32_t styles = 0) {
    if (parent) FrameDestroy(FrameGetChild(parent, childCode));
    return FrameCreate(parent, FRAME_STYLE_POPUP | FRAME_STYLE_FILL_PARENT | styles, childCode,
                       UiMsgBoxProc({kind, CodedString(text)}));
}

}  // namespace

constinit const TFrameProc<CodedString> UiQuestionProc = FrameProcOf<CQuestion>("UiQuestion");
constinit const TFrameProc<> DlgNetCancelProc = FrameProcOf<CDlgNetCancel>("DlgNetCancel");

FrameId UiQuestionShow(FrameId parent, uint32_t childCode, CodedView question, uint32_t styles) {
    FrameDestroy(FrameGetChild(parent, childCode));
    return FrameCreate(parent, styles, childCode, UiQuestionProc(question));
}

FrameId UiMsgBoxCreate(FrameId parent, uint32_t childCode, CodedView text, uint32_t styles) {
    return CreateBox(parent, childCode, BOX_PLAIN, text, styles);
}

FrameId UiErrorShowText(FrameId parent, uint32_t childCode, CodedView text, uint32_t code) {
    if (code == NET_ERR_LOGIN_REQUIRED) return UiReauthBoxShow(parent, childCode);
    if (code == UI_ERROR_CODE_TRY_AGAIN) return CreateBox(parent, childCode, BOX_RETRY, text);
    return CreateBox(parent, childCode, code == NET_ERR_OLD_BUILD ? BOX_UPDATE : BOX_PLAIN,
                     TextEncodeId(TEXT_ERROR_WITH_CODE, text, StrFromUtf8(StrPrintf("%03u", code))),
                     code == UI_ERROR_CODE_LONG_TEXT ? UI_MSG_BOX_STYLE_WIDE : 0);
}

FrameId UiErrorShow(FrameId parent, uint32_t childCode, const UiFailure& failure) {
    const UiError error = UiErrorGetText(failure);
    return UiErrorShowText(parent, childCode, error.text, error.code);
}

FrameId UiReauthBoxShow(FrameId parent, uint32_t childCode) {
    return CreateBox(parent, childCode, UiScreensGet().reauthenticate ? BOX_REAUTHENTICATE : BOX_PLAIN,
                     TextEncodeId(TEXT_ERROR_LOGIN_REQUIRED));
}
