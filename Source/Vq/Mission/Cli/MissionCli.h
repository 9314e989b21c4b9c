// The mission client: where the player is, and how he gets from one game into the next. It drives the other
// game-state clients, and resets them when a game is left. The state belongs to the current context, on the
// interactive thread. Vq/Ui/Msg/UiMsgMission.h has the broadcasts.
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

// Gives the state to each context that is made afterwards, and message handlers to the game channel.
void MissionCliRegister();

// MissionCliOnGameEvent starts to handle the network's game events. MissionCliResetGame stops that. If a game
// is going on, it also resets the game-state clients and deletes the record for reconnecting.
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
// Whether a game has been requested, or the client is connecting to one.
bool MissionCliIsMapPending();
// Whether this is the game in which characters are made, which has no map to load.
bool MissionCliIsMapLoaded();

uint32_t MissionCliGetMissionId();        // MISSIONS outside a map
uint32_t MissionCliGetPlayerMissionId();  // the last one that wasn't only observed; kept after a game
EMissionMap MissionCliGetMap();           // MISSION_MAPS outside a map
inline bool MissionCliIsInOutpost() { return MissionCliGetMap() == MISSION_MAP_OUTPOST; }
inline bool MissionCliIsInGameMap() { return MissionCliGetMap() == MISSION_MAP_GAME; }
int32_t MissionCliGetDistrict();           // −1 outside a map
uint32_t MissionCliGetDistrictLanguage();  // LANGUAGES outside a map
uint32_t MissionCliGetMapValue();          // for the character's summary
uint64_t MissionCliGetServerTime();        // a file time
NetAddress MissionCliGetLoadInfo();        // the game server's address

uint32_t MissionCliGetMissionFlags();
EMissionType MissionCliGetMissionType();
uint32_t MissionCliGetMissionWorld();
bool MissionCliIsChapter5Mission();
bool MissionCliIsTerritory5Or6();
// Whether chat allows every alphabet, as players of all territories meet here.
bool MissionCliDistrictAllowsAnyScript();

// Entering games. A request ends in UI_MSG_MISSION_GAME_CONNECTING, in UI_MSG_MISSION_GAME_RESULT if it
// fails, or in nothing if it is cancelled.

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

// Reconnecting to a game map: possible for ten minutes after the connection was lost, or the program ended.

bool MissionCliReconnect();  // false if that isn't possible
bool MissionCliIsReconnectTarget(const NetGuid& character);
NetAddress MissionCliGetReconnectInfo();  // empty if that isn't possible
void MissionCliClearReconnect();

// Files

// Also have the missions' files checked again, as each language has its own.
void MissionCliSetTextLanguage(uint32_t language);
void MissionCliSetAudioLanguage(uint32_t language);

// Configuration values that the server sets. Kept after the game.

uint32_t MissionCliGetConfigValue(std::string_view name, uint32_t defaultValue);
bool MissionCliGetConfigFlag(std::string_view name, bool defaultFlag);

// The clock, progress bars and score boxes

std::optional<uint32_t> MissionCliGetClock();  // milliseconds
uint32_t MissionCliGetScore(uint32_t box);     // the box's timer in milliseconds, or 0

struct MissionProgressBar {
    uint32_t id;
    CodedString caption = {}, tooltip = {};
    MissionMsgBarState state = {};
};
const MissionProgressBar* MissionCliGetProgressBar(uint32_t id);
void MissionCliUpdateProgress(float seconds);  // call it each frame

// Teams exist only in game maps. For a party that isn't a team, the functions return 0 or nothing.

const CMsnTeams& MissionCliGetTeamTable();
uint32_t MissionCliFindTeam(uint32_t key, uint32_t skipCount = 0);  // the team's party, or 0
TArray<uint32_t> MissionCliEnumTeams();                             // the teams' keys
bool MissionCliValidateTeam(uint32_t key);
CodedView MissionCliGetTeamName(uint32_t party);
uint32_t MissionCliGetTeamRating(uint32_t party);
uint32_t MissionCliGetTeamRank(uint32_t party);
const MsnTeamGuild* MissionCliGetTeamGuildInfo(uint32_t party);  // null unless the guild's tabard is shown
uint32_t MissionCliGetTeamColor(uint32_t party);
uint32_t MissionCliGetTeamKind(uint32_t party);  // or TEAM_KIND_NONE
