// How pixel formats are stored in OpenGL ES. Most need no conversion: the context reads the bytes as some
// format of its own, and a swizzle puts the channels into their places.
#pragma once

#include <GLES3/gl3.h>

#include <array>

#include "Engine/Gr/Ddi/DdiTexture.h"

struct Gles3Format {
    EGrFormat source = GR_FORMATS;  // what the image's bits are converted to, if they aren't in it already
    GLenum internalFormat = 0;
    GLenum format = 0;  // 0: compressed
    GLenum type = 0;
    std::array<GLint, 4> swizzle = {GL_RED, GL_GREEN, GL_BLUE, GL_ALPHA};
};
// The best one in which the context can keep such an image.
Gles3Format Gles3FormatFind(EGrFormat format);
// For textures that are drawn into; without an internal format when they can't be.
Gles3Format Gles3FormatFindTarget(EGrFormat format);

bool Gles3HasExtension(const char* name);
