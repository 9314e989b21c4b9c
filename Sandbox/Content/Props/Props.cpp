#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Props/Makers.h"

namespace {

// At a shorter distance, the impostors of neighbouring houses would intersect.
constexpr float BUILDING_IMPOSTOR_DISTANCE = 7000;

constexpr struct Kind {
    FileId first;
    const char* name;
    PropMaker* make;
    uint32_t forms = 1;
} KINDS[] = {
    {PROP_HOUSE, "House", MakeHouse, PROP_HALL + 1 - PROP_HOUSE},
    {PROP_BELL_TOWER, "BellTower", MakeBellTower},
    {PROP_WINDMILL, "Windmill", MakeWindmill},
    {PROP_KILN, "Kiln", MakeKiln},
    {PROP_FORGE, "Forge", MakeForge},
    {PROP_WALL, "Wall", MakeWall, 2},
    {PROP_TOWER, "Tower", MakeTower},
    {PROP_GATE, "Gate", MakeGate},
    {PROP_BRIDGE, "Bridge", MakeBridge},
    {PROP_TERRACE, "Terrace", MakeTerrace},
    {PROP_JETTY, "Jetty", MakeJetty},
    {PROP_STAND, "Stand", MakeStand},
    {PROP_WELL, "Well", MakeWell},
    {PROP_STATUE, "Statue", MakeStatue},
    {PROP_GLOBE, "Globe", MakeGlobe},
    {PROP_MOSAIC, "Mosaic", MakeMosaic},
    {PROP_LANTERN, "Lantern", MakeLantern},
    {PROP_BANNER, "Banner", MakeBanner, 3},
    {PROP_SIGNPOST, "Signpost", MakeSignpost, 2},
    {PROP_BENCH, "Bench", MakeBench},
    {PROP_FENCE, "Fence", MakeFence},
    {PROP_CART, "Cart", MakeCart},
    {PROP_HAYSTACK, "Haystack", MakeHaystack},
    {PROP_DUMMY, "Dummy", MakeDummy},
    {PROP_BOAT, "Boat", MakeBoat},
    {PROP_STALL, "Stall", MakeStall, 3},
    {PROP_BARRELS, "Goods", MakeGoods, 4},
    {PROP_ROTUNDA, "Rotunda", MakeRotunda},
    {PROP_COLUMN, "Column", MakeColumn, 3},
    {PROP_ARCH, "Arch", MakeArch},
    {PROP_OAK, "Oak", MakeOak, 3},
    {PROP_BIRCH, "Birch", MakeBirch, 2},
    {PROP_FIR, "Fir", MakeFir, 2},
    {PROP_CHERRY, "Cherry", MakeCherry},
    {PROP_BUSH, "Bush", MakeBush, 2},
    {PROP_CROP, "Crop", MakeCrop, 2},
    {PROP_ROCK, "Rock", MakeRock, 4},
};

CProp Make(FileId model) {
    const Kind* kind =
        std::ranges::find_if(KINDS, [&](const Kind& other) { return model - other.first < other.forms; });
    ASSERT(kind != std::end(KINDS));
    CProp prop;
    kind->make(prop, model - kind->first);
    if (model < PROP_WELL) {
        // Solids keep the camera out of buildings, so they needn't fade when it comes near.
        prop.model.geometryClass |= MODEL_CLASS_NEVER_FADES;
        prop.model.impostorDistance = BUILDING_IMPOSTOR_DISTANCE;
    }
    return prop;
}

}  // namespace

ModelDesc PropDescribe(FileId model) { return Make(model).Finish(); }

PropOutline PropGetOutline(FileId model) { return Make(model).outline; }

void PropsListFiles(CCatalog& catalog) {
    StuffListFiles(catalog);
    for (const Kind& kind : KINDS)
        for (uint32_t form = 0; form < kind.forms; ++form)
            catalog.Add(
                kind.first + form,
                kind.forms > 1 ? StrPrintf("Props/%s%u", kind.name, form) : StrPrintf("Props/%s", kind.name),
                [model = kind.first + form] { return ModelWrite(PropDescribe(model)); });
}
