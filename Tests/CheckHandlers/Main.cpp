// The build runs this, and fails when a message that a game server may send has no handler in the client.
#include <cstdio>

#include "Net/Auth/GameAdmission.h"
#include "Net/Msg/MsgChannel.h"
#include "Vq/Clients/All/Clients.h"
#include "Vq/Protocol/All/GameMsgDefs.h"

int main() {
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
