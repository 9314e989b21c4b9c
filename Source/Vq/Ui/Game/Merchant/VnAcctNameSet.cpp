// The page on which the player chooses the character whose name stands for the whole account.
#include "Engine/Controls/Edit/CtlEdit.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Text/Assets.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Chat/ChatEdit.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Dialog/GmNameEdit.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Merchant/Assets.h"
#include "Vq/Ui/Game/Merchant/VnPage.h"
#include "Vq/Ui/Game/Merchant/VnPages.h"

namespace {

std::u16string_view GetCurrent() {
    const CharAcctData* data = CharCliGetAcctNameData();
    return data ? std::u16string_view(data->name) : std::u16string_view();
}

class CAcctNameItem final : public CUiPanel {
    enum { NAME, CURRENT };

public:
    static FrameRecipe Base() { return GmCtlRowProc(); }

    void OnFrameCreate(const std::u16string& name) {
        GmCtlRowSetTitle(m_frame, AddText(NAME, TextEncodeId(TEXT_ID_LITERAL, name),
                                          {.fontFlags = GR_FONT_FLAG_GLOW, .styles = CTLTEXT_STYLE_VCENTER}));
        if (name == GetCurrent())
            AddText(CURRENT, TEXT_VN_ACCOUNT_CURRENT,
                    {.textStyle = TEXT_STYLE_DEEMPHASIS,
                     .fontFlags = GR_FONT_FLAG_GLOW,
                     .styles = CTLTEXT_STYLE_VCENTER});
    }
    void OnFrameGetInsets(FrameInsets& insets) override { insets = {0, 2, 0, 2}; }
    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(4, FRAME_MARGINS_LEFT | FRAME_MARGINS_RIGHT);
        margins.Place(Child(CURRENT), FRAME_MARGINS_RIGHT | FRAME_MARGINS_FILL_Y | FRAME_MARGINS_CONSUME_X);
        margins.Place(Child(NAME), FRAME_MARGINS_FILL);
    }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        constexpr float height = 28;
        desired = {available.x, height};
    }
};
constinit const TFrameProc<std::u16string> VnAcctNameItemProc = FrameProcOf<CAcctNameItem>("VnAcctNameItem");

class CAcctNameConfirm final : public CFrameClass {
public:
    static FrameRecipe Base() { return UiCtlDlgProc(); }

    void OnFrameCreate(const std::u16string& name) {
        constexpr size_t maxLength = 20;
        m_name = name;
        GmNameEditCreate(m_frame, TextEncodeId(TEXT_VN_ACCOUNT_CONFIRM, name),
                         TextEncodeId(TEXT_VN_ACCOUNT_ACCEPT),
                         CTL_EDIT_STYLE_ALPHA | CTL_EDIT_STYLE_NUMERIC | CTL_EDIT_STYLE_MULTIWORD);
        CtlEditSetMaxLength(Child(NAME_EDIT_BOX), maxLength + 1);
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        GmNameEditValidate(m_frame, m_name, notify);
        // Capitals must match too, which GmNameEditValidate doesn't ask for.
        notify.On(NAME_EDIT_BOX, CTL_EDIT_NOTIFY_CHANGED, [&] {
            FrameEnable(Child(NAME_EDIT_CONFIRM), CtlEditGetText(Child(NAME_EDIT_BOX)) == m_name);
        });
    }
    void Arrange(CFrameMargins& margins) override { GmNameEditLayout(m_frame, margins); }

private:
    std::u16string m_name;
};
constinit const TFrameProc<std::u16string> VnAcctNameConfirmProc =
    FrameProcOf<CAcctNameConfirm>("VnAcctNameConfirm");

class CAcctNameSet final : public CVnPage {
    void Build(const VnServiceParam&) override {
        for (size_t i = 0; const auto character = NetGameClientGetCharacter(i); ++i)
            if (!character->isDeleted) AddName(character->name);

        AddName(ChatCopyName(CharCliPlayerGetCharName(MissionCliGetPlayerId())));
        std::ranges::sort(m_names);

        AddHelp(TEXT_VN_ACCOUNT_HELP);
        AddList([this](uint32_t id) { return VnAcctNameItemProc(GetName(id)); });
        AddButtons({TEXT_VN_ACCOUNT_ACCEPT, u"BtnAccept", SOUND_BOUGHT});
        FrameSetForm(m_frame, u"VnAcctNameSet");
    }
    void AddName(std::u16string_view name) {
        if (!name.empty() && std::ranges::find(m_names, name) == m_names.end())
            m_names.Add(std::u16string(name));
    }

    // The names' ids count from 1.
    void List(TArray<GmCtlGroup>& groups) override {
        GmCtlGroup all;
        for (uint32_t id = 1; id <= m_names.Count(); ++id) all.ids.Add(id);
        groups.Add(std::move(all));
    }
    const std::u16string& GetName(uint32_t id) const { return m_names[id - 1]; }

    bool CanAct() const override { return GetChosen() && GetName(GetChosen()) != GetCurrent(); }
    CodedView GetQuestion() const override {
        return TextEncodeId(TEXT_VN_ACCOUNT_CONFIRM, GetName(GetChosen()));
    }
    void Ask(CodedView) const override {
        FrameDestroy(Child(QUESTION));
        Create(QUESTION, VnAcctNameConfirmProc(GetName(GetChosen())), FRAME_STYLE_POPUP | FRAME_STYLE_MODAL);
        FrameEnable(Child(ACT), false);
    }
    void ShowState() override {
        if (Child(QUESTION)) FrameEnable(Child(ACT), false);
    }
    void OnPageNotify(FrameNotifyMsg& notify) override {
        notify.On(QUESTION, NAME_EDIT_NOTIFY_ACCEPTED, [&](std::u16string_view) { Confirm(); });
        notify.On(QUESTION, NAME_EDIT_NOTIFY_CANCELLED, [&] {
            FrameDestroy(Child(QUESTION));
            Refresh();
        });
    }

    bool Act() override {
        m_asked = GetName(GetChosen());
        CharCliAcctNameSet(m_asked);
        return true;
    }
    void OnDone() override {
        CommCliPostCodedText(COMM_TYPE_NOTICE, TextEncodeId(TEXT_VN_ACCOUNT_DONE, m_asked));
        FrameNotify(m_frame, VN_PAGE_NOTIFY_CLOSE);
    }

    TArray<std::u16string> m_names;
    std::u16string m_asked;
};

}  // namespace

constinit const TFrameProc<VnServiceParam> VnAcctNameSetProc = FrameProcOf<CAcctNameSet>("VnAcctNameSet");
