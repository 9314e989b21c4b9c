#include "Engine/Gr/Ddi/DdiDriver.h"

#include <array>

namespace {

// For a program that has no business with graphics: no device can be made on it.
class CNullDriver final : public IDdiDriver {
public:
    EDdiResult Execute(uint32_t, std::span<const DdiCommand>) override { return DDI_RESULT_FAILED; }
    std::optional<GrAdapterInfo> GetAdapter(uint32_t) override { return {}; }
    std::optional<GrDisplayMode> GetDisplayMode(uint32_t, uint32_t) override { return {}; }
};
CNullDriver s_nullDriver;

std::array<IDdiDriver*, GR_INTERFACES> s_drivers{};

}  // namespace

void DdiDriverRegister(EGrInterface interface, IDdiDriver* driver) {
    ASSERT(interface != GR_INTERFACE_ANY && interface < GR_INTERFACES);
    s_drivers[interface] = driver;
}

IDdiDriver* DdiDriverFind(EGrInterface interface) {
    ASSERT(interface < GR_INTERFACES);
    if (interface == GR_INTERFACE_NULL && !s_drivers[interface]) return &s_nullDriver;
    return s_drivers[interface];
}
