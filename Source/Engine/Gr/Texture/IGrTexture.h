// Textures as the other graphics modules see them.
#pragma once

#include "Engine/Gr/Ddi/DdiServices.h"
#include "Engine/Gr/Texture/GrTexture.h"

IDdiTextures& IGrTextureGetServices();

// The driver id of the texture's image. It changes when a texture that shared its image gets one of its own,
// and then the generation rises: who keeps ids compares it and asks again.
uint32_t IGrTextureGetDdiId(const HGrTexture& texture);
uint32_t IGrTextureGetGeneration();

uint32_t IGrTextureGetFlags(const HGrTexture& texture);
EDdiTextureType IGrTextureGetType(const HGrTexture& texture);
// Whether the texture's file is loaded, and no change waits.
bool IGrTextureIsReady(const HGrTexture& texture);
// Waits for the file and makes all changes now.
void IGrTextureFlush(const HGrTexture& texture);

// Called by the device: before its queue is flushed, and at a frame's end in this order.
void IGrTextureFlushDirty();
void IGrTextureResetUpdates();
void IGrTextureEndFrame();
void IGrTextureCubeEndFrame();
