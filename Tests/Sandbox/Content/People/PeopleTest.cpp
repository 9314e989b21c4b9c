#include "Sandbox/Content/People/People.h"

#include <gtest/gtest.h>

#include <set>

#include "Engine/Gr/Shader/ShaderCode.h"
#include "Sandbox/Content/People/Body/Body.h"

namespace {

// The edges of a part's triangles that join two vertices of a seam and have no triangle on their other side.
using Rim = std::set<std::pair<uint32_t, uint32_t>>;
Rim FindRim(const ModelDesc& part) {
    Rim rim;
    for (const ModelMeshDesc& desc : part.meshes)
        for (size_t corner = 0; corner < desc.mesh.indices.Count(); ++corner) {
            const auto seamAt = [&](size_t step) {
                return desc.mesh.vertices[desc.mesh.indices[corner - corner % 3 + (corner + step) % 3]].seam;
            };
            if (seamAt(0) && seamAt(1) && !rim.erase({seamAt(1), seamAt(0)}))
                rim.insert({seamAt(0), seamAt(1)});
        }
    return rim;
}

// A seam stays shut in every pose if both its sides have the same edges, and their vertices the same places
// and bones.
TEST(People, NoSeamOpensInAnyMixOfParts) {
    for (const ECharSex sex : {CHAR_SEX_MALE, CHAR_SEX_FEMALE}) {
        std::map<ECompositeComponent, Rim> rims;
        std::map<uint32_t, MeshVertex> stitches;
        std::set<MeshBones> groups[COMPOSITE_BLITS];
        for (const PeoplePartId& id : PeopleListParts()) {
            if (id.sex != sex && !id.IsShared()) continue;
            SCOPED_TRACE(testing::Message()
                         << "sex " << sex << ", component " << id.component << ", kind " << id.kind);
            const ModelDesc part = PeopleDescribePart(id);
            const Rim rim = FindRim(part);
            EXPECT_EQ(rim, rims.emplace(id.component, rim).first->second);
            for (const ModelMeshDesc& desc : part.meshes)
                for (const MeshVertex& vertex : desc.mesh.vertices) {
                    groups[desc.look.layers[0].blitSlot].insert(vertex.bones);
                    if (!vertex.seam) continue;
                    const MeshVertex& first = stitches.emplace(vertex.seam, vertex).first->second;
                    EXPECT_TRUE(vertex.position == first.position && vertex.bones == first.bones);
                }
        }

        Rim all;
        for (const auto& [component, rim] : rims) all.insert(rim.begin(), rim.end());
        EXPECT_EQ(all.size(), 2 * 2 * (2 * TRUNK_SIDES + ARM_SIDES + LEG_SIDES))
            << "two sides, on both halves";
        for (const auto& [from, to] : all) EXPECT_TRUE(all.contains({to, from}));
        for (const auto& ofSlot : groups)
            EXPECT_LE(ofSlot.size(), SHADER_BONES_MAX) << "the CPU would skin some mix";
    }
}

}  // namespace
