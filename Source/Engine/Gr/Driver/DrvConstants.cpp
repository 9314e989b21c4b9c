#include "Engine/Gr/Driver/DrvConstants.h"

#include <algorithm>
#include <bit>

#include "Base/Rtl/Time.h"
#include "Engine/Gr/Ddi/DdiShader.h"

namespace {

constexpr uint64_t TIME_PERIOD = 8 * 3600 * TIME_FILETIME_PER_SECOND;
constexpr Coord4f ZERO{};

Coord4f GetColor(uint32_t argb) {
    constexpr float scale = 1.0f / 255.0f;
    const auto channel = [argb](uint32_t shift) { return static_cast<float>(argb >> shift & 0xFF) * scale; };
    return {channel(16), channel(8), channel(0), channel(24)};
}

// A column of the matrix product, which is a row for the program.
Coord4f GetColumn(const GrMatrix4& m, uint32_t i) { return {m.m[0][i], m.m[1][i], m.m[2][i], m.m[3][i]}; }

Coord4f GetRow(const GrMatrix& m, uint32_t i) { return {m.m[i][0], m.m[i][1], m.m[i][2], m.m[i][3]}; }

// Four floats at once: most draws need a matrix product.
typedef float Lanes __attribute__((vector_size(16)));

// `row` · m, with (0, 0, 0, 1) as the matrix's last row.
Coord4f Combine(const Coord4f& row, const GrMatrix& m) {
    const auto load = [&m](uint32_t i) { return std::bit_cast<Lanes>(m.m[i]); };
    const Lanes last = {0, 0, 0, row.w};
    return std::bit_cast<Coord4f>(row.x * load(0) + row.y * load(1) + row.z * load(2) + last);
}

bool AreEqual(const Coord4f* a, const Coord4f* b, size_t count) {
    typedef int64_t Words __attribute__((vector_size(16)));
    Words differences = {};
    for (size_t i = 0; i < count; ++i) differences |= std::bit_cast<Words>(a[i]) ^ std::bit_cast<Words>(b[i]);
    return !(differences[0] | differences[1]);
}

// The plane in clip space, for points that `toClip` brings there.
Coord4f TransformPlane(const GrMatrix4& toClip, const Plane& plane) {
    double m[4][5];
    for (int row = 0; row < 4; ++row) std::copy_n(toClip.m[row], 4, m[row]);
    m[0][4] = plane.normal.x, m[1][4] = plane.normal.y, m[2][4] = plane.normal.z, m[3][4] = plane.d;
    for (int column = 0; column < 4; ++column) {
        int pivot = column;
        for (int row = column + 1; row < 4; ++row)
            if (std::abs(m[row][column]) > std::abs(m[pivot][column])) pivot = row;
        if (m[pivot][column] == 0) return ZERO;
        std::swap(m[pivot], m[column]);
        for (int row = 0; row < 4; ++row) {
            if (row == column) continue;
            const double factor = m[row][column] / m[column][column];
            for (int i = column; i < 5; ++i) m[row][i] -= factor * m[column][i];
        }
    }
    const auto value = [&m](int i) { return static_cast<float>(m[i][4] / m[i][i]); };
    return {value(0), value(1), value(2), value(3)};
}

// Makes the plane the near plane. Depths keep to their range: the corner that is farthest from it gets 1.
void ClipAtPlane(const GrMatrix4& view, const Plane& plane, GrMatrix4& projection) {
    const Coord4f p = TransformPlane(view * projection, plane);
    const float farthest = std::abs(p.x) + std::abs(p.y) + p.z + p.w;
    const float scale = farthest > 0 ? 1 / farthest : 1;
    for (float(&row)[4] : projection.m)
        row[2] = (row[0] * p.x + row[1] * p.y + row[2] * p.z + row[3] * p.w) * scale;
}

}  // namespace

CDrvConstants::CDrvConstants(const DrvDevice& device, CDrvDrawQueue& queue)
    : m_device(device), m_queue(queue) {}

void CDrvConstants::BeginBatch() {
    m_deviceConstants = m_device.services.devices.GetConstants(m_device.deviceId);
    m_time =
        static_cast<float>(static_cast<double>(TimeGetFileTime() % TIME_PERIOD) / TIME_FILETIME_PER_SECOND);
}

void CDrvConstants::SetCamera(const GrFrustum& camera) {
    m_eye = camera.eye;
    GrMatrix4 projection = camera.projectionMatrix;
    ASSERT(m_device.clipPlanes.Count() <= 1);
    if (!m_device.clipPlanes.IsEmpty()) ClipAtPlane(camera.viewMatrix, m_device.clipPlanes[0], projection);
    const GrMatrix4 viewProjection = camera.viewMatrix * projection;
    for (uint32_t i = 0; i < 4; ++i) {
        m_view.rows[i] = GetColumn(camera.viewMatrix, i);
        m_projection.rows[i] = GetColumn(projection, i);
        m_viewProjection.rows[i] = GetColumn(viewProjection, i);
    }
}

void CDrvConstants::SetLights(uint32_t lightMask, bool ignoresDirectional) {
    m_lights = {};
    while (lightMask) {
        const uint32_t slot = MathHighBitPos(lightMask);
        lightMask ^= 1u << slot;
        const DrvLight& light = m_device.lights[slot];
        if (light.type == GR_LIGHT_OMNI) {
            if (m_lights.omniCount < std::size(m_lights.omni)) m_lights.omni[m_lights.omniCount++] = &light;
        } else if (!ignoresDirectional && m_lights.directionalCount < std::size(m_lights.directional)) {
            m_lights.directional[m_lights.directionalCount++] = &light;
        }
        m_lights.ambient += light.ambient;
    }
}

void CDrvConstants::SendShared(CDrvProgram& program, const DrvPass& pass) {
    for (const DrvConstant& constant : program.GetSharedConstants())
        Send(program, constant, GetShared(constant.id, pass));
}

void CDrvConstants::SendDraw(CDrvProgram& program, const DrvPass& pass, const DrvItem& item) {
    for (const DrvConstant& constant : program.GetDrawConstants())
        Send(program, constant, GetDraw(constant.id, pass, item));
}

void CDrvConstants::SendInstances(CDrvProgram& program, const DrvPass& pass, std::span<const DrvItem> items) {
    std::array<Coord4f, SHADER_INSTANCE_REGISTERS> instances;
    auto next = instances.begin();
    for (const DrvItem& item : items)
        for (const ShaderConstantUse& constant : program.GetInstanceConstants())
            next = std::copy_n(GetDraw(constant.id, pass, item).begin(), constant.registerCount, next);
    Send(program, program.GetInstanceArray(), {instances.begin(), next});
}

void CDrvConstants::Send(CDrvProgram& program, const DrvConstant& constant, Values values) {
    Coord4f* held = program.GetHeld(constant);
    values = values.first(std::min<size_t>(constant.count, values.size()));
    if (AreEqual(held, values.data(), values.size())) return;
    std::ranges::copy(values, held);
    m_queue.SetConstant(constant, values);
}

CDrvConstants::Values CDrvConstants::GetShared(uint32_t id, const DrvPass& pass) {
    const auto light = [this, id](uint32_t firstId, const auto& lights, uint32_t count,
                                  Coord4f DrvLight::*value) -> Values {
        return {id - firstId < count ? &(lights[id - firstId]->*value) : &ZERO, 1};
    };
    switch (id) {
        case SHADER_CONSTANT_PROJECTION: return m_projection.rows;
        case SHADER_CONSTANT_VIEW: return m_view.rows;
        case SHADER_CONSTANT_VIEW_PROJ: return m_viewProjection.rows;
        case SHADER_CONSTANT_LIGHT_AMBIENT:
            return Hold({m_lights.ambient.x, m_lights.ambient.y, m_lights.ambient.z, 0});
        case SHADER_CONSTANT_CAMERA_POSITION: return Hold({m_eye.x, m_eye.y, m_eye.z, 1});
        case SHADER_CONSTANT_TIME: return Hold({m_time, m_time, m_time, m_time});
        case SHADER_CONSTANT_HAZE_COLOR: return {&m_device.haze.colorVector, 1};
        case SHADER_CONSTANT_HAZE_HEIGHT: return {&m_device.haze.heightVector, 1};
        case SHADER_CONSTANT_HAZE_PARAMS: return {&m_device.haze.distanceVector, 1};
        case DRV_CONSTANT_HAZE:
            if (pass.flags & DRV_PASS_HAZE_BLACK) return Hold(GetColor(0xFF000000));
            if (pass.flags & DRV_PASS_HAZE_GRAY) return Hold(GetColor(0xFF7F7F7F));
            if (pass.flags & DRV_PASS_HAZE_WHITE) return Hold(GetColor(0xFFFFFFFF));
            return {&m_device.haze.colorVector, 1};
    }
    if (id < SHADER_CONSTANT_LIGHT_DIR_DIR)
        return light(SHADER_CONSTANT_LIGHT_DIR_DIFFUSE, m_lights.directional, m_lights.directionalCount,
                     &DrvLight::color);
    if (id < SHADER_CONSTANT_LIGHT_PT_DIFFUSE)
        return light(SHADER_CONSTANT_LIGHT_DIR_DIR, m_lights.directional, m_lights.directionalCount,
                     &DrvLight::vector);
    if (id < SHADER_CONSTANT_LIGHT_PT_POS)
        return light(SHADER_CONSTANT_LIGHT_PT_DIFFUSE, m_lights.omni, m_lights.omniCount, &DrvLight::color);
    return light(SHADER_CONSTANT_LIGHT_PT_POS, m_lights.omni, m_lights.omniCount, &DrvLight::vector);
}

CDrvConstants::Values CDrvConstants::GetDraw(uint32_t id, const DrvPass& pass, const DrvItem& item) {
    const DdiDraw& draw = *item.draw;
    const GrMatrix& world = item.geometry.isInWorldSpace ? GR_MATRIX_IDENTITY : draw.transforms[0];
    switch (id) {
        case SHADER_CONSTANT_WORLD_VIEW_PROJ: return Transform(m_viewProjection, world);
        case SHADER_CONSTANT_WORLD_VIEW: return Transform(m_view, world);
        case SHADER_CONSTANT_WORLD:
            for (uint32_t i = 0; i < 3; ++i) m_scratch[i] = GetRow(world, i);
            m_scratch[3] = {0, 0, 0, 1};
            return {m_scratch.data(), 4};
        case SHADER_CONSTANT_BONES: {
            const size_t count = std::min<size_t>(draw.transforms.size(), SHADER_BONES_MAX);
            for (size_t bone = 0; bone < count; ++bone)
                for (uint32_t i = 0; i < 3; ++i) m_scratch[bone * 3 + i] = GetRow(draw.transforms[bone], i);
            return {m_scratch.data(), count * 3};
        }
        case SHADER_CONSTANT_MODEL_COLOR: return Hold(GetColor(draw.color));
        case DRV_CONSTANT_FACTOR: return Hold(GetColor(draw.shaderFlags & DDI_SHADER_DXTL ? 0 : draw.color));
        case DRV_CONSTANT_BUMP: return GetBumps(pass, draw);
    }
    if (id >= SHADER_CONSTANTS) return GetMaterialConstant(id - SHADER_CONSTANTS, draw);
    return GetTexTransform(id - SHADER_CONSTANT_TEX_TRANS, pass, draw);
}

CDrvConstants::Values CDrvConstants::Transform(const Registers& matrix, const GrMatrix& world) {
    for (uint32_t i = 0; i < 4; ++i) m_scratch[i] = Combine(matrix.rows[i], world);
    return {m_scratch.data(), 4};
}

CDrvConstants::Values CDrvConstants::GetTexTransform(uint32_t coord, const DrvPass& pass,
                                                     const DdiDraw& draw) {
    const uint32_t transform = coord < pass.coordCount ? pass.transforms[coord] : DRV_TRANSFORM_NONE;
    const uint32_t slot = transform & 0xFF;
    const bool isSet = transform != DRV_TRANSFORM_NONE && slot < draw.texTransforms.size();
    const GrMatrix& m = isSet ? draw.texTransforms[slot] : GR_MATRIX_IDENTITY;
    if (coord < pass.coordCount && pass.coords[coord] & SHADER_TEXGEN_MATRIX_3D) {
        for (uint32_t i = 0; i < 3; ++i) m_scratch[i] = GetRow(m, i);
    } else {
        // Applied to (u, v, 1, 1): the translation takes the third place.
        m_scratch[0] = {m.m[0][0], m.m[0][1], m.m[0][3], 0};
        m_scratch[1] = {m.m[1][0], m.m[1][1], m.m[1][3], 0};
        m_scratch[2] = {0, 0, 1, 0};
    }
    m_scratch[3] = {0, 0, 0, 1};
    return {m_scratch.data(), 4};
}

CDrvConstants::Values CDrvConstants::GetBumps(const DrvPass& pass, const DdiDraw& draw) {
    for (uint32_t i = 0; i < SHADER_TEXTURES_MAX; ++i) {
        const uint32_t transform = i < pass.coordCount ? pass.transforms[i] : DRV_TRANSFORM_NONE;
        const uint32_t slot = transform & 0xFF;
        if (transform == DRV_TRANSFORM_NONE || !(transform & DRV_TRANSFORM_BUMP) ||
            slot >= draw.texProjections.size()) {
            m_scratch[i] = ZERO;
            continue;
        }
        const GrMatrix& m = draw.texProjections[slot];
        m_scratch[i] = {m.m[0][0], m.m[1][0], m.m[0][1], m.m[1][1]};
    }
    return {m_scratch.data(), SHADER_TEXTURES_MAX};
}

CDrvConstants::Values CDrvConstants::GetMaterialConstant(uint32_t constantId, const DdiDraw& draw) const {
    const auto found = std::ranges::lower_bound(draw.constants, constantId, {}, &DdiConstant::id);
    if (found != draw.constants.end() && found->id == constantId) return {&found->value, 1};
    if (constantId < m_deviceConstants.size()) return {&m_deviceConstants[constantId], 1};
    return {&ZERO, 1};
}
