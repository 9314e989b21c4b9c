// Cinematics. First the server sends the script, then its characters, and then the start. It also chooses the
// sequences to play.
#pragma once

#include "Vq/Protocol/GameFields.h"

constexpr size_t CINE_CHUNK_BYTES = 1024;
// An empty chunk is the end of the script.
MSG_TO_CLIENT(GAME, 0x104, CineMsgData) { TMsgList<std::byte, CINE_CHUNK_BYTES> bytes; };
// Starts a cinematic with an empty script at once.
MSG_TO_CLIENT(GAME, 0x101, CineMsgCreate) { uint8_t forbidsSkipping; };
MSG_TO_CLIENT(GAME, 0x102, CineMsgBindCharacter) {
    uint32_t token;
    uint16_t agent;
    TMsgUnits<80> name;  // coded or plain text
};
MSG_TO_CLIENT(GAME, 0x103, CineMsgStart){};
MSG_TO_CLIENT(GAME, 0x100, CineMsgPlaySequence) { uint8_t sequence; };
// CineMsgRequestEnd ends the cinematic after its last action, CineMsgStop at once.
MSG_TO_CLIENT(GAME, 0x105, CineMsgRequestEnd){};
MSG_TO_CLIENT(GAME, 0xfe, CineMsgStop){};

MSG_TO_SERVER(GAME, 0x63, CineMsgSkip){};
MSG_TO_CLIENT(GAME, 0xff, CineMsgSkipCount) { uint8_t count, total; };
