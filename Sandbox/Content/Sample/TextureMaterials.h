// The pictures behind TextureContent.h. All are ARGB 8888 of TEXTURE_CONTENT_SIDE.
#pragma once

#include "Sandbox/Content/Paint/Canvas.h"
#include "Sandbox/Content/Sample/TextureContent.h"

CImage TextureDrawChecker();
CImage TextureDrawStone();
CImage TextureDrawWood();
CImage TextureDrawGrass();
CImage TextureDrawGlass();
