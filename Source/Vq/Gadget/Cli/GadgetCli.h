// The gadget client: doors, chests, levers and shrines. It keeps their kinds, and passes the server's orders
// on to their views and to the map's props. The state belongs to the current context.
//
//     CtlTextSetCodedText(title, GadgetCliAgentGetName(agent));
#pragma once

#include "Engine/Gr/Texture/GrTexture.h"
#include "Vq/Const/ConstTabard.h"
#include "Vq/Protocol/GadgetMsg.h"

// Gives every context that is made from now on its gadgets, and the game channel their messages. At start-up,
// with the agents'.
void GadgetCliRegister();
// When the player leaves a game. The kinds stay known.
void GadgetCliReset();

struct GadgetEntry {
    uint32_t index = 0;
    FileId modelFile = 0;
    uint32_t flags = 0;  // EGadgetFlags
    uint32_t scalePercent = 0;
    CodedString name;
};
// Both take any id, and have an empty answer for one that is unknown. Good until the next message.
const GadgetEntry& GadgetCliGetEntry(uint32_t index);
CodedView GadgetCliAgentGetName(AgentId agent);

// Paints a banner: with its guild's tabard where the team has one and that is wanted, else in its colour.
// Nothing happens for an unknown team, or outside a game.
void GadgetCliTeamColorCallback(const HGrTexture& texture, uint32_t teamToken, bool useTabard);
// Composites stand above the clients, and lend their painter. Null takes it back.
using GadgetTabardPainter = void (*)(const HGrTexture& texture, const GuildTabard& tabard, uint32_t colorId);
void GadgetCliSetTabardPainter(GadgetTabardPainter painter);
