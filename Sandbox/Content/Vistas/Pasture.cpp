// The first scene: a mountain pasture in the morning, above a sea of clouds.
#include "Sandbox/Content/Vistas/Fittings.h"

namespace {

constexpr float CLOUDS = -520;
constexpr Coord3f SPOT = At(0, 0, VISTA_SPOT_HEIGHT);

const VistaHill HILLS[] = {
    {{}, 1100, 420},
    {VistaPlace(36, 1900), 900, 560},
    {VistaPlace(60, 3600), 1300, 1000},
    {VistaPlace(-14, 4700), 850, 760},
    {VistaPlace(-80, 1900), 1000, 520},
    {VistaPlace(180, 1700), 1400, 520},
    {VistaPlace(-150, 3800), 1400, 1000},
    {VistaPlace(120, 2400), 1000, 520},
};

const Vista PASTURE = {.name = "Pasture",
                       .textures = VISTA_FILE_PASTURE,
                       .seed = 41,
                       .ground = {CLOUDS - 80, HILLS, 520, FITTING_COURT_HEIGHT},
                       .sheet = VISTA_SHEET_CLOUDS,
                       .level = CLOUDS,
                       .peakHeight = 8200,
                       .toSun = MathNormalize(VistaPlace(-42, 1, 0.3f)),
                       .zenith = PaintRgb(0x4078C4),
                       .horizon = PaintRgb(0xC0D0E0),
                       .glow = PaintRgb(0x806830),
                       .sunlight = {0.5f, 0.42f, 0.28f},
                       .skylight = {0.54f, 0.6f, 0.74f},
                       .cloudLit = PaintRgb(0xE4DCD8),
                       .cloudShade = PaintRgb(0x98A8CC)};

ByteArray MakePasture() {
    constexpr FileId TREES[] = {PROP_FIR, PROP_FIR + 1, PROP_BIRCH + 1};
    constexpr SetProp PROPS[] = {{PROP_WINDMILL, 30, 1750, 0.8f, 0.3f},
                                 {PROP_COTTAGE, 42, 1700, 0.7f, -0.4f},
                                 {PROP_BARN, 170, 1300},
                                 {PROP_COTTAGE + 1, -160, 1200},
                                 {PROP_BELL_TOWER, -14, 4700, 0.9f, 0.6f},
                                 {PROP_BIRCH + 1, -58, 520, 1.1f},
                                 {PROP_BIRCH, -72, 640},
                                 {PROP_OAK, 75, 640},
                                 {PROP_HAYSTACK, 46, 620, 0.8f},
                                 {PROP_CART, 100, 480, 1, 1},
                                 {PROP_FENCE, -34, 470, 0.8f},
                                 {PROP_FENCE, -18, 470, 0.8f},
                                 {PROP_SIGNPOST, 24, 430, 0.8f},
                                 {PROP_ROCK, -46, 380, 0.7f},
                                 {PROP_ROCK + 1, 8, 720, 0.7f},
                                 {PROP_BUSH + 1, 56, 380, 0.8f},
                                 {PROP_BUSH, -100, 420},
                                 {PROP_WELL, -135, 520},
                                 {PROP_ROCK + 2, 130, 700}};
    CSet set(PASTURE);
    VistaAddLand(set.model, PASTURE);
    set.Put(FittingMakeDais(), SPOT);
    set.Put(PROPS);
    set.Scatter(VistaPlace(-85, 1500), 520, 8, TREES);
    set.Scatter(VistaPlace(125, 1500), 480, 6, TREES);
    set.AddWood(VistaPlace(58, 3300), 1200, 80);
    set.AddWood(VistaPlace(-155, 3200), 1400, 80);
    set.Scatter(VistaPlace(-20, 4600), 450, 10, std::span(TREES).first(2), 0.7f);
    set.AddTufts(180, 900, 1500);
    set.AddLight({PASTURE.toSun * 6000 + At(0, 4000, 1500), {1, 0.88f, 0.66f}, 60'000}, 0.42f);
    return set.Write();
}

// Only models with a mesh can move, so the camera and the spots have one out of sight.
ModelDesc DescribeMarker() { return {.meshes = {{ShapeCard(1, 1), LookPainted(VISTA_FILE_GRAIN)}}}; }

ByteArray MakeCamera() {
    constexpr float SECONDS = 150;
    ModelDesc path = DescribeMarker();
    path.sequences = {{PRE_SEQUENCE_CAMERA, SECONDS}};
    path.cameras = {{0, ModelKeysOf(SECONDS, 60, [](float phase) {
                         const float radians = 2 * MATH_PI * phase;
                         const Coord3f eye = SPOT + At(110 * std::sin(radians), 60 + 130 * std::cos(radians),
                                                       80 - 20 * std::cos(2 * radians));
                         return ModelShot{eye, eye - AXIS_FORWARD, 1.15f};
                     })}};
    return ModelWrite(path);
}

// Four points in a row, of which the character uses the last.
ByteArray MakeSpots() {
    ModelDesc spots = DescribeMarker();
    spots.sequences = {{PRE_SEQUENCE_TAKE_SPOTS}};
    for (const float x : {-90.0f, -60.0f, -30.0f, 0.0f})
        spots.points.Add({PRE_POINT_MOVING, {SPOT + AXIS_X * x}});
    return ModelWrite(spots);
}

}  // namespace

void PastureListFiles(CCatalog& catalog) {
    VistaListTextures(catalog, PASTURE);
    catalog.Add(PRE_FILE_1_MAIN, "Vistas/Pasture", MakePasture);
    catalog.Add(PRE_FILE_1_CAMERA, "Vistas/PastureCamera", MakeCamera);
    catalog.Add(PRE_FILE_1_SPOTS, "Vistas/PastureSpots", MakeSpots);
    catalog.Add(PRE_FILE_1_BACKGROUND, "Vistas/PastureSky", [] { return ModelWrite(VistaMakeSky(PASTURE)); });
}
