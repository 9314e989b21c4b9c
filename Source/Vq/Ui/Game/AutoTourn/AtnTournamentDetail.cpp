#include "Base/Os/Calendar.h"
#include "Base/Os/Locale.h"
#include "Base/Rtl/Time.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstObserve.h"
#include "Vq/Const/ConstTime.h"
#include "Vq/Mission/Cli/MissionCliBoards.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/AutoTourn/Assets.h"
#include "Vq/Ui/Game/AutoTourn/AtnTournament.h"

namespace {

// The names of a tournament's fields, in the order of the description: the first, three together, and the
// last.
struct Fields {
    TextId first, second, third, fourth, last;
};
enum : TextId {
    BRINE = TEXT_TOURN_FIELD_BRINE.id,
    CHALK = TEXT_TOURN_FIELD_CHALK.id,
    CINDER = TEXT_TOURN_FIELD_CINDER.id,
    DRUM = TEXT_TOURN_FIELD_DRUM.id,
    FENNEL = TEXT_TOURN_FIELD_FENNEL.id,
    GLASS = TEXT_TOURN_FIELD_GLASS.id,
    HERON = TEXT_TOURN_FIELD_HERON.id,
    KITE = TEXT_TOURN_FIELD_KITE.id,
    LANTERN = TEXT_TOURN_FIELD_LANTERN.id,
    MORTAR = TEXT_TOURN_FIELD_MORTAR.id,
    OTTER = TEXT_TOURN_FIELD_OTTER.id,
    QUARRY = TEXT_TOURN_FIELD_QUARRY.id,
    SALLOW = TEXT_TOURN_FIELD_SALLOW.id,
    TALLOW = TEXT_TOURN_FIELD_TALLOW.id,
};
constexpr Fields FIELDS_BY_MONTH[] = {
    {SALLOW, OTTER, FENNEL, DRUM, CHALK},    {QUARRY, MORTAR, KITE, LANTERN, FENNEL},
    {BRINE, CHALK, TALLOW, OTTER, DRUM},     {GLASS, TALLOW, LANTERN, MORTAR, QUARRY},
    {QUARRY, LANTERN, KITE, DRUM, CHALK},    {HERON, MORTAR, DRUM, LANTERN, OTTER},
    {BRINE, LANTERN, OTTER, TALLOW, QUARRY}, {GLASS, DRUM, KITE, CHALK, SALLOW},
    {TALLOW, FENNEL, SALLOW, HERON, OTTER},  {KITE, OTTER, MORTAR, GLASS, TALLOW},
    {SALLOW, LANTERN, CINDER, KITE, MORTAR}, {BRINE, FENNEL, DRUM, CHALK, OTTER}};

// A date of the schedule, without the year, which the title has.
CodedView FormatDate(uint32_t seconds) {
    return ConstTimeFormatDateShort(TimeSecondsToFileTime(seconds), true);
}
CodedView FormatClock(uint32_t seconds) {
    return ConstTimeFormatClock(TimeSecondsToFileTime(seconds), TIME_FORMAT_AM_PM);
}

CodedView FormatSchedule(const MissionMsgTournament& tournament) {
    const MissionMsgTournamentTimes& times = tournament.times;
    switch (tournament.period) {
        case TOURNAMENT_ANNOUNCED:
            return TextEncodeId(TEXT_TOURN_FROM_TO, FormatClock(times.start), FormatDate(times.start),
                                FormatClock(times.end));
        case TOURNAMENT_REGISTRATION:
            return TextEncodeId(TEXT_TOURN_ENTER_UNTIL, FormatClock(tournament.registrationEnd),
                                FormatDate(tournament.registrationEnd));
        case TOURNAMENT_FINISHED:
            return TextEncodeId(TEXT_TOURN_ENDED_WITH, AtnTournamentFormatMatch(tournament));
        case TOURNAMENT_CANCELED: return TextEncodeId(TEXT_TOURN_CANCELED);
        default: return TextEncodeId(TEXT_TOURN_NOW, AtnTournamentFormatMatch(tournament));
    }
}

CodedView FormatCounts(const MissionMsgTournament& tournament) {
    const auto& [instances, parties, partiesMax, waiting, withdrawn] = tournament.counts;
    switch (tournament.type) {
        case TOURNAMENT_OF_DUELS: return TextEncodeId(TEXT_TOURN_DUELISTS, parties, partiesMax);
        case TOURNAMENT_OF_GUILDS: return TextEncodeId(TEXT_TOURN_GUILDS, parties, partiesMax);
    }
    return {};
}

class CDetail final : public CUiPanel {
    enum { TITLE, DESCRIPTION, SCHEDULE, COUNTS, WAITING, TICKETS };

public:
    void OnFrameCreate() {
        AddText(TITLE, TEXT_ID_EMPTY, {.textStyle = TEXT_STYLE_HEADER2});
        for (const uint32_t line : {DESCRIPTION, SCHEDULE, COUNTS, WAITING, TICKETS})
            AddText(line, TEXT_ID_EMPTY);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(ATN_DETAIL_MSG_SHOW, [&](uint32_t id) {
            const Tournament* tournament = MissionCliTournGet(id);
            if (tournament) return Show(tournament->info);
            for (const FrameId line : CtlGetChildren(m_frame)) FrameShow(line, false);
        });
    }
    void Arrange(CFrameMargins& margins) override {
        constexpr float gap = 4;
        for (const uint32_t line : {TITLE, DESCRIPTION, SCHEDULE, COUNTS, WAITING, TICKETS}) {
            if (!FrameIsShown(Child(line))) continue;
            margins.PlaceRow(Child(line));
            margins.Shrink(line == DESCRIPTION ? FrameGetFontHeight(m_frame) : gap, FRAME_MARGINS_TOP);
        }
    }

private:
    void Show(const MissionMsgTournament& tournament) const {
        SetLine(TITLE, AtnTournamentFormatTitle(tournament));
        SetLine(DESCRIPTION, AtnTournamentFormatDescription(tournament));
        SetLine(SCHEDULE, TextEncodeId(TEXT_TOURN_SCHEDULE, FormatSchedule(tournament)));
        SetLine(COUNTS, FormatCounts(tournament));
        const uint32_t waiting = tournament.counts.waiting;
        SetLine(WAITING, waiting ? TextEncodeId(TEXT_TOURN_WAITING, waiting) : CodedView());
        SetLine(TICKETS, TextEncodeId(TEXT_TOURN_TICKETS, tournament.ticketCount,
                                      TextEncodeId(ConstTournamentGetTicketName(tournament.ticketType))));
    }
    void SetLine(uint32_t line, CodedView text) const {
        FrameShow(Child(line), !text.IsEmpty());
        if (!text.IsEmpty()) CtlTextSetCodedText(Child(line), text);
    }
};

}  // namespace

constinit const TFrameProc<> AtnTournamentDetailProc = FrameProcOf<CDetail>("AtnTournamentDetail");

EAtnStage AtnTournamentGetStage(const MissionMsgTournament& tournament) {
    if (tournament.period == TOURNAMENT_REGISTRATION) return ATN_ENTERING;
    if (!tournament.rounds.round) return ATN_BEFORE_ROUNDS;
    return tournament.rounds.round < tournament.rounds.roundCount ? ATN_PLAYING : ATN_LAST_ROUND;
}

CodedView AtnTournamentFormatTitle(const MissionMsgTournament& tournament) {
    return TextEncodeId(TEXT_TOURN_TITLE, TextEncodeId(tournament.name),
                        ConstTimeFormatDateShort(TimeSecondsToFileTime(tournament.times.start), false));
}

CodedView AtnTournamentFormatDescription(const MissionMsgTournament& tournament) {
    if (tournament.description == TEXT_ID_NONE) return {};
    if (tournament.type != TOURNAMENT_OF_GUILDS)
        return TextEncodeId(tournament.description, TextEncodeId(TEXT_TOURN_RING_CELLAR),
                            TextEncodeId(TEXT_TOURN_RING_ROOF), TextEncodeId(TEXT_TOURN_RING_QUAY));
    const Fields& fields =
        FIELDS_BY_MONTH[OsTimeGetDesc(TimeSecondsToFileTime(tournament.times.end)).month - 1];
    return TextEncodeId(tournament.description, TextEncodeId(fields.first),
                        TextEncodeId(TEXT_TOURN_FIELDS, TextEncodeId(fields.second),
                                     TextEncodeId(fields.third), TextEncodeId(fields.fourth)),
                        TextEncodeId(fields.last));
}

CodedView AtnTournamentFormatMatch(const MissionMsgTournament& tournament) {
    const MissionMsgTournamentRounds& rounds = tournament.rounds;
    return ConstTournamentFormatMatch({rounds.matchKind, rounds.matchNumber, rounds.matchCount});
}
