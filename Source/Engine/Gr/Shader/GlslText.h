// Texts that all pixel programs share, whatever they are made from.
#pragma once

#include "Engine/Gr/Shader/Glsl.h"

// A number that reads back as the same one, whatever the language of the machine.
std::string GlslNumber(float value);

// The version, precision, inputs, samplers and output of a pixel program that reads the textures of the mask.
std::string GlslPixelBegin(uint32_t textures, uint32_t cubeMask, uint32_t volumeMask = 0);
// Declares t<i>, the coordinates of set i. Comes first in the program, before anything branches.
std::string GlslReadCoord(uint32_t i, const ShaderPixelOptions& options);
// The alpha test and the haze, for the colour in `color`.
std::string GlslPixelEnd(const ShaderPixelOptions& options);
