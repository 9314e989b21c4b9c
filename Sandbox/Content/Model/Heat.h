// The material file of hot air, MODEL_FILE_HEAT. Its one texture is the scene's picture, which it draws again
// with a shimmer: most where the mesh faces the viewer, and not at all at its rim.
#pragma once

#include "Engine/Gr/Shader/MaterialWriter.h"

ByteArray HeatMakeMaterial();
