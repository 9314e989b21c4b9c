// The third scene: the end of a harbour's mole, below a rose-coloured moon. The town is on the hills on both
// sides.
#include "Sandbox/Content/Vistas/Fittings.h"

namespace {

const VistaHill HILLS[] = {
    {VistaPlace(-36, 2900), 900, 330},  {VistaPlace(-55, 4200), 1300, 700},
    {VistaPlace(-95, 2900), 1100, 380}, {VistaPlace(-150, 3100), 1200, 480},
    {VistaPlace(165, 2700), 1100, 380}, {VistaPlace(105, 3000), 1100, 500},
    {VistaPlace(60, 2700), 600, 260},   {VistaPlace(14, 3600), 330, 170},
};

const Vista HARBOUR = {.name = "Harbour",
                       .textures = VISTA_FILE_HARBOUR,
                       .seed = 23,
                       .ground = {-90, HILLS, 300, -90},
                       .peakHeight = 5600,
                       .toSun = MathNormalize(VistaPlace(24, 1, 0.26f)),
                       .isNight = true,
                       .zenith = PaintRgb(0x1C1848),
                       .horizon = PaintRgb(0x884C74),
                       .glow = PaintRgb(0x886048),
                       .sunlight = {0.75f, 0.6f, 0.55f},
                       .skylight = {0.42f, 0.32f, 0.52f},
                       .cloudLit = PaintRgb(0xA86888),
                       .cloudShade = PaintRgb(0x382858)};

ByteArray MakeMole() {
    constexpr SetProp PROPS[] = {{PROP_BOAT, -22, 620, 1, 1.2f},
                                 {PROP_BOAT, 48, 900, 1, -0.8f},
                                 {PROP_BOAT, -80, 520, 1, 1.5f},
                                 {PROP_BOAT, 120, 700, 1, 2},
                                 {PROP_BOAT, -8, 1600, 1.2f, 2}};
    CSet set(HARBOUR);
    VistaAddLand(set.model, HARBOUR);
    FittingAddCourt(set);
    FittingAddBraziers(set);
    set.Put(PROPS);

    CProp causeway;
    causeway.groundHeight = -60;
    causeway.Add(STUFF_STONE,
                 PieceBlock({-90, FITTING_COURT_RADIUS - 20, 90, 2100}, -60, FITTING_COURT_HEIGHT + 6));
    set.Put(causeway.Finish());
    const ModelDesc lantern = PropDescribe(PROP_LANTERN);
    for (float y = 380; y < 2000; y += 380)
        for (const float x : {-75.0f, 75.0f}) set.Put(lantern, At(x, y, FITTING_COURT_HEIGHT));
    for (const auto& [goods, bearing] :
         {std::pair{PROP_BARRELS, -105.0f}, {PROP_CRATES, 112.0f}, {PROP_POTS, -140.0f}})
        set.Put(PropDescribe(goods), VistaPlace(bearing, 285, FITTING_COURT_HEIGHT), bearing, 0.7f);
    for (const float bearing : {-70.0f, 72.0f}) FittingAddBanner(set, bearing, 328, FITTING_COURT_HEIGHT);
    FittingAddLanterns(set, 40, 44, [](const Coord3f& chance) {
        return VistaPlace(360 * chance.x, 520 + 1100 * chance.y, 12);
    });
    set.AddLight({At(0, 700, 1800), {0.8f, 0.66f, 1}, 30'000}, 0.26f);
    set.AddSpot();
    return set.Write();
}

ByteArray MakeTown() {
    constexpr FileId HOUSES[] = {PROP_HOUSE + 2, PROP_HOUSE + 4, PROP_HOUSE + 6, PROP_HOUSE + 7};
    constexpr SetProp LANDMARKS[] = {{PROP_BELL_TOWER, 14, 3600, 0.9f, 0.7f},
                                     {PROP_HALL, -36, 3100, 0.7f},
                                     {PROP_TOWER, -19, 2750, 0.9f},
                                     {PROP_TOWER, 54, 2500, 1.3f},
                                     {PROP_GATE, 180, 2100},
                                     {PROP_WINDMILL, 105, 2900}};
    CSet set(HARBOUR);
    set.Put(LANDMARKS);
    set.Scatter(VistaPlace(-38, 2650), 750, 18, HOUSES, 0.62f);
    set.Scatter(VistaPlace(-92, 2400), 650, 7, HOUSES, 0.7f);
    set.Scatter(VistaPlace(158, 2450), 600, 7, HOUSES, 0.7f);
    return set.Write();
}

ByteArray MakeWoods() {
    CSet set(HARBOUR);
    set.AddWood(VistaPlace(-57, 4200), 1200, 70);
    set.AddWood(VistaPlace(-145, 3200), 1200, 60);
    set.AddWood(VistaPlace(118, 3400), 800, 35);
    set.AddWood(VistaPlace(66, 2900), 420, 12);
    return set.Write();
}

}  // namespace

void HarbourListFiles(CCatalog& catalog) {
    VistaListTextures(catalog, HARBOUR);
    catalog.Add(PRE_FILE_3_MAIN, "Vistas/Harbour", MakeMole);
    catalog.Add(PRE_FILE_3_SCENERY, "Vistas/HarbourTown", MakeTown);
    catalog.Add(PRE_FILE_3_MORE_SCENERY, "Vistas/HarbourWoods", MakeWoods);
    catalog.Add(PRE_FILE_3_SKY, "Vistas/HarbourSky", [] { return ModelWrite(VistaMakeSky(HARBOUR)); });
}
