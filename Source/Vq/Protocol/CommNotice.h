// The codes of the authentication server's chat notices. CommCliGetChannelText returns their texts.
#pragma once

#include <cstdint>

enum ECommNotice : uint32_t {
    // Confirms the player's own whisper, with the name of the receiver.
    COMM_NOTICE_WHISPERED = 2,
    COMM_NOTICE_WHISPERED_TO_AWAY = 118,
    COMM_NOTICE_PLAYER_OFFLINE = 52,
    COMM_NOTICE_PLAYER_BUSY = 53,
    COMM_NOTICE_PLAYER_UNKNOWN = 54,
    COMM_NOTICE_PLAYER_IGNORES = 55,
    COMM_NOTICE_LOG_IN_AGAIN = 123,
    COMM_NOTICE_ACCOUNT_LIMITED = 231,
};
