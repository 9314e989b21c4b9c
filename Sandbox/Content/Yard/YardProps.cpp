// The yard's props. They are simple, so that tests can make them quickly.

#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Map/PropShape.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Shape/Finishes.h"
#include "Sandbox/Content/Yard/Yard.h"

namespace {

constexpr PaintColor PLASTER = PaintRgb(0xE0D2B0), TILES = PaintRgb(0xA84C34), LEAVES = PaintRgb(0x4E8A38);

struct YardProp {
    CSculpture sculpture{{128, 128}};
    CPathShape shape;
    ModelDesc model;
    ModelLayerDesc layer = {0};  // except for its texture
};

Finish Stone() { return FinishStone(PAINT_STONE, 70); }
Finish Planks() { return FinishWood(PAINT_WOOD, 6, 30); }

void MakeHut(YardProp& hut) {
    hut.sculpture
        .Add(ShapeExtrude({{-130, -20}, {130, -20}, {130, 130}, {0, 220}, {-130, 130}}, 200),
             FinishPlain(PLASTER, 40))
        .Add(ShapeExtrude({{-155, 108}, {0, 216}, {155, 108}, {160, 122}, {0, 236}, {-160, 122}}, 236),
             FinishWood(TILES, 8, 24))
        .Add(ShapeBox({54, 8, 96}).Moved({0, 100, 0}), Planks());
    hut.shape.AddBox({-130, -100, 130, 100}, 180);
}

void MakeTree(YardProp& tree) {
    tree.sculpture.Add(ShapeLathe({{22, -20}, {13, 30}, {10, 170}}, 7), FinishWood(PAINT_LEATHER, 4))
        .Add(ShapeBall({105, 105, 100}, 12).Roughened(70, 22).Moved(At(0, 0, 225)), FinishPlain(LEAVES, 25));
    tree.shape.AddFootprint(std::array<Coord2f, 4>{{{-14, -14}, {14, -14}, {14, 14}, {-14, 14}}});
    tree.model.allowsImpostors = true;
}

void MakeTower(YardProp& tower) {
    tower.sculpture.Add(ShapeLathe({{125, -150}, {100, 760}, {122, 800}, {122, 860}}, 10), Stone())
        .Add(ShapeLathe({{0, 860}, {145, 860}, {0, 1100}}, 10), FinishWood(TILES, 8, 24));
    tower.shape.AddBox({-110, -110, 110, 110}, 860);
}

void MakeWall(YardProp& wall) {
    wall.sculpture.Add(ShapeBox({480, 60, 240}, 6).Moved(At(0, 0, -40)), Stone());
    wall.shape.AddBox({-240, -30, 240, 30}, 200);
    wall.model.geometryClass = MODEL_CLASS_NEVER_FADES;
}

void MakeBridge(YardProp& bridge) {
    constexpr int SPANS = 12;
    const auto getArch = [](float lift, float thickness) {
        Outline side;
        for (int step = 0; step <= 2 * SPANS + 1; ++step) {
            const bool isBelow = step <= SPANS;
            const float fromMiddle = 2.0f * float(isBelow ? step : 2 * SPANS + 1 - step) / SPANS - 1;
            side.Add({fromMiddle * YARD_BRIDGE_LENGTH / 2,
                      YARD_BRIDGE_RISE * (1 - fromMiddle * fromMiddle) + lift - (isBelow ? thickness : 0)});
        }
        return side;
    };
    const Mesh beam = ShapeExtrude(getArch(14, 44), 14)
                          .Moved({0, YARD_BRIDGE_WIDTH / 2 + 7, 0})
                          .Turned(AXIS_UP, MATH_PI / 2);
    bridge.sculpture
        .Add(ShapeExtrude(getArch(0, 16), YARD_BRIDGE_WIDTH).Turned(AXIS_UP, MATH_PI / 2), Planks())
        .Add(beam + beam.Mirrored(), FinishWood(PAINT_LEATHER, 6));
    bridge.shape = PathContentMakeBridge(YARD_BRIDGE_LENGTH, YARD_BRIDGE_WIDTH, YARD_BRIDGE_RISE);
    bridge.model.geometryClass = uint32_t{PR_CLASS_WOOD} | MODEL_CLASS_NEVER_FADES;
}

void MakeGate(YardProp& gate) {
    constexpr uint32_t DOOR = 1;
    const Mesh tower = ShapeBox({150, 160, 340}, 8).Moved(At(175, 0, -40));
    gate.sculpture.Add(tower + tower.Mirrored() + ShapeBox({200, 140, 90}).Moved(At(0, 0, 200)), Stone())
        .Add(ShapeBox({200, 12, 200}).OnBones({DOOR}), Planks());
    gate.shape = PathContentMakeGate(200, 160, 150, 300);
    gate.model.geometryClass = PR_CLASS_STONE;
    gate.model.bones = {{}, {0, At(-96, 0, 0)}};
    gate.model.sequences = {{YARD_GATE_SHUT},
                            {YARD_GATE_OPEN, 1, {{DOOR, {{0, TurnAbout(AXIS_UP, -1.45f)}}}}}};
}

void MakeBanner(YardProp& banner) {
    banner.sculpture.Add(ShapeLathe({{4, 0}, {3, 230}, {0, 240}}, 6), FinishMetal(PAINT_STEEL))
        .Add(ShapeExtrude({{-30, 90}, {0, 110}, {30, 90}, {30, 220}, {-30, 220}}, 2).Moved({0, 5, 0}),
             FinishPlain(PAINT_RED, 20));
    banner.layer.blitSlot = PR_BLIT_PAINTED;
}

void MakeBall(YardProp& ball) {
    ball.sculpture.Add(ShapeLathe({{34, 0}, {30, 10}, {14, 16}, {12, 50}, {20, 56}, {0, 56}}, 8), Stone());
    const ModelLayerDesc mirror = {.texture = 0,
                                   .flags = 0,
                                   .texArray = GR_TEXARRAY_REFLECTION,
                                   .blitSlot = PR_BLIT_CUBE_MAP,
                                   .isCube = true};
    ball.model.meshes.Add({ShapeBall({30, 30, 30}, 20).Moved(At(0, 0, 84)), {{mirror}}});
}

constexpr struct {
    FileId fileId;
    const char* name;
    void (*make)(YardProp& prop);
} PROPS[] = {{YARD_FILE_HUT, "Hut", MakeHut},          {YARD_FILE_TREE, "Tree", MakeTree},
             {YARD_FILE_TOWER, "Tower", MakeTower},    {YARD_FILE_WALL, "Wall", MakeWall},
             {YARD_FILE_BRIDGE, "Bridge", MakeBridge}, {YARD_FILE_GATE, "Gate", MakeGate},
             {YARD_FILE_BANNER, "Banner", MakeBanner}, {YARD_FILE_BALL, "Ball", MakeBall}};

}  // namespace

void YardListProps(CCatalog& catalog) {
    for (const auto& kind : PROPS) {
        const FileId texture = YARD_FILE_TEXTURES + (kind.fileId - YARD_FILE_HUT);
        catalog.Add(kind.fileId, StrPrintf("Map/Yard%s", kind.name), [=] {
            YardProp prop;
            kind.make(prop);
            prop.layer.texture = texture;
            prop.model.meshes.Add({prop.sculpture.GetMesh(), {{prop.layer}}});
            PropSetShape(prop.model, prop.shape);
            return ModelWrite(prop.model);
        });
        catalog.Add(texture, StrPrintf("Map/Yard%sTexture", kind.name), [=] {
            YardProp prop;
            kind.make(prop);
            return TextureFileMake(prop.sculpture.Bake().Finish(), GR_FORMAT_DXT1);
        });
    }
}
