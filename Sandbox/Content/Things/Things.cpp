#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Shape/Portrait.h"
#include "Sandbox/Content/Things/Makers.h"

namespace {

// Lays the mesh on the ground, centred at the origin.
ModelSequenceDesc Lay(const Mesh& mesh, const Turn& lying) {
    const auto [low, high] = mesh.Turned(lying).GetBox();
    const Coord3f offset = {-(low.x + high.x) / 2, -(low.y + high.y) / 2, -high.z};
    return {THINGS_SEQUENCE_LYING, 1, {{0, {{0, lying}}, {{0, offset}}}}};
}

ByteArray MakeModel(const HeldThing& thing) {
    const CSculpture sculpture = thing.sculpt();
    const Mesh mesh = sculpture.GetMesh();
    ModelDesc model = thing.describe(mesh, thing.fileId + 1);
    if (model.sequences.IsEmpty()) model.sequences.Add({});
    // A held item falls back on its lowest sequence id, which must not be the one for lying on the ground.
    model.sequences[0].id = THINGS_SEQUENCE_CARRIED;
    model.sequences.Add(Lay(mesh, thing.lying));
    model.sequences.Top().hidden = model.sequences[0].hidden;

    const Mesh shown = mesh.Where([&](const Coord3f& at) { return -at.z > thing.shownAbove; });
    const Portrait icon = PortraitPaintItem(shown.Turned(thing.pose), sculpture.Bake({.keepsAlpha = true}));
    model.image = TextureFileMake(icon.picture.Finish(), GR_FORMAT_DXT5);
    model.imageMask = TextureFileMake(icon.mask.Finish(), GR_FORMAT_DXT5);
    model.costLimits = {0.55f, 1.2f};
    return ModelWrite(model);
}

// Circles the origin twice, moving down and up, while the field of view narrows and widens again.
ByteArray MakeFlight() {
    constexpr float SECONDS = 24;
    const auto shot = [](float phase) {
        const float radians = 4 * MATH_PI * phase, nearness = 0.5f - 0.5f * std::cos(2 * MATH_PI * phase);
        const float distance = PaintMix(520, 170, nearness);
        return ModelShot{
            At(distance * std::sin(radians), distance * std::cos(radians), PaintMix(260, 50, nearness)),
            At(0, 0, 40), PaintMix(1, 0.7f, nearness)};
    };
    // Without anything to draw, a model's time wouldn't advance. So this one has a card that is never
    // visible.
    constexpr uint32_t CARD = 1;
    return ModelWrite({.sequences = {{.seconds = SECONDS, .hidden = {{CARD}}}},
                       .meshes = {{ShapeCard(1, 1), LookPainted(THINGS_GLOW), 0, CARD}},
                       .cameras = {{0, ModelKeysOf(SECONDS, 192, shot)}}});
}

}  // namespace

ModelDesc DescribePlain(const Mesh& mesh, FileId texture) {
    return {.meshes = {{mesh, LookLustre(texture)}}};
}

Mesh ThingBand(float radius, float from, float to) {
    const float bevel = std::min(0.25f * (to - from), 0.3f);
    return ShapeLathe(
        {{0.6f * radius, from}, {radius, from + bevel}, {radius, to - bevel}, {0.6f * radius, to}}, 10);
}

Mesh ThingBent(const TArray<LoftRing>& rings, uint32_t sides) {
    return ShapeLoft(rings, {.section = OutlineCircle(sides), .steps = 3, .creaseRadians = 1.3f});
}

Mesh ThingPost(float radius, float from, float to) {
    // Consists of short pieces, so that an image can leave out the lower ones.
    return ShapeLoft({{At(0, 0, from), radius}, {At(0, 0, to), radius}},
                     {.steps = 1 + uint32_t((to - from) / 6)});
}

Finish ThingMatte(Finish finish) {
    return [=](const SurfacePoint& point) {
        PaintTexel texel = finish(point);
        texel.alpha = 0;
        return texel;
    };
}

void ThingsListFiles(CCatalog& catalog) {
    SpritesListFiles(catalog);
    TreeListFiles(catalog);
    for (const TArray<HeldThing>& things :
         {TArray<HeldThing>{SWORD, SHIELD, STAFF, TORCH}, ListArms(), ListGoods(), ListMaterials()})
        for (const HeldThing& thing : things) {
            catalog.Add(thing.fileId, "Things/" + thing.name, [=] { return MakeModel(thing); });
            catalog.Add(thing.fileId + 1, "Things/" + thing.name + "Texture", [=] {
                return TextureFileMake(thing.sculpt().Bake({.keepsAlpha = true}).Finish(), GR_FORMAT_DXT5);
            });
        }
    catalog.Add(THINGS_BLESSING, "Things/Blessing", MakeBlessing);
    catalog.Add(THINGS_FLIGHT, "Things/Flight", MakeFlight);
    catalog.Add(THINGS_SOUND_FIRE, "Things/FireSound", MakeFireSound);
    catalog.Add(THINGS_SOUND_BLESSING, "Things/BlessingSound", MakeBlessingSound);
}
