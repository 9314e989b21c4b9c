// The land and sky round a scene before the game. The viewer never leaves the middle, so all is laid out by
// bearing and distance, with texels that grow with the distance, and light and reflections are painted in.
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
    // Each is followed by the others of EVistaTexture.
    VISTA_FILE_PASTURE = 0x130300,
    VISTA_FILE_LAGOON = 0x130310,
    VISTA_FILE_HARBOUR = 0x130320,
    VISTA_FILE_TERRACE = 0x130330,

    VISTA_FILE_GRAIN = 0x130340,  // grey, to be multiplied twofold
    VISTA_FILE_DOT,
    VISTA_FILE_MOON,
    VISTA_FILE_TUFT,
    VISTA_FILE_LANTERN,
};

// Of the character's feet, and of the eye that looks at him.
constexpr float VISTA_SPOT_HEIGHT = 64, VISTA_EYE_HEIGHT = VISTA_SPOT_HEIGHT + 50;

// Bearings are degrees to the right of where the camera looks at first, which is along −y.
inline Coord2f VistaPlace(float bearing, float distance) {
    return Coord2f{-std::sin(bearing * TURN_DEGREE), -std::cos(bearing * TURN_DEGREE)} * distance;
}
inline Coord3f VistaPlace(float bearing, float distance, float height) {
    const Coord2f at = VistaPlace(bearing, distance);
    return At(at.x, at.y, height);
}
// Anticlockwise, so that what faces +y faces the middle.
inline float VistaTurnInwards(Coord2f at) { return std::atan2(at.x, -at.y); }

struct VistaHill {
    Coord2f at;
    float radius, height;
};
// Hills on a floor, roughened, and level at the terrace's height within its radius.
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
    VISTA_SHEET_GLAZE,  // lends the sky's colours to the client's own water, which is blue at any hour
    VISTA_SHEET_LAKE,
    VISTA_SHEET_CLOUDS,
};

struct Vista {
    const char* name;
    FileId textures;
    uint32_t seed;
    VistaGround ground;
    // What covers the low land, and at which height.
    EVistaSheet sheet = VISTA_SHEET_GLAZE;
    float level = 0;
    float peakHeight;

    Coord3f toSun;
    bool isNight = false;  // the sun is a moon then, among stars
    PaintColor zenith, horizon, glow;
    PaintColor sunlight, skylight;  // on the land
    PaintColor cloudLit, cloudShade;
    std::span<const VistaLamp> lamps = {};  // that shine on the land
};

// A place of a texture that goes all round: x is the bearing, and y the distance, on a logarithmic scale.
struct VistaRing {
    float inner, outer;

    float GetDistance(float y) const { return inner * std::pow(outer / inner, y); }
    Coord2f GetPlace(Coord2f uv) const { return VistaPlace(360 * uv.x, GetDistance(uv.y)); }
    // Its front is its underside.
    Mesh MakeMesh(Coord2u cells, const std::function<float(Coord2f)>& getHeight) const;
};

// Unlit: its light is in the texture.
ModelLook VistaLookBaked(FileId texture);

// Land.cpp
void VistaAddLand(ModelDesc& model, const Vista& vista);
void VistaAddRanges(ModelDesc& model, const Vista& vista);  // and the sheet
void VistaListLandTextures(CCatalog& catalog, const Vista& vista);

// Sky.cpp
PaintColor VistaGetSkyColor(const Vista& vista, const Coord3f& direction);
// With the far ranges.
ModelDesc VistaMakeSky(const Vista& vista);
// A square that faces the middle.
Mesh VistaMakeCard(const Coord3f& at, float size);
// The vista must outlive the catalogue.
void VistaListTextures(CCatalog& catalog, const Vista& vista);
