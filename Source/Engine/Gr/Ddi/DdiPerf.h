// Counters of what is drawn. Adding is one addition, so everyone counts as they go; GrPerf.h tells the
// values.
#pragma once

#include <array>
#include <cstdint>

enum EGrCounter : uint8_t {
    GR_COUNTER_RENDER_CALLS,
    GR_COUNTER_TRANSFORMS,
    GR_COUNTER_DRAW_CALLS,
    GR_COUNTER_FONT_SHEETS,
    GR_COUNTER_FRAMES,
    GR_COUNTER_LIGHTS,  // the most that one light zone gave to a submodel
    GR_COUNTER_MATERIALS,
    GR_COUNTER_MATERIAL_PASSES,
    GR_COUNTER_MODELS,
    GR_COUNTER_PARTICLES,
    GR_COUNTER_SUBMODELS,
    GR_COUNTER_SUBMODELS_QUEUED,
    GR_COUNTER_TRIANGLES,
    GR_COUNTER_VERTICES,
    GR_COUNTER_VERTICES_HARDWARE_TRANSFORM,
    GR_COUNTER_VERTICES_SOFTWARE_TRANSFORM,
    GR_COUNTER_VIDMEM_RESOURCES,
    GR_COUNTER_VIDMEM_TOTAL,
    GR_COUNTERS,
};

// Totals since the start; they wrap.
inline std::array<uint32_t, GR_COUNTERS> s_grCounters{};

inline void GrPerfCounterAdd(EGrCounter counter, uint32_t amount) { s_grCounters[counter] += amount; }
