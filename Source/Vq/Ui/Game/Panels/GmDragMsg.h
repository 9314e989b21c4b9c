// The kinds of drags between panels, and into the world. A target answers with how it would take the thing.
//
//     FrameBeginDrag(m_frame, mouse.button, 0, MOUSE_OP_DRAG_SKILL, GmSkillDrag{m_skill, m_agent, m_hotKey});
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Vq/Const/ConstItemDefs.h"

enum EGmDrag : uint32_t {
    MOUSE_OP_DRAG_COMPASS_FLAG,
    MOUSE_OP_DRAG_PAGE,  // a GmPageDrag
    // The next kinds carry an ItemId, except the two for gold.
    MOUSE_OP_DRAG_DYE,
    MOUSE_OP_DRAG_GOLD,
    MOUSE_OP_DRAG_STORED_GOLD,
    MOUSE_OP_DRAG_ITEM,
    MOUSE_OP_DRAG_BAG,
    MOUSE_OP_DRAG_TRADE_ITEM,  // out of the player's offer
    MOUSE_OP_DRAG_SKILL,       // a GmSkillDrag
    MOUSE_OP_DRAG_MENU_ITEM,   // carries a GmMenuItem's address, as does the next
    MOUSE_OP_DRAG_MENU_ICON,
    // An item that is used as a tool on what the player presses next. Carries its ItemId.
    MOUSE_OP_DRAG_TOOL_UPGRADE,
    MOUSE_OP_DRAG_TOOL_DYE,
    MOUSE_OP_DRAG_TOOL_APPLY,
    MOUSE_OP_DRAG_TOOL_SALVAGE,
    MOUSE_OP_DRAG_TOOL_GADGET,
};
// The game view's answers for a flag that can be placed, and for something that would be thrown away.
constexpr int32_t GM_DROP_FLAG = 1, GM_DROP_DISCARD = 5;
struct GmPageDrag {
    ItemId book;
    uint32_t page;
};
struct GmSkillDrag {
    static constexpr uint32_t NO_HOT_KEY = 8;  // the skill doesn't come from a skill bar

    uint32_t skill;
    AgentId agent;
    uint32_t hotKey;
};
