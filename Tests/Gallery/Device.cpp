// What the device does by itself.
#include "Engine/Gr/GrDevice.h"
#include "Tests/Gallery/Gallery.h"

// The orange corner lies at the top right: the viewport counts from the bottom.
GALLERY_SCENE(ViewportClear) {
    return {.draw = [] {
        GrDeviceSetViewport({0.75f, 0.5f, 1, 1});
        GrDeviceClear(GR_CLEAR_COLOR, 0xFFFF8000);
        GrDeviceSetViewport({0, 0, 1, 1});
    }};
}
