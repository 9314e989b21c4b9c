// The second scene: a small island among sunken ruins, with the sun setting between them.
#include "Sandbox/Content/Vistas/Fittings.h"

namespace {

const VistaHill HILLS[] = {
    {VistaPlace(170, 330), 380, 80},    {VistaPlace(27, 2000), 720, 130},  {VistaPlace(55, 3800), 1100, 520},
    {VistaPlace(-62, 900), 300, 120},   {VistaPlace(-58, 4300), 900, 420}, {VistaPlace(-115, 2300), 800, 260},
    {VistaPlace(175, 3400), 1300, 480}, {VistaPlace(105, 1500), 480, 170},
};

const Vista LAGOON = {.name = "Lagoon",
                      .textures = VISTA_FILE_LAGOON,
                      .seed = 37,
                      .ground = {-70, HILLS, 200, FITTING_COURT_HEIGHT},
                      .peakHeight = 4200,
                      .toSun = -PreChapterGet(1).light.direction,
                      .zenith = PaintRgb(0x38589C),
                      .horizon = PaintRgb(0xD08C74),
                      .glow = PaintRgb(0xB06820),
                      .sunlight = {0.95f, 0.62f, 0.34f},
                      .skylight = {0.62f, 0.58f, 0.66f},
                      .cloudLit = PaintRgb(0xF8B494),
                      .cloudShade = PaintRgb(0x806090)};

ByteArray MakeRuins() {
    constexpr FileId BROKEN = PROP_COLUMN + 1, TREES[] = {PROP_OAK, PROP_BIRCH + 1, PROP_OAK + 2};
    constexpr SetProp PROPS[] = {{PROP_ROTUNDA, 27, 2000, 0.8f, -0.4f},
                                 {PROP_ARCH, -27, 1250, 1.35f, 0.2f},
                                 {PROP_COLUMN, -47, 640, 0.9f},
                                 {BROKEN, -8, 900},
                                 {PROP_COLUMN, -2, 1500},
                                 {BROKEN, 5, 2300, 1.2f},
                                 {PROP_COLUMN, 58, 560, 0.9f},
                                 {BROKEN, 44, 720},
                                 {PROP_OAK + 2, -62, 900, 1.1f},
                                 {PROP_BIRCH + 1, 165, 420},
                                 {PROP_CHERRY, -150, 400},
                                 {PROP_BUSH + 1, 130, 310},
                                 {PROP_BUSH, -120, 300, 0.7f},
                                 {PROP_ROCK, -58, 300, 0.7f},
                                 {PROP_ROCK + 1, 70, 400, 0.8f},
                                 {PROP_ROCK + 2, 80, 900},
                                 {PROP_ROCK + 3, -88, 1200},
                                 {PROP_BOAT, -92, 430, 1, 1.3f},
                                 {PROP_WINDMILL, -115, 2200}};
    CSet set(LAGOON);
    VistaAddLand(set.model, LAGOON);
    set.Put(PROPS);
    set.Scatter(VistaPlace(105, 1500), 380, 5, TREES);
    set.Scatter(VistaPlace(44, 2500), 420, 5, TREES);
    set.AddWood(VistaPlace(55, 3800), 1100, 60);
    set.AddWood(VistaPlace(-58, 4300), 800, 35);
    set.AddWood(VistaPlace(175, 3300), 1300, 70);
    set.AddTufts(185, 520, 420);
    set.AddLight({At(0, 1200, 2000), {1, 0.82f, 0.7f}, 30'000}, 0.95f);
    set.AddSpot();
    return set.Write();
}

}  // namespace

void LagoonListFiles(CCatalog& catalog) {
    VistaListTextures(catalog, LAGOON);
    catalog.Add(PRE_FILE_2_MAIN, "Vistas/Lagoon", MakeRuins);
    catalog.Add(PRE_FILE_2_SKY, "Vistas/LagoonSky", [] { return ModelWrite(VistaMakeSky(LAGOON)); });
}
