// All messages of the game channel, by code.
#pragma once

#include "Net/Msg/MsgDef.h"

std::span<const MsgDef* const> GameMsgGetDefs(EMsgDirection direction);
