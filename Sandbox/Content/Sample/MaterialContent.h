// Material files with shaders, written in shader assembly. Each also has layers for devices without shaders.
#pragma once

#include "Base/File/FilePath.h"
#include "Base/Rtl/Array.h"

enum EMaterialContent : uint8_t {
    MATERIAL_CONTENT_SHINY,  // a texture, and the reflection of a sky cube
    MATERIAL_CONTENT_BUMPY,  // a texture, and a normal map; for vertices with tangents
    MATERIAL_CONTENT_WATER,  // a moving, half transparent texture
    MATERIAL_CONTENTS,
};
ByteArray MaterialContentBuildFile(EMaterialContent which);
constexpr FileId MaterialContentGetFileId(EMaterialContent which) { return 0x10F200 + which; }
