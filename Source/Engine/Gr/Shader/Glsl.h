// Programs as GLSL ES 3.00 texts. Only text is made here; the driver compiles it, and fills what it declares:
//
//   vertex attributes   location i is input register v<i>: 0 position, 1 group, 2 normal, 3 tangent,
//                       4 bitangent, 5 colour, 7 + i texture-coordinate set i. Colours, groups and the words
//                       of packed tangent frames arrive as four normalized bytes in memory order.
//   vec4 gr_vertex[]    constant registers of the vertex program, as many as it reads
//   vec4 gr_instance[]  those of which each instance of a draw has its own, for one after the other
//   vec4 gr_pixel[]     those of the pixel program
//   vec4 gr_factor      of pixel programs: the colour factor of stages
//   vec4 gr_haze        the haze's colour
//   vec4 gr_bump[7]     (m00, m01, m10, m11) for each stage
//   gr_texture<i>       samplers
//
// Vertex and pixel programs are built separately, since one pixel program serves many vertex programs. So a
// vertex program is made to write exactly what its pixel program reads, with the interface's defaults where
// the code gives nothing.
//
// Programs were written for clip space with depths from 0 to w. Every vertex program ends by turning its
// position over into a picture whose first row is the top one, and declares it invariant:
//     gl_Position = vec4(p.x, -p.y, 2.0 * p.z - p.w, p.w);
#pragma once

#include <string>

#include "Base/Rtl/Result.h"
#include "Engine/Gr/Shader/ShaderPixel.h"

// What a pixel program reads of its vertex program, as a mask.
uint32_t GlslGetInputs(std::string_view pixelText);
// `fvf` is the format of the vertices, which says whether normals, tangents and bitangents are packed.
Result<std::string> GlslTranslateVertex(const ShaderCode& code, uint32_t fvf, uint32_t outputs,
                                        std::span<const ShaderConstantUse> instanceConstants = {});
Result<std::string> GlslTranslatePixel(const ShaderCode& code, const ShaderPixelOptions& options);
// Stage i reads texture i at coordinate set i. Without `hasDiffuse` the vertex colour is white.
std::string GlslFromStages(std::span<const ShaderStage> stages, bool hasDiffuse,
                           const ShaderPixelOptions& options);
