// The gallery's scenes. Each is one short function that makes what it shows and tells how to draw it:
//
//     GALLERY_SCENE(RedQuad) {
//         const HGrModel quad = GrBuildQuadModel({-1, -1, 1, 1}, 0, GR_BUILD_UV_TEXTURE, red);
//         return {.draw = [=] { GrDeviceRenderModels({&quad, 1}); }};
//     }
//
// ./gallery RedQuad renders it into Build/Gallery/RedQuad.png, and ./test compares that with the picture in
// Tests/Gallery/Pictures. --accept makes a picture the stored one: look at it first.
//
// A scene has the process to itself and always runs the same: random numbers start from one seed, and each
// frame is GALLERY_FRAME_MS after the one before. The target has been cleared to dark grey when it draws.
#pragma once

#include <functional>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"

constexpr Coord2u GALLERY_SIZE = {640, 360};
constexpr uint32_t GALLERY_FRAME_MS = 20;

struct GalleryScene {
    uint32_t frames = 1;  // the last one becomes the picture
    std::function<void()> draw;
};

struct GalleryEntry {
    const char* name;
    GalleryScene (*create)();
};
// Scenes are linked into the program itself, so that none is lost by putting itself into the list.
TArray<GalleryEntry>& GalleryGetEntries();

#define GALLERY_SCENE(name)                                                                              \
    static GalleryScene Create##name();                                                                  \
    [[maybe_unused]] static const size_t s_entry##name = GalleryGetEntries().Add({#name, Create##name}); \
    static GalleryScene Create##name()
