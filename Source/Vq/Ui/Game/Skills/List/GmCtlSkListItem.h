// One skill of a list, as an icon or as a row with name and costs. It is selected by the messages of Ctl.h.
// For the list's page alone.
#pragma once

#include "Vq/Ui/Game/Skills/List/GmSkListEntry.h"

enum ESkillListView : uint32_t {
    SKILL_LIST_VIEW_LARGE,
    SKILL_LIST_VIEW_SMALL,
    SKILL_LIST_VIEW_ROWS,
    SKILL_LIST_VIEW_MODES,
};
// A row is as wide as its list.
constexpr float SKILL_LIST_ITEM_HEIGHTS[SKILL_LIST_VIEW_MODES] = {84, 44, 26};

struct GmSkListItem {
    GmSkListEntry entry;
    AgentId user;
    ESkillListView viewMode;
};
extern const TFrameProc<GmSkListItem> GmCtlSkListEntryProc;
