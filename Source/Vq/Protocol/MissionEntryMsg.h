// Entering a map, and moving from one game to the next. The usual order:
//
//     server                                   client
//     MissionMsgEnter                          MissionMsgJoin
//     a manifest of MANIFEST_ENTRY             MissionMsgFilesReady
//     MissionMsgOffer                          MissionMsgOfferAccepted
//     the character and all that is in the map, MissionMsgPlayerFlags, MissionMsgMapValue, MissionMsgEntered
//
// The game in which characters are made has no map:
//
//     MissionMsgCreationEnter                  MissionMsgCreationJoin
//     MissionMsgCreationOpen                   MissionMsgCreationOpened, and later MissionMsgCreate
//     MissionMsgCreated or MissionMsgCreateFailed
#pragma once

#include "Net/Auth/NetTypes.h"
#include "Vq/Protocol/GameFields.h"

constexpr uint32_t GAME_TYPES = 17;  // also stands for none
// Only the server uses the other bits of a game type.
constexpr uint32_t GAME_TYPE_MASK = 0x1f;

struct MissionMsgPlace {
    uint32_t player = 0;
    GameMsgMission mission = {};
    TMsgBelow<uint8_t, MISSION_MAPS, EMissionMap> map = {};
    int32_t district = 0;
    TMsgBelow<uint8_t, TEXT_LANGUAGES, uint32_t> districtLanguage = {};
    bool isObserver = false;
};

// Enters the map without a loading screen, since a cinematic begins at once.
constexpr uint32_t MISSION_CONNECT_CINEMATIC = 0x1;

struct MissionMsgMap {
    FileId file = 0;
    Coord2f start = {};
    uint16_t plane = 0;
    uint8_t facing = 0;  // 255 is a whole turn
    uint8_t connectFlags = 0;

    bool IsValid() const { return file; }
};

MSG_TO_CLIENT(GAME, 0x199, MissionMsgEnter) { MissionMsgPlace place; };
MSG_TO_SERVER(GAME, 0x91, MissionMsgJoin) { uint8_t textLanguage, audioLanguage; };
MSG_TO_CLIENT(GAME, 0x195, MissionMsgOffer) {
    MissionMsgMap map;
    uint64_t serverFileTime;
};
MSG_TO_SERVER(GAME, 0x90, MissionMsgOfferAccepted) { NetGuid session; };
MSG_TO_SERVER(GAME, 0x8c, MissionMsgOfferRefused){};
// Another map of the same game. All agents are removed with the old one.
MSG_TO_CLIENT(GAME, 0x1a4, MissionMsgChangeMap) {
    MissionMsgPlace place;
    MissionMsgMap map;
    NetCharacterName characterName;
    uint64_t serverFileTime;
};
MSG_TO_CLIENT(GAME, 0x17d, MissionMsgCharacterName) { NetCharacterName name; };
MSG_TO_CLIENT(GAME, 0x16e, MissionMsgPlayerFlags) {
    static constexpr uint8_t PRIVILEGED = 0x2, GAME_MASTER = 0x4;

    uint8_t flags;
};
// A value for the character's summary, stored together with the mission.
MSG_TO_CLIENT(GAME, 0x1ab, MissionMsgMapValue) { uint32_t value; };
MSG_TO_CLIENT(GAME, 0x18e, MissionMsgEntered){};
MSG_TO_CLIENT(GAME, 0x1b0, MissionMsgDistrict) { int32_t district; };
// Where the character will be next, for its summary.
MSG_TO_CLIENT(GAME, 0x1b1, MissionMsgLocation) {
    GameMsgMissionOrNone mission;
    uint8_t map;
    uint32_t mapValue;
};

// Making a character

MSG_TO_CLIENT(GAME, 0x189, MissionMsgCreationEnter){};
MSG_TO_SERVER(GAME, 0x89, MissionMsgCreationJoin){};
MSG_TO_CLIENT(GAME, 0x18a, MissionMsgCreationOpen){};
MSG_TO_SERVER(GAME, 0x8a, MissionMsgCreationOpened){};
MSG_TO_SERVER(GAME, 0x8b, MissionMsgCreate) {
    NetCharacterName name;
    uint32_t appearance;
    uint32_t reserved = 0;
    uint32_t playMode = 0;
};
MSG_TO_CLIENT(GAME, 0x188, MissionMsgCreated) {
    NetGuid character;
    NetCharacterName name;
    GameMsgMissionOrNone mission;       // where the character begins
    TMsgList<std::byte, 1024> summary;  // only the first NET_CHARACTER_SUMMARY_MAX bytes count
};
MSG_TO_CLIENT(GAME, 0x18b, MissionMsgCreateFailed) { ENetError reason; };

// Going elsewhere

MSG_TO_CLIENT(GAME, 0x1a5, MissionMsgTransfer) {
    NetAddress server;
    uint32_t gameType;
    int8_t territory;
    GameMsgMission mission;
    bool isGameMap;
    uint32_t seat;
};
// Makes the client request a game for this mission itself.
MSG_TO_CLIENT(GAME, 0x191, MissionMsgRedirect) { GameMsgMission mission; };

// Manifests: the files that a map needs, as two lists of ids (Vq/Mission/MsnManifest.h).

enum EManifestPhase : uint8_t { MANIFEST_PHASE_COMPOSITES, MANIFEST_PHASE_FILES, MANIFEST_PHASES };
enum EManifestType : uint8_t {
    MANIFEST_ENTRY,       // for the map that is being entered, which waits for the files
    MANIFEST_URGENT,      // for the next map
    MANIFEST_EXTRA,       // for something new in the current map
    MANIFEST_BACKGROUND,  // for a map that the player may enter some day
    MANIFEST_TYPES,
};
constexpr size_t MANIFEST_PIECE_BYTES = 1024, MISSION_MASK_BYTES = 112;

MSG_TO_CLIENT(GAME, 0x198, MissionMsgManifestPhase) {
    TMsgBelow<uint8_t, MANIFEST_PHASES, EManifestPhase> phase;
};
MSG_TO_CLIENT(GAME, 0x196, MissionMsgManifestPiece) { TMsgList<std::byte, MANIFEST_PIECE_BYTES> bytes; };
// Unchecked fields: if the values are wrong, the handler must end the wait of the loading screen.
MSG_TO_CLIENT(GAME, 0x197, MissionMsgManifestEnd) {
    EManifestType type;
    TMsgBelow<uint16_t, 0x10000, uint32_t> mission;
    uint32_t version;
};
MSG_TO_SERVER(GAME, 0x88, MissionMsgFilesReady){};

struct MissionMsgVersion {
    GameMsgMission mission;
    uint32_t version;
};
// The client requests the manifests that it lacks, one after the other, and then sends a mask of those it
// has.
MSG_TO_CLIENT(GAME, 0x19f, MissionMsgManifestVersions) { TMsgRecords<MissionMsgVersion, 16> versions; };
MSG_TO_SERVER(GAME, 0x93, MissionMsgManifestRequest) { GameMsgMission mission; };
MSG_TO_SERVER(GAME, 0x92, MissionMsgMissionMask) { TMsgList<std::byte, MISSION_MASK_BYTES> mask; };
MSG_TO_SERVER(GAME, 0x94, MissionMsgTextLanguage) { uint8_t language; };
MSG_TO_SERVER(GAME, 0x95, MissionMsgAudioLanguage) { uint8_t language; };
