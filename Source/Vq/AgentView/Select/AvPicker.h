// Finds the agent under the mouse, and shows the names of the agents around it.
#pragma once

#include "Vq/AgentView/Core/AvAgent.h"

class CAvManager;

class CAvPicker {
public:
    explicit CAvPicker(const CAvManager& manager) : m_manager(manager) {}

    AgentId Pick(uint32_t filter, const AvRay& ray);
    void ClearHover();

private:
    bool HitModels(const CAvAgent& view, const AvRay& ray, float& distance) const;

    const CAvManager& m_manager;
};
