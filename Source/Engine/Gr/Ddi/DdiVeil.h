// What the scene tells the drivers about a veil (Engine/Gr/Scene/GrVeil.h).
#pragma once

#include <cstdint>

// Beside EGrMaterialFlags, and only in a draw: its surface dissolves towards the eye, where it would fill the
// picture and end in a hard edge.
constexpr uint32_t DDI_MATERIAL_DISSOLVES = 0x40000000;
