// Broadcasts of the mission client. Texts and records are borrowed.
#pragma once

#include <optional>

#include "Base/File/FilePath.h"
#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/Msg/FrameMsg.h"
#include "Engine/Text/CodedString.h"
#include "Net/Auth/NetTypes.h"
#include "Vq/Const/ConstMission.h"

struct MsnScore;

// Entering and leaving a game

struct UiGameConnecting {
    uint32_t mission;
    bool isSameMap;    // the loaded outpost becomes a game, so the loading screen can show it
    bool isAnnounced;  // false when the player returns to a lost game
};
// The result of a failed request, or of any attempt to connect.
struct UiGameResult {
    ENetError result;
    NetAddress server;
    uint32_t detail;
};
struct UiMapOffer {
    FilePath file;
    uint32_t mission;
    EMissionMap map;
    AgentPoint start;
    float facingRadians;
    uint32_t connectFlags;  // MISSION_CONNECT_CINEMATIC
};
struct UiLocation {
    uint32_t mission;  // or MISSIONS
    uint32_t map;
    uint32_t mapValue;
};
inline constexpr TFrameMsg<UiGameConnecting> UI_MSG_MISSION_GAME_CONNECTING;
inline constexpr TFrameMsg<UiGameResult> UI_MSG_MISSION_GAME_RESULT;
// Comes before the clients are reset. NET_ERR_CANCELED when the player has left.
inline constexpr TFrameMsg<ENetError> UI_MSG_MISSION_GAME_CLOSED;
// The reply says whether the map was created. If it wasn't, its file is deleted as damaged.
inline constexpr TFrameMsg<UiMapOffer, std::optional<bool>> UI_MSG_MISSION_MAP_FILE;
// The icons of the skills that will be used in the map.
inline constexpr TFrameMsg<std::span<const FileId>> UI_MSG_MISSION_SKILL_FILES;
inline constexpr TFrameMsg<> UI_MSG_MISSION_PLAYER_FLAGS;
inline constexpr TFrameMsg<int32_t> UI_MSG_MISSION_DISTRICT;
inline constexpr TFrameMsg<UiLocation> UI_MSG_MISSION_LOCATION;

// Making a character

struct UiCharacterCreated {
    NetGuid id;
    std::u16string_view name;
    uint32_t mission;                    // where the character starts, or MISSIONS
    std::span<const std::byte> summary;  // at most NET_CHARACTER_SUMMARY_MAX
};
// The server is ready to create a character.
inline constexpr TFrameMsg<> UI_MSG_MISSION_MAP_READY;
inline constexpr TFrameMsg<UiCharacterCreated> UI_MSG_MISSION_CHAR_CREATED;
inline constexpr TFrameMsg<ENetError> UI_MSG_MISSION_CHAR_CREATE_FAILED;

// Texts

// Large words across the view.
struct UiLabel {
    CodedView text, subText = {};
    bool isEmphasized = false;
    float seconds = -1;  // the usual time, unless positive
    uint32_t color = 0;
};
inline constexpr TFrameMsg<UiLabel> UI_MSG_LABEL_SHOW;
inline constexpr TFrameMsg<CodedView> UI_MSG_MISSION_TEXT;
inline constexpr TFrameMsg<CodedView> UI_MSG_MISSION_MESSAGE;  // for a message box
inline constexpr TFrameMsg<uint32_t> UI_MSG_MISSION_CREDITS;   // the chapter
inline constexpr TFrameMsg<bool> UI_MSG_MISSION_SIGNAL;

// The clock, progress bars by id, and score boxes

struct UiMissionClock {
    bool isTip, hidesTime;
    CodedView caption;
};
struct UiScoreBox {
    uint32_t box;
    const MsnScore* score;
};
inline constexpr TFrameMsg<> UI_MSG_MISSION_CLOCK_REMOVED;
inline constexpr TFrameMsg<UiMissionClock> UI_MSG_MISSION_CLOCK;
inline constexpr TFrameMsg<uint32_t> UI_MSG_MISSION_PROGRESS_ADDED;
// Comes while the bar still exists.
inline constexpr TFrameMsg<uint32_t> UI_MSG_MISSION_PROGRESS_REMOVED;
inline constexpr TFrameMsg<uint32_t> UI_MSG_MISSION_PROGRESS_CHANGED;
inline constexpr TFrameMsg<UiScoreBox> UI_MSG_MISSION_SCORE;
inline constexpr TFrameMsg<uint32_t> UI_MSG_MISSION_SCORE_REMOVED;

// Feats, games to observe, and tournaments

struct UiFeatList {
    uint32_t board, category;
};
struct UiTournamentInstance {
    uint32_t tournament, instance;
};
// What the player's party waits for; nothing if the text is empty.
struct UiTournamentNext {
    static constexpr uint32_t OFFERS_ENTER = 0x1, OFFERS_CANCEL = 0x2, OFFERS_BATTLE = 0x4;

    CodedView text = {};
    uint32_t offers = 0;
    uint32_t tournament = 0;
    uint32_t seconds = 0;
};
inline constexpr TFrameMsg<UiFeatList> UI_MSG_MISSION_FEAT;
inline constexpr TFrameMsg<> UI_MSG_MISSION_OBSERVE_LIST;
inline constexpr TFrameMsg<UiTournamentNext> UI_MSG_MISSION_TOURN_NEXT;
inline constexpr TFrameMsg<> UI_MSG_MISSION_TOURN_LIST;
inline constexpr TFrameMsg<UiTournamentInstance> UI_MSG_MISSION_TOURN_INSTANCE;
