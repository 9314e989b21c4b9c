// The content of a template: professions, ranks and eight skills, or items with their upgrades. Whatever
// doesn't fit the agent is marked. On the interactive thread.
//
//     const FrameId summary = Create(SUMMARY, TemplatesSummaryProc(agent), TEMPLATES_SUMMARY_STYLE_CODE_BUTTON);
//     FrameSendMsg(summary, TEMPLATES_SUMMARY_MSG_SHOW_TEMPLATE, templateId);
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameClass.h"
#include "Vq/Account/Cli/AccountCliTemplate.h"

// The parameter is the agent, or 0.
extern const TFrameProc<AgentId> TemplatesSummaryProc;

// At most one of these.
constexpr uint32_t TEMPLATES_SUMMARY_STYLE_CODE_BUTTON = 0x1000;  // small, and without tips
constexpr uint32_t TEMPLATES_SUMMARY_STYLE_PASSIVE = 0x2000;      // doesn't take the mouse

// The heading is the title; without one the name, and without that the name of the stored template.
inline constexpr TFrameMsg<CodedView> TEMPLATES_SUMMARY_MSG_SET_TITLE;
inline constexpr TFrameMsg<std::u16string_view> TEMPLATES_SUMMARY_MSG_SET_NAME;
inline constexpr TFrameMsg<AgentId> TEMPLATES_SUMMARY_MSG_SET_AGENT;
// Null and 0 show nothing.
inline constexpr TFrameMsg<const AccountTemplateData*> TEMPLATES_SUMMARY_MSG_SHOW_BUILD;
inline constexpr TFrameMsg<uint32_t> TEMPLATES_SUMMARY_MSG_SHOW_TEMPLATE;

// The summary of a stored template, for FrameSetTip.
struct TemplatesTip {
    uint32_t templateId = 0;
    AgentId agent = 0;
};
extern const TFrameProc<TemplatesTip> TemplatesTipProc;
