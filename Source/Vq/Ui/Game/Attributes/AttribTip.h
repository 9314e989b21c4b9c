// The tips of a row in the list of attributes. An open tip follows the ranks and points.
//
//     FrameSetTip(Child(NAME), 0, AttribMakeTip({agent, attribute, ATTRIB_TIP_MEANING}));
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Const/ConstAttrib.h"
#include "Vq/Ui/Msg/UiMsgChar.h"

enum EAttribTip : uint8_t { ATTRIB_TIP_MEANING, ATTRIB_TIP_RANK, ATTRIB_TIP_LOWER, ATTRIB_TIP_RAISE };

struct AttribTip {
    AgentId agent;
    ECharAttrib attribute;
    EAttribTip about;
};
FrameRecipe AttribMakeTip(const AttribTip& tip);
