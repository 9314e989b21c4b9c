#include "Engine/Gr/Driver/DrvPipeline.h"

static bool DependsOnDraw(uint32_t id) {
    if (id >= DRV_CONSTANT_FACTOR) return id != DRV_CONSTANT_HAZE;
    if (id >= SHADER_CONSTANT_TEX_TRANS && id < SHADER_CONSTANT_CAMERA_POSITION) return true;
    switch (id) {
        case SHADER_CONSTANT_WORLD:
        case SHADER_CONSTANT_WORLD_VIEW:
        case SHADER_CONSTANT_WORLD_VIEW_PROJ:
        case SHADER_CONSTANT_MODEL_COLOR:
        case SHADER_CONSTANT_BONES: return true;
    }
    return id >= SHADER_CONSTANTS;
}

void CDrvProgram::AddConstant(uint32_t id, uint32_t count, int32_t place) {
    const DrvConstant constant{id, count, place, static_cast<uint32_t>(m_held.Count())};
    m_held.SetCount(m_held.Count() + count);
    if (DependsOnDraw(id))
        m_constants.Add(constant);
    else
        m_constants.Insert(m_shared++, constant);
}
