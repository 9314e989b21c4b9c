#include "Vq/Ui/Game/AutoTourn/AtnPartyList.h"

#include "Base/Rtl/BitArray.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Mission/Cli/Assets.h"
#include "Vq/Mission/Cli/MissionCliBoards.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/AutoTourn/Assets.h"
#include "Vq/Ui/Game/Controls/GmCtlGroupList.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"

namespace {

// The columns are equally wide in the rows and in the header.
enum : uint32_t { PLACE, NAME, POINTS, RESULTS, STATUS, COLUMNS };
constexpr float PLACE_WIDTH = 40, GAP = 2, MARGIN = 4;
struct Column {
    uint32_t code;
    float width;
};
constexpr Column RIGHT_COLUMNS[] = {{STATUS, 100}, {RESULTS, 80}, {POINTS, 80}};

// The texts of each ETournamentStatus. Unknown ones have none.
constexpr TextId STATUSES[] = {TEXT_ID_EMPTY,           TEXT_TOURN_HAS_BYE.id,       TEXT_TOURN_OUT.id,
                               TEXT_TOURN_GAVE_UP.id,   TEXT_TOURN_PLAYING.id,       TEXT_TOURN_ABSENT.id,
                               TEXT_TOURN_PREPARING.id, TEXT_TOURN_WON.id,           TEXT_TOURN_LOST.id,
                               TEXT_TOURN_DREW.id,      TEXT_TOURN_READY_TO_PLAY.id, TEXT_ID_EMPTY,
                               TEXT_TOURN_ENTERED.id,   TEXT_TOURN_STRUCK_OUT.id};

void ArrangeColumns(CFrameMargins& margins, FrameId frame, float height) {
    const auto place = [&](uint32_t code, float width, uint32_t side) {
        const FrameId column = FrameGetChild(frame, code);
        if (!FrameIsShown(column)) return;
        margins.Place(column, side | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X,
                      {FrameExactly(width), FrameExactly(height)});
        margins.Shrink(GAP, side);
    };
    margins.Shrink(MARGIN, FRAME_MARGINS_LEFT | FRAME_MARGINS_RIGHT);
    place(PLACE, PLACE_WIDTH, FRAME_MARGINS_LEFT);
    for (const Column& column : RIGHT_COLUMNS) place(column.code, column.width, FRAME_MARGINS_RIGHT);
    margins.PlaceRow(FrameGetChild(frame, NAME), {.height = FrameExactly(height)});
}

// The parameter is the tournament's type.
class CHeader final : public CUiPanel {
    enum { LINE = COLUMNS };

public:
    void OnFrameCreate(uint32_t type) {
        const bool isOfGuilds = type == TOURNAMENT_OF_GUILDS;
        const std::pair<TextId, TextId> captions[COLUMNS] = {
            {TEXT_TOURN_PLACE, TEXT_TOURN_PLACE_TIP},
            isOfGuilds ? std::pair<TextId, TextId>(TEXT_TOURN_GUILD, TEXT_TOURN_GUILD_TIP)
                       : std::pair<TextId, TextId>(TEXT_TOURN_PARTY, TEXT_TOURN_PARTY_TIP),
            {TEXT_TOURN_POINTS, TEXT_TOURN_POINTS_TIP},
            {TEXT_TOURN_RESULTS, TEXT_TOURN_RESULTS_TIP},
            {TEXT_TOURN_STATUS, TEXT_TOURN_STATUS_TIP}};
        for (uint32_t column = 0; const auto& [caption, tip] : captions) {
            const uint32_t styles = column == NAME ? 0 : CTLTEXT_STYLE_CENTER;
            const FrameId text =
                AddText(column, caption,
                        {.textStyle = TEXT_STYLE_LABEL, .styles = CTLTEXT_STYLE_SINGLE_LINE | styles});
            FrameSetMouseFlags(text, FRAME_MOUSE_FLAG_HOVER, 0);
            FrameSetTip(text, 0, UiTipTextProc(TextEncodeId(tip)));
            FrameSetTipPlacement(text, FRAME_TIP_LEFT | FRAME_TIP_TOP, FRAME_TIP_LEFT | FRAME_TIP_BOTTOM);
            ++column;
        }
        Create(LINE, UiCtlSeparatorProc(), FRAME_STYLE_MEASURED);
    }
    void Arrange(CFrameMargins& margins) override {
        const float height = FrameGetFontHeight(m_frame) + 6;
        CFrameMargins columns = margins;
        ArrangeColumns(columns, m_frame, height);
        margins.Shrink(height, FRAME_MARGINS_TOP);
        margins.PlaceRow(Child(LINE));
    }
};
constinit const TFrameProc<uint32_t> HeaderProc = FrameProcOf<CHeader>("AtnPartyListHeader");

constexpr uint32_t GetRowId(const AtnRowParam& row) { return row.group << 20 | row.mode << 16 | row.party; }
constexpr AtnRowParam GetRowParam(uint32_t id) {
    return {static_cast<EAtnGroup>(id >> 20), static_cast<EAtnRowMode>(id >> 16 & 0xf), id & 0xffff};
}

struct Instance {
    uint32_t tournament, instance;

    bool operator==(const Instance&) const = default;
};
struct PartyEntry {
    Instance instance;
    uint32_t rowId;
};

class CPartyEntry final : public CUiPanel {
    static constexpr float HEIGHT = 32, PAIR_MARGIN = 4, PAIR_INDENT = 11;

public:
    void OnFrameCreate(const PartyEntry& entry) {
        FrameIgnoreMouse(m_frame);
        m_instance = entry.instance;
        m_row = GetRowParam(entry.rowId);
        for (uint32_t column = 0; column < COLUMNS; ++column)
            AddText(column, TEXT_ID_EMPTY,
                    {.styles = CTLTEXT_STYLE_VCENTER |
                               (column == NAME ? 0 : CTLTEXT_STYLE_SINGLE_LINE | CTLTEXT_STYLE_CENTER)});
        Show();
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_CTL_ROW_MSG_REFRESH, [&] { Show(); });
    }

    // A row is higher only for a long name.
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        float room = available.x - 2 * MARGIN - (IsPaired() ? PAIR_INDENT : 0);
        if (FrameIsShown(Child(PLACE))) {
            room -= PLACE_WIDTH + GAP;
            for (const Column& column : RIGHT_COLUMNS) room -= column.width + GAP;
        }
        desired = {available.x, std::max(HEIGHT, FrameMeasure(Child(NAME), {room, 0}).y + MARGIN) +
                                    (IsPaired() ? PAIR_MARGIN : 0)};
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
        if (IsPaired()) {
            margins.Shrink(PAIR_INDENT, FRAME_MARGINS_LEFT);
            margins.Shrink(PAIR_MARGIN, IsSecond() ? FRAME_MARGINS_BOTTOM : FRAME_MARGINS_TOP);
        }
        ArrangeColumns(margins, m_frame, margins.GetRect().Height());
    }
    // Each row of a pair draws half of the bracket that joins them.
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!IsPaired()) return;
        const auto getHalf = [&](float margin) {
            return UiRectGrow(update.clientRect, {0, IsSecond() ? -margin : 0, 0, IsSecond() ? 0 : -margin});
        };
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            FrameAddColor(m_frame, UiRectGrow(getHalf(PAIR_MARGIN), {-PAIR_INDENT - MARGIN, 0, -MARGIN, 0}),
                          m_row.mode < ATN_PAIR_2 ? 0x40FFFFFF : 0x20FFFFFF, FRAME_CONTENT_BACKGROUND);
        if (!update.HasLayer(FRAME_CONTENT_CLIENT)) return;
        constexpr Coord2u size = {48, 32}, first = {16, 0}, second = {16, 32};
        constexpr float bracketMargin = 3;
        const RectF half = getHalf(bracketMargin);
        FrameAddArt(m_frame, {half.x0, half.y0, half.x0 + size.x, half.y1}, PICTURE_TOURN_BRACKET,
                    IsSecond() ? second : first, size, FRAME_CONTENT_CLIENT);
    }

private:
    bool IsPaired() const { return m_row.mode != ATN_ALONE; }
    bool IsSecond() const { return m_row.mode == ATN_PAIR_1_SECOND || m_row.mode == ATN_PAIR_2_SECOND; }

    void Show() const {
        const Tournament* tournament = MissionCliTournGet(m_instance.tournament);
        const auto parties = MissionCliTournGetParties(m_instance.tournament, m_instance.instance);
        if (!tournament || m_row.party >= parties.size()) return;
        const TournamentParty& party = parties[m_row.party];
        const EAtnStage stage = AtnTournamentGetStage(tournament->info);
        const bool isPast = stage == ATN_PLAYING && m_row.group == ATN_GROUP_STANDING;
        const auto set = [&](uint32_t column, CodedView text) {
            CtlTextSetCodedText(Child(column), text);
            CtlTextSetColor(Child(column), isPast ? UI_COLOR_DISABLED : UI_COLOR_TEXT);
        };

        const CodedView name = party.tag.empty() ? TextEncodeId(TEXT_ID_LITERAL, party.name)
                                                 : TextEncodeId(TEXT_TEAM_OF_GUILD, party.name, party.tag);
        set(NAME, party.rank              ? TextEncodeId(TEXT_TOURN_RANKED, name, party.rank)
                  : stage != ATN_ENTERING ? TextEncodeId(TEXT_TOURN_UNRANKED, name)
                                          : name);
        for (const uint32_t column : {PLACE, POINTS, RESULTS, STATUS})
            FrameShow(Child(column), stage != ATN_ENTERING);
        if (stage == ATN_ENTERING) return;

        const TournamentResults& results =
            m_row.group == ATN_GROUP_STILL_IN ? party.knockoutResults : party.results;
        set(PLACE, party.place ? TextEncodeId(TEXT_ID_LITERAL, StrPrintf(u"%u", party.place))
                               : TextEncodeId(TEXT_TOURN_NO_PLACE));
        set(RESULTS,
            TextEncodeId(TEXT_TOURN_WINS, results.wins + results.byes, results.losses, results.draws));
        set(POINTS, TextEncodeId(TEXT_TOURN_POINTS_EXACT, results.points,
                                 StrPrintf(u"%03u", results.thousandths).substr(0, 3)));
        set(STATUS,
            TextEncodeId(party.status < std::size(STATUSES) ? STATUSES[party.status] : TEXT_ID_EMPTY));
    }

    Instance m_instance = {};
    AtnRowParam m_row = {};
};
constinit const TFrameProc<PartyEntry> PartyEntryProc = FrameProcOf<CPartyEntry>("AtnPartyEntry");

constexpr EPrefFlag GetClosedPref(uint32_t group) {
    return group == ATN_GROUP_STILL_IN ? PREF_FLAG_TOURNAMENT_GROUP_1_COLLAPSED
                                       : PREF_FLAG_TOURNAMENT_GROUP_2_COLLAPSED;
}
TextId GetGroupTitle(EAtnGroup group, EAtnStage stage) {
    if (group == ATN_GROUP_STILL_IN) return TEXT_TOURN_STILL_IN;
    return stage == ATN_PLAYING ? TEXT_TOURN_STANDING : TEXT_TOURN_FINAL_STANDING;
}

class CPartyList final : public CUiPanel {
    enum { PARTIES, NOBODY };

public:
    void OnFrameCreate() {
        const FrameId nobody = Create(NOBODY, UiCtlViewProc({0, CtlTextProc(CodedView())}),
                                      FRAME_STYLE_FILL_PARENT | CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
        FrameAddClass(nobody, UiCtlPanelProc());
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(ATN_PARTY_LIST_MSG_SHOW, [&](const AtnPartyListShown& shown) { Show(shown); });
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(PARTIES, GM_CTL_GROUP_LIST_NOTIFY_FILL, [&](TArray<GmCtlGroup>& groups) { Fill(groups); });
        notify.On(PARTIES, GM_CTL_GROUP_LIST_NOTIFY_OPEN, [&](const GmCtlGroupOpen& group) {
            PrefSetFlag(GetClosedPref(group.code), !group.isOpen);
        });
    }

private:
    std::span<const TournamentParty> GetParties() const {
        return MissionCliTournGetParties(m_instance.tournament, m_instance.instance);
    }

    void Show(const AtnPartyListShown& shown) {
        const Tournament* tournament = MissionCliTournGet(shown.tournament);
        if (!tournament) return;
        const Instance instance = {shown.tournament, shown.instance};
        m_layout = shown.layout;
        if (std::exchange(m_instance, instance) != instance) FrameDestroy(Child(PARTIES));
        if (!Child(PARTIES)) CreateList(tournament->info.type);

        const EAtnStage stage = AtnTournamentGetStage(tournament->info);
        const bool isEmpty = GetParties().empty();
        FrameShow(Child(PARTIES), !isEmpty);
        FrameShow(Child(NOBODY), isEmpty);
        CtlTextSetCodedText(Child(NOBODY), TextEncodeId(stage == ATN_ENTERING ? TEXT_TOURN_NOBODY_YET.id
                                                                              : TEXT_TOURN_NOBODY.id));
        CtlViewShowHeader(Child(PARTIES), stage != ATN_ENTERING);
        GmCtlGroupListRefresh(Child(PARTIES));
    }
    void CreateList(uint32_t tournamentType) const {
        const auto makeRow = [instance = m_instance](uint32_t id) { return PartyEntryProc({instance, id}); };
        const FrameId parties = Create(PARTIES, UiCtlViewProc({0, GmCtlGroupListProc({makeRow})}),
                                       FRAME_STYLE_FILL_PARENT | CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
        FrameAddClass(parties, UiCtlPanelProc());
        CtlViewSetHeader(parties, 0, HeaderProc(tournamentType));
    }

    void Fill(TArray<GmCtlGroup>& groups) const {
        const Tournament* tournament = MissionCliTournGet(m_instance.tournament);
        if (!tournament) return;
        const EAtnStage stage = AtnTournamentGetStage(tournament->info);
        for (const AtnRowParam& row : AtnPartyListGetRows(GetParties(), stage, m_layout)) {
            if (groups.IsEmpty() || groups.Top().code != row.group) {
                groups.Add({.code = row.group});
                if (row.group != ATN_GROUP_ALL) {
                    groups.Top().title = CodedString(TextEncodeId(GetGroupTitle(row.group, stage)));
                    groups.Top().isOpen = !PrefGetFlag(GetClosedPref(row.group));
                }
            }
            groups.Top().ids.Add(GetRowId(row));
        }
    }

    Instance m_instance = {};
    EAtnLayout m_layout = {};
};

void AddAll(TArray<AtnRowParam>& rows, std::span<const TournamentParty> parties, EAtnGroup group) {
    for (uint32_t index = 0; index < parties.size(); ++index)
        if (group != ATN_GROUP_STILL_IN || parties[index].isActive) rows.Add({group, ATN_ALONE, index});
}

// Adds the pairs, and then the parties without a mutual opponent.
void AddByMatch(TArray<AtnRowParam>& rows, std::span<const TournamentParty> parties, EAtnGroup group) {
    TArray<AtnRowParam> alone;
    CBitArray paired;
    bool isOdd = false;
    for (uint32_t index = 0; index < parties.size(); ++index) {
        const TournamentParty& party = parties[index];
        if (paired.Test(index) || (group == ATN_GROUP_STILL_IN && !party.isActive)) continue;
        const uint32_t opponent = static_cast<uint32_t>(party.opponent);
        const bool isPair = opponent < parties.size() && opponent != index &&
                            parties[opponent].opponent == static_cast<int32_t>(index) &&
                            (party.status != TOURNAMENT_STATUS_ABSENT ||
                             parties[opponent].status != TOURNAMENT_STATUS_ABSENT);
        if (!isPair) {
            alone.Add({group, ATN_ALONE, index});
            continue;
        }
        rows.Add({group, isOdd ? ATN_PAIR_2 : ATN_PAIR_1, index});
        rows.Add({group, isOdd ? ATN_PAIR_2_SECOND : ATN_PAIR_1_SECOND, opponent});
        paired.Set(index);
        paired.Set(opponent);
        isOdd = !isOdd;
    }
    rows.Append(alone);
}

}  // namespace

constinit const TFrameProc<> AtnPartyListProc = FrameProcOf<CPartyList>("AtnPartyList");

TArray<AtnRowParam> AtnPartyListGetRows(std::span<const TournamentParty> parties, EAtnStage stage,
                                        EAtnLayout layout) {
    TArray<AtnRowParam> rows;
    const auto add = layout == ATN_LAYOUT_PLAIN ? AddAll : AddByMatch;
    switch (stage) {
        case ATN_ENTERING: AddAll(rows, parties, ATN_GROUP_ALL); break;
        case ATN_BEFORE_ROUNDS: add(rows, parties, ATN_GROUP_STILL_IN); break;
        case ATN_PLAYING:
            add(rows, parties, ATN_GROUP_STILL_IN);
            AddAll(rows, parties, ATN_GROUP_STANDING);
            break;
        case ATN_LAST_ROUND: add(rows, parties, ATN_GROUP_STANDING); break;
    }
    return rows;
}
