// What a skill leaves on its target and what it needs, as the marks that its icon bears.
#pragma once

#include <optional>

#include "Engine/Agent/World/AgentTypes.h"

// Images of PICTURE_SKILL_PROVIDES, PICTURE_SKILL_REQUIRES and PICTURE_SKILL_WEAPONS.
struct GmSkMarks {
    std::optional<uint32_t> provided = {}, required = {}, weapon = {};
    bool hasFailed = false;

    bool operator==(const GmSkMarks&) const = default;
};
// With `warns`, the requirements that the agent fails now; otherwise only what the target must have.
GmSkMarks GmSkGetMarks(uint32_t skill, AgentId agent, bool warns);
