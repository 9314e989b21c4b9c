// Gadgets: doors, chests, levers and shrines. An agent of VQ_AGENTDEF_GADGET has the index of its kind as its
// `defData`, so GadgetMsgSet comes before the agent, and other messages after it. A door in a wall is a prop
// of the map, which can have a gadget without a view.
#pragma once

#include "Vq/Protocol/CharTalkMsg.h"

constexpr uint32_t GADGET_KINDS_MAX = 0x1'0000;
using GadgetMsgIndex = TMsgBelow<uint32_t, GADGET_KINDS_MAX>;

// Gadgets that are usable or named can be selected.
enum EGadgetFlags : uint32_t { GADGET_FLAG_NO_VIEW = 0x1, GADGET_FLAG_USABLE = 0x2, GADGET_FLAG_NAMED = 0x4 };
MSG_TO_CLIENT(GAME, 0x107, GadgetMsgSet) {
    GadgetMsgIndex index;
    FileId modelFile;
    uint32_t flags;
    uint8_t scalePercent;
    TGameMsgCoded<32> name;
};
MSG_TO_CLIENT(GAME, 0x108, GadgetMsgSetUnseen) { GadgetMsgIndex index; };

enum EGadgetState : uint32_t {
    GADGET_STATE_OPEN = 0x1,
    GADGET_STATE_OPENING = 0x2,  // plays the movement; without this flag, the gadget is open at once
    GADGET_STATE_SHUTTING = 0x4,
    GADGET_STATE_LOOPS = 0x8,
    GADGET_STATE_UNTARGETABLE = 0x20,
};
MSG_TO_CLIENT(GAME, 0x115, GadgetMsgState) {
    AgentId agent;
    uint32_t state;
};
// The gadget shoots, or gives its contents, and shuts again.
MSG_TO_CLIENT(GAME, 0x10d, GadgetMsgLaunch) { AgentId agent; };
MSG_TO_CLIENT(GAME, 0x112, GadgetMsgColor) {
    AgentId agent;
    uint8_t colorId;
};
MSG_TO_CLIENT(GAME, 0x113, GadgetMsgName) {
    AgentId agent;
    TGameMsgCoded<32> name;
};
MSG_TO_CLIENT(GAME, 0x114, GadgetMsgTeam) {
    AgentId agent;
    uint32_t teamToken;
};

// Dialogs work like those of characters (CharTalkMsg.h), but begin with CharMsgUseGadget.
MSG_TO_CLIENT(GAME, 0x10b, GadgetMsgDialogText) { CharMsgTextPiece piece; };
MSG_TO_CLIENT(GAME, 0x10c, GadgetMsgDialogOpen) { AgentId agent; };
MSG_TO_CLIENT(GAME, 0x10a, GadgetMsgDialogOption) {
    uint8_t type;
    TGameMsgCoded<122> text;
    uint32_t reply;
    uint16_t extra;

    bool IsValid() const { return CharDialogOptionIsValid(type, extra); }
};
MSG_TO_SERVER(GAME, 0x53, GadgetMsgDialogReply) { uint32_t reply; };
MSG_TO_CLIENT(GAME, 0x109, GadgetMsgEvent) {
    uint32_t value;
    TGameMsgCoded<122> text;
};

// Props of the map, by id. A sequence's number is its key in the prop's model.
constexpr uint32_t GADGET_PROP_SEQUENCES = 26;
MSG_TO_CLIENT(GAME, 0x10e, GadgetMsgPropPlay) {
    static constexpr uint32_t AT_ITS_END = 0x1, ONCE = 0x2;

    uint16_t prop;
    TMsgBelow<uint8_t, GADGET_PROP_SEQUENCES, uint32_t> sequence;
    uint32_t flags;
};
// 0 restores the prop's own colour.
MSG_TO_CLIENT(GAME, 0x10f, GadgetMsgPropColor) {
    uint16_t prop;
    uint8_t colorId;
};
MSG_TO_CLIENT(GAME, 0x110, GadgetMsgPropTeam) {
    uint16_t prop;
    uint32_t teamToken;
};
// A bit for each of the prop's surfaces. A shut surface can't be walked on, and the prop then blocks the line
// of sight.
MSG_TO_CLIENT(GAME, 0x111, GadgetMsgPropShut) {
    uint16_t prop;
    uint32_t shutBits, mask;
};
