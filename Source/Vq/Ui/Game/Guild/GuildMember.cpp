// The row of a guild member, with a menu of actions.
#include "Base/Os/Calendar.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Vq/Const/ConstTime.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Game/Actions/Assets.h"
#include "Vq/Ui/Game/Controls/GmCtlPersonRow.h"
#include "Vq/Ui/Game/Guild/Assets.h"
#include "Vq/Ui/Game/Guild/GuildPages.h"
#include "Vq/Ui/Game/Guild/GuildTransaction.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Widgets/Assets.h"

namespace {

constexpr uint32_t ACTION_WHISPER = TRANSACTIONS;

struct Action {
    EGuildTransaction type;
    TextId entry, question;
};
constexpr Action ACTIONS[] = {
    {TRANSACTION_DEMOTE, TEXT_GUILD_DEMOTE.id, TEXT_GUILD_ASK_DEMOTE.id},
    {TRANSACTION_MAKE_LEADER, TEXT_GUILD_MAKE_LEADER.id, TEXT_GUILD_ASK_MAKE_LEADER.id},
    {TRANSACTION_LEADER_LEAVE, TEXT_GUILD_DISSOLVE.id, TEXT_GUILD_ASK_DISSOLVE.id},
    {TRANSACTION_REMOVE_GUEST, TEXT_GUILD_REMOVE_GUEST.id, TEXT_GUILD_ASK_REMOVE_GUEST.id},
    {TRANSACTION_KICK, TEXT_GUILD_KICK.id, TEXT_GUILD_ASK_KICK.id},
    {TRANSACTION_LEAVE, TEXT_GUILD_LEAVE.id, TEXT_GUILD_ASK_LEAVE.id},
    {TRANSACTION_PROMOTE, TEXT_GUILD_PROMOTE.id, TEXT_GUILD_ASK_PROMOTE.id},
    {TRANSACTION_CANCEL_MEMBER_INVITE, TEXT_GUILD_CANCEL_INVITE.id, TEXT_GUILD_ASK_CANCEL_INVITE.id},
};
const Action& GetAction(uint32_t type) { return *std::ranges::find(ACTIONS, type, &Action::type); }

CodedView GetStatusText(uint32_t status) {
    constexpr TextId TEXTS[GUILD_MEMBER_STATUSES] = {TEXT_PERSON_OFFLINE.id, TEXT_PERSON_ONLINE.id,
                                                     TEXT_PERSON_BUSY.id, TEXT_PERSON_AWAY.id};
    return TextEncodeId(TEXTS[status]);
}
class CMemberTip final : public CUiPanel {
    enum { CHARACTER, NAME, DETAILS };

public:
    static FrameRecipe Base() { return UiCtlTipProc(); }

    void OnFrameCreate(uint32_t id) {
        m_id = id;
        FrameIgnoreMouse(m_frame);
        AddText(CHARACTER, TEXT_ID_EMPTY, {.textStyle = TEXT_STYLE_HEADER2});
        AddText(NAME, TEXT_ID_EMPTY);
        AddMarkup(DETAILS, TEXT_ID_EMPTY);
        FrameRegisterMsg(m_frame, UI_MSG_GUILD_MEMBER_UPDATE);
        Show();
    }
    void OnFrameTimer(const FrameMsgTimer&) override { Show(); }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_GUILD_MEMBER_UPDATE, [&](const UiGuildMemberUpdate& update) {
            if (update.member->id == m_id) Show();
        });
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        constexpr float widest = 300;
        CUiPanel::OnFrameMeasure({std::min(available.x, widest), available.y}, desired);
    }
    void Arrange(CFrameMargins& margins) override {
        margins.PlaceRow(Child(CHARACTER));
        if (FrameIsShown(Child(NAME))) margins.PlaceRow(Child(NAME));
        margins.Shrink(FrameGetFontHeight(m_frame), FRAME_MARGINS_TOP);
        margins.PlaceRow(Child(DETAILS));
    }

private:
    void Show() const {
        constexpr float refreshSeconds = 30;
        FrameRestartTimer(m_frame, 0, refreshSeconds);
        const GuildMember* member = GuildCliGetMember(m_id);
        if (!member) return;
        CtlTextSetCodedText(Child(CHARACTER), TextEncodeId(TEXT_ID_LITERAL, member->character.View()));
        CtlTextSetCodedText(Child(NAME), TextEncodeId(TEXT_GUILD_TIP_JOINED_AS, member->name.View()));
        FrameShow(Child(NAME), member->name.View() != member->character.View());
        CtlTextMlSetCodedText(Child(DETAILS), Describe(*member));
    }
    static CodedString Describe(const GuildMember& member) {
        CodedString text(TextEncodeId(TEXT_ID_EMPTY));
        bool isFirst = true;
        const auto add = [&](CodedView line) {
            if (!std::exchange(isFirst, false)) TextAppendId(text, TEXT_ID_LINE_BREAK);
            TextAppendCoded(text, line);
        };
        const bool isFull = member.rank >= GUILD_RANK_MEMBER;
        const CodedView date = ConstTimeFormatDateShort(OsTimeFromPackedDate(member.joinDate), false);
        add(isFull ? TextEncodeId(TEXT_GUILD_TIP_MEMBER_SINCE, date)
                   : TextEncodeId(TEXT_GUILD_TIP_INVITED_ON, date));
        if (!member.sponsor.IsEmpty()) add(TextEncodeId(TEXT_GUILD_TIP_SPONSOR, member.sponsor.View()));
        if (!isFull) return text;
        if (!member.note.IsEmpty()) add(member.note);
        const CodedView status = GetStatusText(member.status);
        const uint32_t minutes = GuildGetMinutesAway(member);
        add(minutes ? TextEncodeId(TEXT_GUILD_TIP_STATUS_SINCE, status, ConstTimeFormatElapsed(minutes * 60))
                    : TextEncodeId(TEXT_GUILD_TIP_STATUS, status));
        return text;
    }

    uint32_t m_id = 0;
};
constinit const TFrameProc<uint32_t> MemberTipProc = FrameProcOf<CMemberTip>("GuildMemberTip");

class CMemberRow final : public CGmListRow {
    enum { MENU = GM_CTL_PERSON_ROW_MENU, QUESTION = GM_CTL_PERSON_ROW_STATUS + 1 };
    static constexpr float STATUS_WIDTH = 100;

public:
    static FrameRecipe Base() { return GmCtlPersonRowProc(STATUS_WIDTH); }

    void OnFrameMouseFocus(bool isOver) override {
        if (isOver) GmCtlRowPlaceTip(m_frame);
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(MENU, UI_CTL_DROP_MENU_NOTIFY_FILL, [&] {
            if (const GuildMember* member = GetMember()) FillMenu(*member);
        });
        notify.On(MENU, UI_CTL_DROP_MENU_NOTIFY_CHOSEN, [&](uint32_t action) {
            const GuildMember* member = GetMember();
            if (!member) return;
            const std::u16string_view name = member->character;
            if (action == ACTION_WHISPER) {
                if (member->status) FrameBroadcastMsg(UI_MSG_CHAT_WHISPER, name);
                return;
            }
            m_action = GetAction(action).type;
            UiQuestionShow(m_frame, QUESTION, TextEncodeId(GetAction(action).question, name),
                           DLG_MSG_STYLE_YES_NO | DLG_MSG_STYLE_ICON_INFO);
        });
        notify.On(QUESTION, DLG_MSG_NOTIFY_YES, [&] {
            const GuildMember* member = GetMember();
            if (!member) return;
            const bool leaves = m_action == TRANSACTION_LEADER_LEAVE || m_action == TRANSACTION_LEAVE;
            GuildTransactionBegin(m_action, leaves ? GuildCliGetName(GUILD_OWN) : member->name.View());
        });
    }

private:
    const GuildMember* GetMember() const { return GuildCliGetMember(GetId()); }
    static bool IsPlayer(const GuildMember& member) {
        return std::u16string_view(member.character) == GuildCliGetCharacterName();
    }

    void Build() override {
        Create(MENU, UiCtlDropMenuProc(GmCtlMenuFaceProc({GM_CTL_PERSON_ROW_LOOK})), FRAME_STYLE_MEASURED);
        CtlTextSetFontFlags(Child(GM_CTL_PERSON_ROW_STATUS), GR_FONT_FLAG_SHADOW);
        FrameSetTip(m_frame, 0, MemberTipProc(GetId()));
    }
    void Refresh() override {
        const GuildMember* member = GetMember();
        if (!member) return;
        const EGuildRank own = GuildCliGetPlayerRank();
        const uint32_t minutes = GuildGetMinutesAway(*member);
        // Sets only what has changed, since all rows are refreshed for news of one.
        const Shown shown = {member->character, member->rank, own, member->status, minutes};
        if (std::exchange(m_shown, shown) == shown) return;
        FrameEnable(Child(MENU),
                    member->status || (GuildIsOfficer() && member->rank < own) || IsPlayer(*member));

        const bool isOnline = member->status, isInvited = member->rank == GUILD_RANK_INVITED;
        const uint32_t color = isInvited ? UI_COLOR_TEXT : isOnline ? UI_COLOR_GOLD : UI_COLOR_DISABLED;
        GmPerson person = {.name = CodedString(TextEncodeId(TEXT_ID_LITERAL, member->character.View())),
                           .color = color,
                           .statusColor = color,
                           .whisperTo = isOnline ? std::u16string(member->character) : std::u16string()};
        if (!isInvited)
            person.status =
                CodedString(minutes ? ConstTimeFormatElapsed(minutes * 60) : GetStatusText(member->status));
        GmCtlPersonRowShow(m_frame, person);
    }

    // Separators divide the actions into groups.
    void FillMenu(const GuildMember& member) const {
        const FrameId menu = Child(MENU);
        bool isFirst = true;
        const auto addGroup = [&](std::initializer_list<EGuildTransaction> types) {
            if (types.size() && !std::exchange(isFirst, false)) UiCtlDropMenuAddSeparator(menu);
            for (const EGuildTransaction type : types)
                UiCtlDropMenuAdd(
                    menu,
                    {.value = type,
                     .text = CodedString(TextEncodeId(GetAction(type).entry, member.character.View()))});
        };
        if (IsPlayer(member)) return FillOwnMenu(menu, addGroup);
        if (member.status) {
            isFirst = false;
            UiCtlDropMenuAdd(menu,
                             {.value = ACTION_WHISPER,
                              .text = CodedString(TextEncodeId(TEXT_CHAR_WHISPER, member.character.View()))});
        }
        const EGuildRank own = GuildCliGetPlayerRank(), rank = member.rank;
        if (own < GUILD_RANK_OFFICER) return;
        if (rank == GUILD_RANK_INVITED) return addGroup({TRANSACTION_CANCEL_MEMBER_INVITE});
        if (rank == GUILD_RANK_GUEST) return addGroup({TRANSACTION_REMOVE_GUEST});
        const bool leads = own == GUILD_RANK_LEADER;
        if (rank == GUILD_RANK_MEMBER)
            leads ? addGroup({TRANSACTION_PROMOTE, TRANSACTION_KICK, TRANSACTION_MAKE_LEADER})
                  : addGroup({TRANSACTION_PROMOTE, TRANSACTION_KICK});
        else if (leads)
            addGroup({TRANSACTION_KICK, TRANSACTION_MAKE_LEADER, TRANSACTION_DEMOTE});
    }
    static void FillOwnMenu(FrameId menu, const auto& addGroup) {
        const EGuildRank rank = GuildCliGetPlayerRank();
        if (rank < GUILD_RANK_MEMBER) return;
        if (rank != GUILD_RANK_LEADER) return addGroup({TRANSACTION_LEAVE});
        const GuildAllianceEntry* own = GuildCliAllianceNext(nullptr);
        const bool leadsOthers = GuildCliIsAllianceLeader() && own && GuildCliAllianceNext(own);
        if (!leadsOthers && GuildCliCountHighRanks() <= 1) return addGroup({TRANSACTION_LEADER_LEAVE});
        const TextId why =
            leadsOthers ? TEXT_GUILD_FAULT_LEADS_ALLIANCE.id : TEXT_GUILD_FAULT_LEADER_STAYS.id;
        UiCtlDropMenuAddDisabled(menu, {.value = TRANSACTION_LEADER_LEAVE,
                                        .text = CodedString(TextEncodeId(why, GuildCliGetName(GUILD_OWN)))});
    }

    struct Shown {
        GuildMemberName character = {};
        EGuildRank rank = GUILD_RANK_NONE, own = GUILD_RANK_NONE;
        uint32_t status = 0, minutes = 0;

        bool operator==(const Shown&) const = default;
    };
    Shown m_shown;
    EGuildTransaction m_action = TRANSACTION_NONE;
};

}  // namespace

constinit const TFrameProc<uint32_t> GuildMemberProc = FrameProcOf<CMemberRow>("GuildMember");
