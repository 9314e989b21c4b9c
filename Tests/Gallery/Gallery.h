// The gallery's scenes. Each is one short function that makes what it shows and tells how to draw it:
//
//     GALLERY_SCENE(RedQuad) {
//         const HGrModel quad = GrBuildQuadModel({-1, -1, 1, 1}, 0, GR_BUILD_UV_TEXTURE, red);
//         return {.draw = [=] { GrDeviceRenderModels({&quad, 1}); }};
//     }
//
// ./gallery RedQuad renders it into Build/Gallery/RedQuad.png, and ./test compares that with the picture in
// Tests/Gallery/Pictures. --accept makes it the stored one where the comparison fails: look at it first.
//
// A scene has the process to itself and always runs the same: random numbers start from one seed, and each
// frame is GALLERY_FRAME_MS after the one before. The target has been cleared to dark grey when it draws.
#pragma once

#include <functional>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"

constexpr Coord2u GALLERY_SIZE = {640, 360};
// The least at which the interface is drawn in its full size.
constexpr Coord2u GALLERY_UI_SIZE = {1152, 576};
constexpr uint32_t GALLERY_FRAME_MS = 20;

struct GalleryScene {
    uint32_t frames = 1;  // the last one becomes the picture
    std::function<void()> draw = nullptr;
};

struct GalleryEntry {
    const char* name;
    GalleryScene (*create)();
    Coord2u size;
    uint32_t dpi;  // 0: without the frame engine
};
// Scenes are linked into the program itself, so that none is lost by putting itself into the list.
TArray<GalleryEntry>& GalleryGetEntries();

#define GALLERY_ENTRY(name, ...)                                     \
    static GalleryScene Create##name();                              \
    [[maybe_unused]] static const size_t s_entry##name =             \
        GalleryGetEntries().Add({#name, Create##name, __VA_ARGS__}); \
    static GalleryScene Create##name()

#define GALLERY_SCENE(name) GALLERY_ENTRY(name, GALLERY_SIZE, 0)
#define GALLERY_SCENE_OF_SIZE(name, width, height) GALLERY_ENTRY(name, {width, height}, 0)
// The frame engine runs, with the game's fonts, and draws the frames that the scene creates. The screen has
// GALLERY_UI_SIZE units at any DPI. `draw` may be empty, or posts input before each step. The scene fails
// when the audit of UiTest.h finds a fault in it.
#define GALLERY_FRAMES_SCENE(name, dpi) \
    GALLERY_ENTRY(name, {GALLERY_UI_SIZE.x * dpi / 96, GALLERY_UI_SIZE.y * dpi / 96}, dpi)
