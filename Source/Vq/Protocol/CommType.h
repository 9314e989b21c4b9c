// The channels of the chat.
#pragma once

#include <cstdint>

enum ECommType : uint8_t {
    COMM_TYPE_ALLIANCE,
    COMM_TYPE_ALLIES,  // other parties on the player's side
    COMM_TYPE_GAME,
    COMM_TYPE_LOCAL,
    COMM_TYPE_OBSERVERS,
    COMM_TYPE_GAME_MASTER,
    COMM_TYPE_EMOTE,
    COMM_TYPE_ERROR,  // shown for a moment only
    COMM_TYPE_BROADCAST,
    COMM_TYPE_GUILD,
    COMM_TYPE_NOTICE,
    COMM_TYPE_PARTY,
    COMM_TYPE_TRADE,
    COMM_TYPE_WARNING,
    COMM_TYPE_WHISPER,
    COMM_TYPES,
};

// The first character of a typed line, which chooses its channel. A whisper continues with the name and a
// comma.
enum ECommMark : char16_t {
    COMM_MARK_ALLIANCE = u'%',
    COMM_MARK_LOCAL = u'!',
    COMM_MARK_GUILD = u'@',
    COMM_MARK_PARTY = u'#',
    COMM_MARK_TRADE = u'$',
    COMM_MARK_WHISPER = u'"',
    COMM_MARK_COMMAND = u'/',
};
