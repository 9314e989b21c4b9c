// What the map module does, on the yard.

#include "Sandbox/Content/Map/Yard.h"
#include "Tests/Gallery/MapView.h"

GALLERY_SCENE(MapYard) {
    const auto view = std::make_shared<CMapView>(MAP_FILE_YARD);
    return {MAP_VIEW_FRAMES, [=] { view->Draw(MapGetPreviewCamera()); }};
}
