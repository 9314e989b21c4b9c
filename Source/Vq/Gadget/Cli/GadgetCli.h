// The gadget client: doors, chests, levers and shrines. It keeps the kinds of gadgets, and passes the
// server's orders on to the agent views and the map's props. The state belongs to the current context.
//
//     CtlTextSetCodedText(title, GadgetCliAgentGetName(agent));
#pragma once

#include "Engine/Gr/Texture/GrTexture.h"
#include "Vq/Const/ConstTabard.h"
#include "Vq/Protocol/GadgetMsg.h"

// Gives the state to each context that is made afterwards, and message handlers to the game channel. Call it
// at start-up, where agents are registered.
void GadgetCliRegister();
// Call it when the player leaves a game. Keeps the kinds of gadgets.
void GadgetCliReset();

struct GadgetEntry {
    uint32_t index = 0;
    FileId modelFile = 0;
    uint32_t flags = 0;  // EGadgetFlags
    uint32_t scalePercent = 0;
    CodedString name;
};
// Both accept any id, and return an empty answer for an unknown one. Valid until the next message.
const GadgetEntry& GadgetCliGetEntry(uint32_t index);
CodedView GadgetCliAgentGetName(AgentId agent);

// Paints a banner with the tabard of the team's guild if `useTabard` and there is one, otherwise in the
// team's colour. Does nothing for an unknown team, and outside a game.
void GadgetCliTeamColorCallback(const HGrTexture& texture, uint32_t teamToken, bool useTabard);
// The composites, which are in a higher layer, register their painter here. Null removes it.
using GadgetTabardPainter = void (*)(const HGrTexture& texture, const GuildTabard& tabard, uint32_t colorId);
void GadgetCliSetTabardPainter(GadgetTabardPainter painter);
