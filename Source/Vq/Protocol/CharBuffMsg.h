// Buffs: the lasting effects of skills. The server chooses their ids. One that an agent keeps up is told
// twice, as its source's and as its target's.
#pragma once

#include "Vq/Protocol/GameFields.h"

MSG_TO_CLIENT(GAME, 0x3f, CharMsgBuffSourceAdd) {
    AgentId target, agent;
    TGameMsgSkill<> skill;
    uint32_t rank, buffId;
};
MSG_TO_CLIENT(GAME, 0x40, CharMsgBuffSourceRemove) {
    AgentId agent;
    uint32_t buffId;
};
MSG_TO_CLIENT(GAME, 0x41, CharMsgBuffTargetAdd) {
    AgentId agent, source;
    TGameMsgSkill<> skill;
    uint32_t rank, buffId;
};
MSG_TO_CLIENT(GAME, 0x42, CharMsgBuffTargetAddTimed) {
    AgentId agent;
    TGameMsgSkill<> skill;
    uint32_t rank, buffId;
    GameMsgSeconds seconds;
};
// From now.
MSG_TO_CLIENT(GAME, 0x43, CharMsgBuffTargetExtend) {
    AgentId agent;
    uint32_t rank, buffId;
    GameMsgSeconds seconds;
};
MSG_TO_CLIENT(GAME, 0x44, CharMsgBuffTargetRemove) {
    AgentId agent;
    uint32_t buffId;
};

// A number among an agent's effects; 0 for none.
MSG_TO_CLIENT(GAME, 0x93, CharMsgCounter) {
    AgentId agent;
    uint32_t count;
};
