// The records for texts and signs over agents.
//
//     view.panels.speechBubble({agent, text});
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/Art/FrameImageList.h"
#include "Engine/Text/CodedString.h"

struct GmSpeech {
    AgentId agent = 0;
    CodedString text = {};
    uint32_t ms = 0;  // 0: the time that it takes to read
    bool isShortened = false;
};
struct GmPartyLabel {
    uint32_t player = 0, partySize = 0;
    uint32_t color = 0;  // ARGB
};
struct GmAgentGlyph {
    AgentId agent = 0;
    HFrameImageList list;
    uint32_t image = 0;
    Coord2f offset = {}, size = {};
};
