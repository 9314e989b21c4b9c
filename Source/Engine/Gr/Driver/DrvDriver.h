// The half of IDdiDriver that all drivers share: it keeps a context for each device and runs commands there.
#pragma once

#include "Engine/Gr/Driver/DrvContext.h"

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
