// An agent or a player in one line: professions and level, then the name. It follows their changes by itself,
// and doesn't take the mouse. On the interactive thread.
//
//     FrameSendMsg(Create(WHO, GmAgentDollLabelProc(), AGENT_LABEL_STYLE_NO_LEVEL), AGENT_LABEL_MSG_SET_PLAYER, id);
#pragma once

#include <optional>

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameRecipe.h"
#include "Engine/Text/CodedString.h"

extern const TFrameProc<> GmAgentDollLabelProc;

constexpr uint32_t AGENT_LABEL_STYLE_NO_LEVEL = 0x1000;
constexpr uint32_t AGENT_LABEL_STYLE_NO_NAME = 0x2000;
constexpr uint32_t AGENT_LABEL_STYLE_DIM = 0x4000;
constexpr uint32_t AGENT_LABEL_STYLE_CHARACTER = 0x8000;  // a character, even without a view

struct GmProfessions {
    uint32_t primary = 0, secondary = 0;
    std::optional<uint32_t> level = {};
};

// The label also takes GM_MSG_SET_AGENT.
inline constexpr TFrameMsg<uint32_t> AGENT_LABEL_MSG_SET_COLOR;
inline constexpr TFrameMsg<bool> AGENT_LABEL_MSG_SET_LIVE;  // whether the texts follow changes
inline constexpr TFrameMsg<uint32_t> AGENT_LABEL_MSG_SET_FONT_FLAGS;
inline constexpr TFrameMsg<uint32_t> AGENT_LABEL_MSG_SET_PLAYER;
inline constexpr TFrameMsg<CodedView> AGENT_LABEL_MSG_SET_NAME_TEXT;
inline constexpr TFrameMsg<GmProfessions> AGENT_LABEL_MSG_SET_PROFESSIONS;

CodedView GmPosseProfessionText(const GmProfessions& professions);
CodedView GmPosseAgentProfessionText(AgentId agent, bool withLevel);
