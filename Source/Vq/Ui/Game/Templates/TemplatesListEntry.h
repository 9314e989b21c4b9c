// A row of the list of templates, for a selecting frame list.
#pragma once

#include "Vq/Ui/Game/Templates/TemplatesList.h"

struct TemplatesListEntry {
    TemplatesSelection what;
    AgentId agent = 0;
};
// Also takes TEMPLATES_LIST_MSG_SET_AGENT.
extern const TFrameProc<TemplatesListEntry> TemplatesListEntryProc;

inline constexpr TFrameNotify<> TEMPLATES_ENTRY_NOTIFY_ORDER;  // its place may have changed

// Valid until the entry changes.
std::u16string_view TemplatesListGetEntryName(FrameId entry);
// The sort handler. The order is: the way up, folders, templates that can be applied, the others; each by
// name.
bool TemplatesListCompare(FrameId a, FrameId b);
