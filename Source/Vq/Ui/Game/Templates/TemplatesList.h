// The stored templates of one type, a folder at a time. Those that its agent can't take are grey, and come
// last. It follows the store's changes. On the interactive thread.
//
//     Create(LIST, TemplatesListProc({ACCOUNT_TEMPLATE_TYPE_SKILL, agent}));
//     notify.On(LIST, TEMPLATES_LIST_NOTIFY_ACTIVATED, [&](uint32_t templateId) { Load(templateId); });
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameClass.h"
#include "Vq/Account/Cli/AccountCliTemplate.h"

struct TemplatesListCreate {
    EAccountTemplateType type = {};
    AgentId agent = 0;  // none: all are alike
};
// It reads the disk anew.
extern const TFrameProc<TemplatesListCreate> TemplatesListProc;

// An id of 0 is the way up among folders, and among templates a new one: that is so without a selection.
struct TemplatesSelection {
    uint32_t id = 0;
    bool isTemplate = true;

    uint32_t GetTemplate() const { return isTemplate ? id : 0; }
};

inline constexpr TFrameNotify<> TEMPLATES_LIST_NOTIFY_DESELECTED{7};
inline constexpr TFrameNotify<uint32_t> TEMPLATES_LIST_NOTIFY_ACTIVATED{8};  // a template, by a double click
inline constexpr TFrameNotify<TemplatesSelection> TEMPLATES_LIST_NOTIFY_SELECTED{9};

// Empty, or it ends with a backslash.
inline constexpr TFrameMsg<FrameNothing, std::u16string> TEMPLATES_LIST_MSG_GET_FOLDER{84};
inline constexpr TFrameMsg<FrameNothing, TemplatesSelection> TEMPLATES_LIST_MSG_GET_SELECTION{85};
inline constexpr TFrameMsg<> TEMPLATES_LIST_MSG_ENTER_FOLDER{86};  // if one is selected
inline constexpr TFrameMsg<> TEMPLATES_LIST_MSG_RELOAD{87};
// By the name that is shown, in any case. Where there is no such entry, none is selected. The reply tells
// which.
struct TemplatesListName {
    std::u16string_view name;
    bool isTemplate;
};
inline constexpr TFrameMsg<TemplatesListName, bool> TEMPLATES_LIST_MSG_SELECT{88};
inline constexpr TFrameMsg<AgentId> TEMPLATES_LIST_MSG_SET_AGENT{89};
