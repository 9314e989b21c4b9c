// The record for reconnecting to a game: a small file of the archive that survives a lost connection and a
// crash.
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

// The record survives a crash only after the archive's next commit.
void MsReconnectWrite(const MsReconnectRecord& record);
// Nothing if the record is missing, damaged, from another build or more than ten minutes old.
std::optional<MsReconnectRecord> MsReconnectRead();
