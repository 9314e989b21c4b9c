// What can be dragged from one panel to another, or out into the world. A target's answer is the kind that it
// takes the thing as.
//
//     FrameBeginDrag(m_frame, mouse.button, 0, MOUSE_OP_DRAG_SKILL, GmSkillDrag{m_skill, m_agent, m_hotKey});
#pragma once

#include "Engine/Agent/World/AgentTypes.h"

enum EGmDrag : uint32_t {
    MOUSE_OP_DRAG_COMPASS_FLAG = 0,
    MOUSE_OP_DRAG_GOLD = 3,
    MOUSE_OP_DRAG_ITEM = 5,  // an ItemId, as the next
    MOUSE_OP_DRAG_BAG = 6,
    MOUSE_OP_DRAG_WEAPON_SET = 7,
    MOUSE_OP_DRAG_SKILL = 8,  // a GmSkillDrag
    MOUSE_OP_DRAG_MENU_ITEM = 9,
    MOUSE_OP_DRAG_MENU_ICON = 10,
    MOUSE_OP_DRAG_SKILL_TO_GADGET = 15,  // the skill's id
};
// The view's answers for a flag that is to be placed, and for what is thrown away.
constexpr int32_t GM_DROP_FLAG = 1, GM_DROP_DISCARD = 5;
struct GmSkillDrag {
    static constexpr uint32_t NO_HOT_KEY = 8;  // it comes from outside a skill bar

    uint32_t skill;
    AgentId agent;
    uint32_t hotKey;
};
