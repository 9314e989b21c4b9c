// A driver: what draws a device's commands through one GPU interface (graphics API) of the machine. The
// program links the drivers that it wants and says so at start-up (DdiDriverRegister); devices choose among
// them. Everything runs on the interactive thread.
#pragma once

#include <optional>
#include <string>

#include "Engine/Gr/Ddi/DdiCommand.h"

enum EDdiResult : uint8_t {
    DDI_RESULT_OK,
    DDI_RESULT_NOT_APPLIED,  // settings wait, because the device was lost meanwhile
    DDI_RESULT_DEVICE_LOST,
    DDI_RESULT_DRIVER_ERROR,
    DDI_RESULT_NO_DEVICE,
    DDI_RESULT_NO_API,
    DDI_RESULT_OUT_OF_RANGE,
    DDI_RESULT_FAILED,
    DDI_RESULT_OUT_OF_MEMORY,
    DDI_RESULT_UNHANDLED,
};

struct GrAdapterInfo {
    std::string name;
    uint32_t caps;  // EGrCaps
    uint64_t videoMemory;
};

struct GrDisplayMode {
    Coord2u dims;
    uint32_t colorBits;
    uint32_t refreshRate;

    bool operator==(const GrDisplayMode&) const = default;
};

class IDdiDriver {
public:
    virtual ~IDdiDriver() = default;

    // Runs the commands in order, also those after a failure, and returns the last one's result. A lost
    // device and a driver error are OK here: the driver recovers by itself, and frames keep coming. While it
    // runs, it reads the core through the services, and the core queues what that causes for later.
    virtual EDdiResult Execute(uint32_t deviceId, std::span<const DdiCommand> commands) = 0;

    // Nothing when there is no such adapter, or the interface doesn't start.
    virtual std::optional<GrAdapterInfo> GetAdapter(uint32_t adapter) = 0;
    // Full-screen modes by index; nothing past the last.
    virtual std::optional<GrDisplayMode> GetDisplayMode(uint32_t adapter, uint32_t index) = 0;
};

// The driver must outlive every device; null takes it out again.
void DdiDriverRegister(EGrInterface interface, IDdiDriver* driver);
// Null when the program has none for the interface.
IDdiDriver* DdiDriverFind(EGrInterface interface);
