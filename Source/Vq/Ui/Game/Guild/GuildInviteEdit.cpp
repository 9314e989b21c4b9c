// The box with which the player invites somebody to the guild. The server takes the fee.
#include "Engine/Controls/Edit/CtlEdit.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Vq/Const/ConstGuild.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Item/ItemType.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Game/Guild/Assets.h"
#include "Vq/Ui/Game/Guild/GuildPages.h"
#include "Vq/Ui/Game/Guild/GuildTransaction.h"
#include "Vq/Ui/Game/ItemParts/GmGold.h"
#include "Vq/Ui/Game/Panels/GmCtlEdit.h"

namespace {

struct Kind {
    size_t nameRoom;  // with a terminator
    EGuildTransaction transaction;
    TextId question, tooPoor;
};
constexpr Kind KINDS[GUILD_INVITE_KINDS] = {
    {32, TRANSACTION_INVITE_ALLIANCE, TEXT_GUILD_ASK_INVITE_ALLIANCE.id, TEXT_GUILD_POOR_ALLIANCE.id},
    {20, TRANSACTION_INVITE_GUEST, TEXT_GUILD_ASK_INVITE_GUEST.id, TEXT_GUILD_POOR_GUEST.id},
    {20, TRANSACTION_INVITE_MEMBER, TEXT_GUILD_ASK_INVITE_MEMBER.id, TEXT_GUILD_POOR_MEMBER.id},
};

class CInviteEdit final : public CUiPanel {
    enum { INVITE, NAME, GOLD, BOX, QUESTION };

public:
    void OnFrameCreate(EGuildInviteKind kind) {
        m_kind = KINDS[kind];
        m_price = ConstGuildGetInvitePrice(kind);
        FrameIgnoreMouse(m_frame);
        Create(INVITE, UiCtlExpandPlusProc(), FRAME_STYLE_MEASURED | FRAME_STYLE_DISABLED);
        Create(NAME, GmCtlEditProc(),
               FRAME_STYLE_MEASURED | CTL_EDIT_STYLE_ALPHA | CTL_EDIT_STYLE_NUMERIC |
                   CTL_EDIT_STYLE_MULTIWORD | CTL_EDIT_STYLE_CAPITALIZE | CTL_EDIT_STYLE_ENABLE_IME);
        CtlEditSetMaxLength(Child(NAME), m_kind.nameRoom);
        Create(GOLD, GmGoldProc(), FRAME_STYLE_MEASURED | GOLD_STYLE_AFFORD | GOLD_STYLE_NO_DRAG);
        FrameSendMsg(Child(GOLD), GOLD_MSG_SET_AMOUNT, m_price);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(NAME, CTL_EDIT_NOTIFY_CHANGED, [&] { Show(); });
        notify.On(NAME, CTL_EDIT_NOTIFY_ENTER, [&] { CtlBtnClick(Child(INVITE)); });
        notify.On(INVITE, CTL_BTN_NOTIFY_CLICKED, [&] { Ask(); });
        notify.On(QUESTION, DLG_MSG_NOTIFY_YES, [&] {
            GuildTransactionBegin(m_kind.transaction, GetName());
            CtlEditSetText(Child(NAME), {});
            Show();
        });
    }

    void Arrange(CFrameMargins& margins) override {
        constexpr float gap = 4;
        const uint32_t beside = FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X;
        margins.Place(Child(INVITE), FRAME_MARGINS_LEFT | beside);
        margins.Shrink(gap, FRAME_MARGINS_LEFT);
        margins.Place(Child(GOLD), FRAME_MARGINS_RIGHT | beside);
        margins.Shrink(gap, FRAME_MARGINS_RIGHT);
        margins.Place(Child(NAME), FRAME_MARGINS_FILL_X | FRAME_MARGINS_CENTER);
    }

private:
    std::u16string GetName() const { return CtlEditGetText(Child(NAME)); }

    void Show() const { FrameEnable(Child(INVITE), !GetName().empty()); }

    void Ask() {
        const std::u16string name = GetName();
        if (name.empty()) return;
        for (const uint32_t answered : {BOX, QUESTION}) FrameDestroy(Child(answered));
        const uint32_t gold = ItemCliGetGold();
        if (gold < m_price) {
            UiMsgBoxCreate(m_frame, BOX,
                           TextEncodeId(m_kind.tooPoor, ItemFormatGold(m_price - gold, true), name));
            return;
        }
        UiQuestionShow(m_frame, QUESTION, TextEncodeId(m_kind.question, ItemFormatGold(m_price, true), name));
    }

    Kind m_kind = KINDS[GUILD_INVITE_MEMBER];
    uint32_t m_price = 0;
};

class CInviteHint final : public CFrameClass {
public:
    static FrameRecipe Base(const CodedString& text) { return CtlTextMlProc(text); }
    void OnFrameCreate() { CtlTextMlSetFontFlags(m_frame, GR_FONT_FLAG_SHADOW); }
};

}  // namespace

constinit const TFrameProc<CodedString> GuildInviteHintProc = FrameProcOf<CInviteHint>("GuildInviteHint");
constinit const TFrameProc<EGuildInviteKind> GuildInviteEditProc =
    FrameProcOf<CInviteEdit>("GuildInviteEdit");
