// Models that are attached to a character for a while: enchanted weapons, props for emotes, and marks of a
// status.
#include "Sandbox/Content/Spells/Tints.h"
#include "Sandbox/Content/Things/Makers.h"
#include "Vq/AgentView/Keys/AvFiles.h"
#include "Vq/AgentView/Keys/AvModelKeys.h"

namespace {

constexpr struct {
    FileId file;
    EItemModel model;
    EffectTint tint;
} WEAPONS[] = {
    {AV_FILE_CONJURED_JAVELIN, ITEM_MODEL_JAVELIN, TINT_SKY},
    {AV_FILE_CONJURED_BLADE, ITEM_MODEL_SWORD, TINT_SKY},
    {AV_FILE_CONJURED_SHIELD, ITEM_MODEL_SHIELD, TINT_SKY},
    {AV_FILE_BORROWED_BLADE, ITEM_MODEL_SWORD, TINT_GLOOM},
    {AV_FILE_BORROWED_KNIFE, ITEM_MODEL_KNIFE, TINT_GLOOM},
    {AV_FILE_OFFHAND_CHARM, ITEM_MODEL_LANTERN, TINT_GOLD},
    {AV_FILE_SECOND_HAMMER, ITEM_MODEL_HAMMER, TINT_GOLD},
    {AV_FILE_KINDLED_HAMMER, ITEM_MODEL_HAMMER, TINT_FIRE},
    {AV_FILE_KINDLED_BOW, ITEM_MODEL_BOW, TINT_FIRE},
    {AV_FILE_KINDLED_GLAIVE, ITEM_MODEL_GLAIVE, TINT_FIRE},
    {AV_FILE_KINDLED_ROD, ITEM_MODEL_ROD, TINT_FIRE},
    {AV_FILE_KINDLED_STAFF, ITEM_MODEL_STAFF, TINT_FIRE},
    {AV_FILE_KINDLED_SWORD, ITEM_MODEL_SWORD, TINT_FIRE},
    {AV_FILE_KINDLED_KNIFE, ITEM_MODEL_KNIFE, TINT_FIRE},
    {AV_FILE_KINDLED_FLAIL, ITEM_MODEL_FLAIL, TINT_FIRE},
    {AV_FILE_KINDLED_JAVELIN, ITEM_MODEL_JAVELIN, TINT_FIRE},
};

CEffect Lasting(const EffectTint& tint) { return CEffect(4, tint, CEffect::LASTING); }

// The plain weapon with a glow, and with particles around its head.
ModelDesc Enchant(EItemModel model, const EffectTint& tint) {
    TArray<HeldThing> arms = ListArms();
    arms.Append({{SWORD, SHIELD, STAFF}});
    const HeldThing& thing = *std::ranges::find(arms, ConstItemGetModelFile(model), &HeldThing::fileId);
    const Mesh mesh = thing.sculpt().GetMesh().OnBones({0});
    ModelDesc weapon = Lasting(tint).Drift({0, 0, 0.7f * mesh.GetBox().low.z}, 6, 0, 18, {}, 5).Finish();
    const PaintColor glow = tint.deep * 0.6f;
    weapon.meshes.Add({mesh, LookLustre(thing.fileId + 1, {{0, {glow.x, glow.y, glow.z, 0}}})});
    return weapon;
}

}  // namespace

void EffectListAdornments(CCatalog& catalog) {
    // Some professions share a prop, and others have none.
    const auto add = [&](FileId file, const char* name, std::function<ModelDesc()> describe) {
        if (file && !catalog.Find(file))
            EffectAdd(catalog, file, StrPrintf("%s%X", name, file), std::move(describe));
    };
    for (const auto& weapon : WEAPONS)
        add(weapon.file, "Weapon", [&weapon] { return Enchant(weapon.model, weapon.tint); });
    for (uint32_t profession = 0; const auto& [prop, danceProp, dancers] : AV_FILES_EMOTE) {
        const EffectTint tint = EffectGetTint(profession++);
        add(prop, "Prop", [=] { return Lasting(tint).Flash({}, 18).Drift({}, 3, 0, 25, {}, 4).Finish(); });
        add(danceProp, "DanceProp", [=] {
            return Lasting(tint).Whirl(30, 45, 45, 4).Disc(THINGS_RUNES, {40, 3}, {40, 3}).Lasts().Finish();
        });
        for (const FileId dancer : dancers)
            add(dancer, "Dancer",
                [=] { return Lasting(tint).Whirl(42, 20, 20, 3).Whirl(34, 60, 60, -4).Finish(); });
    }
    add(AV_FILE_REGION_MARK, "RegionMark",
        [] { return Lasting(TINT_WATER).Drift(At(0, 6, -2), 1.5f, 6, 2, {}, 2).Finish(); });
    add(AV_FILE_STATUS_MARK, "StatusMark", [] {
        return Lasting(TINT_BLOOD).Disc(EFFECT_SPRITE_RING, {11, 82}, {11, 82}).Lasts().Finish();
    });
}
