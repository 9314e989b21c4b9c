// The graphics adapters that Direct3D offers, with what each can do once its known faults are taken off.
#pragma once

#include "Engine/Gr/Driver/DrvDevice.h"
#include "Engine/Gr/Dx9/Dx9Compat.h"
#include "Platform/Direct3d/Direct3d.h"

struct Dx9Adapter {
    uint32_t ordinal = 0;  // Direct3D's number for it
    D3dIdentifier identifier{};
    Dx9Compat compat{};
    uint32_t caps = 0;  // EGrCaps
    uint32_t videoMemory = 0;
    DrvLimits limits{};
    std::array<D3dMultisample, 5>
        multisamples{};  // by GR_METRIC_ANTIALIAS: the best there is up to that level

    bool Has(EDx9Compat flag) const { return compat.flags & flag; }
};

// The interface, for as long as a device needs it.
struct Dx9Binding {
    std::unique_ptr<CDirect3d> d3d;
    TArray<Dx9Adapter> adapters;  // those that draw in hardware
};

// Null when Direct3D doesn't start.
std::shared_ptr<Dx9Binding> Dx9Load(CD3dMachine& machine);
// For crash reports.
std::string Dx9Describe(const Dx9Adapter& adapter);
