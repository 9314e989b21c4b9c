// What the portal may ask for in the middle of a log-in: which game account, and a second factor.
#include "Engine/Controls/Basic/CtlTextSelectable.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Text/Assets.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Ui/Account/ActLoginDialogs.h"
#include "Vq/Ui/Account/ActPanel.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Link/UiLink.h"

namespace {

constexpr float GAP = 10;

class CPortalDialog : public CActPanel {
public:
    // The log-in's wait dialog is modal even while it can't be seen, and would keep the keys from this one.
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_MODAL;
        return CActPanel::Base();
    }

    void OnFrameCreate() { FrameRegisterMsg(m_frame, FRAME_MSG_NET); }

    // Cancelled when the log-in ends in any way; the log-in dialog goes on from there.
    void OnFrameNet(const FrameMsgNet& net) override {
        net.On(NET_EVENT_LOGIN, [&] { FrameNotify(m_frame, ACT_DIALOG_NOTIFY_CANCELED); });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CTL_TEXTML_NOTIFY_LINK, [] { UiOpenUrlById(ACT_URL_SECURITY); });
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] { FrameNotify(m_frame, ACT_DIALOG_NOTIFY_CANCELED); });
    }

protected:
    enum : uint32_t { CONFIRM = 5, CANCEL };

    void AddButtons(uint32_t confirmStyles = 0, uint32_t cancelStyles = 0) const {
        AddButton(CONFIRM, TEXT_LOG_IN, {.styles = confirmStyles, .name = u"BtnLogin"});
        AddButton(CANCEL, TEXT_CANCEL, {.styles = cancelStyles, .name = u"BtnCancel"});
    }
    void PlaceButtons(CFrameMargins& margins) const {
        const FrameMarginsParams size = {.width = FrameExactly(100)};
        margins.Place(Child(CANCEL), FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT, size);
        margins.Place(Child(CONFIRM), FRAME_MARGINS_TOP | FRAME_MARGINS_RIGHT | FRAME_MARGINS_CONSUME_Y,
                      size);
    }
    void PlaceLine(CFrameMargins& margins, uint32_t code, const FrameMarginsParams& size = {}) const {
        margins.PlaceRow(Child(code), size);
        margins.Shrink(GAP, FRAME_MARGINS_TOP);
    }
};

constexpr TFrameNotify<> ENTRY_NOTIFY_ACTIVATED;

class CEntry final : public CActPanel {
    enum { NAME };

public:
    static FrameRecipe Base() { return CtlDefProc(); }

    void OnFrameCreate(const std::u16string& name) {
        AddText(NAME, TextEncodeId(TEXT_ID_LITERAL, name),
                {.styles = CTLTEXT_STYLE_VCENTER | CTLTEXT_STYLE_SINGLE_LINE});
    }
    void Arrange(CFrameMargins& margins) override {
        constexpr float height = 32;
        margins.Shrink(GAP, FRAME_MARGINS_LEFT | FRAME_MARGINS_RIGHT);
        margins.PlaceRow(Child(NAME), {.height = FrameExactly(height)});
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            UiArtDrawHighlight(m_frame, UiRectGrow(update.frameRect, -2), FRAME_CONTENT_BACKGROUND,
                               m_isSelected, false);
    }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        FrameNotify(m_frame, CTL_ITEM_NOTIFY_WANTS_SELECTION);
        if (mouse.flags & FRAME_MOUSE_DOUBLE_CLICK) FrameNotify(m_frame, ENTRY_NOTIFY_ACTIVATED);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_ITEM_MSG_SELECT, [&] { Select(true); });
        msg.On(CTL_ITEM_MSG_DESELECT, [&] { Select(false); });
    }

private:
    void Select(bool isSelected) {
        m_isSelected = isSelected;
        CtlTextSetColor(Child(NAME), isSelected ? UI_COLOR_GOLD : UI_COLOR_TEXT);
        FrameClearContent(m_frame);
    }

    bool m_isSelected = false;
};
constinit const TFrameProc<std::u16string> EntryProc = FrameProcOf<CEntry>("ActAccountEntry");

class CChooseAccount final : public CPortalDialog {
    enum { INTRO, LIST };

public:
    void OnFrameCreate() {
        CPortalDialog::OnFrameCreate();
        AddMarkup(INTRO, TEXT_CHOOSE_ACCOUNT);
        const FrameId list = AddSelectList(LIST);
        FrameAddClass(list, UiCtlPanelProc());
        AddButtons();

        CtlFrameListSetSortHandler(list, [this](FrameId a, FrameId b) {
            return CtlTextSelectableCompare(m_names[FrameGetChildCode(a)], m_names[FrameGetChildCode(b)]) > 0;
        });
        for (const NetAccountName& name : NetGameClientPortalGetGameAccounts()) m_names.Emplace(name.View());
        for (uint32_t i = 0; i < m_names.Count(); ++i) CtlFrameListAddItem(list, 0, i, EntryProc(m_names[i]));
        if (const FrameId first = CtlFrameListGetRelativeItem(list, CTL_FRAMELIST_FIRST))
            CtlFrameListSelect(list, FrameGetChildCode(first));
        UpdateControls();
    }

    void Arrange(CFrameMargins& margins) override {
        constexpr float listHeight = 170;
        margins.Shrink(GAP, FRAME_MARGINS_EDGES);
        PlaceLine(margins, INTRO);
        PlaceLine(margins, LIST, {.height = FrameExactly(listHeight)});
        PlaceButtons(margins);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        CPortalDialog::OnFrameNotify(notify);
        notify.On(LIST, CTL_FRAMELIST_NOTIFY_SELECTED, [&] { UpdateControls(); });
        notify.On(LIST, CTL_FRAMELIST_NOTIFY_ITEM,
                  [&](const FrameNotifyMsg& item) { item.On(ENTRY_NOTIFY_ACTIVATED, [&] { Choose(); }); });
        notify.On(CONFIRM, CTL_BTN_NOTIFY_CLICKED, [&] { Choose(); });
    }

private:
    // Null without a selection, and when the selected account is already logged in.
    const std::u16string* GetChoice() const {
        const std::optional<uint32_t> selected = CtlFrameListGetSelection(Child(LIST));
        const bool isCurrent =
            selected && NetGameClientIsLoggedIn() && m_names[*selected] == NetGameClientGetAccountName();
        return selected && !isCurrent ? &m_names[*selected] : nullptr;
    }
    void UpdateControls() override { Enable(CONFIRM, GetChoice()); }
    void Choose() const {
        if (const std::u16string* name = GetChoice()) FrameNotify(m_frame, ACT_CHOOSE_NOTIFY_CHOSEN, *name);
    }

    TArray<std::u16string> m_names;  // by the entries' codes
};

class CSecondFactor final : public CPortalDialog {
    enum { INTRO, HELP, LABEL, CODE, TRUST };

public:
    void OnFrameCreate(ENetSecondFactor kind) {
        constexpr size_t digitsMax = 8;
        CPortalDialog::OnFrameCreate();
        AddMarkup(INTRO, kind == NET_SECOND_FACTOR_EMAIL ? TEXT_FACTOR_BY_MAIL : TEXT_FACTOR_BY_DEVICE);
        AddMarkup(HELP, TextEncodeId(TEXT_FACTOR_HELP, StrFromUtf8(UrlGet(ACT_URL_SECURITY))));
        AddLabel(LABEL, TEXT_FACTOR_CODE);
        CtlEditSetMaxLength(
            Create(CODE, UiCtlEditProc(), CTL_EDIT_STYLE_NUMERIC | CTL_EDIT_STYLE_SECRET, u"Code"),
            digitsMax + 1);
        AddCheckBox(TRUST, TEXT_FACTOR_TRUST, true, u"Trust");
        AddButtons(CTL_BTN_STYLE_DEFAULT, CTL_BTN_STYLE_CANCEL);
        FrameSetFocus(Child(CODE));
    }

    void Arrange(CFrameMargins& margins) override {
        constexpr float codeWidth = 100;
        margins.Shrink(GAP, FRAME_MARGINS_EDGES);
        PlaceLine(margins, INTRO);
        margins.PlaceRow(Child(LABEL));
        margins.Place(Child(CODE), FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_Y,
                      {.width = FrameExactly(codeWidth)});
        margins.Shrink(GAP, FRAME_MARGINS_TOP);
        PlaceLine(margins, TRUST);
        PlaceLine(margins, HELP);
        PlaceButtons(margins);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        CPortalDialog::OnFrameNotify(notify);
        notify.On(CONFIRM, CTL_BTN_NOTIFY_CLICKED, [&] {
            NetGameClientPortalLoginSecondary(CtlEditGetSecret(Child(CODE)).View(),
                                              CtlBtnIsChecked(Child(TRUST)));
            m_isSent = true;
            UpdateControls();
        });
    }

private:
    void UpdateControls() override { Enable(CONFIRM, !m_isSent); }

    bool m_isSent = false;
};

}  // namespace

constinit const TFrameProc<> ActDlgChooseAccountProc = FrameProcOf<CChooseAccount>("ActDlgChooseAccount");
constinit const TFrameProc<ENetSecondFactor> ActDlgSecondFactorProc =
    FrameProcOf<CSecondFactor>("ActDlgSecondFactor");
