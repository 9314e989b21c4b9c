// The known faults and limits of graphics chips and their drivers, and the quality that each is fit for.
//
//     const Dx9Compat compat = Dx9CompatFind(d3d.GetIdentifier(adapter));
//     if (compat.flags & COMPAT_NO_MULTISAMPLING) …
#pragma once

#include <string_view>

#include "Platform/Direct3d/D3dTypes.h"

enum EDx9Compat : uint32_t {
    COMPAT_NO_CLIP_PLANES = 0x1,      // always: the projection stands in for one
    COMPAT_WINDOW_OPTION = 0x2,       // for windows of systems that this program no longer meets
    COMPAT_TARGETS_AS_DISPLAY = 0x4,  // no 16-bit render targets on a 32-bit display
    COMPAT_NO_HAZE_HEIGHT = 0x8,
    COMPAT_NO_ANISOTROPY = 0x10,
    COMPAT_NOTE_A = 0x20,  // the notes change nothing; crash reports show them
    COMPAT_DISABLE_HARDWARE_VERTEX_PROCESSING = 0x40,
    COMPAT_NOTE_B = 0x80,
    COMPAT_PLAIN_LOCKS = 0x100,  // of buffers: without the hints to discard or not to overwrite
    COMPAT_NO_MULTISAMPLING = 0x200,
    COMPAT_NO_BUMP_STAGES = 0x400,
    COMPAT_NO_PIXEL_SHADERS = 0x800,
    COMPAT_NO_RENDER_TARGETS = 0x1000,
    COMPAT_NO_TIDYING_RESET = 0x2000,  // none with each new map
    COMPAT_NO_WINDOWED_STENCIL = 0x4000,
    COMPAT_NO_TRUE_COLOR_TEXTURES = 0x8000,
    COMPAT_NO_VERTEX_SHADERS = 0x10000,
    COMPAT_SOFTWARE_SKINNING = 0x20000,
    COMPAT_FULL_SCREEN_ONLY = 0x40000,
    COMPAT_ALWAYS_CLEAR_COLOR = 0x80000,
    COMPAT_NO_DXT1_ALPHA = 0x200000,
    COMPAT_UNSUPPORTED = 0x400000,  // the driver is too old
    COMPAT_KEEP_DEPTH = 0x800000,   // also for targets that want none
    COMPAT_NOTE_C = 0x1000000,
    COMPAT_SOFTWARE_VERTEX_SHADERS = 0x4000000,  // 1.1; only with software vertex processing
    COMPAT_MEMORY_16_MIB = 0x8000000,
    COMPAT_MEMORY_64_MIB = 0x10000000,
};

struct Dx9Compat {
    uint32_t flags = 0;  // EDx9Compat
    std::array<uint32_t, 2> familyLevels = {2, 2};
    std::string_view vendorName = {};  // empty when it isn't known
};

// Some rules hold only on the systems 1 to 6. This one is none of them.
Dx9Compat Dx9CompatFind(const D3dIdentifier& identifier, uint32_t systemId = 0);

constexpr uint64_t Dx9Version(uint64_t product, uint64_t major, uint64_t minor, uint64_t build) {
    return product << 48 | major << 32 | minor << 16 | build;
}
