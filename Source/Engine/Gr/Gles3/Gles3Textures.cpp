#include "Engine/Gr/Gles3/Gles3Textures.h"

#include <algorithm>

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Gles3/Gles3Gpu.h"
#include "Engine/Gr/Img/ImgBlt.h"

namespace {

constexpr uint32_t CUBE_FACES = 6;
constexpr uint32_t BLOCK_SIDE = 4;  // of DXT

// Without a GPU, whoever reads a texel unpacks its block, again and again. Where the player has given up the
// largest level for speed, all others fit unpacked into the memory that it leaves. A single block isn't worth
// the program that unpacks it.
EGrFormat ChooseFormat(const DdiTextureInfo& info, uint32_t skippedLevels) {
    static const bool s_isSoftware = Gles3IsSoftware(reinterpret_cast<const char*>(glGetString(GL_RENDERER)));
    const EGrFormat format = info.format;
    const bool isPacked = format == GR_FORMAT_DXT1 || format == GR_FORMAT_DXT3 || format == GR_FORMAT_DXT5;
    const bool isBlock = std::max(info.dims.x, info.dims.y) <= BLOCK_SIDE;
    return s_isSoftware && isPacked && (skippedLevels || isBlock) ? GR_FORMAT_ARGB8888 : format;
}

// UploadPixels and UploadBlocks send a rectangle of one level to the bound texture.
void UploadPixels(const Gles3Format& format, GLint level, const ImgConstView& image,
                  const TRect<uint32_t>& rect) {
    const auto [x0, y0, x1, y1] = rect;
    glPixelStorei(GL_UNPACK_ROW_LENGTH, static_cast<GLint>(image.dims.x));
    glTexSubImage2D(GL_TEXTURE_2D, level, static_cast<GLint>(x0), static_cast<GLint>(y0),
                    static_cast<GLsizei>(x1 - x0), static_cast<GLsizei>(y1 - y0), format.format, format.type,
                    image.bits[0] + y0 * image.strides[0] + x0 * ImgFmtGetBits(image.format) / 8);
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}

// OpenGL ES takes blocks only whole, and without gaps between their rows.
void UploadBlocks(const Gles3Format& format, GLint level, const ImgConstView& image,
                  const TRect<uint32_t>& rect) {
    const auto roundUp = [](uint32_t v) { return (v + BLOCK_SIDE - 1) / BLOCK_SIDE * BLOCK_SIDE; };
    const uint32_t x0 = rect.x0 / BLOCK_SIDE * BLOCK_SIDE, y0 = rect.y0 / BLOCK_SIDE * BLOCK_SIDE;
    const uint32_t x1 = std::min(roundUp(rect.x1), image.dims.x),
                   y1 = std::min(roundUp(rect.y1), image.dims.y);
    const size_t columnBytes = ImgFmtGetBits(image.format) * BLOCK_SIDE / 8;
    const size_t rowBytes = roundUp(image.dims.x) * columnBytes;
    ByteArray blocks;
    for (uint32_t y = y0; y < y1; y += BLOCK_SIDE)
        blocks.Append(std::span(image.bits[0] + y / BLOCK_SIDE * rowBytes + x0 * columnBytes,
                                roundUp(x1 - x0) * columnBytes));
    glCompressedTexSubImage2D(GL_TEXTURE_2D, level, static_cast<GLint>(x0), static_cast<GLint>(y0),
                              static_cast<GLsizei>(x1 - x0), static_cast<GLsizei>(y1 - y0),
                              format.internalFormat, static_cast<GLsizei>(blocks.Count()), blocks.data());
}

}  // namespace

CGles3Textures::CGles3Textures(const DrvDevice& device) : m_device(device) {
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glGenSamplers(1, &m_pointSampler);
    glSamplerParameteri(m_pointSampler, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glSamplerParameteri(m_pointSampler, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    glSamplerParameteri(m_pointSampler, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glSamplerParameteri(m_pointSampler, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    SelectWorkUnit();
    glGenTextures(1, &m_black);
    glBindTexture(GL_TEXTURE_2D, m_black);
    constexpr uint32_t black = 0xFF000000;
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, 1, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &black);
}

CGles3Textures::~CGles3Textures() {
    glDeleteSamplers(1, &m_pointSampler);
    for (Gles3Texture& texture : m_textures) Free(texture);
    glDeleteTextures(1, &m_black);
}

uint32_t CGles3Textures::Bind(std::span<const uint32_t> textureIds, float) {
    uint32_t cubeMask = 0;
    for (GLuint unit = 0; unit < textureIds.size(); ++unit) {
        static constexpr Gles3Texture NONE;
        const Gles3Texture& texture = textureIds[unit] == DDI_INVALID_ID ? NONE : Get(textureIds[unit]);
        const GLuint name = texture.name ? texture.name : m_black;
        const GLenum target = texture.name ? texture.target : GL_TEXTURE_2D;
        if (target == GL_TEXTURE_CUBE_MAP) cubeMask |= 1u << unit;
        const bool isDepth = texture.format.format == GL_DEPTH_STENCIL;
        if (isDepth || m_pointUnits >> unit & 1) SetPointSampling(unit, isDepth);
        if (m_bound[unit] == name) continue;
        SelectUnit(unit);
        glBindTexture(target, m_bound[unit] = name);
    }
    return cubeMask;
}

void CGles3Textures::SetPointSampling(GLuint unit, bool isOn) {
    // The pass may have set another sampler since.
    SelectUnit(unit);
    GLint current = 0;
    glGetIntegerv(GL_SAMPLER_BINDING, &current);
    const bool isSet = static_cast<GLuint>(current) == m_pointSampler;
    if (isOn && !isSet) {
        m_replacedSamplers[unit] = static_cast<GLuint>(current);
        glBindSampler(unit, m_pointSampler);
    } else if (!isOn && isSet) {
        glBindSampler(unit, m_replacedSamplers[unit]);
    }
    m_pointUnits = (m_pointUnits & ~(1u << unit)) | uint32_t{isOn} << unit;
}

const Gles3Texture& CGles3Textures::Get(uint32_t textureId) {
    if (textureId >= m_textures.Count()) m_textures.SetCount(textureId + 1);
    Gles3Texture& texture = m_textures[textureId];
    if (!texture.target) Create(texture, textureId);
    if (std::exchange(texture.lastFrame, m_frame) != m_frame) m_frameBytes += texture.bytes;
    return texture;
}

uint64_t CGles3Textures::EndFrame() {
    ++m_frame;
    return std::exchange(m_frameBytes, 0);
}

void CGles3Textures::Create(Gles3Texture& texture, uint32_t textureId) {
    IDdiTextures& core = m_device.services.textures;
    const DdiTextureInfo info = core.GetInfo(textureId);
    const bool isCube = info.type == DDI_TEXTURE_CUBE;
    texture.target = isCube ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D;
    texture.isRenderTarget = info.flags & DDI_TEXTURE_RENDER_TARGET;
    texture.skippedLevels = DrvGetSkippedLevels(info, m_skippedLevels);
    texture.format = texture.isRenderTarget ? Gles3FormatFindTarget(info.format)
                                            : Gles3FormatFind(ChooseFormat(info, texture.skippedLevels));
    texture.bytes = DrvGetTextureBytes(info, texture.skippedLevels);
    texture.dims = ImgCalcLevelDims(info.dims, texture.skippedLevels);
    texture.levels = info.levels - texture.skippedLevels;
    DdiIdSetResident(m_device.deviceId, DDI_ID_TEXTURE, textureId);
    if (!texture.format.internalFormat)
        return LogPrintf(LOG_ERROR, "No render target can be %s", ImgFmtGetName(info.format));

    while (Gles3LogError()) {
    }
    glGenTextures(1, &texture.name);
    SelectWorkUnit();
    glBindTexture(texture.target, texture.name);
    glTexStorage2D(texture.target, static_cast<GLsizei>(texture.levels), texture.format.internalFormat,
                   static_cast<GLsizei>(texture.dims.x), static_cast<GLsizei>(texture.dims.y));
    if (const GLenum error = glGetError()) {
        LogPrintf(LOG_ERROR, "A texture of %u x %u has no storage: 0x%x", texture.dims.x, texture.dims.y,
                  error);
        glDeleteTextures(1, &texture.name);
        texture.name = 0;
        return;
    }
    constexpr GLenum swizzles[] = {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B,
                                   GL_TEXTURE_SWIZZLE_A};
    for (size_t i = 0; i < std::size(swizzles); ++i)
        glTexParameteri(texture.target, swizzles[i], texture.format.swizzle[i]);
    if (texture.isRenderTarget) return;
    for (uint32_t face = 0; face < (isCube ? CUBE_FACES : 1); ++face)
        if (const ImgConstView image = core.GetImage(textureId, face); image.levels > texture.skippedLevels)
            Upload(texture, isCube ? GL_TEXTURE_CUBE_MAP_POSITIVE_X + face : GL_TEXTURE_2D,
                   image.Sub(texture.skippedLevels, texture.levels));
    core.ReleaseBits(textureId);
}

void CGles3Textures::Upload(const Gles3Texture& texture, GLenum face, ImgConstView image) const {
    CImage converted;
    if (image.format != texture.format.source) {
        converted = CImage(texture.format.source, image.dims, image.levels);
        ImgBlt(converted, image);
        image = std::as_const(converted);
    }
    for (uint32_t level = 0; level < image.levels; ++level) {
        const Coord2u dims = ImgCalcLevelDims(image.dims, level);
        const auto width = static_cast<GLsizei>(dims.x), height = static_cast<GLsizei>(dims.y);
        const auto glLevel = static_cast<GLint>(level);
        if (texture.format.format)
            glTexSubImage2D(face, glLevel, 0, 0, width, height, texture.format.format, texture.format.type,
                            image.bits[level]);
        else
            glCompressedTexSubImage2D(face, glLevel, 0, 0, width, height, texture.format.internalFormat,
                                      static_cast<GLsizei>(ImgCalcLevelSize(image.format, image.dims, level)),
                                      image.bits[level]);
    }
}

void CGles3Textures::Update(uint32_t textureId, const TRect<uint32_t>& rect) {
    if (textureId >= m_textures.Count()) return;
    const Gles3Texture& texture = m_textures[textureId];
    if (!texture.name || texture.isRenderTarget) return;
    const ImgConstView image = m_device.services.textures.GetImage(textureId);
    // An image that changed its kind is read as a whole when it is next needed.
    const bool canUpdate = image.levels == texture.levels + texture.skippedLevels &&
                           image.format == texture.format.source && texture.target == GL_TEXTURE_2D;
    if (!canUpdate) return Destroy(textureId);

    SelectWorkUnit();
    glBindTexture(texture.target, texture.name);
    for (uint32_t i = 0; i < texture.levels; ++i) {
        const uint32_t level = i + texture.skippedLevels;
        const auto upload = texture.format.format ? UploadPixels : UploadBlocks;
        if (const auto touched = DrvGetLevelRect(rect, image.dims, level))
            upload(texture.format, static_cast<GLint>(i), image.Sub(level, 1), *touched);
    }
}

void CGles3Textures::Free(Gles3Texture& texture) {
    // The context takes a deleted texture from its units itself.
    if (texture.name) {
        std::ranges::replace(m_bound, texture.name, 0u);
        glDeleteTextures(1, &texture.name);
    }
    texture = {};
}

void CGles3Textures::Destroy(uint32_t textureId) {
    if (textureId < m_textures.Count()) Free(m_textures[textureId]);
}

void CGles3Textures::TryAgain() {
    for (Gles3Texture& texture : m_textures)
        if (!texture.name) texture = {};
}

void CGles3Textures::SetDetail(uint32_t skippedLevels) {
    if (skippedLevels == m_skippedLevels) return;
    m_skippedLevels = skippedLevels;
    // The textures are made again, with the levels that are wanted now.
    for (Gles3Texture& texture : m_textures)
        if (!texture.isRenderTarget) Free(texture);
}
