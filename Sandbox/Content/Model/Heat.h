// The material file for hot air, MODEL_FILE_HEAT. Its only texture is the rendered scene, which it draws
// again with a shimmer: strongest where the mesh faces the viewer, and none at the mesh's edge.
#pragma once

#include "Engine/Gr/Shader/MaterialWriter.h"

ByteArray HeatMakeMaterial();
