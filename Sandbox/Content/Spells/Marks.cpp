// Marks in the world: signs above characters who have something to say, the party's flags, clicked positions,
// and loot.
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Shape/Finishes.h"
#include "Sandbox/Content/Spells/Tints.h"
#include "Vq/AgentView/Keys/AvFiles.h"
#include "Vq/AgentView/Keys/AvModelKeys.h"
#include "Vq/Const/ConstEffect.h"

namespace {

constexpr FileId FIRST_FLAG_TEXTURE = EFFECT_FIRST_MARK_TEXTURE + NPC_BANGS;

Sdf DescribeEmblem(ENpcBang bang) {
    switch (bang) {
        case NPC_BANG_QUEST:  // a scroll
            return (SdfBox({-0.24f, -0.3f, 0.24f, 0.3f}) | SdfLine({-0.3f, -0.3f}, {0.22f, -0.3f}, 0.08f) |
                    SdfLine({-0.22f, 0.3f}, {0.3f, 0.3f}, 0.08f)) -
                   SdfLine({-0.13f, -0.09f}, {0.13f, -0.09f}, 0.025f) -
                   SdfLine({-0.13f, 0.07f}, {0.13f, 0.07f}, 0.025f);
        case NPC_BANG_TALK:
            return SdfBox({-0.36f, -0.27f, 0.36f, 0.17f}, 0.16f) |
                   SdfPolygon({{-0.14f, 0.1f}, {0.12f, 0.1f}, {-0.16f, 0.4f}});
        case NPC_BANG_TRADE:  // a purse
            return SdfCircle({0, 0.13f}, 0.29f) | SdfPolygon({{-0.19f, -0.4f}, {0.19f, -0.4f}, {0, -0.05f}});
        case NPC_BANG_REWARD: return SdfStar(5, 0.48f, 0.21f);
        case NPC_BANG_TRAINER:  // an open book
            return SdfPolygon({{-0.38f, -0.25f}, {-0.04f, -0.17f}, {-0.04f, 0.29f}, {-0.38f, 0.2f}}) |
                   SdfPolygon({{0.38f, -0.25f}, {0.38f, 0.2f}, {0.04f, 0.29f}, {0.04f, -0.17f}});
        default:  // a signpost
            return SdfLine({-0.04f, -0.38f}, {-0.04f, 0.42f}, 0.05f) |
                   SdfPolygon(
                       {{-0.3f, -0.24f}, {0.22f, -0.24f}, {0.42f, -0.08f}, {0.22f, 0.08f}, {-0.3f, 0.08f}});
    }
}

// A glazed tile that stands on one corner.
ByteArray PaintBang(ENpcBang bang) {
    constexpr uint32_t GLAZES[NPC_BANGS] = {0xE88418, 0x2C84D8, 0x8C44B8, 0x2CA848, 0, 0, 0xC83848, 0x189C98};
    const auto tile = [](float half) {
        return SdfPlaced(SdfBox({-half, -half, half, half}, 0.12f), {}, 1, MATH_PI / 4);
    };
    CCanvas canvas({128, 128});
    canvas.Brush()
        .Draw(tile(0.68f), PAINT_GOLD, 0.04f, 0.07f)
        .Draw(tile(0.57f), PaintRgb(GLAZES[bang]), 0.025f, 0.12f)
        .Draw(DescribeEmblem(bang), PAINT_LIGHT, 0.04f, 0.05f);
    return TextureFileMake(canvas.Finish(), GR_FORMAT_DXT5);
}

ModelDesc DescribeBang(ENpcBang bang, float height) {
    constexpr uint32_t FLOAT = 1, SIGN = 2;
    constexpr float SECONDS = 2.4f, SIZE = 26;
    ModelLook look = LookGlow(EFFECT_FIRST_MARK_TEXTURE + bang);
    look.layers[0].op = GR_TEXOP_BLEND;
    const auto bob = [](float phase) { return AXIS_UP * (1.6f * std::sin(2 * MATH_PI * phase)); };
    return {.bones = {{}, {0}, {FLOAT, At(0, 0, height), MODEL_BONE_BILLBOARD}},
            .sequences = {{.seconds = SECONDS,
                           .motions = {{.bone = FLOAT, .moves = ModelKeysOf(SECONDS, 16, bob)}}}},
            .meshes = {{ShapeCard(SIZE, SIZE).Moved(At(0, 0, height - SIZE / 2)).OnBones({SIGN}), look}},
            .skeletonClass = MODEL_CLASS_AT_PARENT_POSITION | MODEL_CLASS_IGNORES_HIDING};
}

void ListBangs(CCatalog& catalog) {
    constexpr float HEIGHTS[] = {108, 80, 165};  // above the name
    for (const ENpcBang bang : {NPC_BANG_QUEST, NPC_BANG_TALK, NPC_BANG_TRADE, NPC_BANG_REWARD,
                                NPC_BANG_TRAINER, NPC_BANG_TRAVEL}) {
        catalog.Add(EFFECT_FIRST_MARK_TEXTURE + bang, StrPrintf("Spells/Bang%uTexture", uint32_t{bang}),
                    [=] { return PaintBang(bang); });
        for (uint32_t size = 0; size < std::size(HEIGHTS); ++size)
            EffectAdd(catalog, ConstNpcBangGet(bang).files[size],
                      StrPrintf("Bang%u_%u", uint32_t{bang}, size),
                      [=, height = HEIGHTS[size]] { return DescribeBang(bang, height); });
    }
}

// A pennant with three panels, each with its own bone.
constexpr float PANEL = 11;
CSculpture SculptFlag(const PaintColor& color) {
    const Mesh pennant = ShapeSurface({3, 1}, [](Coord2f at) {
                             return At(3 * PANEL * at.x, 0, 68 + (at.y - 0.5f) * (20 - 18 * at.x));
                         }).Changed([](MeshVertex& vertex) {
        vertex.bones = {uint32_t(std::lround(vertex.position.x / PANEL))};
    });
    const Finish dyed = [=](const SurfacePoint& point) {
        return PaintTexel{PaintMix(
            color, PAINT_BONE,
            FinishInside(point, std::abs(point.position.x - 8) + std::abs(point.position.z + 68) - 5))};
    };
    return CSculpture({128, 64})
        .Add(pennant, dyed)
        .Add(ShapeLathe({{0.9f, -4}, {0.8f, 80}}, 6), FinishWood(), 0.5f)
        .Add(ShapeLathe({{0.6f, 79}, {2, 82}, {0, 88}}, 4, 0), FinishMetal(PAINT_GOLD));
}

ModelDesc DescribeFlag(const PaintColor& color, FileId texture) {
    constexpr float SECONDS = 1.4f;
    ModelDesc flag = {.sequences = {{.seconds = SECONDS}},
                      .meshes = {{SculptFlag(color).GetMesh(), LookCutOut(texture)}}};
    for (uint32_t bone = 1; bone <= 3; ++bone) {
        flag.bones.Add({bone - 1, At(PANEL * float(bone - 1), 0, 68)});
        flag.sequences[0].motions.Add(
            {bone, ModelKeysOf(SECONDS, 16, [&](float phase) {
                 return TurnAbout(AXIS_UP,
                                  0.2f * float(bone) * std::sin(2 * MATH_PI * phase - 1.5f * float(bone)));
             })});
    }
    return flag;
}

// Moves up, over, down, and bounces once. The attached model plays the sequence with the same id, and stays
// in it.
ModelDesc DescribeCarrier() {
    constexpr uint32_t HAND = 1, CARD = 1;
    constexpr float SECONDS = 0.8f, LANDING = 0.75f;
    const auto hop = [](float phase) {
        const float first = phase / LANDING, second = (phase - LANDING) / (1 - LANDING);
        return AXIS_UP * (first < 1 ? (25 + 150 * first) * (1 - first) : 20 * second * (1 - second));
    };
    const auto tumble = [](float phase) {
        return TurnAbout({1, 0.4f, 0}, 2 * MATH_PI * std::min(phase / LANDING, 1.0f));
    };
    // Without anything to draw, a model's time wouldn't advance.
    return {
        .bones = {{}, {0}},
        .points = {{AV_POINT_ORIGIN, {{}, HAND}}},
        .sequences = {{.id = AV_SEQUENCE_ITEM_DROPPED,
                       .seconds = SECONDS,
                       .motions = {{HAND, ModelKeysOf(SECONDS, 24, tumble), ModelKeysOf(SECONDS, 24, hop)}},
                       .hidden = {{CARD}}}},
        .meshes = {{ShapeCard(1, 1), LookGlow(THINGS_GLOW), 0, CARD}},
        .cylinders = {{30, 80, 0}}};
}

}  // namespace

void EffectListMarks(CCatalog& catalog) {
    ListBangs(catalog);
    constexpr PaintColor FLAG_COLORS[] = {PAINT_GREEN, PAINT_RED, PAINT_BLUE, PAINT_GOLD};
    for (uint32_t i = 0; const PaintColor& color : FLAG_COLORS) {
        const FileId texture = FIRST_FLAG_TEXTURE + i;
        catalog.Add(texture, StrPrintf("Spells/Flag%uTexture", i), [=] {
            return TextureFileMake(SculptFlag(color).Bake({.occlusion = 0.2f}).Finish(), GR_FORMAT_DXT1);
        });
        EffectAdd(catalog, AV_FILES_FLAG[i], StrPrintf("Flag%u", i),
                  [=] { return DescribeFlag(color, texture); });
        ++i;
    }
    EffectAdd(catalog, AV_FILE_ITEM_CARRIER, "Carrier", DescribeCarrier);
    EffectAdd(catalog, AV_FILE_TARGET_CURSOR, "Cursor", [] {
        return CEffect(0.7f, TINT_GOLD)
            .Disc(EFFECT_SPRITE_RING, {28, 3}, {9, 3})
            .Veil(6, 30, {0.1f, 1})
            .Finish();
    });
    EffectAdd(catalog, AV_FILE_ITEM_MARKER, "ItemMarker", [] {
        return CEffect(4, TINT_GOLD, CEffect::LASTING)
            .Disc(THINGS_GLOW, {24, 1}, {24, 1})
            .Drift(At(0, 0, 3), 11, 24, 4, {}, 5)
            .Finish();
    });
}
