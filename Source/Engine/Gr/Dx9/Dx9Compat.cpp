#include "Engine/Gr/Dx9/Dx9Compat.h"

#include <algorithm>

#include "Engine/Gr/Dx9/Dx9CompatTables.h"

using namespace Dx9CompatTables;

static uint32_t FindFamily(const D3dIdentifier& identifier) {
    for (const auto& [vendorId, first, last, family] : MODELS)
        if (vendorId == identifier.vendorId && identifier.deviceId >= first && identifier.deviceId <= last)
            return family;
    return 0;
}

Dx9Compat Dx9CompatFind(const D3dIdentifier& identifier, uint32_t systemId) {
    const Vendor* const known = std::ranges::find(VENDORS, identifier.vendorId, &Vendor::id);
    const Vendor vendor = known != std::end(VENDORS) ? *known : Vendor{};
    const uint32_t family = FindFamily(identifier);

    Dx9Compat compat = {.flags = COMPAT_NO_CLIP_PLANES, .vendorName = vendor.name};
    const auto matches = [](uint32_t wanted, uint32_t given) { return wanted == ANY || wanted == given; };
    for (const Rule& rule : RULES)
        if (matches(rule.vendor, vendor.vendor) && matches(rule.family, family) &&
            matches(rule.system, systemId) && identifier.driverVersion >= rule.firstVersion &&
            identifier.driverVersion < rule.endVersion)
            compat.flags |= rule.flags;
    for (const Levels& row : LEVELS)
        if (row.family == family) compat.familyLevels = row.levels;
    return compat;
}
