// Overlays: pictures that are draped over the ground or over a prop's floor, such as shadows, markers and the
// circle under whoever is selected. One is drawn once it has a position, and for as long as its handle and
// the map on which it was made both live. On the interactive thread.
//
//     m_ring = MapOverlayCreate(40, {{ringTexture, MAP_OVERLAY_TINTED | MAP_OVERLAY_ROTATES}});
//     MapOverlaySetColor(m_ring, {255, 200, 0, 255});
//     MapOverlaySetPosition(m_ring, AgentGetPoint(agent));
#pragma once

#include "Base/Rtl/Array.h"
#include "Engine/Gr/Texture/GrTexture.h"
#include "Engine/Map/Base/AgentPoint.h"

class CMapOverlay;
using HMapOverlay = THandle<CMapOverlay>;

enum EMapOverlayFlags : uint32_t {
    MAP_OVERLAY_ALPHA_PULSE = 0x1,  // of the whole overlay: all layers that have it must agree
    MAP_OVERLAY_TINTED = 0x2,       // takes the overlay's colour and alpha
    MAP_OVERLAY_SCALE_PULSE = 0x4,
    MAP_OVERLAY_DARKENS = 0x8,  // by its brightness; otherwise it is blended by its alpha
    MAP_OVERLAY_ROTATES = 0x10,
};
// The texture's edges should be empty, since they reach on to the ends of the ground's triangles.
struct MapOverlayLayer {
    HGrTexture texture;
    uint32_t flags = 0;
};

// A square that reaches so far to each side, and at least 1.
HMapOverlay MapOverlayCreate(float size, const TArray<MapOverlayLayer>& layers);
// A rectangle about the position, with +y ahead.
HMapOverlay MapOverlayCreateRect(const RectF& rect, const TArray<MapOverlayLayer>& layers);
void MapOverlaySetSize(const HMapOverlay& overlay, float size);
void MapOverlaySetRect(const HMapOverlay& overlay, const RectF& rect);
// Shrinks the picture within that: at most 1.
void MapOverlaySetScale(const HMapOverlay& overlay, float scale);
// The overlay faces the unit direction. An unknown plane is the ground.
void MapOverlaySetPosition(const HMapOverlay& overlay, const AgentPoint& point, Coord2f direction = {0, 1});

void MapOverlayHide(const HMapOverlay& overlay);
void MapOverlayShow(const HMapOverlay& overlay);
struct MapOverlayColor {
    uint8_t r, g, b, a;
};
void MapOverlaySetColor(const HMapOverlay& overlay, MapOverlayColor color);
void MapOverlaySetAlpha(const HMapOverlay& overlay, uint8_t alpha);

HGrTexture MapOverlayGetLayer(const HMapOverlay& overlay, uint32_t layerIndex);
void MapOverlaySetLayerTexture(const HMapOverlay& overlay, uint32_t layerIndex, const HGrTexture& texture);

// A pulse has a depth above 0 and up to 1, a phase in seconds, and a frequency in cycles a second.
enum EMapOverlayParam {
    MAP_OVERLAY_ALPHA_DEPTH,
    MAP_OVERLAY_ALPHA_PHASE,
    MAP_OVERLAY_ALPHA_FREQUENCY,
    MAP_OVERLAY_SCALE_DEPTH,
    MAP_OVERLAY_SCALE_PHASE,
    MAP_OVERLAY_SCALE_FREQUENCY,
    MAP_OVERLAY_RADIANS_PER_SECOND,
    MAP_OVERLAY_PARAMS,
};
struct MapOverlayParam {
    uint32_t layerIndex;
    EMapOverlayParam param;
    float value;
};
void MapOverlaySetParams(const HMapOverlay& overlay, std::span<const MapOverlayParam> params);
