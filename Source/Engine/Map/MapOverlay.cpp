#include "Engine/Map/MapOverlay.h"

#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Map/MapRecord.h"

namespace {

constexpr uint32_t SORT_ORDER = 4;  // after all that is opaque, and before the water

CMapOverlay& Get(const HMapOverlay& handle) {
    ASSERT(handle);
    return *HandleGetObject(handle);
}

void BuildMaterial(CMapOverlay& overlay) {
    TArray<GrLayer> layers;
    for (const MapOverlayLayer& layer : overlay.layers) {
        uint32_t flags = GR_TEXFLAG_CLAMP | GR_TEXFLAG_TRANSFORM;
        if (layer.flags & MAP_OVERLAY_TINTED) flags |= GR_TEXFLAG_TINTED;
        layers.Add({layer.texture, layer.flags & MAP_OVERLAY_DARKENS ? GR_TEXOP_DARKEN : GR_TEXOP_BLEND,
                    flags, GR_TEXARRAY_POSITION, int32_t(layers.Count())});
    }
    overlay.material = GrMaterialCreate(layers, GR_MATERIAL_NO_DEPTH_WRITE, SORT_ORDER);
    ASSERT(overlay.material);
    if (GrDeviceIsCreated()) GrDeviceValidateMaterial(overlay.material);
    if (overlay.model) GrModelSetMaterial(overlay.model, overlay.material);
}

HMapOverlay Create(const TArray<MapOverlayLayer>& layers) {
    const HMapOverlay handle = HandleCreate<CMapOverlay>();
    for (const MapOverlayLayer& layer : layers) Get(handle).layers.Add({layer});
    BuildMaterial(Get(handle));
    IMapGet().overlays.Add(Get(handle));
    return handle;
}

void SetExtent(CMapOverlay& overlay, const RectF& extent, bool isRound) {
    overlay.extent = extent;
    overlay.isRound = isRound;
    overlay.isStale = true;
}

bool Validate(const CMapOverlay& overlay) {
    const auto isPulse = [](std::span<const float> pulse) {
        return pulse[0] > 0 && pulse[0] <= 1 && pulse[2] >= 0;
    };
    std::span<const float> shared;
    for (const CMapOverlay::Layer& layer : overlay.layers) {
        const auto alpha = std::span(layer.params).subspan<MAP_OVERLAY_ALPHA_DEPTH, 3>();
        const auto scale = std::span(layer.params).subspan<MAP_OVERLAY_SCALE_DEPTH, 3>();
        if (layer.flags & MAP_OVERLAY_SCALE_PULSE && !isPulse(scale)) return false;
        if (!(layer.flags & MAP_OVERLAY_ALPHA_PULSE)) continue;
        if (shared.empty()) shared = alpha;
        if (!isPulse(alpha) || !std::ranges::equal(alpha, shared)) return false;
    }
    return true;
}

}  // namespace

HMapOverlay MapOverlayCreate(float size, const TArray<MapOverlayLayer>& layers) {
    const HMapOverlay overlay = Create(layers);
    MapOverlaySetSize(overlay, std::max(1.0f, size));
    return overlay;
}

HMapOverlay MapOverlayCreateRect(const RectF& rect, const TArray<MapOverlayLayer>& layers) {
    ASSERT(!MathRectIsEmpty(rect));
    const HMapOverlay overlay = Create(layers);
    MapOverlaySetRect(overlay,
                      {rect.x0, rect.y0, std::max(rect.x1, rect.x0 + 1), std::max(rect.y1, rect.y0 + 1)});
    return overlay;
}

void MapOverlaySetSize(const HMapOverlay& overlay, float size) {
    SetExtent(Get(overlay), {-size, -size, size, size}, true);
}

void MapOverlaySetRect(const HMapOverlay& overlay, const RectF& rect) {
    SetExtent(Get(overlay), rect, false);
}

void MapOverlaySetScale(const HMapOverlay& overlay, float scale) {
    ASSERT(scale <= 1.0f);
    Get(overlay).scale = scale;
}

void MapOverlaySetPosition(const HMapOverlay& handle, const AgentPoint& point, Coord2f direction) {
    CMapOverlay& overlay = Get(handle);
    if (!std::isnormal(MathLengthSq(direction))) direction = overlay.direction;
    overlay.isStale |= point != overlay.position || direction != overlay.direction;
    overlay.position = point;
    overlay.direction = direction;
}

void MapOverlayHide(const HMapOverlay& overlay) { Get(overlay).isHidden = true; }
void MapOverlayShow(const HMapOverlay& overlay) { Get(overlay).isHidden = false; }
void MapOverlaySetColor(const HMapOverlay& overlay, MapOverlayColor color) { Get(overlay).color = color; }
void MapOverlaySetAlpha(const HMapOverlay& overlay, uint8_t alpha) { Get(overlay).color.a = alpha; }

HGrTexture MapOverlayGetLayer(const HMapOverlay& overlay, uint32_t layerIndex) {
    return Get(overlay).layers[layerIndex].texture;
}

void MapOverlaySetLayerTexture(const HMapOverlay& overlay, uint32_t layerIndex, const HGrTexture& texture) {
    Get(overlay).layers[layerIndex].texture = texture;
    BuildMaterial(Get(overlay));
}

void MapOverlaySetParams(const HMapOverlay& overlay, std::span<const MapOverlayParam> params) {
    for (const auto& [layerIndex, param, value] : params) {
        ASSERT(param < MAP_OVERLAY_PARAMS);
        Get(overlay).layers[layerIndex].params[param] = value;
    }
    const bool validated = Validate(Get(overlay));
    ASSERT(validated);
}
