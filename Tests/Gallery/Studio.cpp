// People, beasts and things in a studio's light, for the cut-outs that the store's pictures are put together
// from. Each stands before black and before white, which tells its alpha. The variable SITTER names the one
// to show; Tools/TakePhotos.sh takes them all.
#include "Engine/Gr/Scene/GrRender.h"
#include "Sandbox/Content/Beasts/Beasts.h"
#include "Sandbox/Content/Gait/Gait.h"
#include "Sandbox/Content/Model/ModelFiles.h"
#include "Tests/Gallery/Actor.h"
#include "Tests/Gallery/Stage.h"
#include "Tests/Gallery/Turntable.h"

namespace {

enum : uint16_t {
    FLAX = 1,
    WOAD,
    MOSS,
    DAMSON,
    MADDER,
    WELD,
    WALNUT,
    MARIGOLD,
    SLATE,
    LAMPBLACK,
    VERDIGRIS,
    CHALK,
    CAMPION
};

struct Sitter {
    std::string_view name;
    std::function<HModel()> make;
    float yaw;
    // The camera sees from the ground up to this height; 0 for all of a model.
    float height = 0;
};

Sitter Person(std::string_view name, const Actor& actor, const char* sequence, float phase,
              float yaw = 0.35f) {
    return {name, [=] { return ActorMake(actor, sequence, phase); }, yaw, 88};
}

Sitter Thing(std::string_view name, FileId file, float yaw) {
    return {name, [=] { return ModelCreate(file, {}, TURNTABLE_CREATE_FLAGS); }, yaw};
}

TArray<Sitter> GetSitters() {
    const auto grand = [](ECharSex sex, ECharProfession profession, uint16_t dye, uint32_t face,
                          uint32_t skin) {
        return DresserLook{sex, profession, OUTFIT_GRAND, dye, face, face + 1, face * 3 % 7, skin};
    };
    const auto plain = [](ECharSex sex, ECharProfession profession, uint16_t dye, uint32_t hair,
                          uint32_t color, uint32_t skin) {
        return DresserLook{sex, profession, OUTFIT_STARTER, dye, hair % 5, hair, color, skin, false};
    };
    // clang-format off
    return {
        Person("Lampblack", {grand(MAN, CHAR_PROFESSION_LAMPLIGHTER, LAMPBLACK, 2, 3), ITEM_MODEL_ROD, GAIT_ROD}, "stdidl", 0),
        Person("Limelight", {grand(WOMAN, CHAR_PROFESSION_LAMPLIGHTER, MARIGOLD, 3, 4)}, "wave", 0.45f),
        Person("Groom", {grand(MAN, CHAR_PROFESSION_DROVER, WOAD, 1, 2)}, "wave", 0.3f),
        Person("Bride", {grand(WOMAN, CHAR_PROFESSION_WEAVER, CHALK, 1, 2)}, "primp", 0.4f),
        Person("Greenwood", {grand(MAN, CHAR_PROFESSION_FOWLER, MOSS, 2, 3), ITEM_MODEL_BOW, GAIT_BOW}, "stdidl", 0, 0.6f),
        Person("Russet", {grand(WOMAN, CHAR_PROFESSION_FOWLER, MADDER, 2, 1), ITEM_MODEL_BOW, GAIT_BOW}, "stdidl", 0),
        Person("Hoarfrost", {grand(WOMAN, CHAR_PROFESSION_GLAZIER, WOAD, 4, 0), ITEM_MODEL_ROD, GAIT_ROD}, "spwrm", 0.5f),
        Person("Hearth", {grand(MAN, CHAR_PROFESSION_KILNWRIGHT, MADDER, 1, 2), ITEM_MODEL_STAFF, GAIT_STAFF}, "stdidl", 0),
        Person("Crier", {grand(MAN, CHAR_PROFESSION_BELLRINGER, DAMSON, 0, 3)}, "wave", 0.45f),
        Person("Carillon", {grand(WOMAN, CHAR_PROFESSION_BELLRINGER, VERDIGRIS, 2, 8)}, "dance", 0.2f),
        Person("Marshal", {grand(WOMAN, CHAR_PROFESSION_DROVER, MADDER, 1, 3), ITEM_MODEL_GLAIVE, GAIT_POLE}, "stdidl", 0),
        Person("Admiral", {grand(MAN, CHAR_PROFESSION_TIDEWARDEN, VERDIGRIS, 4, 9)}, "ponder", 0.5f),
        Person("Figurehead", {grand(WOMAN, CHAR_PROFESSION_TIDEWARDEN, WOAD, 2, 4), ITEM_MODEL_STAFF, GAIT_STAFF}, "stdidl", 0),
        Person("Champion", {{MAN, CHAR_PROFESSION_MASON, OUTFIT_GRAND, WOAD, 2, 3, 0, 3, false}, ITEM_MODEL_SWORD, GAIT_SWORD}, "stdalt", 0),
        Person("Challenger", {grand(WOMAN, CHAR_PROFESSION_MASON, MADDER, 3, 6), ITEM_MODEL_SWORD, GAIT_SWORD}, "stdidl", 0),
        Person("Domino", {grand(WOMAN, CHAR_PROFESSION_CUTLER, MADDER, 4, 0), ITEM_MODEL_KNIFE, GAIT_KNIVES}, "stdalt", 0),
        Person("Conjuror", {grand(MAN, CHAR_PROFESSION_WEAVER, DAMSON, 5, 2)}, "spwrm", 0.5f),
        Person("Peacock", {grand(MAN, CHAR_PROFESSION_GLAZIER, VERDIGRIS, 4, 3)}, "stdidl", 0),
        Person("Ember", {grand(WOMAN, CHAR_PROFESSION_KILNWRIGHT, MARIGOLD, 0, 7)}, "spwrm", 0.5f),
        Person("Magpie", {grand(MAN, CHAR_PROFESSION_CUTLER, SLATE, 1, 2), ITEM_MODEL_KNIFE, GAIT_KNIVES}, "stdidl", 0),
        Person("Lass", {plain(WOMAN, CHAR_PROFESSION_WEAVER, VERDIGRIS, 3, 5, 2)}, "stdidl", 0),
        Person("LassShorn", {plain(WOMAN, CHAR_PROFESSION_WEAVER, VERDIGRIS, 8, 0, 2)}, "stdidl", 0),
        Person("Lad", {plain(MAN, CHAR_PROFESSION_FOWLER, MOSS, 2, 1, 12)}, "stdidl", 0),
        Thing("Wolf", BEASTS_WOLF, 0.75f),
        Thing("Boar", MonsterGetModelFile(MONSTER_BOAR), 0.75f),
        Thing("Giant", MonsterGetModelFile(MONSTER_CLAY_GIANT), 0.35f),
        Thing("Chest", GadgetGetModelFile(GADGET_CHEST), 0.5f),
        Thing("Sword", ConstItemGetModelFile(ITEM_MODEL_SWORD), 1.4f),
        Thing("Shield", ConstItemGetModelFile(ITEM_MODEL_SHIELD), 0.15f),
        Thing("Hammer", ConstItemGetModelFile(ITEM_MODEL_HAMMER), 1.3f),
        Thing("Lantern", ConstItemGetModelFile(ITEM_MODEL_LANTERN), 0.3f),
        Thing("Satchel", ConstItemGetModelFile(ITEM_MODEL_SATCHEL), 0.4f),
        Thing("Jug", ConstItemGetModelFile(ITEM_MODEL_JUG), 0.3f),
        Thing("Coins", ConstItemGetModelFile(ITEM_MODEL_COINS), 0.3f),
        Thing("Dye", ConstItemGetModelFile(ITEM_MODEL_DYE), 0.3f),
    };
    // clang-format on
}

Coord3f Toward(float yaw, float pitch) {
    return {std::sin(yaw) * std::cos(pitch), std::cos(yaw) * std::cos(pitch), -std::sin(pitch)};
}

void Aim(const Sitter& sitter, const HModel& model) {
    constexpr float FIELD_OF_VIEW = 0.3f, ROOM = 1.25f;
    const auto [radius, upper, lower] = ModelGetBoundingCylinder(model, 0);
    const float reach = sitter.height ? sitter.height * 0.55f : ROOM * std::max((upper - lower) / 2, radius);
    const Coord3f target = UP * (sitter.height ? sitter.height / 2 : (upper + lower) / 2);
    const float distance = reach / std::tan(FIELD_OF_VIEW / 2);
    const Coord3f toEye = Toward(sitter.yaw, sitter.height ? 0.05f : 0.25f);
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformPerspective(GR_TRANSFORM_PROJECTION, FIELD_OF_VIEW, 4 * distance, 1, GR_PERSPECTIVE_VERTICAL);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, target + toEye * distance, target, UP);
    ModelViewSet({}, -toEye);  // near enough for all its detail
}

}  // namespace

GALLERY_SCENE_OF_SIZE(StudioPhoto, 480, 240) {
    const TArray<Sitter> sitters = GetSitters();
    const char* const name = std::getenv("SITTER");
    const auto found = name ? std::ranges::find(sitters, name, &Sitter::name) : sitters.begin();
    ASSERT(found != sitters.end());
    const Sitter sitter = *found;

    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    const HModel model = sitter.make();
    ModelSetScale(model, 1);
    GrTextureFinishLoads();
    // A warm key light, and a cool one from behind that draws the far edge.
    const std::array lights = {MakeSun(-Toward(sitter.yaw - 0.6f, 0.55f), 0xFFFFEED0, 0.95f),
                               MakeSun(-Toward(sitter.yaw + 2.1f, 0.3f), 0xFF9CC8FF, 0.9f)};
    GrLightSetAmbientColor(lights[0], 0xFF78809C, 1);
    return {3, [sitter, model, lights] {
                ModelUpdate(0);
                DrawPanels({2, 1}, [&](int32_t panel) {
                    GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, panel ? 0xFFFFFFFF : 0xFF000000);
                    Aim(sitter, model);
                    TArray<HGrModel> drawn;
                    ModelAnimate(model, 0, &drawn, MODEL_ANIMATE_KEEP_DETAIL);
                    GrModelListSetCamera(drawn);
                    GrDeviceRenderModels(drawn);
                });
            }};
}
