#include "Sandbox/Content/Model/ModelPlan.h"

namespace {

class CGeometryWriter {
public:
    explicit CGeometryWriter(const ModelPlan& plan) : m_plan(plan), m_model(plan.model) {}

    ByteArray Write(CRiffWriter& file) {
        m_header.version = MODEL_FILE_VERSION;
        m_header.sections = m_model.kind == MODEL_KIND_PART ? MODEL_SECTION_ALWAYS_GROUPS + 0u : 0;
        m_header.signature = m_plan.signature;
        m_header.classFlags = m_model.geometryClass;
        std::ranges::copy(m_model.costLimits, m_header.costLimits);
        m_out.Write(m_header);

        WriteLights();
        ModelWriteMaterials(m_plan, m_header, m_out, file);
        if (!m_model.cloths.IsEmpty()) WriteCloths();
        if (!m_model.lightning.IsEmpty()) WriteLightning();
        Section(MODEL_SECTION_GEOSETS, m_model.meshes,
                [&](const ModelMeshDesc& mesh) { ModelWriteGeoset(m_plan, mesh, m_out); });
        Section(MODEL_SECTION_COLLISION_MESHES, m_model.floors,
                [&](const Mesh& floor) { WriteFloor(floor); });
        if (!m_model.streaks.IsEmpty()) WriteStreaks();
        WriteVisibilityLists();
        if (!m_model.clouds.IsEmpty()) WriteParticles();
        m_out.Patch(0, m_header);
        return m_out.Take();
    }

private:
    template <class Items, class Function>
    void Section(uint32_t flag, const Items& items, Function&& write) {
        ModelWriteSection(m_out, m_header.sections, flag, items, write);
    }

    void WriteLights() {
        TArray<uint32_t> animated;
        Section(MODEL_SECTION_LIGHTS, m_plan.lights, [&](const ModelLightDesc& light) {
            const ModelLightColor color = {uint8_t(light.color >> 16), uint8_t(light.color >> 8),
                                           uint8_t(light.color)};
            m_out.Write(ModelLight{MODEL_LIGHT_OMNI, color, light.intensity, light.nearDistance,
                                   light.farDistance, m_plan.FromPivot(light.spot)});
            if (!light.intensities.IsEmpty())
                animated.Add(static_cast<uint32_t>(&light - m_plan.lights.data()));
        });
        Section(MODEL_SECTION_LIGHT_ANIMATIONS, animated, [&](uint32_t light) {
            const TModelTrack<float> track = m_plan.InEachSequence(m_plan.lights[light].intensities);
            m_out.Write(ModelLightAnimationHead{light + 1, 0, 0, ModelCount(track.times), 0, 0});
            ModelWriteInSeconds(m_out, track);
        });
    }

    void WriteCloths() {
        m_header.sections |= MODEL_SECTION_CLOTH;
        ByteWriter body;
        for (const ModelClothDesc& cloth : m_model.cloths) ModelWriteCloth(m_plan, cloth, body);
        m_out.Write(ModelCount(body.Bytes()));
        m_out.Write(ModelCount(m_model.cloths));
        m_out.WriteBytes(body.Bytes());
    }

    void WriteLightning() {
        m_header.sections |= MODEL_SECTION_LIGHTNING;
        TArray<ModelLightningSystem> systems;
        TArray<ModelLightningSource> sources;
        TArray<ModelLightningTarget> targets;
        for (const auto& [look, d, from, to, flags] : m_model.lightning) {
            systems.Add(
                {flags | (d.flags & GR_LIGHTNING_OWN_TEXTURE_OFFSET ? MODEL_LIGHTNING_OWN_TEXTURE_OFFSET + 0u
                                                                    : 0),
                 m_plan.FindLook(look), d.lifetime, d.strikeRate, d.segmentCount, d.scrollRate,
                 d.textureLength, d.halfWidth, d.jitter, ModelCount(from), ModelCount(to)});
            for (const ModelBoltEnd& end : from)
                sources.Add({m_plan.FindPoint(end.spot), end.shape, end.period, end.size, GR_LIGHTNING_ALL});
            for (const ModelBoltEnd& end : to) targets.Add({m_plan.FindPoint(end.spot), end.shape, end.size});
        }
        m_out.Write(std::array{ModelCount(systems), ModelCount(sources), ModelCount(targets)});
        ModelWriteArrays(m_out, systems, sources, targets);
    }

    void WriteFloor(const Mesh& floor) {
        m_out.Write(ModelMeshHead{ModelCount(floor.indices), ModelCount(floor.vertices)});
        ModelWriteIndices(floor, m_out);
        for (const MeshVertex& vertex : floor.vertices) m_out.Write(vertex.position);
    }

    void WriteStreaks() {
        m_header.sections |= MODEL_SECTION_STREAKS;
        TArray<ModelStreakSystem> systems;
        TArray<ModelStreakEmitter> emitters;
        for (const auto& [look, desc, from, to, visibility] : m_model.streaks) {
            const uint32_t flags =
                desc.flags |
                (look.bits & MDLEXP_MTL_COLOR_BY_SEQUENCE ? MODEL_STREAK_COLOR_BY_SEQUENCE + 0u : 0);
            emitters.Add({flags,
                          ModelCount(systems),
                          {m_plan.FindPoint(from), m_plan.FindPoint(to)},
                          {},
                          {},
                          desc.lifetime,
                          desc.dropPeriod,
                          desc.textureScale,
                          m_plan.ColorTrackId(look)});
            systems.Add({0, m_plan.FindLook(look), MODEL_NO_BONE, 0});
        }
        m_out.Write(std::array{ModelCount(systems), ModelCount(emitters)});
        ModelWriteArrays(m_out, systems, emitters);
    }

    void WriteVisibilityLists() {
        std::vector<TArray<ModelVisibleObject>> lists(m_plan.visibilityCount);
        const auto add = [&](EModelVisibleKind kind, const auto& items, uint32_t first = 0) {
            for (uint32_t i = 0; i < items.Count(); ++i)
                if (items[i].visibility) lists[items[i].visibility - 1].Add({kind, first + i});
        };
        add(MODEL_VISIBLE_GEOSET, m_model.meshes);
        add(MODEL_VISIBLE_LIGHT, m_plan.lights);
        add(MODEL_VISIBLE_CLOUD, m_model.clouds);
        add(MODEL_VISIBLE_CLOTH, m_model.cloths);
        add(MODEL_VISIBLE_SUBMODEL, m_model.streaks,
            ModelCount(m_model.meshes) + ModelCount(m_model.clouds) + ModelCount(m_model.cloths) +
                ModelCount(m_model.lightning));
        if (m_model.kind == MODEL_KIND_WHOLE) add(MODEL_VISIBLE_POINT, m_plan.points);
        Section(MODEL_SECTION_VISIBILITY_LISTS, lists, [&](const TArray<ModelVisibleObject>& list) {
            m_out.Write(ModelCount(list));
            ModelWriteArrays(m_out, list);
        });
    }

    void WriteParticles() {
        m_header.sections |= MODEL_SECTION_PARTICLES;
        TArray<ModelCloud> clouds;
        TArray<ModelEmitterRecord> emitters;
        TArray<ModelObstacleRecord> obstacles;
        TArray<EGrCloudObstacle> types;
        for (const ModelCloudDesc& cloud : m_model.clouds) {
            const GrCloudDesc& d = cloud.desc;
            clouds.Add({d.flags | GR_CLOUD_QUAD_GEOMETRY,
                        cloud.frame == MODEL_NO_BONE ? MODEL_NO_BONE : m_plan.slots[cloud.frame],
                        m_plan.FindLook(cloud.look), m_plan.SizeTrackId(cloud), d.scale, 0, d.drag, d.force,
                        d.acceleration, d.lifetime, cloud.flipbook, ModelCount(cloud.emitters),
                        ModelCount(cloud.obstacles)});
            for (auto [spot, desc] : cloud.emitters) {
                desc.shape = EGrCloudShape{ModelExport(MDLEXP_EMITTER_SHAPES, desc.shape)};
                emitters.Add({m_plan.FromPivot(spot),
                              spot.bone,
                              ModelNarrow<uint8_t>(m_plan.FindPoint(spot)),
                              {},
                              desc});
            }
            for (const GrCloudObstacle& obstacle : cloud.obstacles) {
                obstacles.Add({obstacle.plane, obstacle.damping});
                types.Add(obstacle.type);
            }
        }
        ByteWriter body;
        ModelWriteArrays(body, clouds, emitters, obstacles, types);
        m_out.Write(ModelParticleCounts{ModelCount(body.Bytes()), ModelCount(clouds), ModelCount(emitters),
                                        ModelCount(obstacles)});
        m_out.WriteBytes(body.Bytes());
    }

    const ModelPlan& m_plan;
    const ModelDesc& m_model;
    ModelCompactGeometryHeader m_header{};
    ByteWriter m_out;
};

}  // namespace

void ModelWriteGeometry(const ModelPlan& plan, CRiffWriter& file) {
    file.Set(MODEL_CHUNK_COMPACT_GEOMETRY, CGeometryWriter(plan).Write(file));
}
