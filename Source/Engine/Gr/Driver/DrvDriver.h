// The half of IDdiDriver that all drivers share: it keeps a context for each device and runs commands there.
#pragma once

#include "Engine/Gr/Driver/DrvContext.h"

// What draws without a GPU counts as the weakest machine, however much memory it could use: automatic
// settings go by these bytes.
constexpr uint32_t DRV_SOFTWARE_VIDEO_MEMORY = 64 << 20;

class CDrvDriver : public IDdiDriver {
public:
    EDdiResult Execute(uint32_t deviceId, std::span<const DdiCommand> commands) override;

protected:
    // Null when the interface doesn't work.
    virtual std::unique_ptr<IDrvGpu> CreateGpu(const DrvDevice& device, IWindow* window) = 0;

private:
    EDdiResult Create(uint32_t deviceId, const DdiCmdCreateContext& command);

    TArray<std::unique_ptr<CDrvContext>> m_contexts;  // by device id
};
