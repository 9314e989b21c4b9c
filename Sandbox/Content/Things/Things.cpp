#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Shape/Portrait.h"
#include "Sandbox/Content/Things/Makers.h"

namespace {

ByteArray MakeModel(const HeldThing& thing) {
    const CSculpture sculpture = thing.sculpt();
    ModelDesc model = thing.describe(sculpture.GetMesh(), thing.fileId + 1);
    const Portrait icon =
        PortraitPaint(sculpture.GetMesh().Turned(thing.pose), sculpture.Bake({.keepsAlpha = true}), {64, 64});
    model.image = TextureFileMake(icon.picture.Finish(), GR_FORMAT_DXT5);
    model.imageMask = TextureFileMake(icon.mask.Finish(), GR_FORMAT_DXT5);
    model.costLimits = {0.25f, 0.6f};
    return ModelWrite(model);
}

// Twice round the origin, sinking and rising, while the lens closes in and opens again.
ByteArray MakeFlight() {
    constexpr float SECONDS = 24;
    const auto shot = [](float phase) {
        const float radians = 4 * MATH_PI * phase, nearness = 0.5f - 0.5f * std::cos(2 * MATH_PI * phase);
        const float distance = PaintMix(520, 170, nearness);
        return ModelShot{
            At(distance * std::sin(radians), distance * std::cos(radians), PaintMix(260, 50, nearness)),
            At(0, 0, 40), PaintMix(1, 0.7f, nearness)};
    };
    // Time stands still for a model that has nothing to draw, so this one has a card that is never shown.
    constexpr uint32_t CARD = 1;
    return ModelWrite({.sequences = {{.seconds = SECONDS, .hidden = {{CARD}}}},
                       .meshes = {{ShapeCard(1, 1), LookPainted(THINGS_GLOW), 0, CARD}},
                       .cameras = {{0, ModelKeysOf(SECONDS, 192, shot)}}});
}

}  // namespace

void ThingsListFiles(CCatalog& catalog) {
    SpritesListFiles(catalog);
    TreeListFiles(catalog);
    for (const HeldThing* thing : {&SWORD, &SHIELD, &STAFF, &TORCH}) {
        catalog.Add(thing->fileId, StrPrintf("Things/%s", thing->name), [=] { return MakeModel(*thing); });
        catalog.Add(thing->fileId + 1, StrPrintf("Things/%sTexture", thing->name), [=] {
            return TextureFileMake(thing->sculpt().Bake({.keepsAlpha = true}).Finish(), GR_FORMAT_DXT5);
        });
    }
    catalog.Add(THINGS_BLESSING, "Things/Blessing", MakeBlessing);
    catalog.Add(THINGS_FLIGHT, "Things/Flight", MakeFlight);
    catalog.Add(THINGS_SOUND_FIRE, "Things/FireSound", MakeFireSound);
    catalog.Add(THINGS_SOUND_BLESSING, "Things/BlessingSound", MakeBlessingSound);
}
