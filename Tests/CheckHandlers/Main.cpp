// The build runs this, and fails when a message that a game server may send has no handler in the client.
// With
// --free it tells which codes no message has.
#include <cstdio>
#include <cstring>

#include "Net/Auth/GameAdmission.h"
#include "Net/Msg/MsgChannel.h"
#include "Vq/Clients/All/Clients.h"
#include "Vq/Protocol/All/GameMsgDefs.h"

static void TellFreeCodes(const char* direction, std::span<const MsgDef* const> defs) {
    std::printf("%s:", direction);
    for (uint32_t code = 0; const MsgDef* def : defs) {
        for (; code < def->id.code; ++code) std::printf(" %#x", code);
        code = def->id.code + 1u;
    }
    std::printf(" and above %#x\n", defs.back()->id.code);
}

int main(int argc, char** argv) {
    if (argc > 1 && !std::strcmp(argv[1], "--free")) {
        TellFreeCodes("To the client", GameMsgGetDefs(MSG_DIRECTION_TO_CLIENT));
        TellFreeCodes("To the server", GameMsgGetDefs(MSG_DIRECTION_TO_SERVER));
        return EXIT_SUCCESS;
    }
    ClientsRegister();
    int status = EXIT_SUCCESS;
    for (const MsgDef* def : GameMsgGetDefs(MSG_DIRECTION_TO_CLIENT)) {
        const bool isTheConnections = def == &MSG_DEF<GameMsgAdmission> || def == &MSG_DEF<GameMsgDismiss>;
        if (isTheConnections || MsgChannelGet().FindDef(def->id.code)) continue;
        std::fprintf(stderr, "error: %s (%#x) has no handler\n", def->id.name, def->id.code);
        status = EXIT_FAILURE;
    }
    return status;
}
