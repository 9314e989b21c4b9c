// For an account whose mail doesn't arrive: what to do about it, and the change of its address.
#include "Base/Rtl/Recall.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Text/Assets.h"
#include "Vq/Name/GmEmail.h"
#include "Vq/Ui/Account/ActLoginDialogs.h"
#include "Vq/Ui/Account/ActPanel.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Dialog/UiRequest.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

class CValidationError final : public CActPanel {
    enum { PROBLEM, CHANGE, RESEND, CONTINUE, CANCEL, REQUEST };

public:
    void OnFrameCreate() {
        AddText(PROBLEM, TextEncodeId(TEXT_MAIL_ERROR, ActGetShownName(NetGameClientGetAccountName())));
        for (const auto& [code, text] :
             {std::pair(CHANGE, TEXT_MAIL_CHANGE), std::pair(RESEND, TEXT_MAIL_RESEND),
              std::pair(CONTINUE, TEXT_MAIL_CONTINUE)}) {
            const FrameId offer = AddMarkup(code, text, {.color = UI_COLOR_TEXT});
            CtlTextMlSetLinkColor(offer, UI_COLOR_GOLD);
            CtlTextMlSetLinkHoverColor(offer, UI_COLOR_HOVERED);
        }
        AddButton(CANCEL, TEXT_CANCEL, {.styles = CTL_BTN_STYLE_CANCEL | CTL_BTN_STYLE_WIDTH_4_5});
    }

    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(FrameGetFontHeight(m_frame) / 2, FRAME_MARGINS_EDGES);
        for (const uint32_t code : {PROBLEM, CHANGE, RESEND, CONTINUE}) {
            margins.PlaceRow(Child(code));
            margins.Shrink(FrameGetFontHeight(m_frame), FRAME_MARGINS_TOP);
        }
        margins.PlaceCenteredRow(Child(CANCEL));
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        const auto passOn = [&](uint32_t code, const auto& heard, const TFrameNotify<>& told) {
            notify.On(code, heard, [&] { FrameNotify(m_frame, told); });
        };
        passOn(CHANGE, CTL_TEXTML_NOTIFY_LINK, ACT_VALIDATION_NOTIFY_CHANGE_ADDRESS);
        passOn(CONTINUE, CTL_TEXTML_NOTIFY_LINK, ACT_VALIDATION_NOTIFY_CONTINUE);
        passOn(CANCEL, CTL_BTN_NOTIFY_CLICKED, ACT_DIALOG_NOTIFY_CANCELED);
        passOn(REQUEST, UI_REQUEST_NOTIFY_SUCCEEDED<NetResendMailResult>, ACT_VALIDATION_NOTIFY_RESENT);
        notify.On(RESEND, CTL_TEXTML_NOTIFY_LINK, [&] {
            UiRequestStart(m_frame, REQUEST, NET_EVENT_RESEND_MAIL, NET_TRANSACTION_RESEND_MAIL,
                           NetGameClientAccountResendEmail);
        });
    }
};

class CChangeEmail final : public CActPanel {
    enum {
        TITLE,
        ADDRESS,
        ADDRESS_AGAIN,
        PASSWORD,
        ADDRESS_LABEL,
        AGAIN_LABEL,
        PASSWORD_LABEL,
        SUBMIT,
        CANCEL,
        REQUEST,
        BOX
    };

public:
    void OnFrameCreate() {
        AddText(TITLE, TextEncodeId(TEXT_CHANGE_EMAIL, NetGameClientGetAccountName()), {.name = u"TxtTitle"});
        AddLabel(ADDRESS_LABEL, TEXT_CHANGE_EMAIL_NEW, u"TxtEmail1", UI_COLOR_GOLD);
        AddLabel(AGAIN_LABEL, TEXT_CHANGE_EMAIL_AGAIN, u"TxtEmail2", UI_COLOR_GOLD);
        AddLabel(PASSWORD_LABEL, TEXT_ACCOUNT_PASSWORD, u"TxtPass", UI_COLOR_GOLD);
        SetAddressEdits();
        AddPasswordEdit(PASSWORD, u"EditPass");
        AddButton(SUBMIT, TEXT_CHANGE_EMAIL_SUBMIT, {.styles = CTL_BTN_STYLE_DEFAULT, .name = u"BtnSubmit"});
        AddButton(CANCEL, TEXT_CANCEL, {.styles = CTL_BTN_STYLE_CANCEL, .name = u"BtnCancel"});
        FrameSetForm(m_frame, u"ActCtlChangeEmail");
        FrameRegisterMsg(m_frame, UI_MSG_PREF_CHANGED);
        FrameSetFocus(Child(ADDRESS));
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        for (const uint32_t edit : EDITS) notify.On(edit, CTL_EDIT_NOTIFY_CHANGED, [&] { UpdateControls(); });
        notify.On(SUBMIT, CTL_BTN_NOTIFY_CLICKED, [&] { Submit(); });
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] { FrameNotify(m_frame, ACT_DIALOG_NOTIFY_CANCELED); });
        notify.On(BOX, UI_MSG_BOX_NOTIFY_CLOSED, [&] { AskAgain(); });
        notify.On(REQUEST, UI_REQUEST_NOTIFY_GAVE_UP, [&](uint32_t code) {
            code == NET_ERR_CANCELED ? FrameSetFocus(Child(PASSWORD)) : AskAgain();
        });
        notify.On(REQUEST, UI_REQUEST_NOTIFY_SUCCEEDED<NetChangeNameResult>,
                  [&](const NetChangeNameResult& change) {
                      FrameNotify(m_frame, ACT_CHANGE_EMAIL_NOTIFY_CHANGED, change);
                  });
    }

    void OnMessage(FrameMsg& msg) override {
        if (!ActIsNameHidingChange(msg)) return;
        SetAddressEdits();
        FrameSetForm(m_frame, u"ActCtlChangeEmail");
    }

private:
    static constexpr uint32_t EDITS[] = {ADDRESS, ADDRESS_AGAIN, PASSWORD};

    void SetAddressEdits() const {
        SetNameEdit(ADDRESS, u"EditEmail1");
        SetNameEdit(ADDRESS_AGAIN, u"EditEmail2");
    }

    void UpdateControls() override {
        Enable(SUBMIT, std::ranges::all_of(
                           EDITS, [&](uint32_t edit) { return CtlEditGetTextLength(Child(edit)) > 0; }));
    }

    CodedView FindFault(std::u16string_view address) const {
        if (const CodedView fault = ActCheckAddress(address, EMAIL_MODE_NEW); !fault.IsEmpty()) return fault;
        // A playback types the same stand-ins for all hidden names.
        if (Recall(address == NetGameClientGetAccountName())) return TextEncodeId(TEXT_CHANGE_EMAIL_SAME);
        if (Recall(address != CtlEditGetText(Child(ADDRESS_AGAIN))))
            return TextEncodeId(TEXT_CHANGE_EMAIL_DIFFERS);
        return {};
    }

    void Submit() const {
        const std::u16string address = CtlEditGetText(Child(ADDRESS));
        if (const CodedView fault = FindFault(address); !fault.IsEmpty()) {
            UiMsgBoxCreate(m_frame, BOX, fault);
            return;
        }
        UiRequestStart(m_frame, REQUEST, NET_EVENT_CHANGE_NAME, NET_TRANSACTION_CHANGE_NAME,
                       [address, password = CtlEditGetSecret(Child(PASSWORD))] {
                           NetGameClientAccountChangeName(address, password.View());
                       });
    }

    void AskAgain() {
        CtlEditSetText(Child(PASSWORD), {});
        UpdateControls();
        FrameSetFocus(Child(PASSWORD));
    }
};

}  // namespace

constinit const TFrameProc<> ActDlgValidationErrorProc =
    FrameProcOf<CValidationError>("ActDlgValidationError");
constinit const TFrameProc<> ActCtlChangeEmailProc = FrameProcOf<CChangeEmail>("ActCtlChangeEmail");
