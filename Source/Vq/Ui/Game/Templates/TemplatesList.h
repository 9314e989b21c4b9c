// The stored templates of one type, a folder at a time. Templates that can't be applied to the agent are
// grey, and come last. The list follows changes of the store. On the interactive thread.
//
//     Create(LIST, TemplatesListProc({ACCOUNT_TEMPLATE_TYPE_SKILL, agent}));
//     notify.On(LIST, TEMPLATES_LIST_NOTIFY_ACTIVATED, [&](uint32_t templateId) { Load(templateId); });
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameClass.h"
#include "Vq/Account/Cli/AccountCliTemplate.h"

struct TemplatesListCreate {
    EAccountTemplateType type = {};
    AgentId agent = 0;  // none: no template is grey
};
// Creating the list reads the disk anew.
extern const TFrameProc<TemplatesListCreate> TemplatesListProc;

// The id 0 means the way up for a folder, and a new template otherwise, which is also the case without a
// selection.
struct TemplatesSelection {
    uint32_t id = 0;
    bool isTemplate = true;

    uint32_t GetTemplate() const { return isTemplate ? id : 0; }
};

inline constexpr TFrameNotify<> TEMPLATES_LIST_NOTIFY_DESELECTED;
inline constexpr TFrameNotify<uint32_t> TEMPLATES_LIST_NOTIFY_ACTIVATED;  // a double-clicked template
inline constexpr TFrameNotify<TemplatesSelection> TEMPLATES_LIST_NOTIFY_SELECTED;

// The folder's path, which ends with a backslash unless it is empty.
inline constexpr TFrameMsg<FrameNothing, std::u16string> TEMPLATES_LIST_MSG_GET_FOLDER;
inline constexpr TFrameMsg<FrameNothing, TemplatesSelection> TEMPLATES_LIST_MSG_GET_SELECTION;
inline constexpr TFrameMsg<> TEMPLATES_LIST_MSG_ENTER_FOLDER;  // if a folder is selected
inline constexpr TFrameMsg<> TEMPLATES_LIST_MSG_RELOAD;
// Selects the entry with that name, ignoring case. The reply says whether there is one; otherwise nothing is
// selected.
struct TemplatesListName {
    std::u16string_view name;
    bool isTemplate;
};
inline constexpr TFrameMsg<TemplatesListName, bool> TEMPLATES_LIST_MSG_SELECT;
inline constexpr TFrameMsg<AgentId> TEMPLATES_LIST_MSG_SET_AGENT;
