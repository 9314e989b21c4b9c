#include "Sandbox/Content/Vistas/Set.h"

#include "Sandbox/Content/Paint/Noise.h"
#include "Vq/Ui/Pregame/Chapters/PreChapters.h"

namespace {

constexpr float GOLDEN_ANGLE = 2.39996f;
// Beyond it, swaying trees are hardly visible, and a model can't have enough bones for all.
constexpr float SWAY_DISTANCE = 800;

// Window panes with a light behind them.
ModelLook LookLitWindows() {
    ModelLook look = StuffGetLook(PATTERN_PLAIN);
    look.layers[0].flags = 0;
    look.layers.Insert(1, ModelLayerDesc{.texture = look.layers[0].texture, .op = GR_TEXOP_ADD, .flags = 0});
    return look;
}

// Repeats the keys as often as they fit into the set's period.
TModelKeys<Turn> Repeat(const TModelKeys<Turn>& keys, float seconds, const Turn& placed) {
    const int32_t repeats = std::max(MathRoundToInt(CSet::SECONDS / seconds), 1);
    TModelKeys<Turn> repeated;
    for (int32_t repeat = 0; repeat < repeats; ++repeat)
        for (size_t i = repeat > 0; i < keys.Count(); ++i)
            repeated.Add({(float(repeat) + keys[i].seconds / seconds) / float(repeats) * CSet::SECONDS,
                          placed * keys[i].value * placed.Inverse()});
    return repeated;
}

}  // namespace

void CSet::AddMesh(Mesh mesh, const ModelLook& look) {
    for (ModelMeshDesc& other : model.meshes)
        if (other.look == look &&
            other.mesh.vertices.Count() + mesh.vertices.Count() < MODEL_MAX_VERTICES / 2) {
            other.mesh += mesh;
            return;
        }
    model.meshes.Add({std::move(mesh), look});
}

// Props have a root and moving bones attached to it. Returns the offset for the bones' indices.
uint32_t CSet::AddBones(const ModelDesc& prop, const Coord3f& at, const Turn& turn, float scale) {
    const auto shift = uint32_t(model.bones.Count() - 1);
    for (const ModelBoneDesc& bone : std::span(prop.bones).subspan(1))
        model.bones.Add({0, at + turn.Apply(bone.pivot * scale), bone.flags});
    if (!prop.sequences.IsEmpty())
        for (const ModelMotion& motion : prop.sequences[0].motions)
            model.sequences[0].motions.Add(
                {motion.bone + shift, Repeat(motion.turns, prop.sequences[0].seconds, turn)});
    return shift;
}

void CSet::Put(const ModelDesc& prop, const Coord3f& at, float turnRadians, float scale) {
    const bool hasLeaves =
        std::ranges::count(prop.meshes, StuffGetLook(PATTERN_LEAVES), &ModelMeshDesc::look);
    const bool moves = !hasLeaves || MathLength(at) < SWAY_DISTANCE;
    // A billboard must face +y at rest.
    const Turn turn = TurnAbout(-AXIS_UP, prop.bones.Top().flags ? 0 : turnRadians);
    const uint32_t shift = moves ? AddBones(prop, at, turn, scale) : 0;
    for (const ModelMeshDesc& part : prop.meshes) {
        const bool shines = m_vista.isNight && part.look == StuffGetLook(PATTERN_GLASS);
        AddMesh(part.mesh.Changed([&](MeshVertex& vertex) {
            vertex.position = at + turn.Apply(vertex.position * scale);
            vertex.normal = turn.Apply(vertex.normal);
            const uint32_t bone = vertex.bones.ids[0];
            vertex.bones = {moves && bone ? bone + shift : 0};
            if (shines) vertex.secondUv = StuffGetPaletteUv(TINT_GOLD, 1);
        }),
                shines ? LookLitWindows() : part.look);
    }
    if (MathLength(at) > SWAY_DISTANCE) return;
    for (ModelCloudDesc cloud : prop.clouds) {
        for (ModelEmitterDesc& emitter : cloud.emitters)
            emitter.spot = {at + turn.Apply(emitter.spot.position * scale)};
        model.clouds.Add(std::move(cloud));
    }
}

// Uses the lowest ground below the prop's edges, so that nothing is in the air on a slope.
void CSet::Stand(FileId kind, Coord2f at, float turnRadians, float scale) {
    auto known = m_props.find(kind);
    if (known == m_props.end()) known = m_props.emplace(kind, PropDescribe(kind)).first;
    float height = m_vista.ground.GetHeight(at);
    if (kind < PROP_WALL)
        for (const Coord2f aside : OutlineCircle(4))
            height =
                std::min(height, m_vista.ground.GetHeight(at + aside * (170 * scale)) + PROP_FOOTING / 2);
    if (kind == PROP_BOAT || kind == PROP_BRIDGE) height = std::max(height, m_vista.level);
    Put(known->second, At(at.x, at.y, height), VistaTurnInwards(at) + turnRadians, scale);
}

void CSet::Put(std::span<const SetProp> props) {
    for (const SetProp& prop : props)
        Stand(prop.model, VistaPlace(prop.bearing, prop.distance), prop.turnRadians, prop.scale);
}

TArray<Coord2f> CSet::FindDryPlaces(Coord2f middle, float radius, uint32_t count) const {
    const float dry = m_vista.level + (m_vista.sheet == VISTA_SHEET_CLOUDS ? 200 : 14);
    TArray<Coord2f> places;
    for (uint32_t i = 0; i < count; ++i) {
        const float radians = GOLDEN_ANGLE * float(i) + 0.2f * NoiseHash(int32_t(i), 0, count);
        const Coord2f at = middle + Coord2f{std::cos(radians), std::sin(radians)} *
                                        (radius * std::sqrt((float(i) + 0.7f) / float(count)));
        if (m_vista.ground.GetHeight(at) > dry) places.Add(at);
    }
    return places;
}

void CSet::Scatter(Coord2f middle, float radius, uint32_t count, std::span<const FileId> kinds, float scale) {
    for (int32_t i = 0; const Coord2f at : FindDryPlaces(middle, radius, count)) {
        Stand(kinds[size_t(i) % kinds.size()], at, 1.6f * NoiseHash(i, 1, count) - 0.8f,
              scale * (0.88f + 0.24f * NoiseHash(i, 2, count)));
        ++i;
    }
}

void CSet::AddWood(Coord2f middle, float radius, uint32_t count) {
    constexpr int32_t TIERS = 5;
    Outline star = OutlineCircle(8);
    for (size_t i = 0; i < star.Count(); i += 2) star[i] *= 0.62f;
    Mesh fir;
    for (int32_t tier = 0; tier < TIERS; ++tier) {
        const float up = float(tier) / TIERS, bottom = 330 * up;
        fir += ShapeLoft({{At(0, 0, bottom), 112 - 100 * up}, {At(0, 0, bottom + 190 - 70 * up), 0}},
                         {.section = star, .isCapped = false, .creaseRadians = MATH_PI})
                   .Turned(AXIS_UP, float(tier))
                   .Tiled(StuffGetPeriod(PATTERN_STRAW))
                   .Changed([&](MeshVertex& vertex) {
                       vertex.secondUv =
                           StuffGetPaletteUv(TINT_FIR, -vertex.position.z > bottom + 1 ? 0 : 0.6f);
                   });
    }
    for (int32_t i = 0; const Coord2f at : FindDryPlaces(middle, radius, count)) {
        const float chance = NoiseHash(i++, 3, count);
        AddMesh(fir.Scaled(0.6f + 0.7f * chance)
                    .Turned(AXIS_UP, 40 * chance)
                    .Moved(At(at.x, at.y, m_vista.ground.GetHeight(at) - 10)),
                StuffGetLook(PATTERN_STRAW));
    }
}

void CSet::AddTufts(float inner, float outer, uint32_t count) {
    Mesh tufts;
    for (int32_t i = 0; i < int32_t(count); ++i) {
        const auto chance = [&](int32_t what) { return NoiseHash(i, what, 17); };
        const Coord2f at = VistaPlace(360 * chance(0), PaintMix(inner, outer, chance(1) * chance(1)));
        const float height = m_vista.ground.GetHeight(at), size = 20 + 18 * chance(2);
        if (height < m_vista.level + 12) continue;
        const float left = chance(3) < 0.3f ? 0.5f : 0;
        tufts += ShapeCard(1.3f * size, size)
                     .Turned(-AXIS_UP, VistaTurnInwards(at) + chance(4) - 0.5f)
                     .Moved(At(at.x, at.y, height - 2))
                     .Changed([&](MeshVertex& vertex) {
                         vertex.normal = AXIS_UP;
                         vertex.uv = {left + vertex.uv.x / 2, std::clamp(vertex.uv.y, 0.02f, 0.98f)};
                     });
    }
    AddMesh(std::move(tufts), LookCutOut(VISTA_FILE_TUFT));
}

void CSet::AddLight(const VistaLamp& lamp, float intensity, bool flickers) {
    const auto bone = uint32_t(model.bones.Add({0, lamp.at}));
    ModelLightDesc& light = model.lights.Emplace(ModelLightDesc{
        {lamp.at, bone}, PaintPackColor(lamp.color, 0), intensity, 0.1f * lamp.reach, lamp.reach});
    if (flickers)
        light.intensities = ModelKeysOf(SECONDS, 200, [&](float phase) {
            return intensity * (0.8f + 0.35f * NoiseHash(int32_t(phase * 200) % 200, 0, bone));
        });
}

void CSet::AddSpot() { model.points.Add({PRE_POINT_SPOT, {At(0, 0, VISTA_SPOT_HEIGHT)}}); }
