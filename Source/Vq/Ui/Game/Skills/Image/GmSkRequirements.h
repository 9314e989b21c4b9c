// The marks on a skill's icon: what it leaves on its target, and what it needs.
#pragma once

#include <optional>

#include "Engine/Agent/World/AgentTypes.h"

// Cells of PICTURE_SKILL_PROVIDES, PICTURE_SKILL_REQUIRES and PICTURE_SKILL_WEAPONS.
struct GmSkMarks {
    std::optional<uint32_t> provided = {}, required = {}, weapon = {};
    bool hasFailed = false;

    bool operator==(const GmSkMarks&) const = default;
};
// With `warns`, only the requirements that the agent fails now; otherwise all that the target must have.
GmSkMarks GmSkGetMarks(uint32_t skill, AgentId agent, bool warns);
