// Feats, and the games that can be observed.
#include "Vq/Mission/Cli/MsContext.h"
#include "Vq/Ui/Msg/UiMsgObserve.h"

namespace {

constexpr uint32_t FEATS_FRESH_MS = 60'000, OBSERVABLES_FRESH_MS = 15'000;
constexpr size_t OBSERVABLES_MAX = 1024;

bool IsWithin(std::optional<uint32_t> thenMs, uint32_t ms) { return thenMs && TimeGetMs() - *thenMs < ms; }

uint32_t GetFeatKey(uint32_t board, uint32_t category) { return board << 16 | category; }

// The first message after a complete list starts a new one.
void BeginAnswer(MsFeatList& list) {
    if (std::exchange(list.isComplete, false)) list.feats.Clear();
}

void OnFeat(const MissionMsgFeat& message) {
    MsFeatList* list = MsGetGame().feats.FindOrAdd(GetFeatKey(message.board, message.category));
    if (!list) return MsRefuse("Too many lists of feats");
    BeginAnswer(*list);
    MissionFeat& feat = *list->feats.FindOrAdd(message.rank);
    feat = {message.rank,      message.board, message.category,
            message.hasDetail, message.score, CodedString(GameMsgGetCoded(message.name))};
    for (const NetCharacterName& member : message.members) feat.members.Add(std::u16string(member));
}

void OnFeatsEnd(const MissionMsgFeatsEnd& message) {
    MsFeatList* list = MsGetGame().feats.Find(GetFeatKey(message.board, message.category));
    if (!list) return;
    BeginAnswer(*list);
    list->isComplete = true;
    list->answeredAtMs = TimeGetMs();
    FrameBroadcastMsg(UI_MSG_MISSION_FEAT, {message.board, message.category});
}

const ObservedGame* FindGame(std::span<const ObservedGame> games, uint32_t key) {
    return FindBy(games, &ObservedGame::key, key);
}

void OnObservable(const MissionMsgObservable& message) {
    TArray<ObservedGame>& arriving = MsGetGame().observables.arriving;
    if (arriving.Count() == OBSERVABLES_MAX || FindGame(arriving, message.key))
        return MsRefuse("Game %u is listed twice, or is one too many", message.key);
    ObservedGame game = {message.key,      message.mission,   message.elapsedMinutes,
                         message.category, message.matchType, message.flags};
    for (const MissionMsgObservedTeam& team : message.teams)
        game.teams.Add({team.colorId, (team.flags & team.IS_FEATURED) != 0,
                        team.flags & team.HAS_TABARD ? std::optional(team.tabard.Get()) : std::nullopt,
                        CodedString(GameMsgGetCoded(team.name))});
    arriving.Add(std::move(game));
}

void OnObservablesEnd(const MissionMsgObservablesEnd&) {
    MsObservables& observables = MsGetGame().observables;
    observables.games = std::exchange(observables.arriving, {});
    FrameBroadcastMsg(UI_MSG_MISSION_OBSERVE_LIST);
    if (std::exchange(observables.isAnswerDue, false)) FrameBroadcastMsg(UI_MSG_OBSERVE_RESULT);
}

}  // namespace

void MsBoardsListen() {
    MsgChannelRegister(MsgHandlers<OnFeat, OnFeatsEnd, OnObservable, OnObservablesEnd>());
}

void MissionCliRequestFeat(uint16_t board, uint8_t category) {
    const MsFeatList* list = MsGetGame().feats.Find(GetFeatKey(board, category));
    if (list && IsWithin(list->answeredAtMs, FEATS_FRESH_MS))
        FrameBroadcastMsg(UI_MSG_MISSION_FEAT, {board, category});
    else
        MsSend(MissionMsgFeatRequest{board, category});
}

const MissionFeat* MissionCliGetFeat(uint32_t board, uint32_t category, uint32_t rank) {
    const MsFeatList* list = MsGetGame().feats.Find(GetFeatKey(board, category));
    return list ? list->feats.Find(rank) : nullptr;
}

void MissionCliObserveRefresh() {
    std::optional<uint32_t>& askedAtMs = MsGetGame().observables.askedAtMs;
    if (IsWithin(askedAtMs, OBSERVABLES_FRESH_MS)) return FrameBroadcastMsg(UI_MSG_MISSION_OBSERVE_LIST);
    askedAtMs = TimeGetMs();
    MsSend(MissionMsgObserveRefresh{});
}

std::span<const ObservedGame> MissionCliObserveGetGames() { return MsGetGame().observables.games; }

const ObservedGame* MissionCliObserveFindGame(uint32_t key) {
    return FindGame(MissionCliObserveGetGames(), key);
}

void MissionCliObserveGame(uint32_t key) {
    ASSERT(MissionCliObserveFindGame(key));
    MsGetGame().observables.isAnswerDue = true;
    MsSend(MissionMsgObserve{key});
}
