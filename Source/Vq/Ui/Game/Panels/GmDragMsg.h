// What can be dragged from one panel to another, or out into the world. A target's answer is the kind that it
// takes the thing as.
//
//     FrameBeginDrag(m_frame, mouse.button, 0, MOUSE_OP_DRAG_SKILL, GmSkillDrag{m_skill, m_agent, m_hotKey});
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Vq/Const/ConstItemDefs.h"

enum EGmDrag : uint32_t {
    MOUSE_OP_DRAG_COMPASS_FLAG,
    MOUSE_OP_DRAG_PAGE,  // a GmPageDrag
    // An ItemId goes with these, but for the two kinds of gold.
    MOUSE_OP_DRAG_DYE,
    MOUSE_OP_DRAG_GOLD,
    MOUSE_OP_DRAG_STORED_GOLD,
    MOUSE_OP_DRAG_ITEM,
    MOUSE_OP_DRAG_BAG,
    MOUSE_OP_DRAG_TRADE_ITEM,  // out of the player's offer
    MOUSE_OP_DRAG_SKILL,       // a GmSkillDrag
    MOUSE_OP_DRAG_MENU_ITEM,   // an EStartMenuItem, as the next
    MOUSE_OP_DRAG_MENU_ICON,
    // An item that is used on what the next press hits, and its ItemId.
    MOUSE_OP_DRAG_TOOL_UPGRADE,
    MOUSE_OP_DRAG_TOOL_DYE,
    MOUSE_OP_DRAG_TOOL_APPLY,
    MOUSE_OP_DRAG_TOOL_SALVAGE,
    MOUSE_OP_DRAG_TOOL_GADGET,
};
// The view's answers for a flag that is to be placed, and for what is thrown away.
constexpr int32_t GM_DROP_FLAG = 1, GM_DROP_DISCARD = 5;
struct GmPageDrag {
    ItemId book;
    uint32_t page;
};
struct GmSkillDrag {
    static constexpr uint32_t NO_HOT_KEY = 8;  // it comes from outside a skill bar

    uint32_t skill;
    AgentId agent;
    uint32_t hotKey;
};
