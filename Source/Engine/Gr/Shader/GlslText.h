// Texts that all pixel programs share, whatever they are made from.
#pragma once

#include "Engine/Gr/Shader/Glsl.h"

// A number that reads back as the same one, whatever the language of the machine.
std::string GlslNumber(float value);

// What vertex programs hand on, in the order of its bits and locations.
struct GlslVarying {
    const char *type, *name;
};
constexpr GlslVarying GLSL_VARYINGS[] = {
    {"vec4", "gr_texcoord0"}, {"vec4", "gr_texcoord1"}, {"vec4", "gr_texcoord2"}, {"vec4", "gr_texcoord3"},
    {"vec4", "gr_texcoord4"}, {"vec4", "gr_texcoord5"}, {"vec4", "gr_texcoord6"}, {"vec4", "gr_texcoord7"},
    {"vec4", "gr_color0"},    {"vec4", "gr_color1"},    {"float", "gr_fog"}};

// The version, and the declarations of those in the mask; `direction` is in or out.
std::string GlslBegin(uint32_t varyings, const char* direction);
// Puts all declarations before what a pixel program does. It reads the textures of the mask.
std::string GlslPixelProgram(const std::string& body, uint32_t textures, uint32_t cubeMask,
                             uint32_t volumeMask = 0);
// Declares t<i>, the coordinates of set i. Comes first in the program, before anything branches.
std::string GlslReadCoord(uint32_t i, const ShaderPixelOptions& options);
// The alpha test and the haze, for the colour in `color`.
std::string GlslPixelEnd(const ShaderPixelOptions& options);
