#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Model/Anim/ModelMatrix.h"
#include "Engine/Model/Data/ModelCache.h"
#include "Engine/Model/ModelObject.h"

namespace {

// Vertical rays come down from this far above their point.
constexpr float RAY_HEIGHT = 12000;
constexpr Coord3f DOWN = {0, 0, 1};

const ModelSkeletonData& GetSkeleton(const HModel& model) { return IModelGet(model).skeleton->data; }

// Puts a model's collision meshes where it stands.
class CCollisionScope {
public:
    explicit CCollisionScope(const HModel& model) : m_model(IModelGet(model)) {
        GrTransformSet(GR_TRANSFORM_WORLD, ModelMatrixScale(m_model.GetPlacement(), m_model.scale));
    }
    size_t GetLayerCount() const { return m_model.geometry->data.collisionMeshes.Count(); }
    // Null for a layer that the model's file doesn't have.
    HGrGeoset GetLayer(uint32_t layer) const {
        ASSERT(layer);
        return layer <= GetLayerCount() ? m_model.geometry->GetCollisionGeoset(layer - 1) : nullptr;
    }

private:
    const CModel& m_model;
    const CGrTransformScope m_scope{GR_TRANSFORM_WORLD};
};

uint32_t GetChecksum(std::span<const Coord3f> points) {
    auto sum = static_cast<uint32_t>(points.size());
    for (const Coord3f& p : points)
        sum = std::bit_cast<uint32_t>(p.x) ^ std::bit_cast<uint32_t>(p.y) ^ sum * 16 ^
              std::bit_cast<uint32_t>(p.z);
    return sum;
}

}  // namespace

bool ModelIsLoaded(const HModel& model) { return IModelGet(model).Has(MODEL_FLAG_LOADED); }
bool ModelIsPosed(const HModel& model) { return IModelGet(model).Has(MODEL_FLAG_POSED); }
const FilePath& ModelGetFileName(const HModel& model) { return IModelGet(model).skeleton->name; }
uint32_t ModelGetClassFlags(const HModel& model) { return IModelGet(model).geometry->data.classFlags; }
uint32_t ModelGetSkeletonFlags(const HModel& model) { return GetSkeleton(model).classFlags; }
uint32_t ModelGetCompanionFileId(const HModel& model) { return GetSkeleton(model).linkKey; }

float ModelGetSkeletonScale(const HModel& model) {
    const float scale = GetSkeleton(model).scale;
    return ModelIsScale(scale) ? scale : 1;
}

ModelBounds ModelGetBoundingCylinder(const HModel& model, uint32_t index) {
    ASSERT(index < MODEL_NUM_BOUNDS);
    const auto [radius, upper, lower] = GetSkeleton(model).cylinders[index];
    return {radius, upper, lower};
}

ModelCameraView ModelGetCamera(const HModel& handle, uint32_t key) {
    const CModel& model = IModelGet(handle);
    ModelSkeleton& skeleton = *model.skeleton;
    if (skeleton.cameras.IsEmpty()) ModelFileLoadCameras(skeleton);
    const int32_t time = model.players.GetMain().time;
    ModelCameraView view;
    for (const ModelCamera& camera : skeleton.cameras)
        if (camera.key == key)
            view = {ModelKeyValue(camera.positionKeys, time, camera.position),
                    ModelKeyQuat(camera.orientationKeys, time, camera.orientation),
                    ModelKeyValue(camera.valueKeys, time, camera.value)};
    return view;
}

void ModelSetSoundVariable(const HModel& model, uint32_t key, int32_t value) {
    IModelGet(model).sounds.SetVariable(key, value);
}

void ModelGetFiles(const HModel& model, uint32_t key, TArray<FilePath>& files) {
    const ModelSkeleton& skeleton = *IModelGet(model).skeleton;
    for (const ModelSoundKey& sound :
         std::ranges::equal_range(skeleton.data.soundKeys, key, {}, &ModelSoundKey::key))
        if (FilePath path = FileResolveName(skeleton.name, skeleton.data.soundPaths[sound.pathIndex]);
            !path.IsEmpty())
            files.Add(std::move(path));
}

std::optional<float> ModelQueryHeight(const HModel& model, const Coord3f& point, uint32_t layer,
                                      float radius) {
    const CCollisionScope scope(model);
    const HGrGeoset mesh = scope.GetLayer(layer);
    const Coord3f origin = point - DOWN * RAY_HEIGHT;
    float distance = INFINITY;
    if (!mesh || !GrGeosetIntersectRayEx(mesh, origin, DOWN, radius, distance)) return {};
    return origin.z + distance;
}

bool ModelIntersectRay(const HModel& model, const Coord3f& origin, const Coord3f& direction, float radius,
                       float& distance, uint32_t& layer) {
    const CCollisionScope scope(model);
    for (layer = 1; layer <= scope.GetLayerCount(); ++layer)
        if (const HGrGeoset mesh = scope.GetLayer(layer);
            mesh && GrGeosetIntersectRayEx(mesh, origin, direction, radius, distance))
            return true;
    layer = 0;
    return false;
}

bool ModelQueryCollision(const HModel& model, const Coord3f& point, uint32_t layer, float radius,
                         HGrGeoset& geoset, uint32_t& checksum) {
    const CCollisionScope scope(model);
    TArray<Coord3f> contacts;
    if (const HGrGeoset mesh = scope.GetLayer(layer))
        GrGeosetSweep(mesh, point - DOWN * RAY_HEIGHT, DOWN, radius, contacts);
    GrTransformPositions(GR_TRANSFORM_WORLD, false, contacts);
    const uint32_t sum = GetChecksum(contacts);
    if (!contacts.IsEmpty() && geoset && sum == checksum) return false;

    checksum = sum;
    TArray<uint16_t> indices;
    for (size_t i = 0; i < contacts.Count(); ++i) indices.Add(static_cast<uint16_t>(i));
    geoset = contacts.IsEmpty() ? nullptr : GrGeosetCreate(GR_FVF_POSITION, contacts, indices);
    return true;
}
