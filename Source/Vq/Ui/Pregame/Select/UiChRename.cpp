#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Name/GmName.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Dialog/UiRequest.h"
#include "Vq/Ui/Pregame/Select/Assets.h"
#include "Vq/Ui/Pregame/Select/IUiCharSelect.h"
#include "Vq/Ui/Widgets/Assets.h"
#include "Vq/Ui/Widgets/UiNameCreator.h"

namespace {

// The base of both dialogs: the new name, two buttons, and the request.
class CRenameDlg : public CUiPanel {
public:
    static FrameRecipe Base() { return CtlDefDlgProc(); }

    void OnFrameEnable(bool) override {
        PassOn();
        Check();
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(NEW_NAME, UI_NAME_CREATOR_NOTIFY_CHANGED, [&] { Check(); });
        notify.On(ACCEPT, CTL_BTN_NOTIFY_CLICKED, [&] { OnAccept(); });
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] {
            FrameNotify(m_frame, UI_CH_RENAME_NOTIFY_CANCELED);
            FrameDestroy(m_frame);
        });
        notify.On(REQUEST, UI_REQUEST_NOTIFY_SUCCEEDED<NetCharacterRenameResult>, [&] { OnRenamed(); });
    }

protected:
    enum : uint32_t { CANCEL, ACCEPT, REQUEST, NEW_NAME = 4, PROMPT, FIRST_OWN };

    virtual void OnAccept() = 0;
    virtual bool IsReady() = 0;
    virtual void OnSpent() {}

    void CreateEntry() {
        Create(NEW_NAME, UiNameCreatorProc(NAME_CREATOR_CHARACTER), FRAME_STYLE_MEASURED);
        AddButton(ACCEPT, TEXT_RENAME_ACCEPT, {.styles = CTL_BTN_STYLE_WIDTH_4_5 | CTL_BTN_STYLE_DEFAULT});
        AddButton(CANCEL, TEXT_RENAME_CANCEL, {.styles = CTL_BTN_STYLE_WIDTH_4_5 | CTL_BTN_STYLE_CANCEL});
        Check();
    }

    // What stands between the prompt and the new name.
    virtual void ArrangeOwn(CFrameMargins&) {}

    void Arrange(CFrameMargins& margins) override {
        PlaceLine(margins, PROMPT);
        ArrangeOwn(margins);
        PlaceLine(margins, NEW_NAME);
        for (const uint32_t button : {CANCEL, ACCEPT})
            margins.Place(Child(button), FRAME_MARGINS_BOTTOM | FRAME_MARGINS_RIGHT | FRAME_MARGINS_CONSUME_X,
                          {.width = FrameAtLeast(100)});
    }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        constexpr float widest = 450;
        CUiPanel::OnFrameMeasure({std::min(available.x, widest), available.y}, desired);
    }

    void PlaceLine(CFrameMargins& margins, uint32_t code, const FrameMarginsParams& params = {}) const {
        margins.Place(Child(code), FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_Y, params);
        constexpr float low = 540, least = 4;  // so that the buttons stay free
        margins.Shrink(FrameGetScreenSize().y < low ? least : FrameGetFontHeight(m_frame), FRAME_MARGINS_TOP);
    }

    void Check() {
        const bool isNew =
            UiNameCreatorIsValid(Child(NEW_NAME)) && UiNameCreatorGetName(Child(NEW_NAME)) != m_oldName;
        FrameEnable(Child(ACCEPT), IsReady() && isNew && FrameIsEnabled(m_frame));
    }

    void Request(TEventMessage<NetCharacterRenameResult> answer,
                 void (*send)(std::u16string_view, std::u16string_view)) {
        UiRequestStart(m_frame, REQUEST, answer, NET_TRANSACTION_CHARACTER_RENAME,
                       [send, oldName = m_oldName, newName = UiNameCreatorGetName(Child(NEW_NAME))] {
                           send(oldName, newName);
                       });
    }

    std::u16string m_oldName;

private:
    void OnRenamed() {
        OnSpent();
        FrameNotify(m_frame, UI_CH_RENAME_NOTIFY_RENAMED, {m_oldName, UiNameCreatorGetName(Child(NEW_NAME))});
        FrameDestroy(m_frame);
    }
};

class CUiChRename final : public CRenameDlg {
public:
    void OnFrameCreate(const std::u16string& name) {
        m_oldName = name;
        AddText(PROMPT, TextEncodeId(TEXT_RENAME_REQUIRED, name));
        CreateEntry();
        FrameSetFocus(Child(NEW_NAME));
    }

private:
    bool IsReady() override { return true; }
    void OnAccept() override { Request(NET_EVENT_CHARACTER_RENAME, NetGameClientCharacterRename); }
};

class CUiChPaidRename final : public CRenameDlg {
    enum : uint32_t { CHANGES_LEFT = FIRST_OWN, OLD_LABEL, OLD_NAME, OLD_MATCHES, NEW_LABEL, QUESTION };

public:
    void OnFrameCreate(const std::u16string& name) {
        m_oldName = name;
        AddText(PROMPT, TextEncodeId(TEXT_RENAME_PAID, name, UiChGetPaidRenamesLeft()));
        Create(CHANGES_LEFT, UiNameRuleLineProc(), FRAME_STYLE_MEASURED);
        AddText(OLD_LABEL, TEXT_RENAME_OLD_NAME);
        Create(OLD_NAME, UiCtlEditProc(),
               FRAME_STYLE_MEASURED | CTL_STYLE_FOCUSABLE | CTL_EDIT_STYLE_CAPITALIZE |
                   CTL_EDIT_STYLE_ENABLE_IME);
        Create(OLD_MATCHES, UiNameRuleLineProc(), FRAME_STYLE_MEASURED);
        AddText(NEW_LABEL, TEXT_RENAME_NEW_NAME);
        CreateEntry();
        FrameSetFocus(Child(OLD_NAME));
    }

    void ArrangeOwn(CFrameMargins& margins) override {
        PlaceLine(margins, CHANGES_LEFT);
        PlaceLine(margins, OLD_LABEL);
        PlaceLine(margins, OLD_NAME, {.width = FrameExactly(250)});
        PlaceLine(margins, OLD_MATCHES);
        PlaceLine(margins, NEW_LABEL);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(OLD_NAME, CTL_EDIT_NOTIFY_CHANGED, [&] { Check(); });
        notify.On(QUESTION, DLG_MSG_NOTIFY_YES,
                  [&] { Request(NET_EVENT_CHARACTER_PAID_RENAME, NetGameClientCharacterPaidRename); });
        CRenameDlg::OnFrameNotify(notify);
    }

private:
    bool IsReady() override {
        // The edit box changes capitals by itself, so both names are normalised before they are compared.
        std::u16string typed = CtlEditGetText(Child(OLD_NAME)), wanted = m_oldName;
        GmNameNormalize(typed);
        GmNameNormalize(wanted);
        const bool matches = typed == wanted;
        const bool hasChange = UiChGetPaidRenamesLeft() > 0;
        FrameSendMsg(Child(CHANGES_LEFT), UI_NAME_RULE_MSG_SET,
                     {TextEncodeId(hasChange ? TEXT_RENAME_SOME_LEFT : TEXT_RENAME_NONE_LEFT), hasChange});
        FrameSendMsg(Child(OLD_MATCHES), UI_NAME_RULE_MSG_SET,
                     {TextEncodeId(matches ? TEXT_RENAME_NAME_MATCHES : TEXT_RENAME_NAME_DIFFERS), matches});
        return matches && hasChange;
    }
    void OnAccept() override { UiQuestionShow(m_frame, QUESTION, TextEncodeId(TEXT_RENAME_CONFIRM)); }
    void OnSpent() override { NetGameClientAddPaidRenameUsed(); }
};

}  // namespace

constinit const TFrameProc<std::u16string> UiChRenameProc = FrameProcOf<CUiChRename>("UiChRename");
constinit const TFrameProc<std::u16string> UiChPaidRenameProc =
    FrameProcOf<CUiChPaidRename>("UiChPaidRename");

uint32_t UiChGetPaidRenamesLeft() {
    const uint32_t bought = NetGameClientGetAccountItemCount(NET_ACCOUNT_ITEM_PAID_RENAME);
    return bought - std::min(bought, NetGameClientGetPaidRenamesUsed());
}
