#include "Engine/Model/Expand/IMdlDecomp.h"

namespace {

using Header = ModelGeometryHeader;
constexpr uint32_t STREAK_SYSTEMS_MAX = 32;

void CopyLights(CModelCursor& in, Header& header, ByteWriter& out) {
    out.WriteBytes(in.ReadBytes(in.MoveCount(header.lightCount, 0, MODEL_MAX_LIGHTS) * sizeof(ModelLight)));
}

void CopyLightAnimations(CModelCursor& in, Header& header, ByteWriter& out) {
    out.WriteBytes(in.SkipEach(in.MoveCount(header.lightAnimationCount), [&](CModelCursor&) {
        const auto head = in.Read<ModelLightAnimationHead>();
        in.ReadBytes(head.colorCount * (sizeof(float) + sizeof(ModelLightColor)));
        for (const uint32_t count : {head.intensityCount, head.nearCount, head.farCount})
            in.ReadBytes(count * (2 * sizeof(float)));
    }));
}

void CopyMaterials(CModelCursor& in, Header& header, ByteWriter& out) {
    in.Require(ModelAreMaterialCountsValid(header) && header.binaryMaterialCount != UINT8_MAX);
    in.Require(header.constantCount <= UINT8_MAX && header.texTransformCount <= UINT8_MAX);
    // Flags, name, and perhaps a slot; a layer also has a coordinate set, an animation and an op.
    const size_t textureSize = sizeof(uint16_t) + sizeof(uint8_t) + (header.hasBlitIds ? sizeof(uint8_t) : 0);
    const size_t layerSize = textureSize + sizeof(int8_t) + sizeof(uint32_t) + sizeof(uint8_t);
    constexpr size_t FLAGS_AND_ID = 2 * sizeof(uint32_t);

    const size_t start = in.Position();
    if (header.layeredMaterialCount)
        in.ReadBytes(header.layeredMaterialCount * sizeof(ModelLayeredMaterialRecord) +
                     header.layerCount * layerSize);
    if (header.binaryMaterialCount) {
        in.ReadBytes(header.binaryMaterialCount * sizeof(ModelBinaryMaterialRecord) +
                     header.binaryTextureCount * textureSize);
        in.ReadBytes(header.constantCount * FLAGS_AND_ID);
        in.Repeat(header.constantCount, [&](CModelCursor&) { in.ReadString<char>(); });
        in.ReadBytes(header.texTransformCount * FLAGS_AND_ID);
    }
    out.WriteBytes(in.Since(start));
}

void ExpandCloths(CModelCursor& in, Header&, ByteWriter& out) {
    const uint32_t byteCount = in.Read<uint32_t>(), count = in.Read<uint32_t>();
    CModelCursor body(in.ReadBytes(byteCount));
    ByteWriter cloths;
    body.Repeat(count, [&](CModelCursor&) { IMdlDecompCloth(body, cloths); });
    in.Require(count && body.IsSound());
    out.Write(static_cast<uint32_t>(cloths.Position()));
    out.Write(count);
    out.WriteBytes(cloths.Bytes());
}

void CopyLightning(CModelCursor& in, Header& header, ByteWriter& out) {
    uint32_t sourceCount, targetCount;
    uint64_t size = in.MoveCount(header.lightningSystemCount, 1) * sizeof(ModelLightningSystem);
    size += in.MoveCount(sourceCount, 1) * sizeof(ModelLightningSource);
    size += in.MoveCount(targetCount, 1) * sizeof(ModelLightningTarget);
    out.WriteBytes(in.ReadBytes(size));
}

void ExpandGeosets(CModelCursor& in, Header& header, ByteWriter& out) {
    in.Repeat(in.MoveCount(header.geosetCount, 0, MODEL_MAX_GEOSETS),
              [&](CModelCursor&) { IMdlDecompGeoset(in, header, out); });
}

void SkipMesh(CModelCursor& in) {
    const auto head = in.Read<ModelMeshHead>();
    in.Require(head.indexCount && head.vertexCount);
    in.ReadBytes(head.indexCount * sizeof(uint16_t) + head.vertexCount * sizeof(Coord3f));
}

void CopyCollisionMeshes(CModelCursor& in, Header& header, ByteWriter& out) {
    out.WriteBytes(in.SkipEach(in.MoveCount(header.collisionMeshCount), SkipMesh));
}

void CopyTaggedMeshes(CModelCursor& in, Header& header, ByteWriter& out) {
    out.WriteBytes(in.SkipEach(in.MoveCount(header.taggedMeshCount), [&](CModelCursor&) {
        in.Read<uint32_t>();
        SkipMesh(in);
    }));
}

void CopyStreaks(CModelCursor& in, Header& header, ByteWriter& out) {
    uint64_t size = in.MoveCount(header.streakSystemCount, 1, STREAK_SYSTEMS_MAX) * sizeof(ModelStreakSystem);
    size += in.MoveCount(header.streakEmitterCount, 1) * sizeof(ModelStreakEmitter);
    out.WriteBytes(in.ReadBytes(size));
}

void CopyVisibilityLists(CModelCursor& in, Header& header, ByteWriter& out) {
    out.WriteBytes(in.SkipEach(in.MoveCount(header.visibilityListCount), [&](CModelCursor&) {
        in.ReadBytes(in.Read<uint32_t>() * sizeof(ModelVisibleObject));
    }));
}

void CopyParticles(CModelCursor& in, Header& header, ByteWriter& out) {
    header.particles = in.Read<ModelParticleCounts>();
    in.Require(header.particles.cloudCount && header.particles.emitterCount);
    out.WriteBytes(in.ReadBytes(header.particles.byteCount));
}

constexpr uint32_t ALWAYS = 0;
constexpr struct {
    uint32_t flag;
    void (*expand)(CModelCursor& in, Header& header, ByteWriter& out);
} SECTIONS[] = {
    {MODEL_SECTION_LIGHTS, CopyLights},
    {MODEL_SECTION_LIGHT_ANIMATIONS, CopyLightAnimations},
    {ALWAYS, CopyMaterials},
    {MODEL_SECTION_CLOTH, ExpandCloths},
    {MODEL_SECTION_LIGHTNING, CopyLightning},
    {MODEL_SECTION_GEOSETS, ExpandGeosets},
    {MODEL_SECTION_COLLISION_MESHES, CopyCollisionMeshes},
    {MODEL_SECTION_TAGGED_MESHES, CopyTaggedMeshes},
    {MODEL_SECTION_STREAKS, CopyStreaks},
    {MODEL_SECTION_VISIBILITY_LISTS, CopyVisibilityLists},
    {MODEL_SECTION_PARTICLES, CopyParticles},
};

}  // namespace

MdlGeometry IMdlDecompGeometry(CModelCursor& in) {
    Header header{};
    static_cast<ModelCompactGeometryHeader&>(header) = in.Read<ModelCompactGeometryHeader>();
    ByteWriter out;
    out.Write(header);
    for (const auto& [flag, expand] : SECTIONS)
        if (flag == ALWAYS || header.sections & flag) expand(in, header, out);
    in.Require(in.IsAtEnd());
    out.Patch(0, header);
    return {out.Take(), header.classFlags};
}
