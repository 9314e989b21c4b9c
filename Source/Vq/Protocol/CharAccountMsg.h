// Various values of the player's account and of the current game.
#pragma once

#include "Vq/Protocol/GameFields.h"

// The account's public name, and its record in matches. CharMsgAcctData comes once in a game, before the
// others.
using CharAcctValues = std::array<int32_t, 6>;
MSG_TO_CLIENT(GAME, 0x30, CharMsgAcctData) {
    TMsgText<32> name;
    CharAcctValues values;
};
MSG_TO_CLIENT(GAME, 0x31, CharMsgAcctName) { TMsgText<32> name; };
MSG_TO_CLIENT(GAME, 0x32, CharMsgAcctValues) { CharAcctValues values; };

// Preferences that the server stores with the character, and sends back unchanged.
constexpr size_t CHAR_PREF_DATA_BYTES = 256;
MSG_TO_CLIENT(GAME, 0xb5, CharMsgPrefData) { TMsgList<std::byte, CHAR_PREF_DATA_BYTES> bytes; };
MSG_TO_SERVER(GAME, 0x45, CharMsgPrefStore) { TMsgList<std::byte, CHAR_PREF_DATA_BYTES> bytes; };

// The player has no live character, as while one is being made: events change no view, and skill bars can be
// edited.
constexpr uint32_t CHAR_CLIENT_FLAG_SYNTH = 0x2;
MSG_TO_CLIENT(GAME, 0x5b, CharMsgClientFlags) { uint32_t flags; };

// Whether the party window offers the hard mode.
MSG_TO_CLIENT(GAME, 0x70, CharMsgPartyModeChoice) { bool isOffered; };
// A value for the character's summary, which the client stores for the selection screen.
MSG_TO_CLIENT(GAME, 0x7c, CharMsgSummaryValue) { uint32_t value; };
MSG_TO_CLIENT(GAME, 0x7d, CharMsgSpareValue) { uint32_t value; };
MSG_TO_CLIENT(GAME, 0xdf, CharMsgSealedDeck) {
    AgentId agent;
    uint32_t seed;
};
