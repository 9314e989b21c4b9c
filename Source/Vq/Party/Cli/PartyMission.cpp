// How the party enters a mission or a battle.
#include "Net/Msg/MsgChannel.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Mission/Cli/MissionCliBoards.h"
#include "Vq/Party/Cli/PartyState.h"
#include "Vq/Ui/Msg/UiMsgMission.h"

static void Lock() {
    if (!PartyGetGame().lockCount++) FrameBroadcastMsg(UI_MSG_PARTY_MEMBERSHIP_LOCK, true);
}

static void Unlock() {
    uint32_t& count = PartyGetGame().lockCount;
    if (count && !--count) FrameBroadcastMsg(UI_MSG_PARTY_MEMBERSHIP_LOCK, false);
}

static void TellReason(const TFrameMsg<UiPartyReason>& uiMsg, EPartyReason reason) {
    const CodedView text = PartyCliGetReasonText(reason);
    CommCliPostCodedText(COMM_TYPE_NOTICE, text);
    FrameBroadcastMsg(uiMsg, {reason, text});
}

static void EndBattleRequest(const UiPartyBattleAnswer& answer) {
    PartyGetGame().isBattlePending = false;
    FrameBroadcastMsg(UI_MSG_PARTY_REFUSAL, answer);
}

static void RefuseBattle(EPartyReason reason) {
    EndBattleRequest({reason, PARTY_NOTICES, PartyCliGetReasonText(reason)});
}

// Commands

bool PartyCliIsAnswerPending() {
    const PartyGame& game = PartyGetGame();
    return game.isEnterPending || game.isLeavePending || game.isBattlePending;
}

// Whether the leader may send a request now. `fitsState` says whether the party's state allows this one.
static EPartyReason CheckRequest(bool fitsState) {
    const PartyGame& game = PartyGetGame();
    if (PartyCliIsAnswerPending()) return PARTY_REASON_PENDING;
    if (!game.own || !fitsState) return PARTY_REASON_STATE;
    return game.isLeader ? PARTY_REASON_OK : PARTY_REASON_NOT_LEADER;
}

static void RequestEntry(const auto& message, bool fitsState) {
    const EPartyReason reason = CheckRequest(fitsState);
    if (reason != PARTY_REASON_OK) return TellReason(UI_MSG_PARTY_NOTICE, reason);
    PartySend(message);
    PartyGetGame().isEnterPending = true;
}

static void RequestBattle(const auto& message, EPartyReason reason) {
    if (reason != PARTY_REASON_OK) return RefuseBattle(reason);
    PartySend(message);
    PartyGetGame().isBattlePending = true;
}

void PartyCliEnterMission() { RequestEntry(PartyMsgEnter{}, !PartyCliIsEnteringMission()); }
void PartyCliCancelEnterMission() { RequestEntry(PartyMsgCancelEnter{}, PartyCliIsEnteringMission()); }

void PartyCliBattleLeave() {
    PartyGame& game = PartyGetGame();
    if (!game.own || game.isLeavePending || game.isBattlePending)
        return TellReason(UI_MSG_PARTY_NOTICE, PARTY_REASON_STATE);
    PartySend(PartyMsgBattleLeave{});
    game.isLeavePending = true;
}

void PartyCliBattleChoose(uint32_t battle, std::u16string_view opponent) {
    EPartyReason reason = CheckRequest(PartyCliIsEnteringMission() && !PartyCliIsBattleStateSet());
    if (reason == PARTY_REASON_OK && !(battle && PartyCliBattleGet(battle))) reason = PARTY_REASON_STATE;
    RequestBattle(PartyMsgBattleChoose{static_cast<uint8_t>(battle), opponent}, reason);
}

void PartyCliBattleChooseByTournament(uint32_t tournament) {
    for (uint32_t cursor = 0; const PartyBattle* battle = PartyCliBattleNext(cursor);)
        if (battle->tournament == tournament) return PartyCliBattleChoose(battle->id, {});
    PartyCliBattleChoose(0, {});
}

void PartyCliBattleJoin(bool mayAsk) {
    RequestBattle(PartyMsgBattleJoin{mayAsk}, CheckRequest(!PartyCliIsBattleStateSet()));
}

void PartyCliBattleJoinMission(uint32_t mission, uint32_t foes, bool mayAsk) {
    if (mission == MISSIONS) return PartyCliBattleJoin(mayAsk);
    RequestBattle(PartyMsgBattleJoinMission{mission, foes, mayAsk},
                  CheckRequest(!PartyCliIsBattleStateSet()));
}

void PartyCliRedirect() {
    const PartyGame& game = PartyGetGame();
    if (game.isRedirectOffered && game.isLeader && !PartyCliIsAnswerPending() && !PartyCliIsBattleStateSet())
        RequestBattle(PartyMsgRedirect{}, PARTY_REASON_OK);
}

void PartyCliAskMissionChoice() {
    if (const std::optional<PartyMissionChoice>& choice = PartyGetGame().missionChoice)
        FrameBroadcastMsg(UI_MSG_PARTY_MISSION_CHOICE, &*choice);
    else
        PartySend(PartyMsgAskMissionChoice{});
}

// The list of battles

const PartyBattle* PartyCliBattleGet(uint32_t battle) {
    const auto& battles = PartyGetGame().battles;
    return battle < battles.Count() && battles[battle] ? &*battles[battle] : nullptr;
}

static bool IsOffered(const PartyBattle& battle) {
    const bool hasTournament = battle.tournament && MissionCliTournGet(battle.tournament);
    switch (battle.type) {
        case PARTY_BATTLE_TOURNAMENT_REGISTER:
            return hasTournament && !MissionCliTournGetFirstNotice(battle.tournament);
        case PARTY_BATTLE_TOURNAMENT_WITHDRAW:
        case PARTY_BATTLE_TOURNAMENT_PLAY:
            return hasTournament && MissionCliTournGetFirstNotice(battle.tournament);
        default: return hasTournament || !battle.tournament;
    }
}

const PartyBattle* PartyCliBattleNext(uint32_t& cursor) {
    while (cursor < PartyGetGame().battles.Count()) {
        const PartyBattle* battle = PartyCliBattleGet(cursor++);
        if (battle && IsOffered(*battle)) return battle;
    }
    return nullptr;
}

// Once the last slot is filled, no more battles are stored until the list is cleared.
static bool StoreBattle(const PartyBattle& battle) {
    auto& battles = PartyGetGame().battles;
    if (battles.Count() >= PARTY_BATTLE_SLOTS) return false;
    if (battle.id >= battles.Count()) battles.SetCount(battle.id + 1);
    battles[battle.id] = battle;
    return true;
}

static void OnBattleAdd(const PartyMsgBattleAdd& message) {
    if (StoreBattle(message.battle) && message.battle.type != PARTY_BATTLE_TOURNAMENT_REGISTER)
        FrameBroadcastMsg(UI_MSG_PARTY_BATTLES_CHANGED);
}

static void OnBattleList(const PartyMsgBattleList& message) { StoreBattle(message.battle); }
static void OnBattlesListed(const PartyMsgBattlesListed&) { FrameBroadcastMsg(UI_MSG_PARTY_BATTLES_CHANGED); }

static void OnBattlesClear(const PartyMsgBattlesClear&) {
    PartyGetGame().battles.Clear();
    FrameBroadcastMsg(UI_MSG_PARTY_BATTLES_CHANGED);
}

static void OnBattleRemove(const PartyMsgBattleRemove& message) {
    auto& battles = PartyGetGame().battles;
    if (message.id >= battles.Count()) return PartyRefuse("Battle %u isn't listed", *message.id);
    battles[message.id].reset();
    FrameBroadcastMsg(UI_MSG_PARTY_BATTLES_CHANGED);
}

// Answers

static void OnEnteringBegin(const PartyMsgEnteringBegin&) {
    PartyGame& game = PartyGetGame();
    if (!game.isEntering) Lock();
    game.isEnterPending = false;
    game.isEntering = true;
    FrameBroadcastMsg(UI_MSG_PARTY_ENTERING, true);
}

static void OnEnteringEnd(const PartyMsgEnteringEnd&) {
    PartyGame& game = PartyGetGame();
    if (!game.isEntering) return PartyRefuse("The party isn't entering a mission");
    OnBattlesClear({});
    game.isEnterPending = game.isEntering = false;
    FrameBroadcastMsg(UI_MSG_PARTY_ENTERING, false);
    Unlock();
}

static void OnEnterRefused(const PartyMsgEnterRefused& message) {
    PartyGetGame().isEnterPending = false;
    TellReason(UI_MSG_PARTY_ENTER_REFUSED, message.reason);
}

static void OnBattleState(const PartyMsgBattleState& message) {
    PartyGame& game = PartyGetGame();
    game.isLeavePending = game.isBattlePending = false;
    const EPartyBattleState before = std::exchange(game.battleState, message.state);
    if (before == message.state) return;
    if (before == PARTY_BATTLE_STATE_NONE) {
        Lock();
        FrameBroadcastMsg(UI_MSG_PARTY_ENTER_STATE, true);
        if (!message.text->IsEmpty())
            FrameBroadcastMsg(UI_MSG_PARTY_COUNTDOWN, {GameMsgGetCoded(message.text), message.mayCancel, 0});
    } else if (message.state == PARTY_BATTLE_STATE_NONE) {
        FrameBroadcastMsg(UI_MSG_PARTY_ENTER_STATE, false);
        Unlock();
    }
    MissionCliTournUpdateNext();
}

static void OnTournamentFlags(const PartyMsgTournamentFlags& message) {
    PartyGetState().tournamentFlags = message.flags;
    MissionCliTournUpdateNext();
}

static void OnBattleLeaveRefused(const PartyMsgBattleLeaveRefused& message) {
    PartyGetGame().isLeavePending = false;
    TellReason(UI_MSG_PARTY_BATTLE_LEAVE_REFUSED, message.reason);
}

static void OnBattleRefused(const PartyMsgBattleRefused& message) { RefuseBattle(message.reason); }

static void OnBattleAnswer(const PartyMsgBattleAnswer& message) {
    EndBattleRequest({PARTY_REASON_OK, PARTY_NOTICES, GameMsgGetCoded(message.text)});
}

static void OnBattleNotice(const PartyMsgBattleNotice& message) {
    EndBattleRequest({PARTY_REASON_OK, message.notice, PartyCliGetNoticeText(message.notice)});
}

static void OnMissionChoice(const PartyMsgMissionChoice& message) {
    PartyGetGame().missionChoice = message.choice;
    PartyCliAskMissionChoice();
}

static void OnHardMode(const PartyMsgHardMode& message) {
    PartyGetGame().isHardMode = message.isOn;
    FrameBroadcastMsg(UI_MSG_PARTY_MODE, message.isOn);
}

static void OnRedirectOffer(const PartyMsgRedirectOffer&) {
    PartyGetGame().isRedirectOffered = true;
    FrameBroadcastMsg(UI_MSG_PARTY_REDIRECT_OFFERED);
}

static void OnCountdown(const PartyMsgCountdown& message) {
    FrameBroadcastMsg(UI_MSG_PARTY_COUNTDOWN,
                      {GameMsgGetCoded(message.text), message.mayCancel, message.seconds});
}

static void OnRefused(const PartyMsgRefused& message) { TellReason(UI_MSG_PARTY_NOTICE, message.reason); }

static void OnAlert(const PartyMsgAlert& message) {
    FrameBroadcastMsg(UI_MSG_MISSION_MESSAGE, GameMsgGetCoded(message.text));
}

static void OnQuestion(const PartyMsgQuestion& message) {
    FrameBroadcastMsg(UI_MSG_PARTY_QUESTION, {message.notice, PartyCliGetNoticeText(message.notice)});
}

void PartyMissionRegister() {
    MsgChannelRegister(
        MsgHandlers<OnBattleAdd, OnBattleList, OnBattlesListed, OnBattlesClear, OnBattleRemove,
                    OnEnteringBegin, OnEnteringEnd, OnEnterRefused, OnBattleState, OnTournamentFlags,
                    OnBattleLeaveRefused, OnBattleRefused, OnBattleAnswer, OnBattleNotice, OnMissionChoice,
                    OnHardMode, OnRedirectOffer, OnCountdown, OnRefused, OnAlert, OnQuestion>());
}
