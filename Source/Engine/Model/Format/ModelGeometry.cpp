#include "Engine/Model/Format/ModelGeometry.h"

#include "Engine/Model/Format/ModelFvf.h"
#include "Engine/Model/Format/ModelSections.h"

namespace {

using GeometryHeader = ModelGeometryHeader;

void UseBone(CModelCursor& in, ModelGeometryData& geometry, uint32_t bone) {
    if (in.Require(bone < MODEL_MAX_BONES))
        geometry.transformCount = std::max(geometry.transformCount, bone + 1);
}

void UseBoneOrFrame(CModelCursor& in, ModelGeometryData& geometry, uint32_t bone) {
    if (bone == MODEL_NO_BONE) geometry.flags |= MODEL_GEOMETRY_FLAG_MODEL_FRAME;
    UseBone(in, geometry, bone == MODEL_NO_BONE ? 0 : bone);
}

ModelGroups ReadGroups(CModelCursor& in, ModelGeometryData& geometry, uint32_t count, uint32_t boneCount) {
    ModelGroups groups = {in.ReadArray<uint32_t>(count), in.ReadArray<uint32_t>(boneCount)};
    for (const uint32_t size : groups.boneCounts) in.Require(size && size <= MAX_TRANSFORM_IDS);
    in.Require(count && ModelSum(groups.boneCounts) == boneCount);
    for (const uint32_t bone : groups.bones) UseBone(in, geometry, bone);
    return groups;
}

TArray<uint16_t> ReadTriangles(CModelCursor& in, uint32_t indexCount, uint32_t vertexCount) {
    TArray<uint16_t> indices = in.ReadArray<uint16_t>(indexCount);
    in.Require(ModelAreTriangles(indices, vertexCount));
    return indices;
}

void ReadLights(CModelCursor& in, const GeometryHeader& header, ModelGeometryData& geometry) {
    geometry.lights = in.ReadArray<ModelLight>(header.lightCount);
    for (ModelLight& light : geometry.lights) {
        if (light.kind != MODEL_LIGHT_DIRECTIONAL) light.kind = MODEL_LIGHT_OMNI;
        in.RequireFinite(light.intensity, light.nearDistance, light.farDistance, light.vector);
    }
    geometry.lightAnimations = in.ReadEach(header.lightAnimationCount, [&](CModelCursor&) {
        const auto head = in.Read<ModelLightAnimationHead>();
        in.Require(head.lightId && head.lightId <= header.lightCount);
        const auto floats = [&](uint32_t count) { return in.ReadKeyValues<float>(in.ReadKeySeconds(count)); };
        return ModelLightAnimation{
            head.lightId - 1, in.ReadKeyValues<ModelLightColor>(in.ReadKeySeconds(head.colorCount)),
            floats(head.intensityCount), floats(head.nearCount), floats(head.farCount)};
    });
}

TArray<GrClothConstraint> ReadSprings(CModelCursor& in, uint32_t count, uint32_t vertexCount) {
    const auto ends = in.ReadArray<uint16_t>(2 * count);
    const auto lengths = in.ReadArray<float>(count);
    in.RequireFinite(lengths);
    TArray<GrClothConstraint> springs;
    if (!in.Require(ModelAreBelow(ends, vertexCount))) return springs;
    for (size_t i = 0; i < count; ++i) springs.Add({{ends[2 * i], ends[2 * i + 1]}, lengths[i]});
    return springs;
}

void ReadReducedCloth(CModelCursor& in, const ModelClothHeader& header, ModelCloth& cloth) {
    const uint32_t vertexCount = header.reducedVertexCount;
    cloth.reducedSprings = ReadSprings(in, header.reducedSpringCount, vertexCount);
    cloth.reducedIndices = ReadTriangles(in, header.reducedIndexCount, vertexCount);
    if (cloth.flags & MODEL_CLOTH_NO_REDUCED_LEVEL) return;

    if (!in.Require(vertexCount >= cloth.lockedCount && vertexCount <= cloth.vertexCount)) return;
    cloth.reducedVertexCount = vertexCount;
    const auto weights = in.ReadArray<Coord3f>(cloth.vertexCount - vertexCount);
    const auto corners = ReadTriangles(in, 3 * (cloth.vertexCount - vertexCount), vertexCount);
    in.RequireFinite(weights);
    for (size_t i = 0; i < weights.Count() && in.IsSound(); ++i)
        cloth.transitions.Add({{weights[i].x, weights[i].y, weights[i].z},
                               {corners[3 * i], corners[3 * i + 1], corners[3 * i + 2]}});
}

ModelCloth ReadCloth(CModelCursor& in, ModelGeometryData& geometry) {
    constexpr float LIGHTEST = 1e-6f;  // the wind is divided by it
    const auto header = in.Read<ModelClothHeader>();
    ModelCloth cloth;
    cloth.material = header.material;
    cloth.flags = header.flags;
    cloth.weight = header.weight;
    cloth.rigidness = header.rigidness;
    cloth.vertexCount = header.vertexCount;
    cloth.lockedCount = header.lockedCount;
    in.RequireFinite(cloth.weight);
    in.Require(cloth.material < geometry.materials.Count() && cloth.weight >= LIGHTEST);
    in.Require(cloth.rigidness && cloth.rigidness <= MODEL_MAX_RIGIDNESS);
    in.Require(cloth.lockedCount <= cloth.vertexCount && header.indexCount);
    if (!in.Require(header.texCoordCount && header.texCoordCount <= MODEL_MAX_CLOTH_TEXCOORDS)) return cloth;
    cloth.fvf = GR_FVF_POSITION | GR_FVF_TEXCOORDS(header.texCoordCount);

    cloth.groups = ReadGroups(in, geometry, header.groupCount, header.groupBoneCount);
    const bool isSoftLocked = cloth.flags & MODEL_CLOTH_SOFT_LOCKED;
    cloth.vertexGroups = in.ReadArray<uint32_t>(isSoftLocked ? cloth.vertexCount : cloth.lockedCount);
    in.Require(ModelAreBelow(cloth.vertexGroups, header.groupCount));
    cloth.vertices = in.ReadArray<std::byte>(cloth.vertexCount * GrVertexSize(cloth.fvf));
    cloth.indices = ReadTriangles(in, header.indexCount, cloth.vertexCount);
    cloth.colliders = in.ReadArray<GrClothCollider>(header.colliderCount);
    for (const GrClothCollider& collider : cloth.colliders) {
        in.Require(collider.type <= GR_CLOTH_SPHERE);
        in.RequireFinite(collider.point, collider.axis, collider.radius);
        UseBone(in, geometry, collider.transformIndex);
    }
    in.Require(!header.softWeightCount || header.softWeightCount == cloth.vertexCount - cloth.lockedCount);
    cloth.softWeights = in.ReadArray<float>(header.softWeightCount);
    in.RequireFinite(cloth.vertices, cloth.softWeights);
    cloth.springs = ReadSprings(in, header.springCount, cloth.vertexCount);
    ReadReducedCloth(in, header, cloth);
    return cloth;
}

void ReadCloths(CModelCursor& in, const GeometryHeader& header, ModelGeometryData& geometry) {
    if (!(header.sections & MODEL_SECTION_CLOTH)) return;
    in.Read<uint32_t>();  // their size in bytes
    geometry.cloths =
        in.ReadEach(in.Read<uint32_t>(), [&](CModelCursor&) { return ReadCloth(in, geometry); });
}

void ReadLightning(CModelCursor& in, const GeometryHeader& header, ModelGeometryData& geometry) {
    if (!(header.sections & MODEL_SECTION_LIGHTNING)) return;
    UseBoneOrFrame(in, geometry, MODEL_NO_BONE);
    const auto& systems = geometry.lightningSystems =
        in.ReadArray<ModelLightningSystem>(header.lightningSystemCount);
    geometry.lightningSources =
        in.ReadArray<ModelLightningSource>(ModelSum(systems, &ModelLightningSystem::sourceCount));
    geometry.lightningTargets =
        in.ReadArray<ModelLightningTarget>(ModelSum(systems, &ModelLightningSystem::targetCount));
    in.Require(!geometry.lightningSources.IsEmpty() && !geometry.lightningTargets.IsEmpty());

    for (const ModelLightningSystem& system : systems) {
        in.Require(system.material < geometry.materials.Count());
        in.RequireFinite(system.lifetime, system.strikeRate, system.scrollRate, system.textureLength,
                         system.halfWidth, system.jitter);
    }
    const auto checkEnd = [&](auto& end) {
        if (end.shape > GR_LIGHTNING_BALL) end.shape = GR_LIGHTNING_DISC;
        in.RequireFinite(end.size);
    };
    std::ranges::for_each(geometry.lightningSources, checkEnd);
    std::ranges::for_each(geometry.lightningTargets, checkEnd);
    for (const ModelLightningSource& source : geometry.lightningSources) in.RequireFinite(source.period);
}

void CheckVertices(CModelCursor& in, const ModelGeoset& geoset) {
    const size_t size = GrVertexSize(geoset.fvf);
    const std::span<const std::byte> vertices = geoset.vertices;
    if (geoset.fvf & GR_FVF_DIFFUSE) {
        const size_t color = GrFvfGetOffset(geoset.fvf, GR_FVF_DIFFUSE), rest = color + sizeof(uint32_t);
        for (size_t at = 0; at < vertices.size(); at += size)
            in.RequireFinite(vertices.subspan(at, color), vertices.subspan(at + rest, size - rest));
    } else {
        in.RequireFinite(vertices);  // the bits of a group's number make a tiny float
    }
    in.Require(geoset.fvf & GR_FVF_GROUP || geoset.groups.boneCounts.Count() == 1);
    if (!(geoset.fvf & GR_FVF_GROUP)) return;
    uint32_t group = 0;
    for (size_t at = GrFvfGetOffset(geoset.fvf, GR_FVF_GROUP); at < vertices.size(); at += size) {
        const uint32_t previous = group;
        std::memcpy(&group, &vertices[at], sizeof(group));
        in.Require(group >= previous && group < geoset.groups.boneCounts.Count());
    }
}

ModelGeoset ReadGeoset(CModelCursor& in, ModelGeometryData& geometry) {
    const auto head = in.Read<ModelGeosetHead>();
    ModelGeoset geoset;
    geoset.material = head.material;
    geoset.isFineDetail = head.flags & MODEL_GEOSET_FINE_DETAIL;
    geoset.fvf = ModelFvfToGrFvf(head.format);
    geoset.vertexCount = head.vertexCount;
    in.Require(head.material < geometry.materials.Count() && head.indexCounts[0]);
    in.Require(head.vertexCount && head.vertexCount <= MODEL_MAX_VERTICES && geoset.fvf & GR_FVF_POSITION);
    in.Require((geoset.fvf & GR_FVF_TEXCOORDS_MASK) == GR_FVF_TEXCOORDS(GR_FVF_TEXCOORD_COUNT(geoset.fvf)));

    for (size_t level = 0; level < MODEL_DETAIL_LEVELS; ++level) {
        const bool repeats = level && head.indexCounts[level] == head.indexCounts[level - 1];
        geoset.indices[level] = repeats ? geoset.indices[level - 1]
                                        : ReadTriangles(in, head.indexCounts[level], head.vertexCount);
    }
    geoset.vertices = in.ReadArray<std::byte>(uint64_t{head.vertexCount} * GrVertexSize(geoset.fvf));
    geoset.groups = ReadGroups(in, geometry, head.groupCount, head.groupBoneCount);
    geoset.seams = in.ReadArray<ModelSeam>(head.seamCount);
    std::ranges::sort(geoset.seams, {}, &ModelSeam::vertex);
    in.Require(std::ranges::adjacent_find(geoset.seams, {}, &ModelSeam::vertex) == geoset.seams.end());
    in.Require(geoset.seams.IsEmpty() || geoset.seams.Top().vertex < head.vertexCount);
    CheckVertices(in, geoset);
    return geoset;
}

ModelCollisionMesh ReadCollisionMesh(CModelCursor& in) {
    const auto head = in.Read<ModelMeshHead>();
    ModelCollisionMesh mesh = {ReadTriangles(in, head.indexCount, head.vertexCount),
                               in.ReadArray<Coord3f>(head.vertexCount)};
    in.Require(head.indexCount && head.vertexCount <= MODEL_MAX_VERTICES);
    in.RequireFinite(mesh.positions);
    return mesh;
}

void ReadMeshes(CModelCursor& in, const GeometryHeader& header, ModelGeometryData& geometry) {
    in.Require(header.geosetCount <= MODEL_MAX_GEOSETS);
    geometry.geosets =
        in.ReadEach(header.geosetCount, [&](CModelCursor&) { return ReadGeoset(in, geometry); });
    geometry.collisionMeshes = in.ReadEach(header.collisionMeshCount, ReadCollisionMesh);
    in.Repeat(header.taggedMeshCount, [&](CModelCursor&) {
        in.Read<uint32_t>();
        ReadCollisionMesh(in);
    });
}

void ReadStreaks(CModelCursor& in, const GeometryHeader& header, ModelGeometryData& geometry) {
    if (!header.streakSystemCount) return;
    in.Require(header.streakEmitterCount);
    geometry.streakSystems = in.ReadArray<ModelStreakSystem>(header.streakSystemCount);
    geometry.streakEmitters = in.ReadArray<ModelStreakEmitter>(header.streakEmitterCount);
    for (const ModelStreakSystem& system : geometry.streakSystems) {
        in.Require(system.material < geometry.materials.Count());
        UseBoneOrFrame(in, geometry, system.bone);
    }
    for (const ModelStreakEmitter& emitter : geometry.streakEmitters) {
        in.Require(emitter.system < header.streakSystemCount);
        in.RequireFinite(emitter.velocities, emitter.lifetime, emitter.dropPeriod, emitter.textureScale);
    }
    std::ranges::stable_sort(geometry.streakEmitters, {},
                             [](const ModelStreakEmitter& e) { return e.points[0]; });
}

void ReadVisibilityLists(CModelCursor& in, const GeometryHeader& header, ModelGeometryData& geometry) {
    geometry.visibilityLists = in.ReadEach(header.visibilityListCount, [&](CModelCursor&) {
        return in.ReadArray<ModelVisibleObject>(in.Read<uint32_t>());
    });
}

// The lists' indices can only be judged when all else has been read. Attachment points are the skeleton's.
void CheckVisibilityLists(CModelCursor& in, const GeometryHeader&, ModelGeometryData& geometry) {
    const size_t counts[] = {geometry.geosets.Count(), geometry.lights.Count(),
                             geometry.clouds.Count(),  UINT32_MAX,
                             geometry.cloths.Count(),  geometry.SubmodelCount()};
    for (const auto& list : geometry.visibilityLists)
        for (const ModelVisibleObject& object : list)
            in.Require(object.kind < std::size(counts) && object.index < counts[object.kind]);
}

void CheckCloud(CModelCursor& in, ModelGeometryData& geometry, const ModelCloud& cloud) {
    UseBoneOrFrame(in, geometry, cloud.bone);
    const GrCloudFlipbook& book = cloud.flipbook;
    in.RequireFinite(cloud.scale, cloud.drag, cloud.force, cloud.acceleration, cloud.lifetime,
                     book.framesPerSecond);
    in.Require(book.columns ||
               !(book.rows || book.firstCell || book.frameCount || book.framesPerSecond != 0));
    if (!in.Require(cloud.scale >= 0 && cloud.material < geometry.materials.Count())) return;

    ModelMaterial& material = geometry.materials[cloud.material];
    material.flags |= MODEL_MATERIAL_PARTICLES;
    if (!material.isBinary &&
        (material.sortOrder == GR_SORT_DEFAULT || material.sortOrder == GR_SORT_TRANSLUCENT))
        material.sortOrder = MODEL_SORT_LATE;
}

ModelEmitter ReadEmitter(CModelCursor& in, uint32_t cloud) {
    const auto record = in.Read<ModelEmitterRecord>();
    GrCloudEmitterDesc desc = record.desc;
    const uint32_t shape = desc.shape;
    desc.shape = shape < std::size(MDLEXP_EMITTER_SHAPES) ? MDLEXP_EMITTER_SHAPES[shape] : GR_CLOUD_SPHERE;
    in.RequireFinite(record.position, desc);
    return {record.point, cloud, 0, record.bone, record.position, desc};
}

void ReadParticles(CModelCursor& in, const GeometryHeader& header, ModelGeometryData& geometry) {
    const ModelParticleCounts& counts = header.particles;
    if (!counts.byteCount) return;
    const size_t start = in.Position();
    geometry.clouds = in.ReadArray<ModelCloud>(counts.cloudCount);
    in.Require(counts.emitterCount &&
               ModelSum(geometry.clouds, &ModelCloud::emitterCount) == counts.emitterCount);
    in.Require(ModelSum(geometry.clouds, &ModelCloud::obstacleCount) <= counts.obstacleCount);
    for (uint32_t i = 0; i < geometry.clouds.Count(); ++i) {
        CheckCloud(in, geometry, geometry.clouds[i]);
        in.Repeat(geometry.clouds[i].emitterCount,
                  [&](CModelCursor&) { geometry.emitters.Add(ReadEmitter(in, i)); });
    }
    std::ranges::stable_sort(geometry.emitters, {}, &ModelEmitter::point);
    TArray<uint32_t> seen;
    seen.SetCount(geometry.clouds.Count());
    for (ModelEmitter& emitter : geometry.emitters) emitter.ordinal = seen[emitter.cloud]++;

    const auto obstacles = in.ReadArray<ModelObstacleRecord>(counts.obstacleCount);
    in.RequireFinite(obstacles);
    for (const ModelObstacleRecord& obstacle : obstacles) {
        const auto type = in.Read<EGrCloudObstacle>();
        geometry.obstacles.Add(
            {obstacle.plane, type <= GR_CLOUD_KILL ? type : GR_CLOUD_BOUNCE, obstacle.damping});
    }
    in.Require(in.Position() - start == counts.byteCount);
}

void ReadEnd(CModelCursor& in, const GeometryHeader&, ModelGeometryData&) { in.Require(in.IsAtEnd()); }

constexpr TModelSection<GeometryHeader, ModelGeometryData> GEOMETRY_SECTIONS[] = {
    {ReadLights, MODEL_ERROR_LIGHTS, "lights"},
    {ModelReadMaterials, MODEL_ERROR_MATERIALS, "materials"},
    {ReadCloths, MODEL_ERROR_CLOTH, "cloth"},
    {ReadLightning, MODEL_ERROR_LIGHTNING, "lightning"},
    {ReadMeshes, MODEL_ERROR_MESHES, "meshes"},
    {ReadStreaks, MODEL_ERROR_STREAKS, "streaks"},
    {ReadVisibilityLists, MODEL_ERROR_VISIBILITY_LISTS, "visibility lists"},
    {ReadParticles, MODEL_ERROR_PARTICLES, "particles"},
    {ReadEnd, MODEL_ERROR_TRAILING_BYTES, "end of the geometry"},
    {CheckVisibilityLists, MODEL_ERROR_VISIBILITY_LISTS, "visibility lists"},
};

}  // namespace

Result<ModelGeometryData> ModelReadGeometry(const CRiffReader& file) {
    ModelGeometryData geometry;
    geometry.textureNames = ModelReadNames(file.Find(MODEL_CHUNK_TEXTURES));
    geometry.materialFiles = ModelReadNames(file.Find(MODEL_CHUNK_MATERIAL_FILES));
    CModelCursor in(file.Find(MODEL_CHUNK_GEOMETRY));
    if (in.IsAtEnd()) return geometry;

    const GeometryHeader header = TRY(ModelReadSections(in, GEOMETRY_SECTIONS, geometry));
    geometry.signature = header.signature;
    geometry.classFlags = header.classFlags;
    if (header.classFlags & MODEL_CLASS_SWAYS) geometry.flags |= MODEL_GEOMETRY_FLAG_SWAYS;
    if (header.classFlags & MODEL_CLASS_TEX_IDENTITY)
        geometry.flags |= MODEL_GEOMETRY_FLAG_RESERVE_TEX_IDENTITY_TRANSFORM;
    if (header.classFlags & MODEL_CLASS_TEX_PROJECTION)
        geometry.flags |= MODEL_GEOMETRY_FLAG_RESERVE_TEX_PROJECTION_TRANSFORM;
    return geometry;
}
