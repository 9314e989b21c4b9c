// The fourth scene, which is the default: a ruined shrine above a lake in the night of the lantern festival.
// The town is on the left, and the moon on the right above the water.
#include "Sandbox/Content/Vistas/Fittings.h"

namespace {

constexpr float LAKE = -130;
const Coord2f TOWN = VistaPlace(-27, 3300), ISLE = VistaPlace(17, 4600);

const VistaHill HILLS[] = {
    {{}, 620, 170},
    {TOWN, 1050, 400},
    {VistaPlace(-42, 4700), 1300, 640},
    {VistaPlace(-78, 2300), 1200, 330},
    {VistaPlace(-130, 3300), 1600, 620},
    {VistaPlace(180, 1500), 1300, 200},
    {VistaPlace(170, 4300), 1500, 700},
    {VistaPlace(118, 2700), 1300, 430},
    {VistaPlace(58, 3600), 800, 330},
    {ISLE, 620, 190},
};
const VistaLamp LAMPS[] = {{FITTING_FLAMES[0], FITTING_FIRELIGHT * 1.2f, 480},
                           {FITTING_FLAMES[1], FITTING_FIRELIGHT * 1.2f, 480},
                           {VistaPlace(-25, 2600, 200), FITTING_FIRELIGHT * 0.7f, 1300}};

const Vista TERRACE = {.name = "Terrace",
                       .textures = VISTA_FILE_TERRACE,
                       .seed = 11,
                       .ground = {LAKE - 70, HILLS, 400, FITTING_COURT_HEIGHT - 6},
                       .sheet = VISTA_SHEET_LAKE,
                       .level = LAKE,
                       .peakHeight = 7000,
                       .toSun = MathNormalize(VistaPlace(23, 1, 0.26f)),  // clear of the selection's controls
                       .isNight = true,
                       .zenith = PaintRgb(0x0C1438),
                       .horizon = PaintRgb(0x3C5088),
                       .glow = PaintRgb(0x5C7488),
                       .sunlight = {0.28f, 0.32f, 0.42f},
                       .skylight = {0.19f, 0.24f, 0.44f},
                       .cloudLit = PaintRgb(0x5C6C9C),
                       .cloudShade = PaintRgb(0x202850),
                       .lamps = LAMPS};

ByteArray MakeShrine() {
    constexpr FileId BROKEN = PROP_COLUMN + 1, FALLEN = PROP_COLUMN + 2, FLOWERS = PROP_BUSH + 1;
    constexpr SetProp PROPS[] = {{PROP_CHERRY, -60, 500, 1.35f},
                                 {PROP_CHERRY, 64, 590, 1.45f, 2},
                                 {PROP_CHERRY, 140, 560, 1.3f, 1},
                                 {PROP_CHERRY, -128, 600, 1.2f, 4},
                                 {PROP_COLUMN, -82, 365, 0.7f},
                                 {PROP_COLUMN, 88, 365, 0.7f},
                                 {PROP_COLUMN, -112, 365, 0.7f},
                                 {BROKEN, 118, 365, 0.7f},
                                 {BROKEN, -145, 365, 0.7f},
                                 {PROP_COLUMN, 152, 365, 0.7f},
                                 {BROKEN, -50, 375, 0.55f},
                                 {FALLEN, 54, 400, 0.55f, 0.4f},
                                 {PROP_ARCH, 180, 430, 0.8f},
                                 {PROP_ROTUNDA, 183, 1500},
                                 {PROP_LANTERN, -162, 350, 0.8f},
                                 {PROP_LANTERN, 165, 350, 0.8f},
                                 {PROP_LANTERN, -98, 350, 0.8f},
                                 {PROP_LANTERN, 103, 350, 0.8f},
                                 {FLOWERS, -52, 385, 0.8f},
                                 {FLOWERS, 62, 380, 0.9f},
                                 {PROP_BUSH, -32, 400, 0.55f},
                                 {FLOWERS, -72, 390},
                                 {PROP_BUSH, 78, 400},
                                 {FLOWERS, 130, 390},
                                 {PROP_BUSH, -125, 400},
                                 {PROP_ROCK, -20, 470, 0.6f},
                                 {PROP_ROCK, 12, 500, 0.45f, 2},
                                 {PROP_ROCK + 1, -95, 640},
                                 {PROP_ROCK + 2, 105, 800}};
    CSet set(TERRACE);
    VistaAddLand(set.model, TERRACE);
    set.Put(FittingMakeDais(), At(0, 0, VISTA_SPOT_HEIGHT));
    FittingAddCourt(set);
    FittingAddBraziers(set);
    set.Put(PROPS);
    // With the moon alone, everything that faces the camera would be black.
    set.AddLight({At(0, 900, 2200), {0.55f, 0.66f, 1}, 30'000}, 0.3f);
    set.AddLight({VistaPlace(-20, 2100, 250), FITTING_FIRELIGHT, 2000}, 0.95f);
    set.AddSpot();
    return set.Write();
}

ByteArray MakeTown() {
    constexpr FileId HOUSES[] = {PROP_HOUSE, PROP_HOUSE + 3, PROP_HOUSE + 1, PROP_HOUSE + 5, PROP_COTTAGE};
    constexpr SetProp LANDMARKS[] = {{PROP_BELL_TOWER, -22, 3350, 0.8f, 0.5f},
                                     {PROP_HALL, -31, 3500, 0.7f},
                                     {PROP_TOWER, -9, 3000, 0.7f},
                                     {PROP_TOWER, -43, 2750, 0.7f},
                                     {PROP_WINDMILL, 56, 3500, 1.2f, 0.3f},
                                     {PROP_ROTUNDA, 17, 4600, 0.65f, 0.5f},
                                     {PROP_BOAT, 21, 1900, 1.2f, 1.1f},
                                     {PROP_COTTAGE, 112, 1900},
                                     {PROP_COTTAGE, -100, 1700}};
    CSet set(TERRACE);
    set.Put(LANDMARKS);
    set.Scatter(VistaPlace(-27, 3000), 900, 26, HOUSES, 0.56f);
    return set.Write();
}

ByteArray MakeWoods() {
    constexpr FileId TREES[] = {PROP_FIR, PROP_OAK, PROP_FIR + 1, PROP_BIRCH};
    CSet set(TERRACE);
    set.Scatter(VistaPlace(-105, 1250), 480, 7, TREES);
    set.Scatter(VistaPlace(-148, 1250), 400, 5, TREES);
    set.Scatter(VistaPlace(132, 1250), 480, 7, TREES);
    set.AddWood(VistaPlace(-47, 4700), 1200, 70);
    set.AddWood(VistaPlace(-70, 2700), 900, 45);
    set.AddWood(VistaPlace(-128, 3100), 1500, 80);
    set.AddWood(VistaPlace(172, 3700), 1500, 80);
    set.AddWood(VistaPlace(112, 3100), 1100, 55);
    set.AddWood(VistaPlace(66, 3900), 600, 16);
    return set.Write();
}

// The festival's lanterns, and animals in the grass.
ByteArray MakeDetail(uint32_t amount) {
    CSet set(TERRACE);
    set.AddTufts(FITTING_COURT_RADIUS + 25, 800, 450 * amount);
    FittingAddBanner(set, -67, 345, FITTING_COURT_HEIGHT);
    FittingAddBanner(set, 74, 345, FITTING_COURT_HEIGHT);
    // Lanterns rise from the town, and drift towards the moon.
    FittingAddLanterns(set, 30 * amount, 100, [](const Coord3f& chance) {
        return VistaPlace(-42 + 28 * chance.y + 45 * chance.x * chance.x, 1900 + 2400 * chance.z,
                          450 + 1100 * chance.x);
    });
    FittingAddLanterns(set, 22 * amount, 64, [](const Coord3f& chance) {
        return VistaPlace(-16 + 56 * chance.x, 1200 + 2200 * chance.y, LAKE + 14);
    });
    set.model.clouds.Add(FittingMakeMotes(At(0, 0, 60), {230, 620}, 0.12f / float(amount), 5, 0xD8F070));
    return set.Write();
}

ByteArray MakeHeadMotes() {
    return ModelWrite({.clouds = {FittingMakeMotes(AXIS_UP * -22, {26, 44}, 0.9f, 1.3f, 0xFFD890)}});
}

}  // namespace

void TerraceListFiles(CCatalog& catalog) {
    VistaListTextures(catalog, TERRACE);
    catalog.Add(PRE_FILE_4_MAIN, "Vistas/Terrace", MakeShrine);
    catalog.Add(PRE_FILE_4_SCENERY, "Vistas/TerraceTown", MakeTown);
    catalog.Add(PRE_FILE_4_MORE_SCENERY, "Vistas/TerraceWoods", MakeWoods);
    catalog.Add(PRE_FILE_4_LOW_DETAIL, "Vistas/TerraceLowDetail", [] { return MakeDetail(1); });
    catalog.Add(PRE_FILE_4_HIGH_DETAIL, "Vistas/TerraceHighDetail", [] { return MakeDetail(2); });
    catalog.Add(PRE_FILE_4_ON_HEAD, "Vistas/TerraceMotes", MakeHeadMotes);
    catalog.Add(PRE_FILE_4_SKY, "Vistas/TerraceSky", [] { return ModelWrite(VistaMakeSky(TERRACE)); });
}
