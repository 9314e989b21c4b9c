// Materials say how a surface is drawn: its textures, how they combine, and how the result meets what is on
// the screen already. Equal descriptions share one shader, so making the same material twice costs little.
//
//     GrMaterialCreate({{.texture = wood, .flags = GR_TEXFLAG_LIT}});
//     GrMaterialCreate({{icon, GR_TEXOP_BLEND, GR_TEXFLAG_FADED}}, GR_MATERIAL_INTERFACE);
//
// Layers and passes may come from files, so where they make no sense the material is null, with the reason in
// the log. A material keeps its textures. Flags are EGrMaterialFlags, sort orders EGrSort. All on the
// interactive thread.
#pragma once

#include <initializer_list>
#include <string>

#include "Base/Rtl/Array.h"
#include "Engine/Gr/Ddi/DdiShader.h"
#include "Engine/Gr/Ddi/DdiStage.h"
#include "Engine/Gr/Texture/GrTexture.h"

class CGrMaterial;
using HGrMaterial = THandle<CGrMaterial>;
class CGrMaterialProgram;
using HGrMaterialProgram = THandle<CGrMaterialProgram>;

// One texture over what the layers before it gave.
struct GrLayer {
    HGrTexture texture;
    EGrTexOp op = GR_TEXOP_LOAD;
    uint32_t flags = 0;        // EGrTexFlags
    int32_t texArray = 0;      // the vertices' coordinate set, or EGrTexArray
    int32_t texTransform = 0;  // the model's slot, with GR_TEXFLAG_TRANSFORM
};
HGrMaterial GrMaterialCreate(std::span<const GrLayer> layers, uint32_t flags = 0,
                             uint32_t sortOrder = GR_SORT_DEFAULT);
HGrMaterial GrMaterialCreate(std::initializer_list<GrLayer> layers, uint32_t flags = 0,
                             uint32_t sortOrder = GR_SORT_DEFAULT);

// Explicit passes, where layers can't say it.
struct GrPassStage {
    HGrTexture texture = nullptr;                                   // none
    uint32_t args = DDI_ARG_TEXTURE_COLOR | DDI_ARG_TEXTURE_ALPHA;  // EDdiStageArgs
    EGrTexOp colorOp = GR_TEXOP_LOAD;
    EGrTexOp alphaOp = GR_TEXOP_LOAD;
    uint32_t flags = 0;
    int32_t texArray = 0;
    int32_t texTransform = 0;
};
struct GrPass {
    EGrTexOp frameOp = GR_TEXOP_LOAD;  // how the pass meets the frame buffer
    TArray<GrPassStage> stages = {};
};
HGrMaterial GrMaterialCreatePasses(std::span<const GrPass> passes, uint32_t flags = 0,
                                   uint32_t sortOrder = GR_SORT_DEFAULT);

// Passes drawn by programs. Textures have no op here; their other fields count.
enum EGrProgram : uint8_t { GR_PROGRAM_PIXEL, GR_PROGRAM_VERTEX };
HGrMaterialProgram GrMaterialProgramCreate(EGrProgram kind, std::span<const std::byte> code,
                                           std::span<const std::string> constantNames);
struct GrProgramPass {
    HGrMaterialProgram pixelProgram;
    HGrMaterialProgram vertexProgram = nullptr;  // none
    EGrTexOp frameOp = GR_TEXOP_LOAD;
    TArray<GrLayer> textures = {};
};
HGrMaterial GrMaterialCreateProgram(std::span<const GrProgramPass> passes, uint32_t flags = 0,
                                    uint32_t sortOrder = GR_SORT_DEFAULT);

// From a material file, which loads in the background, or from its bytes. It names textures and texture
// transforms by number: these are the textures, and the model's transform slots.
HGrMaterial GrMaterialCreateFromFile(const FilePath& path, std::span<const HGrTexture> textures,
                                     std::span<const uint32_t> texTransforms = {}, uint32_t flags = 0);
HGrMaterial GrMaterialCreateFromData(std::span<const std::byte> data, std::span<const HGrTexture> textures,
                                     std::span<const uint32_t> texTransforms = {}, uint32_t flags = 0);

// Whether it can be drawn now: its file and, with GR_MATERIAL_WAIT_FOR_TEXTURES, its textures are there.
bool GrMaterialIsLoaded(const HGrMaterial& material);
// The coordinate sets that its vertices must have, and the model's transform slots that it reads. Both wait
// for the material's file.
uint32_t GrMaterialGetTextureCount(const HGrMaterial& material);
uint32_t GrMaterialGetTexTransformCount(const HGrMaterial& material);

// The id of a named constant of four floats, which compiled materials read. GrDeviceSetConstant gives it a
// value for everything that is drawn, GrModelSetSubmodelConstant for one submodel. Ids last for the process.
uint32_t GrMaterialConstantGetId(std::string_view name);
