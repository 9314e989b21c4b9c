// The mission client: where the player is, and how he gets from one game into the next. It drives the other
// game-state clients, which it resets when a game is left. Its record belongs to the current context, and so
// to the interactive thread. What it tells the interface is in Vq/Ui/Msg/UiMsgMission.h.
//
//     MissionCliOnGameEvent();                                  // once, by whoever shows the game
//     MissionCliSetCharacterId(character.id);
//     MissionCliSetCharacterName(character.name);
//     MissionCliRequestGameEx(MissionCliGetMissionTypeGroup(MISSION_TOWN, false), MISSION_TOWN);
//
// MissionCliBoards.h has feats, games to observe and tournaments. Records that are returned last until the
// next message.
#pragma once

#include "Vq/Mission/MsnGameType.h"
#include "Vq/Mission/MsnSummary.h"
#include "Vq/Protocol/MissionPlayMsg.h"
#include "Vq/Ui/Msg/UiMsgMission.h"

class CMsnTeams;
struct MsnTeamGuild;

// Gives every context that is made from now on its record, and the game channel its messages.
void MissionCliRegister();

// From the first on, the client follows what the network says of games. The second ends that, resets the
// clients if a game is going on, and forgets the way back into it.
void MissionCliOnGameEvent();
void MissionCliResetGame();

// Who plays

NetGuid MissionCliGetCharacterId();
void MissionCliSetCharacterId(const NetGuid& id);
std::u16string_view MissionCliGetCharacterName();  // empty after a game
void MissionCliSetCharacterName(std::u16string_view name);
std::u16string_view MissionCliGetAccountEmail();
void MissionCliSetAccountEmail(std::u16string_view address);

uint32_t MissionCliGetPlayerId();
bool MissionCliIsPrivileged();
bool MissionCliIsGameMaster();
bool MissionCliIsObserver();

// Where

bool MissionCliIsConnected();
// While a game is asked for, or connected to.
bool MissionCliIsMapPending();
// Whether this is the game in which characters are made, which has no map to wait for.
bool MissionCliIsMapLoaded();

uint32_t MissionCliGetMissionId();        // MISSIONS outside a map
uint32_t MissionCliGetPlayerMissionId();  // an observer's own, and the last one after a game
EMissionMap MissionCliGetMap();           // MISSION_MAPS outside a map
inline bool MissionCliIsInOutpost() { return MissionCliGetMap() == MISSION_MAP_OUTPOST; }
inline bool MissionCliIsInGameMap() { return MissionCliGetMap() == MISSION_MAP_GAME; }
int32_t MissionCliGetDistrict();           // −1 outside a map
uint32_t MissionCliGetDistrictLanguage();  // LANGUAGES outside a map
uint32_t MissionCliGetMapValue();          // for the character's summary
uint64_t MissionCliGetServerTime();        // a file time
NetAddress MissionCliGetLoadInfo();        // the game's server

uint32_t MissionCliGetMissionFlags();
EMissionType MissionCliGetMissionType();
uint32_t MissionCliGetMissionWorld();
bool MissionCliIsChapter5Mission();
bool MissionCliIsTerritory5Or6();
// Where players of all territories meet, chat takes every alphabet.
bool MissionCliDistrictAllowsAnyScript();

// Going there. A request ends in UI_MSG_MISSION_GAME_CONNECTING, or in UI_MSG_MISSION_GAME_RESULT when it has
// failed, or in nothing when it was cancelled.

inline uint32_t MissionCliGetMissionTypeGroup(uint32_t mission, bool isGameMap) {
    return MsnGetGameType(mission, isGameMap);
}
void MissionCliRequestGameEx(uint32_t gameType, uint32_t mission, ENetTerritory territory = TERRITORY_CURRENT,
                             uint32_t district = 0, int32_t language = NET_LANGUAGE_ANY);
void MissionCliRequestGame(uint32_t gameType, const NetGuid& key);
void MissionCliRequestGameDefault(bool isPvp);  // the game in which characters are made
void MissionCliRetryRequest();
void MissionCliCancelTransfers();
void MissionCliLeaveGame();

void MissionCliSendCharCreateInfo(std::u16string_view name, uint32_t appearance, uint32_t playMode);

// Going back. For ten minutes after a connection was lost in a game map, or the program ended there.

bool MissionCliReconnect();  // false when there is no way back
bool MissionCliIsReconnectTarget(const NetGuid& character);
NetAddress MissionCliGetReconnectInfo();  // empty when there is no way back
void MissionCliClearReconnect();

// Files

// Another language needs other files: each mission's are checked anew.
void MissionCliSetTextLanguage(uint32_t language);
void MissionCliSetAudioLanguage(uint32_t language);

// Values that the server sets. They outlast the game.

uint32_t MissionCliGetConfigValue(std::string_view name, uint32_t defaultValue);
bool MissionCliGetConfigFlag(std::string_view name, bool defaultFlag);

// The clock, progress bars and score boxes

std::optional<uint32_t> MissionCliGetClock();  // milliseconds
uint32_t MissionCliGetScore(uint32_t box);     // the same of its timer; 0 without one

struct MissionProgressBar {
    uint32_t id;
    CodedString caption = {}, tooltip = {};
    MissionMsgBarState state = {};
};
const MissionProgressBar* MissionCliGetProgressBar(uint32_t id);
void MissionCliUpdateProgress(float seconds);  // each frame

// Teams, in a game map only. A party that is no team has none of these things.

const CMsnTeams& MissionCliGetTeamTable();
uint32_t MissionCliFindTeam(uint32_t key, uint32_t skipCount = 0);  // its party, or 0
TArray<uint32_t> MissionCliEnumTeams();                             // the key of each
bool MissionCliValidateTeam(uint32_t key);
CodedView MissionCliGetTeamName(uint32_t party);
uint32_t MissionCliGetTeamRating(uint32_t party);
uint32_t MissionCliGetTeamRank(uint32_t party);
const MsnTeamGuild* MissionCliGetTeamGuildInfo(uint32_t party);  // when its tabard is to be shown
uint32_t MissionCliGetTeamColor(uint32_t party);
uint32_t MissionCliGetTeamKind(uint32_t party);  // or TEAM_KIND_NONE
