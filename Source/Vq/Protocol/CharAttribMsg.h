// Professions and attributes. The client changes attributes at once, and numbers each change. The server
// confirms the changes in order, and then sends the resulting values.
#pragma once

#include "Vq/Protocol/GameFields.h"

MSG_TO_CLIENT(GAME, 0xb7, CharMsgProfessions) {
    AgentId agent;
    GameMsgProfession primary, secondary;
    bool flag;
};
// A bit for each profession that the agent may take as its second.
MSG_TO_CLIENT(GAME, 0xb6, CharMsgSecondaryChoices) {
    AgentId agent;
    uint32_t professionBits;
};

MSG_TO_CLIENT(GAME, 0x36, CharMsgAttribConfirm) {
    AgentId agent;
    uint32_t sequence;
};
MSG_TO_CLIENT(GAME, 0x37, CharMsgAttribCreate) {
    AgentId agent;
    uint8_t pointsAvail, pointsTotal;
};
MSG_TO_CLIENT(GAME, 0x38, CharMsgAttribPointsAvail) {
    AgentId agent;
    uint8_t points;
};
MSG_TO_CLIENT(GAME, 0x39, CharMsgAttribPointsTotal) {
    AgentId agent;
    uint8_t points;
};
// Three equal parts: the attributes, their bought ranks, and their ranks with bonuses.
MSG_TO_CLIENT(GAME, 0x3a, CharMsgAttribList) {
    AgentId agent;
    TMsgList<int32_t, 48> values;

    size_t GetCount() const { return values.Count() / 3; }
    bool IsValid() const {
        for (size_t i = 0; i < GetCount(); ++i)
            if (uint32_t(values[i]) >= CHAR_ATTRIBS || uint32_t(values[GetCount() + i]) > UINT8_MAX ||
                values[2 * GetCount() + i] != int16_t(values[2 * GetCount() + i]))
                return false;
        return true;
    }
};
MSG_TO_CLIENT(GAME, 0x3b, CharMsgAttribSet) {
    AgentId agent;
    TGameMsgAttrib<> attribute;
    uint8_t baseValue, value;
};

MSG_TO_SERVER(GAME, 0x0e, CharMsgAttribDecrease) {
    AgentId agent;
    uint32_t sequence;
    TGameMsgAttrib<uint32_t> attribute;
};
MSG_TO_SERVER(GAME, 0x0f, CharMsgAttribIncrease) {
    AgentId agent;
    uint32_t sequence;
    TGameMsgAttrib<uint32_t> attribute;
};
// Loads the attributes of a template.
MSG_TO_SERVER(GAME, 0x10, CharMsgAttribLoad) {
    AgentId agent;
    TMsgList<TGameMsgAttrib<uint32_t>, 16> attributes;
    TMsgList<uint32_t, 16> ranks;

    bool IsValid() const { return attributes.Count() == ranks.Count(); }
};
