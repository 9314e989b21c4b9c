// Projectiles. Each points along +y.
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Shape/Finishes.h"
#include "Sandbox/Content/Spells/Tints.h"
#include "Vq/AgentView/Keys/AvFiles.h"
#include "Vq/AgentView/Keys/AvModelKeys.h"
#include "Vq/Const/ConstEffect.h"

namespace {

constexpr FileId ARROW_TEXTURE = EFFECT_FIRST_MISSILE_TEXTURE, STONE_TEXTURE = ARROW_TEXTURE + 1;
constexpr float ARROW_LENGTH = 35, LONGEST_FLIGHT_SECONDS = 6;

// The arrow's nock is at the origin.
CSculpture SculptArrow() {
    const Turn level = TurnAbout(AXIS_X, MATH_PI / 2);
    const Mesh head = ShapeLathe({{0.3f, 29.5f}, {1.3f, 30}, {0, ARROW_LENGTH}}, 4, 0).Scaled({0.5f, 1, 1});
    const Mesh vane = ShapeExtrude({{0.2f, 1.5f}, {2, 0.6f}, {1.8f, 5}, {0.2f, 8}}, 0.15f);
    return CSculpture({64, 64})
        .Add(ShapeLathe({{0.38f, 0}, {0.38f, 30}}, 5).Turned(level), FinishWood(PaintRgb(0xC8A468), 0.3f))
        .Add(head.Turned(level), FinishMetal(PAINT_STEEL))
        .Add(vane.Around(AXIS_UP, 3).Turned(level), FinishPlain(PAINT_RED, 1));
}

CSculpture SculptStone() {
    return CSculpture({128, 128})
        .Add(ShapeBall({13, 14, 12}, 12).Roughened(9, 1.6f), FinishStone(PAINT_STONE, 10));
}

ModelDesc Flying(ModelDesc model, float halfWidth) {
    model.sequences[0].id = AV_SEQUENCE_FLIGHT;
    for (const float side : {-halfWidth, halfWidth})
        model.points.Add({AV_POINT_STREAK_EDGE, {At(side / 2, 0, side)}});
    return model;
}

ModelDesc Solid(const Mesh& mesh, FileId texture) {
    return {.sequences = {{.seconds = LONGEST_FLIGHT_SECONDS}}, .meshes = {{mesh, LookPainted(texture)}}};
}

ModelDesc Shaft(float scale) {
    return Flying(
        Solid(SculptArrow().GetMesh().Moved(AXIS_FORWARD * (-ARROW_LENGTH / 2)).Scaled(scale), ARROW_TEXTURE),
        scale);
}

ModelDesc Stone() {
    constexpr float TUMBLES = 7;
    ModelDesc stone = Flying(Solid(SculptStone().GetMesh(), STONE_TEXTURE), 8);
    stone.sequences[0].motions = {{0, ModelKeysOf(LONGEST_FLIGHT_SECONDS, 56, [](float phase) {
                                       return TurnAbout(AXIS_X, 2 * MATH_PI * TUMBLES * phase);
                                   })}};
    return stone;
}

ModelDesc Bolt(const EffectTint& tint, float size) {
    CEffect bolt(LONGEST_FLIGHT_SECONDS, tint, CEffect::LASTING);
    bolt.Tail(size).Drift({}, 5, 0, 40).Flash({}, 2 * size).Sound(FOLEY_BOLT);
    bolt.Tint({PAINT_WHITE, tint.bright}).Flash({}, 1.3f * size, {}, EFFECT_SPRITE_STAR);
    return Flying(bolt.Finish(), 2);
}

}  // namespace

void EffectListMissiles(CCatalog& catalog) {
    catalog.Add(ARROW_TEXTURE, "Spells/ArrowTexture",
                [] { return TextureFileMake(SculptArrow().Bake().Finish(), GR_FORMAT_DXT1); });
    catalog.Add(STONE_TEXTURE, "Spells/StoneTexture",
                [] { return TextureFileMake(SculptStone().Bake().Finish(), GR_FORMAT_DXT1); });
    EffectAdd(catalog, AV_FILE_NOCKED_ARROW, "NockedArrow",
              [] { return Solid(SculptArrow().GetMesh(), ARROW_TEXTURE); });
    EffectAdd(catalog, ConstEffectGet(EFFECT_ARROW).file, "Arrow", [] { return Shaft(1.2f); });
    EffectAdd(catalog, ConstEffectGet(EFFECT_JAVELIN).file, "Javelin", [] { return Shaft(1.7f); });
    EffectAdd(catalog, ConstEffectGet(EFFECT_STONE).file, "Stone", Stone);
    EffectAdd(catalog, ConstEffectGet(EFFECT_SPIT).file, "Spit", [] { return Bolt(TINT_FIRE, 16); });
    for (uint32_t profession = 0; profession < CHAR_PROFESSIONS; ++profession)
        EffectAdd(catalog, ConstEffectGet(ConstEffectCompose(EFFECT_SHAPE_BOLT, profession)).file,
                  StrPrintf("Bolt%u", profession), [=] { return Bolt(EffectGetTint(profession), 24); });
}
