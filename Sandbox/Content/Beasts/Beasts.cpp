#include "Sandbox/Content/Beasts/Beasts.h"

#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Vq/AgentView/Keys/AvModelKeys.h"

namespace {

constexpr uint8_t SKIN_SLOT = 0;

const struct {
    FileId file;
    const char* name;
    CSculpture (*sculpt)();
    ModelDesc (*describe)();
} BEASTS[] = {{BEASTS_WOLF, "Wolf", WolfSculpt, WolfDescribe},
              {MonsterGetModelFile(MONSTER_PACK_LEADER), "PackLeader", PackLeaderSculpt, WolfDescribe},
              {MonsterGetModelFile(MONSTER_BOAR), "Boar", BoarSculpt, BoarDescribe},
              {MonsterGetModelFile(MONSTER_KILN_CRAB), "KilnCrab", CrabSculpt, CrabDescribe},
              {MonsterGetModelFile(MONSTER_CLAY_GIANT), "ClayGiant", GiantSculpt, GiantDescribe},
              {MonsterGetModelFile(MONSTER_WISP), "Wisp", WispSculpt, WispDescribe},
              {BEASTS_BIRD, "Bird", BirdSculpt, BirdDescribe}};

}  // namespace

Mesh BeastsMirror(const Mesh& right, uint32_t firstBone, uint32_t boneCount) {
    return right.Mirrored().Changed([&](MeshVertex& vertex) {
        for (uint8_t& bone : std::span(vertex.bones.ids).first(vertex.bones.count))
            if (bone >= firstBone) bone = static_cast<uint8_t>(bone + boneCount);
    });
}

LoftStyle BeastsRound(uint32_t sides, uint32_t steps) {
    return {.section = OutlineCircle(sides), .steps = steps, .isCapped = false, .creaseRadians = MATH_PI};
}

TArray<ModelPointDesc> BeastsListPoints(const ModelSpot& chest, const ModelSpot& head, const ModelSpot& right,
                                        const ModelSpot& left) {
    return {{AV_POINT_ORIGIN, chest},
            {AV_POINT_HEAD, head},
            {AV_POINT_RIGHT_HAND, right},
            {AV_POINT_LEFT_HAND, left}};
}

void BeastsListFiles(CCatalog& catalog) {
    for (const auto& beast : BEASTS) {
        catalog.Add(beast.file, StrPrintf("Beasts/%s", beast.name), [&beast] {
            ModelDesc model = beast.describe();
            // Two-sided, since tufts and feathers are single sheets.
            model.meshes.Add({beast.sculpt().GetMesh(),
                              {{{.texture = beast.file + 1, .blitSlot = SKIN_SLOT}}, MDLEXP_MTL_TWO_SIDED}});
            model.costLimits = {0.15f, 0.6f};
            return ModelWrite(model);
        });
        catalog.Add(beast.file + 1, StrPrintf("Beasts/%sSkin", beast.name), [&beast] {
            return TextureFileMake(beast.sculpt().Bake({.occlusion = 0.55f, .edges = 0.3f}).Finish(),
                                   GR_FORMAT_DXT1);
        });
    }
}
