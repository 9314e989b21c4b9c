#include "Engine/Gr/Gles3/Gles3Pipeline.h"

#include <GLES2/gl2ext.h>

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Gles3/Gles3Gpu.h"

namespace {

GLint GetAddressMode(uint32_t address) {
    switch (address) {
        case DRV_ADDRESS_WRAP: return GL_REPEAT;
        case DRV_ADDRESS_MIRROR: return GL_MIRRORED_REPEAT;
        case DRV_ADDRESS_CLAMP: return GL_CLAMP_TO_EDGE;
    }
    LogPrintfThrottled(LOG_DEBUG, "unsupported DX texture address mode 0x%x, using GL_CLAMP_TO_EDGE",
                       address);
    return GL_CLAMP_TO_EDGE;
}

bool IsSmooth(uint32_t filter) {
    if (filter == DRV_FILTER_LINEAR || filter == DRV_FILTER_ANISOTROPIC) return true;
    if (filter != DRV_FILTER_POINT)
        LogPrintfThrottled(LOG_DEBUG, "unsupported DX texture filter type 0x%x, using GL_NEAREST", filter);
    return false;
}

GLint GetMinFilter(uint32_t filter, uint32_t mipFilter) {
    const bool isSmooth = IsSmooth(filter);
    switch (mipFilter) {
        case DRV_FILTER_POINT: return isSmooth ? GL_LINEAR_MIPMAP_NEAREST : GL_NEAREST_MIPMAP_NEAREST;
        case DRV_FILTER_LINEAR: return isSmooth ? GL_LINEAR_MIPMAP_LINEAR : GL_NEAREST_MIPMAP_LINEAR;
    }
    return isSmooth ? GL_LINEAR : GL_NEAREST;
}

}  // namespace

CGles3Pipeline::~CGles3Pipeline() {
    for (const Sampler& sampler : m_samplers) glDeleteSamplers(1, &sampler.name);
}

std::shared_ptr<CDrvProgram> CGles3Pipeline::CreateProgram(const DrvProgramSource& source) {
    return m_programs.Create(source, m_state);
}

void CGles3Pipeline::SetProgram(CDrvProgram& program) {
    m_program = &static_cast<CGles3Program&>(program);
    m_program->Use(m_state);
}

void CGles3Pipeline::SetConstant(const DrvConstant& constant, std::span<const Coord4f> values) {
    m_program->SetConstant(constant.place, values);
}

void CGles3Pipeline::SetSamplers(std::span<const DrvTexture> textures) {
    for (GLuint unit = 0; unit < textures.size(); ++unit) {
        const GLuint sampler = GetSampler(textures[unit].sampler);
        if (sampler == m_boundSamplers[unit]) continue;
        glBindSampler(unit, sampler);
        m_boundSamplers[unit] = sampler;
    }
}

GLuint CGles3Pipeline::GetSampler(const DrvSamplerStates& states) {
    for (const Sampler& sampler : m_samplers)
        if (sampler.states == states) return sampler.name;

    GLuint name;
    glGenSamplers(1, &name);
    glSamplerParameteri(name, GL_TEXTURE_WRAP_S, GetAddressMode(states.addressU));
    glSamplerParameteri(name, GL_TEXTURE_WRAP_T, GetAddressMode(states.addressV));
    glSamplerParameteri(name, GL_TEXTURE_WRAP_R, GetAddressMode(states.addressW));
    glSamplerParameteri(name, GL_TEXTURE_MAG_FILTER, IsSmooth(states.magFilter) ? GL_LINEAR : GL_NEAREST);
    glSamplerParameteri(name, GL_TEXTURE_MIN_FILTER, GetMinFilter(states.minFilter, states.mipFilter));
    // A material may ask for more than the device has.
    if (const uint32_t anisotropy = std::min<uint32_t>(states.maxAnisotropy, Gles3GetMaxAnisotropy());
        anisotropy > 1)
        glSamplerParameterf(name, GL_TEXTURE_MAX_ANISOTROPY_EXT, static_cast<float>(anisotropy));
    m_samplers.Add({states, name});
    return name;
}
