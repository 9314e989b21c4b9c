// Cinematics. The script comes first, then its characters, then the start; the server says which sequences
// play.
#pragma once

#include "Vq/Protocol/GameFields.h"

constexpr size_t CINE_CHUNK_BYTES = 1024;
// An empty chunk completes the script.
MSG_TO_CLIENT(GAME, 0x104, CineMsgData) { TMsgList<std::byte, CINE_CHUNK_BYTES> bytes; };
// Instead: an empty script, which starts at once.
MSG_TO_CLIENT(GAME, 0x101, CineMsgCreate) { uint8_t forbidsSkipping; };
MSG_TO_CLIENT(GAME, 0x102, CineMsgBindCharacter) {
    uint32_t token;
    uint16_t agent;
    TMsgUnits<80> name;  // coded, or plain
};
MSG_TO_CLIENT(GAME, 0x103, CineMsgStart){};
MSG_TO_CLIENT(GAME, 0x100, CineMsgPlaySequence) { uint8_t sequence; };
// The first ends it after its last action, and the second at once.
MSG_TO_CLIENT(GAME, 0x105, CineMsgRequestEnd){};
MSG_TO_CLIENT(GAME, 0xfe, CineMsgStop){};

MSG_TO_SERVER(GAME, 0x63, CineMsgSkip){};
MSG_TO_CLIENT(GAME, 0xff, CineMsgSkipCount) { uint8_t count, total; };
