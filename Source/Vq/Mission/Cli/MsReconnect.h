// The way back into a game: a small file of the archive that outlasts a lost connection, and a crash.
#pragma once

#include "Base/File/FilePath.h"
#include "Net/Auth/NetTypes.h"

constexpr FileId RECONNECT_FILE = 11;

struct MsDestination {
    uint32_t gameType = 0;
    uint32_t mission = 0;
    bool isGameMap = false;
    NetAddress server = {};
    uint32_t seat = 0;
    uint32_t extraValue = 0;
};

struct MsReconnectRecord {
    MsDestination destination;
    NetGuid character;
};

// It is safe from a crash once the archive commits.
void MsReconnectWrite(const MsReconnectRecord& record);
// Nothing when it is missing, damaged, of another build or more than ten minutes old.
std::optional<MsReconnectRecord> MsReconnectRead();
