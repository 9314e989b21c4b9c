// The pictures for TextureContent.h: ARGB 8888 images with sides of TEXTURE_CONTENT_SIDE.
#pragma once

#include "Sandbox/Content/Paint/Canvas.h"
#include "Sandbox/Content/Sample/TextureContent.h"

CImage TextureDrawChecker();
CImage TextureDrawStone();
CImage TextureDrawWood();
CImage TextureDrawGrass();
CImage TextureDrawGlass();
