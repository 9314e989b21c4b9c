#include "Vq/Ui/Game/Party/PtBattleGuide.h"

#include "Base/Rtl/Log.h"
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Text/Assets.h"
#include "Vq/Const/ConstObserve.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Mission/Cli/MissionCliBoards.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Controls/GmListFollow.h"
#include "Vq/Ui/Game/Panels/GmContext.h"
#include "Vq/Ui/Game/Panels/GmCtlEdit.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgMission.h"
#include "Vq/Ui/Msg/UiMsgParty.h"

namespace {

enum : uint32_t { ICON_SWORDS, ICON_STRAW_MAN, ICON_CUP, ICON_WITHDRAW };

struct Texts {
    TextId title = TEXT_ID_NONE, description = TEXT_ID_NONE;
};
struct BattleType {
    EPartyBattleType type;
    uint32_t icon;
    TextId accept;
    Texts hall, ring;  // A type without texts for a place isn't offered there.
};
// The battles in the order of the list.
constexpr BattleType TYPES[] = {
    {PARTY_BATTLE_TOURNAMENT_REGISTER,
     ICON_CUP,
     TEXT_BATTLE_REGISTER.id,
     {TEXT_HALL_REGISTER.id, TEXT_HALL_REGISTER_IS.id},
     {TEXT_RING_REGISTER.id, TEXT_RING_REGISTER_IS.id}},
    {PARTY_BATTLE_TOURNAMENT_SOON,
     ICON_CUP,
     TEXT_BATTLE_REGISTER.id,
     {TEXT_HALL_SOON.id, TEXT_HALL_SOON_IS.id},
     {TEXT_RING_SOON.id, TEXT_RING_SOON_IS.id}},
    {PARTY_BATTLE_TOURNAMENT_WITHDRAW,
     ICON_WITHDRAW,
     TEXT_BATTLE_WITHDRAW.id,
     {TEXT_HALL_WITHDRAW.id, TEXT_HALL_WITHDRAW_IS.id},
     {TEXT_RING_WITHDRAW.id, TEXT_RING_WITHDRAW_IS.id}},
    {PARTY_BATTLE_PRACTICE,
     ICON_STRAW_MAN,
     TEXT_BATTLE_FIGHT.id,
     {TEXT_HALL_PRACTICE.id, TEXT_HALL_PRACTICE_IS.id},
     {TEXT_RING_PRACTICE.id, TEXT_RING_PRACTICE_IS.id}},
    {PARTY_BATTLE_SPARRING,
     ICON_SWORDS,
     TEXT_BATTLE_FIGHT.id,
     {},
     {TEXT_RING_SPARRING.id, TEXT_RING_SPARRING_IS.id}},
    {PARTY_BATTLE_CHALLENGE,
     ICON_SWORDS,
     TEXT_BATTLE_CHALLENGE.id,
     {TEXT_HALL_NAMED.id, TEXT_HALL_NAMED_IS.id},
     {TEXT_RING_NAMED.id, TEXT_RING_NAMED_IS.id}},
    {PARTY_BATTLE_CHALLENGED,
     ICON_SWORDS,
     TEXT_BATTLE_FIGHT.id,
     {TEXT_HALL_ACCEPT.id, TEXT_HALL_ACCEPT_IS.id},
     {TEXT_RING_ACCEPT.id, TEXT_RING_ACCEPT_IS.id}},
    {PARTY_BATTLE_RATED,
     ICON_SWORDS,
     TEXT_BATTLE_CHALLENGE.id,
     {TEXT_HALL_RATED.id, TEXT_HALL_RATED_IS.id},
     {TEXT_RING_RATED.id, TEXT_RING_RATED_IS.id}},
    {PARTY_BATTLE_FIELD,
     ICON_SWORDS,
     TEXT_BATTLE_FIGHT.id,
     {TEXT_HALL_FIELD.id, TEXT_HALL_FIELD_IS.id},
     {TEXT_RING_FIELD.id, TEXT_RING_FIELD_IS.id}},
};

bool IsHall() { return MissionCliGetMissionType() == MISSION_TYPE_GUILD_HALL; }

const BattleType* GetType(const PartyBattle& battle) {
    const auto type = std::ranges::find(TYPES, *battle.type, &BattleType::type);
    return type == std::end(TYPES) ? nullptr : type;
}
const Texts& GetTexts(const BattleType& type) { return IsHall() ? type.hall : type.ring; }

bool IsOfTournament(const PartyBattle& battle) {
    return *battle.type == PARTY_BATTLE_TOURNAMENT_REGISTER ||
           *battle.type == PARTY_BATTLE_TOURNAMENT_WITHDRAW;
}

bool IsOffered(const PartyBattle& battle) {
    const BattleType* type = GetType(battle);
    return *battle.id && type && GetTexts(*type).title != TEXT_ID_NONE &&
           (!IsOfTournament(battle) || MissionCliTournGet(battle.tournament));
}

TArray<uint32_t> GetOffered() {
    TArray<const PartyBattle*> battles;
    for (uint32_t cursor = 0; const PartyBattle* battle = PartyCliBattleNext(cursor);) {
        if (!IsOffered(*battle)) continue;
        battles.Add(battle);
        if (*battle->type == PARTY_BATTLE_TOURNAMENT_SOON)
            LogPrintf(LOG_PERF,
                      "Battle type %u is not being handled by CBattleGuideFrame::BattleTypeToSortCodeLut()!",
                      *battle->type);
    }
    std::ranges::stable_sort(battles, {}, [](const PartyBattle* battle) { return GetType(*battle); });
    TArray<uint32_t> ids;
    for (const PartyBattle* battle : battles) ids.Add(*battle->id);
    return ids;
}

class CBattleGuideItem final : public CGmListRow {
    enum { ICON, TITLE, DESCRIPTION };
    static constexpr float ICON_SIZE = 64;

    void Build() override {
        Create(ICON, CtlImageListProc({UiArtGetImages<PICTURE_PT_BATTLES>(), 0}), FRAME_STYLE_PARENT_LAYOUT);
        AddText(TITLE, TEXT_ID_EMPTY, {.textStyle = TEXT_STYLE_HEADER2});
        AddText(DESCRIPTION, TEXT_ID_EMPTY);
    }
    void Refresh() override {
        const PartyBattle* battle = PartyCliBattleGet(GetId());
        if (!battle || !IsOffered(*battle)) return;
        const BattleType& type = *GetType(*battle);
        const Texts& texts = GetTexts(type);
        CtlImageListSetIndex(Child(ICON), type.icon);
        if (IsOfTournament(*battle)) {
            const MissionMsgTournament& tournament = MissionCliTournGet(battle->tournament)->info;
            CtlTextSetCodedText(Child(TITLE), TextEncodeId(texts.title, TextEncodeId(tournament.name)));
            CtlTextSetCodedText(
                Child(DESCRIPTION),
                TextEncodeId(texts.description, tournament.ticketCount,
                             TextEncodeId(ConstTournamentGetTicketName(tournament.ticketType)),
                             tournament.counts.waiting));
            return;
        }
        CtlTextSetCodedText(Child(TITLE), TextEncodeId(texts.title, battle->name.View()));
        CtlTextSetCodedText(Child(DESCRIPTION),
                            TextEncodeId(texts.description, battle->name.View(), battle->partySize));
    }
    void Arrange(CFrameMargins& margins) override {
        const float gap = std::ceil(FrameGetFontHeight(m_frame) / 2);
        margins.Shrink(gap, FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP);
        margins.Shrink(2 * gap, FRAME_MARGINS_BOTTOM);
        margins.Place(Child(ICON), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP,
                      {FrameExactly(ICON_SIZE), FrameExactly(ICON_SIZE)});
        margins.Shrink(ICON_SIZE + gap, FRAME_MARGINS_LEFT);
        margins.PlaceRow(Child(TITLE));
        margins.PlaceRow(Child(DESCRIPTION));
    }
};
constinit const TFrameProc<uint32_t> ItemProc = FrameProcOf<CBattleGuideItem>("PtBattleGuideItem");

class CBattleGuideFrame final : public CUiPanel {
    enum { ACCEPT, CANCEL, DETAILS, QUESTION, NAME, BATTLES, LABEL };

public:
    void OnFrameCreate() {
        constexpr uint32_t guildNameRoom = 32, playerNameRoom = 20;
        FrameSetTitle(m_frame, TextEncodeId(IsHall() ? TEXT_BATTLES_HALL.id : TEXT_BATTLES_RING.id));
        AddButton(ACCEPT, TEXT_BATTLE_CHOOSE);
        AddButton(CANCEL, TEXT_CANCEL);
        AddButton(DETAILS, TEXT_BATTLE_DETAILS);
        AddText(LABEL, IsHall() ? TEXT_BATTLE_GUILD_NAME.id : TEXT_BATTLE_RIVAL_NAME.id,
                {.styles = CTLTEXT_STYLE_VCENTER});
        Create(NAME, GmCtlEditProc().WithFlags(GM_CTL_EDIT_KEEP_ON_ENTER),
               FRAME_STYLE_MEASURED | CTL_EDIT_STYLE_NO_NEWLINE | CTL_EDIT_STYLE_CAPITALIZE |
                   CTL_EDIT_STYLE_ENABLE_IME);
        CtlEditSetMaxLength(Child(NAME), IsHall() ? guildNameRoom : playerNameRoom);
        CtlEditSetText(Child(NAME), GetLastName());
        FrameAddClass(AddSelectList(BATTLES), UiCtlPanelProc());
        const uint32_t last = GmContextGet().battleGuideSelection;
        List();
        for (const uint32_t id : GetOffered())
            if (*PartyCliBattleGet(id)->type == last) {
                CtlFrameListSelect(Child(BATTLES), id);
                break;
            }
        Show();
        FrameRegisterMsg(m_frame, UI_MSG_PARTY_BATTLES_CHANGED, UI_MSG_MISSION_TOURN_LIST);
    }
    void OnFrameClose(bool&) override { PartyCliCancelEnterMission(); }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_PARTY_BATTLES_CHANGED, [&] { List(); });
        msg.On(UI_MSG_MISSION_TOURN_LIST, [&] { List(); });
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(ACCEPT, CTL_BTN_NOTIFY_CLICKED, [&] { Accept(); });
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] { FrameClose(m_frame); });
        notify.On(DETAILS, CTL_BTN_NOTIFY_CLICKED, [&] {
            if (const PartyBattle* battle = GetSelected())
                FrameBroadcastMsg(UI_MSG_TOURNAMENT_WINDOW_SHOW, battle->tournament);
        });
        notify.On(QUESTION, DLG_MSG_NOTIFY_YES, [&] {
            PartyCliBattleChooseByTournament(m_askedTournament);
            FrameDestroy(m_frame);
        });
        notify.On(NAME, CTL_EDIT_NOTIFY_CHANGED, [&] {
            GetLastName() = CtlEditGetText(Child(NAME));
            Show();
        });
        notify.On(NAME, CTL_EDIT_NOTIFY_ENTER, [&] { CtlBtnClick(Child(ACCEPT)); });
        notify.On(BATTLES, CTL_FRAMELIST_NOTIFY_SELECTED, [&](uint32_t) { Show(); });
        notify.On(BATTLES, CTL_FRAMELIST_NOTIFY_DESELECTED, [&](uint32_t) { Show(); });
        notify.On(BATTLES, CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& item) {
            item.On(GM_CTL_ROW_NOTIFY_ACTIVATED, [&] { CtlBtnClick(Child(ACCEPT)); });
        });
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr float buttonWidthMin = 100, gap = 3, labelGap = 5;
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
        UiCtlBtnPlaceRow(margins, {Child(CANCEL), Child(ACCEPT), Child(DETAILS)}, 0,
                         FrameAtLeast(buttonWidthMin));
        margins.Shrink(gap, FRAME_MARGINS_BOTTOM);
        if (FrameIsShown(Child(NAME))) {
            const Coord2f label = FrameMeasureUnbounded(Child(LABEL));
            const float height = std::max(label.y, FrameMeasureUnbounded(Child(NAME)).y);
            CFrameMargins row = margins;
            row.Place(Child(LABEL), FRAME_MARGINS_LEFT | FRAME_MARGINS_BOTTOM | FRAME_MARGINS_CONSUME_X,
                      {.height = FrameExactly(height)});
            row.Shrink(labelGap, FRAME_MARGINS_LEFT);
            row.PlaceBottomRow(Child(NAME), {.height = FrameExactly(height)});
            margins.Shrink(height + gap, FRAME_MARGINS_BOTTOM);
        }
        margins.Place(Child(BATTLES), FRAME_MARGINS_FILL);
    }

private:
    std::u16string& GetLastName() const {
        return IsHall() ? GmContextGet().battleGuideGuildOpponent : GmContextGet().battleGuideDuelOpponent;
    }
    const PartyBattle* GetSelected() const {
        const std::optional<uint32_t> id = CtlFrameListGetSelection(Child(BATTLES));
        const PartyBattle* battle = id ? PartyCliBattleGet(*id) : nullptr;
        return battle && IsOffered(*battle) ? battle : nullptr;
    }

    void List() {
        const TArray<uint32_t> ids = GetOffered();
        GmListFollow(Child(BATTLES), ids, ItemProc);
        const bool isAskedOffered = std::ranges::any_of(
            ids, [&](uint32_t id) { return PartyCliBattleGet(id)->tournament == m_askedTournament; });
        if (!isAskedOffered) FrameDestroy(Child(QUESTION));
        Show();
    }

    void Show() const {
        const PartyBattle* battle = GetSelected();
        const uint32_t type = battle ? *battle->type : PARTY_BATTLE_TYPES;
        GmContextGet().battleGuideSelection = type;
        CtlBtnSetCodedText(Child(ACCEPT),
                           TextEncodeId(battle ? GetType(*battle)->accept : TEXT_BATTLE_CHOOSE.id));
        FrameEnable(Child(ACCEPT), battle && MayAccept(*battle));
        FrameShow(Child(DETAILS), battle && type >= PARTY_BATTLE_TOURNAMENT_REGISTER);
        for (const uint32_t code : {NAME, LABEL}) FrameShow(Child(code), type == PARTY_BATTLE_CHALLENGE);
        FrameInvalidateLayout(m_frame);
    }
    bool MayAccept(const PartyBattle& battle) const {
        constexpr uint32_t ticketThatBinds = 1;
        switch (*battle.type) {
            case PARTY_BATTLE_CHALLENGE: return !CtlEditGetText(Child(NAME)).empty();
            case PARTY_BATTLE_TOURNAMENT_WITHDRAW:
                return MissionCliTournGet(battle.tournament)->info.ticketType != ticketThatBinds;
            case PARTY_BATTLE_TOURNAMENT_SOON: return false;
            default: return true;
        }
    }

    void Accept() {
        const PartyBattle* battle = GetSelected();
        if (!battle || !MayAccept(*battle)) return;
        if (*battle->type != PARTY_BATTLE_TOURNAMENT_WITHDRAW)
            return Choose(*battle->id, *battle->type == PARTY_BATTLE_CHALLENGE ? CtlEditGetText(Child(NAME))
                                                                               : std::u16string());
        m_askedTournament = battle->tournament;
        const TextId question = IsHall() ? TEXT_BATTLE_WITHDRAW_HALL.id : TEXT_BATTLE_WITHDRAW_RING.id;
        const CodedView name = TextEncodeId(MissionCliTournGet(m_askedTournament)->info.name);
        UiQuestionShow(m_frame, QUESTION, TextEncodeId(question, name),
                       DLG_MSG_STYLE_YES_NO | DLG_MSG_STYLE_ICON_INFO);
    }
    void Choose(uint32_t battle, const std::u16string& opponent) const {
        const FrameId frame = m_frame;
        PartyCliBattleChoose(battle, opponent);
        if (FrameIsValid(frame)) FrameDestroy(frame);
    }

    uint32_t m_askedTournament = 0;
};

}  // namespace

constinit const TFrameProc<> PtBattleGuideProc = FrameProcOf<CBattleGuideFrame>("PtBattleGuide");
