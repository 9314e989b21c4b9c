// Buffs: the lasting effects of skills. The server chooses their ids. A buff that an agent maintains is sent
// twice: for its source and for its target.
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
// Restarts the buff with this duration.
MSG_TO_CLIENT(GAME, 0x43, CharMsgBuffTargetExtend) {
    AgentId agent;
    uint32_t rank, buffId;
    GameMsgSeconds seconds;
};
MSG_TO_CLIENT(GAME, 0x44, CharMsgBuffTargetRemove) {
    AgentId agent;
    uint32_t buffId;
};

// A number that is shown among the agent's effects; 0 removes it.
MSG_TO_CLIENT(GAME, 0x93, CharMsgCounter) {
    AgentId agent;
    uint32_t count;
};
