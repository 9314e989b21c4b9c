#include "Engine/Gr/Gles3/Gles3Format.h"

#include <GLES2/gl2ext.h>

#include <cstring>

namespace {

constexpr std::array<GLint, 4> OPAQUE = {GL_RED, GL_GREEN, GL_BLUE, GL_ONE};
constexpr std::array<GLint, 4> FROM_BGRA = {GL_BLUE, GL_GREEN, GL_RED, GL_ALPHA};

constexpr struct {
    EGrFormat source;
    Gles3Format stored;
} s_formats[] = {
    {GR_FORMAT_ARGB8888, {GR_FORMAT_ARGB8888, GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE, FROM_BGRA}},
    {GR_FORMAT_XRGB8888,
     {GR_FORMAT_XRGB8888, GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE, {GL_BLUE, GL_GREEN, GL_RED, GL_ONE}}},
    {GR_FORMAT_ABGR8888, {GR_FORMAT_ABGR8888, GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE}},
    {GR_FORMAT_ARGB4444,
     {GR_FORMAT_ARGB4444,
      GL_RGBA4,
      GL_RGBA,
      GL_UNSIGNED_SHORT_4_4_4_4,
      {GL_GREEN, GL_BLUE, GL_ALPHA, GL_RED}}},
    {GR_FORMAT_RGB888,
     {GR_FORMAT_RGB888, GL_RGB8, GL_RGB, GL_UNSIGNED_BYTE, {GL_BLUE, GL_GREEN, GL_RED, GL_ONE}}},
    {GR_FORMAT_BGR888, {GR_FORMAT_BGR888, GL_RGB8, GL_RGB, GL_UNSIGNED_BYTE, OPAQUE}},
    {GR_FORMAT_RGB565, {GR_FORMAT_RGB565, GL_RGB565, GL_RGB, GL_UNSIGNED_SHORT_5_6_5, OPAQUE}},
    {GR_FORMAT_R32F, {GR_FORMAT_R32F, GL_R32F, GL_RED, GL_FLOAT, {GL_RED, GL_ONE, GL_ONE, GL_ONE}}},
    {GR_FORMAT_AL88, {GR_FORMAT_AL88, GL_RG8, GL_RG, GL_UNSIGNED_BYTE, {GL_RED, GL_RED, GL_RED, GL_GREEN}}},
    {GR_FORMAT_AL8, {GR_FORMAT_AL8, GL_R8, GL_RED, GL_UNSIGNED_BYTE, {GL_RED, GL_RED, GL_RED, GL_RED}}},
    {GR_FORMAT_L8, {GR_FORMAT_L8, GL_R8, GL_RED, GL_UNSIGNED_BYTE, {GL_RED, GL_RED, GL_RED, GL_ONE}}},
    {GR_FORMAT_A8, {GR_FORMAT_A8, GL_R8, GL_RED, GL_UNSIGNED_BYTE, {GL_ZERO, GL_ZERO, GL_ZERO, GL_RED}}},
    {GR_FORMAT_VU88, {GR_FORMAT_VU88, GL_RG8_SNORM, GL_RG, GL_BYTE, {GL_RED, GL_GREEN, GL_ONE, GL_ONE}}},
    {GR_FORMAT_DXT1, {GR_FORMAT_DXT1, GL_COMPRESSED_RGBA_S3TC_DXT1_EXT}},
    {GR_FORMAT_DXT2, {GR_FORMAT_DXT2, GL_COMPRESSED_RGBA_S3TC_DXT3_EXT}},
    {GR_FORMAT_DXT3, {GR_FORMAT_DXT3, GL_COMPRESSED_RGBA_S3TC_DXT3_EXT}},
    {GR_FORMAT_DXT4, {GR_FORMAT_DXT4, GL_COMPRESSED_RGBA_S3TC_DXT5_EXT}},
    {GR_FORMAT_DXT5, {GR_FORMAT_DXT5, GL_COMPRESSED_RGBA_S3TC_DXT5_EXT}},
    // Materials take these apart themselves.
    {GR_FORMAT_DXTL, {GR_FORMAT_DXTL, GL_COMPRESSED_RGBA_S3TC_DXT5_EXT}},
    {GR_FORMAT_DXTN, {GR_FORMAT_DXTN, GL_COMPRESSED_RGBA_S3TC_DXT5_EXT}},
};

bool CanCompress() {
    static const bool s_can = Gles3HasExtension("GL_EXT_texture_compression_s3tc");
    return s_can;
}

const Gles3Format* Find(EGrFormat format) {
    for (const auto& entry : s_formats)
        if (entry.source == format && (entry.stored.format || CanCompress())) return &entry.stored;
    return nullptr;
}

}  // namespace

Gles3Format Gles3FormatFind(EGrFormat format) {
    for (const EGrFormat candidate : DdiFormatGetCandidates(format))
        if (const Gles3Format* stored = Find(candidate)) return *stored;
    return *Find(GR_FORMAT_ARGB8888);
}

Gles3Format Gles3FormatFindTarget(EGrFormat format) {
    switch (format) {
        case GR_FORMAT_ARGB8888:
        case GR_FORMAT_ABGR8888: return {format, GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE};
        case GR_FORMAT_XRGB8888:
        case GR_FORMAT_RGB888:
        case GR_FORMAT_BGR888: return {format, GL_RGB8, GL_RGB, GL_UNSIGNED_BYTE};
        case GR_FORMAT_ARGB4444: return {format, GL_RGBA4, GL_RGBA, GL_UNSIGNED_SHORT_4_4_4_4};
        case GR_FORMAT_ARGB1555: return {format, GL_RGB5_A1, GL_RGBA, GL_UNSIGNED_SHORT_5_5_5_1};
        case GR_FORMAT_RGB565:
        case GR_FORMAT_RGB555: return {format, GL_RGB565, GL_RGB, GL_UNSIGNED_SHORT_5_6_5, OPAQUE};
        case GR_FORMAT_R32F:
            if (!Gles3HasExtension("GL_EXT_color_buffer_float")) return {};
            return {format, GL_R32F, GL_RED, GL_FLOAT, {GL_RED, GL_ONE, GL_ONE, GL_ONE}};
        case GR_FORMAT_INTZ:
            return {format,
                    GL_DEPTH24_STENCIL8,
                    GL_DEPTH_STENCIL,
                    GL_UNSIGNED_INT_24_8,
                    {GL_RED, GL_RED, GL_RED, GL_ONE}};
        default: return {};
    }
}

bool Gles3HasExtension(const char* name) {
    GLint count = 0;
    glGetIntegerv(GL_NUM_EXTENSIONS, &count);
    for (GLuint i = 0; i < static_cast<GLuint>(count); ++i)
        if (!std::strcmp(reinterpret_cast<const char*>(glGetStringi(GL_EXTENSIONS, i)), name)) return true;
    return false;
}
