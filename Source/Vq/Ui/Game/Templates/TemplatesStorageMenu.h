// A small button whose menu opens the dialogs of templates for a character. On the interactive thread.
//
//     FrameSendMsg(Create(TEMPLATES, TemplatesStorageMenuProc(ACCOUNT_TEMPLATE_TYPE_SKILL)), GM_MSG_SET_AGENT, agent);
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Account/Cli/AccountCliTemplate.h"

// Without a type the menu offers only to manage templates. Loading and saving need an agent, by
// GM_MSG_SET_AGENT.
extern const TFrameProc<std::optional<EAccountTemplateType>> TemplatesStorageMenuProc;

inline constexpr TFrameMsg<std::optional<EAccountTemplateType>> TEMPLATES_STORAGE_MENU_MSG_SET_TYPE;
