// The land and sky of a scene before the game. The camera always stays at the centre, so positions are given
// by bearing and distance, texels get larger with the distance, and light and reflections are part of the
// textures.
//
//     const Vista vista = {.name = "Lagoon", .textures = VISTA_FILE_LAGOON, ...};
//     VistaListTextures(catalog, vista);
//     VistaAddLand(main.model, vista);
//     return ModelWrite(VistaMakeSky(vista));
#pragma once

#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/Paint/Color.h"

enum EVistaTexture : FileId { VISTA_LAND, VISTA_RANGES, VISTA_SKY, VISTA_CLOUDS, VISTA_SHEET };
enum : FileId {
    // The first texture of each scene. Those of EVistaTexture follow in order.
    VISTA_FILE_PASTURE = 0x130300,
    VISTA_FILE_LAGOON = 0x130310,
    VISTA_FILE_HARBOUR = 0x130320,
    VISTA_FILE_TERRACE = 0x130330,

    VISTA_FILE_GRAIN = 0x130340,  // grey, multiplied twofold
    VISTA_FILE_DOT,
    VISTA_FILE_MOON,
    VISTA_FILE_TUFT,
    VISTA_FILE_LANTERN,
};

// The heights of the character's feet and of the camera.
constexpr float VISTA_SPOT_HEIGHT = 64, VISTA_EYE_HEIGHT = VISTA_SPOT_HEIGHT + 50;

// Bearings are in degrees to the right of the camera's initial direction, which is −y.
inline Coord2f VistaPlace(float bearing, float distance) {
    return Coord2f{-std::sin(bearing * TURN_DEGREE), -std::cos(bearing * TURN_DEGREE)} * distance;
}
inline Coord3f VistaPlace(float bearing, float distance, float height) {
    const Coord2f at = VistaPlace(bearing, distance);
    return At(at.x, at.y, height);
}
// The anticlockwise rotation that makes a model which faces +y face the centre.
inline float VistaTurnInwards(Coord2f at) { return std::atan2(at.x, -at.y); }

struct VistaHill {
    Coord2f at;
    float radius, height;
};
// Hills on a flat floor, with noise. The terrace is level at its height.
struct VistaGround {
    float floor;
    std::span<const VistaHill> hills;
    float terraceRadius, terraceHeight;

    float GetHeight(Coord2f at) const;
};

struct VistaLamp {
    Coord3f at;
    PaintColor color;
    float reach;
};

enum EVistaSheet {
    VISTA_SHEET_GLAZE,  // adds the sky's colours to the client's water, which is always blue
    VISTA_SHEET_LAKE,
    VISTA_SHEET_CLOUDS,
};

struct Vista {
    const char* name;
    FileId textures;
    uint32_t seed;
    VistaGround ground;
    // What covers low land, and its height.
    EVistaSheet sheet = VISTA_SHEET_GLAZE;
    float level = 0;
    float peakHeight;

    Coord3f toSun;
    bool isNight = false;  // then the sun is a moon, with stars
    PaintColor zenith, horizon, glow;
    PaintColor sunlight, skylight;  // on the land
    PaintColor cloudLit, cloudShade;
    std::span<const VistaLamp> lamps = {};  // lamps that light the land
};

// A position in a panoramic texture: x is the bearing, and y the distance on a logarithmic scale.
struct VistaRing {
    float inner, outer;

    float GetDistance(float y) const { return inner * std::pow(outer / inner, y); }
    Coord2f GetPlace(Coord2f uv) const { return VistaPlace(360 * uv.x, GetDistance(uv.y)); }
    // The front faces are on the underside.
    Mesh MakeMesh(Coord2u cells, const std::function<float(Coord2f)>& getHeight) const;
};

// Unlit, since the light is in the texture.
ModelLook VistaLookBaked(FileId texture);

// Land.cpp
void VistaAddLand(ModelDesc& model, const Vista& vista);
void VistaAddRanges(ModelDesc& model, const Vista& vista);  // and the sheet
void VistaListLandTextures(CCatalog& catalog, const Vista& vista);

// Sky.cpp
PaintColor VistaGetSkyColor(const Vista& vista, const Coord3f& direction);
// Includes the distant mountains.
ModelDesc VistaMakeSky(const Vista& vista);
// A square that faces the centre.
Mesh VistaMakeCard(const Coord3f& at, float size);
// The vista must outlive the catalogue.
void VistaListTextures(CCatalog& catalog, const Vista& vista);
