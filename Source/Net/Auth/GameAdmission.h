// How a game connection begins and ends: the messages of the game channel that belong to no module of the
// game.
#pragma once

#include "Net/Auth/NetTypes.h"

// The client's first message. The server sends nothing before its answer.
MSG_TO_SERVER(GAME, 0x300, GameMsgEnter) {
    NetToken ticket = {};
    uint32_t guildValue = 0;
    uint32_t extraValue = 0;
};
MSG_TO_CLIENT(GAME, 0x300, GameMsgAdmission) { ENetError result = NET_SUCCESS; };

// The last message of a player who leaves deliberately. Without it, the server keeps his seat for a while.
MSG_TO_SERVER(GAME, 0x301, GameMsgLeave){};
// The server's last message, if it ends the connection.
MSG_TO_CLIENT(GAME, 0x301, GameMsgDismiss) { ENetError reason = NET_SUCCESS; };

// The client's hardware and system, sent once per run. Unknown values are zero.
MSG_TO_SERVER(GAME, 0x0a, GameMsgMachineReport) {
    NetGuid machine = {};
    uint32_t memoryMiB = 0;
    uint32_t processors = 0;
    uint32_t processorMhz = 0;
    TMsgBlob<12> processorVendor = {};
    std::array<uint32_t, 7> processorFeatures = {};
    TMsgText<64> processorName = {};
    TMsgText<20> systemName = {};
};
MSG_TO_SERVER(GAME, 0x0b, GameMsgGraphicsReport) {
    NetGuid machine = {};
    uint32_t vendorId = 0;
    uint32_t deviceId = 0;
    uint32_t memoryMiB = 0;
    uint32_t driverVersion = 0;
    TMsgText<16> driverName = {};
    TMsgText<128> deviceName = {};
};
