// Props for squares and streets.
#include "Engine/Map/Props/Data/PrFlags.h"
#include "Sandbox/Content/People/Body/Head.h"
#include "Sandbox/Content/People/Motion/Pose.h"
#include "Sandbox/Content/People/People.h"
#include "Sandbox/Content/Props/Makers.h"
#include "Sandbox/Content/Things/Things.h"
#include "Vq/Const/ConstChar.h"

namespace {

constexpr EPropTint GLAZES[] = {TINT_TERRACOTTA, TINT_TEAL, TINT_CREAM, TINT_BLUE, TINT_OCHRE};

void AddCrate(CProp& prop, float turnRadians, const Coord3f& at, float half) {
    prop.Within(turnRadians, at, [&] {
        prop.Add(STUFF_WOOD, PieceBlock({-half, -half, half, half}, 0, 2 * half));
        prop.OnSides({half, half}, [&](uint32_t, float size) {
            prop.Add(STUFF_BEAM, PieceStrip({-half, 2}, {half, 2}, 5, 1.5f) +
                                     PieceStrip({-half, size - 2}, {half, size - 2}, 5, 1.5f) +
                                     PieceStrip({2 - half, 3}, {half - 2, size - 3}, 5, 1) +
                                     PieceBeam(At(half - 1, -1, 0), At(half - 1, -1, size + 1), 6));
        });
    });
}

// The eyes, brows and lips. People have them in their texture, and the statue as darker pieces of her face.
Mesh CarveFeatures(const Mesh& face) {
    return face.Refined(0.2f)
        .Where([](const Coord3f& at) {
            const Coord2f place = {std::abs(at.x), -at.z - BODY_CHIN};
            const auto isIn = [&](Coord2f middle, Coord2f radii) {
                const Coord2f from = place - middle;
                return MathLengthSq(Coord2f{from.x / radii.x, from.y / radii.y}) < 1;
            };
            return at.y > 0 &&
                   (isIn({1.52f, HEAD_EYES}, {0.85f, 0.4f}) ||
                    isIn({1.6f, HEAD_EYES + 1.2f}, {1.1f, 0.14f}) || isIn({0, HEAD_MOUTH}, {1, 0.25f}));
        })
        .Moved(AXIS_FORWARD * 0.05f);
}

// A life-size statue of a lamplighter who holds up her lantern. Her light is painted, as if the sun were in
// front and to her right.
Mesh SculptLamplighter() {
    constexpr ECharSex SEX = CHAR_SEX_FEMALE;
    constexpr Coord3f RAISED = At(13, 9, 81), RESTING = At(-13, 9, 47);
    const Body body({.feminine = 1});
    Pose pose = PoseHolding(body, PoseAtEase(body), Hold{RESTING, AXIS_UP}, Hold{RAISED, AXIS_UP});
    pose.head = {-12, 0, 14};

    Mesh whole;
    const auto add = [&](const Mesh& mesh, EPropTint tint, float brightness = 1) {
        whole += mesh.Changed([&](MeshVertex& vertex) {
            const float light = MathDot(vertex.normal, MathNormalize(At(0.7f, 0.6f, 0.6f)));
            vertex.secondUv = StuffGetPaletteUv(tint, brightness * PaintStep(-0.8f, 0.9f, light));
            vertex.normal = MathNormalize(vertex.normal + AXIS_UP);
        });
    };
    constexpr uint32_t WREATH = 14;
    TArray<PeoplePartId> parts = {
        {SEX, COMPOSITE_FACE, 1},
        {SEX, COMPOSITE_HAIR, WREATH},
        {SEX, COMPOSITE_HEADGEAR, PeopleGetOutfit(CHAR_PROFESSION_WEAVER, OUTFIT_STARTER)}};
    for (const ECompositeComponent component :
         {COMPOSITE_FEET, COMPOSITE_LEGS, COMPOSITE_HANDS, COMPOSITE_CHEST})
        parts.Add({SEX, component, PEOPLE_SMOCK});
    for (const PeoplePartId& part : parts)
        for (const ModelMeshDesc& desc : PeopleDescribePart(part).meshes) {
            add(PoseFreeze(body, pose, desc.mesh),
                part.component == COMPOSITE_HEADGEAR ? TINT_GOLD : TINT_CREAM);
            if (part.component == COMPOSITE_FACE)
                add(PoseFreeze(body, pose, CarveFeatures(desc.mesh)), TINT_CREAM, 0.4f);
        }
    const Mesh belt = body.OnTrunk(body.trunk.Band({{42.8f, 1.3f}, {46.4f, 1.2f}}, TRUNK_SIDES, LIMB_HALF));
    add(PoseFreeze(body, pose, belt + BodyMirror(belt)), TINT_GOLD);
    add(ShapeLathe({{0, 0}, {3, 1.5f}, {4.4f, 9}, {6, 9.5f}, {1, 15}, {0, 17}}, 6)
                .Moved(RAISED - AXIS_UP * 2) +
            ShapeLathe({{0.8f, 0}, {0.8f, 82}, {2.2f, 85}, {0, 92}}, 6).Moved({RESTING.x, RESTING.y, 0}),
        TINT_GOLD);
    return whole.Tiled(StuffGetPeriod(PATTERN_PLAIN));
}

}  // namespace

void MakeWell(CProp& prop, uint32_t) {
    prop.Add(STUFF_STONE, PieceRound({{54, -PROP_FOOTING}, {52, 36}}, 12, PATTERN_MASONRY));
    prop.Add(STUFF_DRESSED, ShapeLathe({{52, 34}, {58, 36}, {58, 45}, {40, 45}, {40, 10}}, 12));
    prop.Add({PATTERN_PLAIN, TINT_WATER}, PieceDisc(42, 16));
    const Mesh post =
        PieceBeam(At(49, 0, 40), At(49, 0, 158), 10) + PieceBeam(At(49, -36, 128), At(49, 36, 128), 7);
    prop.Add(STUFF_BEAM, post + post.Mirrored() + PieceBeam(At(-64, 0, 98), At(64, 0, 98), 8) +
                             PieceBeam(At(0, 4, 98), At(0, 4, 74), 2));
    prop.Add(STUFF_WOOD, ShapeLathe({{0, 58}, {7, 58}, {10, 75}, {0, 70}}, 8).Moved({0, 4, 0}));
    prop.Within(0, At(0, 0, 126), [&] {
        PartRoof(prop, {PATTERN_TILES, TINT_TERRACOTTA}, {56, 40}, 34, 16);
    });
    prop.OccupyRound(58, 45);
    prop.KeepCameraOut({60, 44}, 165);
    prop.outline.casters.Add({TERRAIN_CASTER_ROOF, {}, {68, 56}, 120, 170});
}

// The statue stands in a basin.
void MakeStatue(CProp& prop, uint32_t) {
    constexpr float PLINTH = 104, SIZE = 2.3f;
    prop.Add(STUFF_DRESSED,
             ShapeLathe({{122, -10}, {122, 8}, {110, 9}, {108, 31}, {115, 31}, {115, 38}, {96, 38}, {94, 15}},
                        8, 0.3f) +
                 ShapeLathe({{52, 15}, {52, 44}, {38, 52}, {34, 88}, {46, 96}, {46, PLINTH}, {0, PLINTH}}, 8,
                            0.3f));
    prop.Add({PATTERN_PLAIN, TINT_TEAL},
             ShapeLathe({{111, 13}, {110, 25}}, 8, 0.3f) + ShapeLathe({{38.5f, 60}, {36, 80}}, 8, 0.3f));
    // The palette tints the water's reflection.
    ModelLook water = StuffGetLook(PATTERN_PLAIN);
    water.layers.Insert(1, ModelLayerDesc{.texture = 0,
                                          .op = GR_TEXOP_MODULATE_2X,
                                          .flags = 0,
                                          .texArray = GR_TEXARRAY_REFLECTION,
                                          .blitSlot = PR_BLIT_CUBE_MAP,
                                          .isCube = true});
    prop.model.meshes.Add(
        {ShapeLathe({{97, 29}, {0, 29}}, 8)
             .Tiled(StuffGetPeriod(PATTERN_PLAIN))
             .Changed([](MeshVertex& vertex) { vertex.secondUv = StuffGetPaletteUv(TINT_WATER, 0.9f); }),
         water});

    // The statue is visible from the gate, where a reduced one would lack arms.
    prop.model.meshes.Add({SculptLamplighter().Scaled(SIZE).Moved(At(0, 0, PLINTH)),
                           StuffGetLook(PATTERN_PLAIN),
                           MDLEXP_GEOSET_NO_FIRST_REDUCTION | MDLEXP_GEOSET_NO_SECOND_REDUCTION});
    prop.OccupyRound(120, 38);
    prop.KeepCameraOut({42, 42}, 250);
    prop.outline.casters.Add({TERRAIN_CASTER_POST, {}, {30, 30}, 0, 270});
}

// A glass globe in which the whole scene is visible, distorted. Without post-processing, it consists of
// leaded panes.
void MakeGlobe(CProp& prop, uint32_t) {
    prop.Add(STUFF_DRESSED, ShapeLathe({{24, -10}, {24, 8}, {11, 16}, {9, 50}, {18, 58}, {0, 58}}, 8));
    const ModelLayerDesc lens = {.texture = StuffGetLook(PATTERN_GLASS).layers[0].texture,
                                 .flags = 0,
                                 .texArray = GR_TEXARRAY_NORMAL,
                                 .blitSlot = PR_BLIT_PICTURE};
    prop.model.meshes.Add({ShapeBall({22, 22, 22}, 18).Moved(At(0, 0, 78)), {{lens}}});
    prop.OccupyRound(22, 95);
}

void MakeMosaic(CProp& prop, uint32_t) {
    constexpr float HEIGHT = 2;
    prop.Add(STUFF_MOSAIC, PieceDisc(PROP_MOSAIC_RADIUS, HEIGHT));
    prop.Add(STUFF_DRESSED, ShapeLathe({{PROP_MOSAIC_RADIUS + 20, -6},
                                        {PROP_MOSAIC_RADIUS + 14, HEIGHT},
                                        {PROP_MOSAIC_RADIUS, HEIGHT}},
                                       32));
    prop.model.geometryClass = MODEL_CLASS_NEVER_FADES;
    prop.model.allowsImpostors = false;
    prop.outline.halfSize = {PROP_MOSAIC_RADIUS, PROP_MOSAIC_RADIUS};
}

void MakeLantern(CProp& prop, uint32_t) {
    constexpr uint32_t HALO = 1;
    constexpr float LIGHT = PROP_LANTERN_HEIGHT;
    prop.Add(STUFF_DRESSED, ShapeLathe({{13, -20}, {12, 16}, {6, 24}}, 6));
    prop.Add(
        STUFF_IRON,
        ShapeLathe({{5, 22}, {3, 40}, {2.4f, LIGHT - 26}, {5, LIGHT - 22}, {2, LIGHT - 18}, {9, LIGHT - 12}},
                   6) +
            ShapeLathe({{0, LIGHT + 12}, {16, LIGHT + 12}, {5, LIGHT + 23}, {0, LIGHT + 33}}, 6) +
            PieceBeam(At(0, 8, LIGHT - 12), At(0, 12, LIGHT + 12), 1.6f).Around(AXIS_UP, 6));
    // Twice white, so that the gold is bright without light. Only multiplying layers can fade out.
    ModelLook lit = StuffGetLook(PATTERN_PLAIN);
    ModelLayerDesc white = lit.layers[1];
    white.texArray = 0;
    lit.layers[0] = white;
    lit.layers[0].op = GR_TEXOP_LOAD;
    lit.layers.Insert(1, white);
    // A low alpha makes the bright lamp fade out together with its iron frame. Nothing else uses this alpha.
    lit.colors = {{0, 0x04FFFFFF}};
    prop.model.bones = {{}, {0, At(0, 0, LIGHT), MODEL_BONE_BILLBOARD}};
    prop.model.meshes = {
        {ShapeLathe({{7.5f, LIGHT - 12}, {11.5f, LIGHT + 12}}, 6).Changed([](MeshVertex& vertex) {
             vertex.uv = StuffGetPaletteUv(TINT_WHITE, 1);
             vertex.secondUv = StuffGetPaletteUv(TINT_GOLD, 1);
         }),
         lit},
        {ShapeCard(90, 90).Moved(At(0, 14, LIGHT - 45)).OnBones({HALO}),
         LookGlow(THINGS_GLOW, {{0, 0xB0FFB860}})}};
    prop.OccupyRound(7, LIGHT + 20);
}

// There is a form for each cloth.
void MakeBanner(CProp& prop, uint32_t form) {
    constexpr float TOP = 290, HALF = 32, LENGTH = 140;
    prop.Add(STUFF_DRESSED, ShapeLathe({{17, -20}, {15, 18}, {0, 24}}, 6));
    prop.Add(STUFF_BEAM, PieceBeam(At(0, 0, 20), At(0, 0, TOP + 14), 6) +
                             PieceBeam(At(-HALF - 6, 6, TOP), At(HALF + 6, 6, TOP), 4));
    prop.Add(STUFF_GOLD, ShapeLathe({{2, TOP + 12}, {6, TOP + 20}, {0, TOP + 40}}, 6));
    const Mesh cloth = ShapeSurface({4, 7}, [](Coord2f at) {
        return At(HALF * (1 - 2 * at.x), 9 + 10 * at.y,
                  TOP - at.y * (LENGTH + 40 * at.y * (0.5f - std::abs(at.x - 0.5f))));
    });
    const ModelLook look = {
        {{.texture = PROP_CLOTH_TOWN + form, .blitSlot = form ? PR_BLIT_PAINTED : PR_BLIT_OWN}}};
    prop.model.cloths.Add({.mesh = cloth.Mapped(),
                           .look = look,
                           .hold = [](const MeshVertex& vertex) { return vertex.uv.y == 0 ? 1 : 0.4f; },
                           .weight = 0.42f});  // light enough to move in a breeze
    prop.model.cylinders = {{70, TOP + 40, -20}};
    prop.OccupyRound(8, TOP);
}

// The stalls of a potter, a greengrocer and a glazier.
void MakeStall(CProp& prop, uint32_t form) {
    constexpr EPropTint AWNINGS[] = {TINT_TEAL, TINT_RED, TINT_BLUE},
                        FRUITS[] = {TINT_RED, TINT_LIME, TINT_GOLD, TINT_TERRACOTTA};
    constexpr float X = 78, COUNTER = 38;
    const Mesh posts =
        PieceBeam(At(X, 46, -10), At(X, 46, 112), 6) + PieceBeam(At(X, -46, -10), At(X, -46, 138), 6);
    prop.Add(STUFF_BEAM, posts + posts.Mirrored());
    prop.Add(STUFF_WOOD, PieceBlock({4 - X, 6, X - 4, 44}, -10, COUNTER - 4) +
                             PieceBlock({-X, 0, X, 52}, COUNTER - 4, COUNTER));
    PartAwning(prop, {X + 10, 62}, 112, 146, AWNINGS[form], 7);
    PartBarrel(prop, {-50, -28, 0});
    for (int32_t i = 0; i < 4; ++i)
        prop.Within(0, At(37 * float(i) - 55, 28, COUNTER), [&] {
            if (form == 0) PartPot(prop, {0, 8 * float(i % 2), 0}, 20 + 5 * float(i % 3), GLAZES[i]);
            if (form == 2)
                prop.Add(i % 2 ? STUFF_GLASS : STUFF_MOSAIC,
                         PieceDisc(15, 0).Turned(AXIS_X, 1.1f).Moved(At(0, 0, 14)));
            if (form == 2)
                prop.Add(STUFF_BEAM, ShapeLathe({{0, -3}, {17, -3}, {17, -0.5f}, {0, -0.5f}})
                                         .Turned(AXIS_X, 1.1f)
                                         .Moved(At(0, 0, 14)));
            if (form != 1) return;
            const Mesh fruit = ShapeBall({5.5f, 5.5f, 5}, 8);
            prop.Add({PATTERN_PLANKS, TINT_STRAW}, ShapeLathe({{11, 0}, {16, 9}, {0, 6}}, 12));
            prop.Add({PATTERN_PLAIN, FRUITS[i]},
                     fruit.Moved(At(8, 0, 10)).Around(AXIS_UP, 5) + fruit.Moved(At(0, 0, 15)));
        });
    prop.shape.AddBox({-X, -48, X, 50}, COUNTER);
    prop.KeepCameraOut({X, 50}, 140);
    prop.outline = {{X, 50},
                    {{TERRAIN_CASTER_BOX, {}, {X + 10, 62}, 115, 135},
                     {TERRAIN_CASTER_BOX, {0, 25}, {X, 25}, 0, COUNTER}}};
}

void MakeGoods(CProp& prop, uint32_t form) {
    enum { BARRELS, CRATES, POTS, LOGS };
    if (form == BARRELS)
        for (const Coord3f& at : {At(-20, -10, 0), At(18, -14, 0), At(2, 21, 0), At(-1, -10, 42)})
            PartBarrel(prop, at);
    if (form == CRATES) {
        AddCrate(prop, 0.1f, At(-20, -4, 0), 20);
        AddCrate(prop, -0.3f, At(24, 8, 0), 16);
        AddCrate(prop, 0.5f, At(-16, -4, 40), 14);
    }
    if (form == POTS)
        for (int32_t i = 0; i < 5; ++i)
            PartPot(prop, TurnAbout(AXIS_UP, 1.5f * float(i)).Apply(At(i ? 30 : 0, 0, -1)),
                    i ? 22 + 4 * float(i) : 54, GLAZES[i]);
    if (form == LOGS)
        for (int32_t row = 0; row < 3; ++row)
            for (int32_t i = 0; i < 4 - row; ++i) {
                const auto lay = [&](const Mesh& mesh) {
                    return mesh.Turned(AXIS_X, MATH_PI / 2)
                        .Moved(At(19 * float(i) + 9.5f * float(row - 3), 5 * float((i + row) % 2),
                                  8 + 16 * float(row)));
                };
                prop.Add({PATTERN_BARK, TINT_WOOD}, lay(ShapeLathe({{10, -34}, {10, 34}}, 7)));
                prop.Add({PATTERN_PLAIN, TINT_STRAW},
                         lay(ShapeLathe({{10, 34}, {0, 34}}, 7).Around(AXIS_X, 2)));
            }
    prop.Occupy({38, 32}, 45);
}
