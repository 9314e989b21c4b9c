// A driver that neither draws nor remembers, for counting what a frame costs up to the driver.
#pragma once

#include "Engine/Gr/Ddi/DdiDriver.h"

// Render targets are refused.
class CNoDriver final : public IDdiDriver {
public:
    EDdiResult Execute(uint32_t, std::span<const DdiCommand> commands) override {
        const bool isTarget = !commands.empty() && std::holds_alternative<DdiCmdSetTarget>(commands.back());
        return isTarget ? DDI_RESULT_FAILED : DDI_RESULT_OK;
    }
    std::optional<GrAdapterInfo> GetAdapter(uint32_t) override { return GrAdapterInfo{"None", ~0u, 1 << 30}; }
    std::optional<GrDisplayMode> GetDisplayMode(uint32_t, uint32_t) override { return {}; }
};
