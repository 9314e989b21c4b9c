#include "Vq/Protocol/All/GameMsgDefs.h"

// GameMessages.h, which the build makes, includes all headers of the protocol. So two messages with the same
// code don't compile.
#include "GameMessages.h"
#include "Net/Auth/GameAdmission.h"
#include "Net/Msg/MsgCodec.h"

static constexpr uint16_t LAST_CODE = 0x3ff;

std::span<const MsgDef* const> GameMsgGetDefs(EMsgDirection direction) {
    static constexpr auto TO_CLIENT = MsgListDefs<MSG_CHANNEL_GAME, MSG_DIRECTION_TO_CLIENT, 0, LAST_CODE>();
    static constexpr auto TO_SERVER = MsgListDefs<MSG_CHANNEL_GAME, MSG_DIRECTION_TO_SERVER, 0, LAST_CODE>();
    return direction == MSG_DIRECTION_TO_CLIENT ? TO_CLIENT : TO_SERVER;
}
