#include "Engine/Gr/Driver/DrvPipeline.h"

#include <limits>

static bool IsTransform(uint32_t id) {
    return (id >= SHADER_CONSTANT_TEX_TRANS && id < SHADER_CONSTANT_CAMERA_POSITION) ||
           (id >= SHADER_CONSTANT_WORLD && id <= SHADER_CONSTANT_WORLD_VIEW_PROJ);
}

bool DrvIsInstanceConstant(const ShaderConstantUse& use) {
    return IsTransform(use.id) && use.registerCount <= 4;
}

static bool DependsOnDraw(uint32_t id) {
    if (id >= DRV_CONSTANT_FACTOR) return id != DRV_CONSTANT_HAZE;
    return id >= SHADER_CONSTANTS || id == SHADER_CONSTANT_MODEL_COLOR || id == SHADER_CONSTANT_BONES ||
           IsTransform(id);
}

static DrvConstant Place(TArray<Coord4f>& held, uint32_t id, uint32_t count, int32_t place) {
    const auto first = static_cast<uint32_t>(held.Count());
    held.SetCount(held.Count() + count);
    return {id, count, place, first};
}

void CDrvProgram::AddConstant(uint32_t id, uint32_t count, int32_t place) {
    const DrvConstant constant = Place(m_held, id, count, place);
    if (DependsOnDraw(id))
        m_constants.Add(constant);
    else
        m_constants.Insert(m_shared++, constant);
}

void CDrvProgram::ForgetHeld() {
    // Values are compared by their bits, and nothing that is worked out has these.
    constexpr float unknown = std::numeric_limits<float>::signaling_NaN();
    std::ranges::fill(m_held, Coord4f{unknown, unknown, unknown, unknown});
}

void CDrvProgram::SetInstanceConstants(std::span<const ShaderConstantUse> constants, int32_t place) {
    m_instanceConstants.Assign(constants);
    for (const ShaderConstantUse& constant : constants) m_instanceSize += constant.registerCount;
    m_instances = Place(m_held, DRV_CONSTANT_INSTANCES, SHADER_INSTANCE_REGISTERS, place);
}
