// Tournaments, their parties, and the player's own part in them.
#include "Vq/Mission/Cli/Assets.h"
#include "Vq/Mission/Cli/MsContext.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Msg/UiMsgParty.h"

namespace {

constexpr size_t NOTICES_MAX = 256, PARTIES_MAX = 1024;
constexpr size_t NAME_LENGTH = 31, TAG_LENGTH = 4;
constexpr uint32_t REQUEST_PAUSE_MS = 2000, VERSION_TRUSTED_MS = 60'000;
// A bit for each status of a party that still waits for a match.
constexpr uint32_t STATUSES_WAITING = 0x1fd2;

MsTournaments& GetStore() { return MsGetGame().tournaments; }

// The list that messages change: the shown one, unless a batch is being received.
MsTournaments::List& GetBuilding() {
    MsTournaments& store = GetStore();
    return store.batch ? *store.batch : store.shown;
}

Tournament* ExpectTournament(uint32_t id) {
    Tournament* tournament = GetBuilding().Find(id);
    if (!tournament) MsRefuse("There is no tournament %u", id);
    return tournament;
}

TournamentInstance* FindInstance(Tournament* tournament, uint32_t id) {
    return tournament ? FindBy(tournament->instances, &TournamentInstance::id, id) : nullptr;
}

MissionMsgTournNotice* FindNotice(uint32_t tournament, uint32_t instance = 0) {
    for (MissionMsgTournNotice& notice : GetStore().notices)
        if (notice.tournament == tournament && (!instance || notice.instance == instance)) return &notice;
    return nullptr;
}

void AnnounceList() {
    if (!GetStore().batch) FrameBroadcastMsg(UI_MSG_MISSION_TOURN_LIST);
}

void AnnounceNotices() {
    FrameBroadcastMsg(UI_MSG_PARTY_BATTLES_CHANGED);
    MissionCliTournUpdateNext();
}

void RemoveNotice(uint32_t tournament, uint32_t instance = 0) {
    TArray<MissionMsgTournNotice>& notices = GetStore().notices;
    const MissionMsgTournNotice* notice = FindNotice(tournament, instance);
    if (!notice) return;
    notices.RemoveSwap(static_cast<size_t>(notice - notices.data()));
    AnnounceNotices();
}

void Store(const MissionMsgTournament& info) {
    Tournament* tournament = GetBuilding().FindOrAdd(info.id);
    if (!tournament) return MsRefuse("Too many tournaments");
    *tournament = {.id = info.id,
                   .info = info,
                   .periodEnd = TimeGetSeconds() - info.times.periodAgeSeconds + info.times.periodSeconds};
    AnnounceList();
    MissionCliTournUpdateNext();
}

void OnBatchBegin(const MissionMsgTournBatchBegin&) {
    MsTournaments& store = GetStore();
    if (store.batch) return MsRefuse("A list of tournaments began within another");
    store.batch.emplace();
    store.notices.Clear();
}

void OnBatchEnd(const MissionMsgTournBatchEnd&) {
    MsTournaments& store = GetStore();
    if (!store.batch) return MsRefuse("A list of tournaments ended that hadn't begun");
    store.shown = std::move(*store.batch);
    store.batch.reset();
    FrameBroadcastMsg(UI_MSG_PARTY_BATTLES_CHANGED);
    AnnounceList();
    MissionCliTournUpdateNext();
}

void OnAdd(const MissionMsgTournAdd& message) { Store(message.tournament); }

void OnReplace(const MissionMsgTournReplace& message) {
    if (ExpectTournament(message.tournament.id)) Store(message.tournament);
}

void OnRemove(const MissionMsgTournRemove& message) {
    if (!ExpectTournament(message.tournament)) return;
    RemoveNotice(message.tournament);
    GetBuilding().Remove(message.tournament);
    AnnounceList();
}

void OnClearInstances(const MissionMsgTournClearInstances& message) {
    Tournament* tournament = ExpectTournament(message.tournament);
    if (!tournament) return;
    tournament->instances.Clear();
    RemoveNotice(message.tournament);
    AnnounceList();
    MissionCliTournUpdateNext();
}

void OnNoticeAdd(const MissionMsgTournNoticeAdd& message) {
    if (GetStore().notices.Count() == NOTICES_MAX) return MsRefuse("Too many notices of tournaments");
    GetStore().notices.Add(message.notice);
    AnnounceNotices();
}

void OnNoticeChange(const MissionMsgTournNoticeChange& message) {
    MissionMsgTournNotice* notice = FindNotice(message.notice.tournament);
    if (!notice) return;
    *notice = message.notice;
    AnnounceNotices();
}

void OnNoticeRemove(const MissionMsgTournNoticeRemove& message) {
    RemoveNotice(message.tournament, message.instance);
}

void OnParty(const MissionMsgTournParty& message) {
    TArray<TournamentParty>& arriving = GetStore().arriving;
    if (arriving.Count() == PARTIES_MAX) return MsRefuse("Too many parties in a tournament");
    arriving.Add({message.id, std::u16string(message.name.View().substr(0, NAME_LENGTH)),
                  std::u16string(message.tag.View().substr(0, TAG_LENGTH)),
                  message.opponent == TOURNAMENT_NO_OPPONENT ? -1 : message.opponent, message.results,
                  message.knockoutResults, message.rank, message.isActive != 0, message.place, message.status,
                  static_cast<uint32_t>(arriving.Count() + 1)});
}

void OnInstance(const MissionMsgTournInstance& message) {
    TournamentInstance filled = {message.instance, TimeGetMs(), message.version,
                                 std::exchange(GetStore().arriving, {})};
    Tournament* tournament = GetBuilding().Find(message.tournament);
    if (!tournament) return;
    if (TournamentInstance* instance = FindInstance(tournament, message.instance))
        *instance = std::move(filled);
    else if (tournament->instances.Count() < TOURNAMENT_INSTANCES_MAX)
        tournament->instances.Add(std::move(filled));
    else
        return MsRefuse("Too many instances of tournament %u", message.tournament);
    FrameBroadcastMsg(UI_MSG_MISSION_TOURN_INSTANCE, {message.tournament, message.instance});
}

bool IsWaitedFor(const Tournament& tournament, EMissionType hall) {
    const MissionMsgTournament& info = tournament.info;
    const MissionMsgTournNotice* notice = FindNotice(tournament.id);
    const uint8_t otherHallsType =
        hall == MISSION_TYPE_GUILD_HALL ? TOURNAMENT_OF_DUELS : TOURNAMENT_OF_GUILDS;
    return notice && notice->status < 32 && STATUSES_WAITING >> notice->status & 1 &&
           info.type != otherHallsType && info.period >= TOURNAMENT_REGISTRATION &&
           info.period <= TOURNAMENT_IN_ROUND;
}

uint32_t GetSecondsLeft(const Tournament& tournament) {
    return tournament.periodEnd - std::min(tournament.periodEnd, TimeGetSeconds());
}

UiTournamentNext Describe(const Tournament& tournament) {
    const MissionMsgTournamentRounds& rounds = tournament.info.rounds;
    const MissionMsgTournNotice& notice = *FindNotice(tournament.id);
    const CodedView name = TextEncodeId(tournament.info.name);
    const CodedView match =
        ConstTournamentFormatMatch({rounds.matchKind, rounds.matchNumber, rounds.matchCount});
    const auto format = [&](TextId text) {
        return TextEncodeId(text, rounds.round, rounds.roundCount, name,
                            notice.opponent.View().substr(0, NAME_LENGTH), match);
    };

    UiTournamentNext next = {{}, UiTournamentNext::OFFERS_BATTLE, tournament.id, GetSecondsLeft(tournament)};
    if (tournament.info.period == TOURNAMENT_REGISTRATION) {
        next.text = TextEncodeId(TEXT_TOURN_BEGINS, name);
    } else if (tournament.info.period == TOURNAMENT_IN_ROUND) {
        next.text = format(TEXT_TOURN_ROUND_ENDS.id);
    } else if (notice.status == TOURNAMENT_STATUS_BYE) {
        next.text = format(TEXT_TOURN_BYE.id);
    } else if (PartyCliIsInTournament()) {
        next.text = format(TEXT_TOURN_READY.id);
        if (PartyCliIsBattleStateSet() && PartyCliIsLeader()) next.offers |= UiTournamentNext::OFFERS_CANCEL;
    } else {
        next.text = format(TEXT_TOURN_NOT_READY.id);
        next.offers |= UiTournamentNext::OFFERS_ENTER;
    }
    return next;
}

}  // namespace

void MsTournamentsListen() {
    MsgChannelRegister(MsgHandlers<OnBatchBegin, OnBatchEnd, OnAdd, OnReplace, OnRemove, OnClearInstances,
                                   OnNoticeAdd, OnNoticeChange, OnNoticeRemove, OnParty, OnInstance>());
}

std::span<const Tournament> MissionCliTournGetAll() { return GetStore().shown.GetAll(); }

const Tournament* MissionCliTournGet(uint32_t tournament) { return GetStore().shown.Find(tournament); }

uint32_t MissionCliTournGetFirstNotice(uint32_t tournament) {
    const MissionMsgTournNotice* notice = FindNotice(tournament);
    return notice ? notice->instance : 0;
}

std::span<const TournamentParty> MissionCliTournGetParties(uint32_t tournament, uint32_t instance) {
    const TournamentInstance* found = FindInstance(GetStore().shown.Find(tournament), instance);
    if (!found) return {};
    return found->parties;
}

uint32_t MissionCliTournRequestParty(uint32_t tournament, uint16_t instance) {
    Tournament* shown = GetStore().shown.Find(tournament);
    if (!shown) return 0;
    uint8_t version = 0;
    if (TournamentInstance* known = FindInstance(shown, instance)) {
        const uint32_t sinceMs = TimeGetMs() - known->askedAtMs;
        if (sinceMs < REQUEST_PAUSE_MS) return sinceMs;
        if (sinceMs <= VERSION_TRUSTED_MS) version = known->version;
        known->askedAtMs = TimeGetMs();
    }
    MsSend(MissionMsgTournRequestParties{tournament, instance, version});
    return 0;
}

void MissionCliTournUpdateNext() {
    MsTournaments& store = GetStore();
    const EMissionType hall = MissionCliGetMissionType();
    if (store.batch || (hall != MISSION_TYPE_GUILD_HALL && hall != MISSION_TYPE_DUEL_HALL)) return;
    const Tournament* next = nullptr;
    for (const Tournament& tournament : store.shown.GetAll())
        if (IsWaitedFor(tournament, hall) && (!next || GetSecondsLeft(tournament) < GetSecondsLeft(*next)))
            next = &tournament;
    if (std::exchange(store.isNextShown, next != nullptr) || next)
        FrameBroadcastMsg(UI_MSG_MISSION_TOURN_NEXT, next ? Describe(*next) : UiTournamentNext());
}
