// The textures and materials that the model module makes for itself. All are made when the first is asked
// for, and kept until they are released. On the interactive thread.
#pragma once

#include "Engine/Gr/Material/GrMaterial.h"

enum EModelBuiltInTexture {
    MODEL_TEXTURE_CLEAR,
    MODEL_TEXTURE_MISSING,  // dark red
    MODEL_TEXTURE_WHITE,
    MODEL_BUILT_IN_TEXTURES,
};
const HGrTexture& ModelGetBuiltIn(EModelBuiltInTexture texture);

enum EModelBuiltInMaterial {
    MODEL_MTL_RED,
    MODEL_MTL_GREEN,
    MODEL_MTL_WHITE,
    MODEL_MTL_WIREFRAME,
    MODEL_MTL_FALLBACK,  // a lit wireframe, in place of a material that can't be made
    MODEL_MTL_TRANSLUCENT_RED,
    MODEL_MTL_TRANSLUCENT_GREEN,
    MODEL_MTL_TRANSLUCENT_BLUE,
    MODEL_MTL_FLAT,  // the submodel's colour
    MODEL_BUILT_IN_MATERIALS,
};
const HGrMaterial& ModelGetBuiltIn(EModelBuiltInMaterial material);

// Glowing materials. The upper half of one texture's alpha says where the other texture shines, the lower
// half how opaque the surface is. In the program the second texture is the surface, in the files the first.
const HGrMaterialProgram& ModelGetGlowProgram();
enum EModelGlowFile {
    MODEL_GLOW_OPAQUE,
    MODEL_GLOW_OPAQUE_2X,
    MODEL_GLOW_BLENDED,
    MODEL_GLOW_BLENDED_2X,
    MODEL_GLOW_THREE_LAYERS,  // blended, doubled, and times twice a third texture
    MODEL_GLOW_FILES,
};
std::span<const std::byte> ModelGetGlowFile(EModelGlowFile file);

void ModelReleaseBuiltIns();
