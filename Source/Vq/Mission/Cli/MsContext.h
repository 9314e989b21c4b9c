// The mission client's state, and the functions that its source files share.
#pragma once

#include <map>

#include "Base/Rtl/Find.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Prop.h"
#include "Base/Rtl/SortedArray.h"
#include "Net/Msg/MsgChannel.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Mission/Cli/MissionCliBoards.h"
#include "Vq/Mission/Cli/MsManifestRecord.h"
#include "Vq/Mission/Cli/MsReconnect.h"
#include "Vq/Mission/MsnScore.h"
#include "Vq/Mission/MsnTeam.h"
#include "Vq/Net/Cli/NetGameClient.h"

// Requests for games and connections to them. Kept from one game to the next.
struct MsLink {
    struct Request {
        std::optional<bool> creationIsPvp = {};  // set only for the game in which characters are made
        NetGameRequest game = {};
    };
    enum EProgress { IDLE, UNDER_WAY, CANCELED };

    std::optional<Request> request;
    EProgress requesting = IDLE, connecting = IDLE;
    MsDestination current;
    std::optional<MsDestination> deferred;  // a transfer that came while connecting
    TArray<EventHandler> handlers;
};

struct MsManifests {
    struct Running {
        EManifestType type;
        uint32_t mission, version;
    };

    std::array<ByteArray, MANIFEST_PHASES> lists;
    std::optional<EManifestPhase> phase;
    bool isBroken = false;  // the lists lack some of the pieces that the server sent
    std::optional<Running> running;
    TArray<FileId> skillFiles;
    CManifestRecord record;
};

struct MsClock {
    CMsnTimer timer;
    bool isTip, hidesTime;
    CodedString caption;
};

struct MsFeatList {
    uint32_t key;
    bool isComplete = false;
    std::optional<uint32_t> answeredAtMs = {};
    TSortedArray<MissionFeat, &MissionFeat::rank, 256> feats = {};
};

struct MsObservables {
    TArray<ObservedGame> games, arriving;
    std::optional<uint32_t> askedAtMs;
    bool isAnswerDue = false;  // to a request to observe a game
};

struct MsTournaments {
    using List = TSortedArray<Tournament, &Tournament::id, 256>;

    List shown;
    std::optional<List> batch;
    TArray<MissionMsgTournNotice> notices;
    TArray<TournamentParty> arriving;
    bool isNextShown = false;
};

// All that is reset when a game ends.
struct MsGame {
    bool isConnected = false;
    bool mayJoin = false;  // connected, with no transfer pending
    bool isEntered = false, isCreation = false;
    bool isChangingMap = false;  // during the broadcast that closes the old map; the game isn't left then
    // The reason that the player sees if the client itself ends the connection.
    std::optional<ENetError> failure;
    EventTimer reconnectTimer;  // renews the record for reconnecting

    uint32_t mission = MISSIONS;
    EMissionMap map = MISSION_MAPS;
    int32_t district = -1;
    uint32_t districtLanguage = TEXT_LANGUAGES;
    uint32_t mapValue = 0;
    uint64_t serverTimeOffset = 0;  // added to this computer's time, with overflow
    NetCharacterName characterName;
    uint32_t playerFlags = 0;
    bool isObserver = false;

    MsManifests manifests;
    std::u16string gatheredText;
    std::optional<MsClock> clock;
    TSortedArray<MissionProgressBar, &MissionProgressBar::id, MISSION_PROGRESS_BARS> bars;
    TSortedArray<MsnScore, &MsnScore::box, 256> scores;
    CMsnTeams teams;
    TSortedArray<MsFeatList, &MsFeatList::key, 256> feats;
    MsObservables observables;
    MsTournaments tournaments;
};

struct MsConfig {
    template <class Value>
    using TTable = std::map<std::string, Value, std::less<>>;

    TTable<uint32_t> values, integers;
    TTable<std::u16string> texts;
};

struct MissionCliContext {
    NetGuid characterId = {};
    NetAccountName accountEmail;
    uint32_t player = 0;
    uint32_t ownMission = MISSIONS;
    uint32_t winsInARow = 0;
    TArray<uint32_t> wantedManifests;  // missions, in the order in which they are asked for
    MsConfig config;
    MsLink link;
    MsGame game;
};

inline MissionCliContext& MsGetContext() {
    return PropContextGet()->Get<MissionCliContext>(PROP_SLOT_MISSION);
}
inline MsGame& MsGetGame() { return MsGetContext().game; }

template <class Message>
void MsSend(const Message& message) {
    MsgConnSend(NetGameClientGetGameConn(), message);
}

// Logs a message that contradicts what the client knows, and is therefore ignored.
template <class... Args>
void MsRefuse(FormatText<Args...> format, const Args&... args) {
    LogPrintfThrottled(LOG_ERROR, format, args...);
}

// Register the message handlers of each source file.
void MsBoardsListen();
void MsDisplayListen();
void MsEntryListen();
void MsLinkListen();
void MsManifestsListen();
void MsNoticesListen();
void MsTeamsListen();
void MsTournamentsListen();

// Joins the game, once the server has sent its first message and no transfer is pending.
void MsJoin();
// Ends the connection, and shows the player the reason.
void MsGiveUp(ENetError reason);
void MsKeepReconnectRecord();

// Requests the next wanted manifest. If there is none, tells the server which missions' files are up to date.
void MsManifestsContinue();
void MsManifestsStop();
