// Post-processing, effects over the finished picture: bloom, a tint, a distortion, motion blur, shadows in
// corners and smooth edges. The world's surroundings set what is normal, and events of the game fade
// something else over it:
//
//     PostProcInit(POST_PROC_BLOOM | POST_PROC_TINT);      // what the player wants
//     PostProcSetTintTarget(1, 0xFFFF4040, 0.2f);
//     PostProcFadeIn(0.5f);
//     PostProcUpdate(seconds);                             // each frame
//     PostProcRender(models, overlays, 0xFF000000);        // draws it, and ends on the back buffer
//
// Without a device that can do it, the models are drawn as they are. On the interactive thread.
#pragma once

#include <optional>

#include "Engine/Gr/Scene/GrModel.h"

enum EPostProc : uint32_t {
    POST_PROC_BLOOM = 0x1,
    POST_PROC_BLOOM_WIDE = 0x2,  // a better one, from many sizes
    POST_PROC_OVERLAYS = 0x4,    // models that are drawn over it all
    POST_PROC_FILTER = 0x8,      // the last picture shines through
    POST_PROC_TINT = 0x10,       // also for distortions
    POST_PROC_FXAA = 0x20,       // smooth edges
    POST_PROC_SSAO = 0x40,       // shadows where little light gets in
};

// Keeps those effects that the current device can do.
void PostProcInit(uint32_t requested);
void PostProcReset();
bool PostProcGetState();  // after an init

// What is normal. With `screen` bloom never makes anything brighter than white.
void PostProcSetBloom(float strength, bool screen = false);
void PostProcSetTint(float amount, uint32_t color, float saturation);
// Everything back to normal, and normal is nothing.
void PostProcClearEffects();

// Where each effect goes, while it is faded in.
void PostProcSetBloomTarget(float strength);
void PostProcSetTintTarget(float amount, uint32_t color, float saturation);
void PostProcSetDistortion(float amplitude, float scale, float speed);
void PostProcSetFilterTarget(float amount, float zoom);
// All of them together; 0 seconds: at once.
void PostProcFadeIn(float seconds);
void PostProcFadeOut(float seconds);

void PostProcUpdate(float seconds);
// Draws the models, and then the overlays: those of their materials that are made for it (GR_SORT_OVERLAY).
// Without a colour, the models cover all of the picture themselves.
void PostProcRender(std::span<const HGrModel> models, std::span<const HGrModel> overlays,
                    std::optional<uint32_t> clearColor);

enum EPostSurface : uint8_t {
    POST_SURFACE_BACK_BUFFER,
    POST_SURFACE_BACK_BUFFER_DEPTH,
    POST_SURFACE_HALF_A,
    POST_SURFACE_HALF_B,
    POST_SURFACE_QUARTER_A,
    POST_SURFACE_QUARTER_B,
    POST_SURFACE_SCENE,  // the last frame before its effects; water reads it
    POST_SURFACE_FULL_B,
    POST_SURFACE_DEPTH,
    POST_SURFACES,
};
// Null for those that don't exist now.
HGrTexture PostProcGetSurface(EPostSurface surface);
