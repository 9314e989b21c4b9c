// Display modes: a second graphics model that shows what the files say of a model.
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Model/Data/ModelFile.h"
#include "Engine/Model/ModelDisplayShapes.h"
#include "Engine/Model/ModelObject.h"
#include "Engine/Model/Recipe/ModelBuiltIn.h"

namespace {

constexpr uint32_t ROUND_SIDES = 30;

uint32_t GetSolidColor(uint32_t flags) {
    constexpr uint32_t first = 0x1, second = 0x2, third = 0x4, fourth = 0x8;
    if (!flags) return 0xFF000000;
    if (flags & first) return 0x6000FF00;
    if (flags & second) return 0x600000FF;
    if (flags == (third | fourth)) return 0x60CF6060;
    if (flags & third) return 0x60FFFF00;
    return flags & fourth ? 0x6000FFFF : 0x60000000;
}

class CShapes {
public:
    explicit CShapes(const CModel& model) : m_geometry(*model.geometry), m_skeleton(*model.skeleton) {}

    TArray<GrSubmodelDesc> Build(EModelDisplayMode mode) && {
        switch (mode) {
            case MODEL_DISPLAY_SIGHT: AddSight(); break;
            case MODEL_DISPLAY_COLLISION: AddCollision(); break;
            case MODEL_DISPLAY_COLLISION_AND_SIGHT: AddCollision(), AddSight(); break;
            case MODEL_DISPLAY_PATHS: AddPaths(); break;
            case MODEL_DISPLAY_NORMALS: AddForEachGeoset(ModelShapeNormals, MODEL_MTL_WIREFRAME); break;
            case MODEL_DISPLAY_SKIN_WEIGHTS:
                AddForEachGeoset(ModelShapeSkinWeights, MODEL_MTL_FALLBACK);
                break;
            case MODEL_DISPLAY_BOUNDS_0: AddBounds(m_skeleton.data.cylinders[0]); break;
            case MODEL_DISPLAY_BOUNDS_1: AddBounds(m_skeleton.data.cylinders[1]); break;
            case MODEL_DISPLAY_LIGHTS: AddLightMarker(); break;
            case MODEL_DISPLAY_SOUNDS: AddSounds(); break;
            default: break;
        }
        return std::move(m_shapes);
    }

private:
    void Add(const HGrGeoset& geoset, const HGrMaterial& material, uint32_t color = 0xFFFFFFFF) {
        if (geoset) m_shapes.Add({geoset, material, color});
    }

    std::span<const std::byte> GetInfoBytes() {
        if (!m_info) m_info = ModelLoadCollision(m_skeleton.name);
        return FileLockData(m_info);
    }

    void AddSight() {
        for (const ModelSightSolid& solid : ModelReadSightSolids(GetInfoBytes()))
            Add(ModelShapeHull(solid.planes), ModelGetBuiltIn(MODEL_MTL_FLAT), GetSolidColor(solid.flags));
    }

    void AddCollision() {
        for (uint32_t i = 0; i < m_geometry.data.collisionMeshes.Count(); ++i)
            Add(m_geometry.GetCollisionGeoset(i), ModelGetBuiltIn(MODEL_MTL_TRANSLUCENT_BLUE));
        const ModelInfo info = ModelReadInfo(GetInfoBytes());
        Add(ModelShapeWalls(info.outlines, false), ModelGetBuiltIn(MODEL_MTL_TRANSLUCENT_RED));
        Add(ModelShapeWalls(info.outlines, true), ModelGetBuiltIn(MODEL_MTL_TRANSLUCENT_GREEN));
    }

    void AddPaths() {
        const ModelInfo info = ModelReadInfo(GetInfoBytes());
        Add(ModelShapeStrips(info.outlines, false), ModelGetBuiltIn(MODEL_MTL_RED));
        Add(ModelShapeStrips(info.outlines, true), ModelGetBuiltIn(MODEL_MTL_GREEN));
        Add(ModelShapeSinglePoints(info.outlines), ModelGetBuiltIn(MODEL_MTL_WHITE));
    }

    // All or none, since they are shown and hidden by the geosets' numbers.
    void AddForEachGeoset(HGrGeoset (*makeShape)(const ModelGeoset&), EModelBuiltInMaterial material) {
        for (const ModelGeoset& geoset : m_geometry.data.geosets)
            Add(makeShape(geoset), ModelGetBuiltIn(material));
        if (m_shapes.Count() != m_geometry.data.geosets.Count()) m_shapes.Clear();
    }

    void AddBounds(const ModelCylinder& bounds) {
        const float top = -std::max(bounds.upper, 0.0f);
        const float bottom = bounds.upper < 0 ? -bounds.upper : -std::max(bounds.lower, 0.0f);
        Add(GrBuildRingGeoset({0, 0}, bounds.radius, top, bottom, ROUND_SIDES),
            GrBuildColorMaterial(0x80808080));
    }

    void AddLightMarker() {
        constexpr float radius = 100, reach = 5000;
        if (m_geometry.data.lights.IsEmpty()) return;
        Add(GrBuildRingGeoset({0, 0}, radius, -reach, reach, ROUND_SIDES),
            GrBuildColorMaterial(0xA8FFFF00, GR_MATERIAL_NO_HAZE));
    }

    void AddSounds() {
        constexpr Coord3f corner = {5, 5, 5};
        constexpr float usualRange = 1080, height = 50;
        const HGrMaterial box =
            GrBuildColorMaterial(0xA80000FF, GR_MATERIAL_NO_HAZE | GR_MATERIAL_DISABLE_CULLING);
        const HGrMaterial range =
            GrBuildColorMaterial(0x7F00FF00, GR_MATERIAL_NO_HAZE | GR_MATERIAL_NO_DEPTH_WRITE);
        for (const ModelSoundEvent& sound : m_skeleton.data.soundEvents) {
            const Coord3f& at = sound.offset;
            Add(GrBuildBox(at - corner, at + corner), box);
            Add(GrBuildRingGeoset({at.x, at.y}, sound.range != 0 ? sound.range : usualRange, at.z - height,
                                  at.z, ROUND_SIDES),
                range);
        }
    }

    CModelGeometry& m_geometry;
    const ModelSkeleton& m_skeleton;
    HFile m_info;
    TArray<GrSubmodelDesc> m_shapes;
};

}  // namespace

void IModelRebuildDisplay(CModel& model) {
    model.displayModel = nullptr;
    model.flags &= ~MODEL_FLAG_DISPLAY_FOLLOWS;
    const EModelDisplayMode mode = model.displayMode;
    const bool follows = mode == MODEL_DISPLAY_NORMALS || mode == MODEL_DISPLAY_SKIN_WEIGHTS;
    if (mode == MODEL_DISPLAY_NONE || (follows && !model.Has(MODEL_FLAG_LOADED))) return;

    const auto [shapes, isNew] = model.geometry->displayShapes.try_emplace(mode);
    if (isNew) shapes->second = CShapes(model).Build(mode);
    if (shapes->second.IsEmpty()) return;
    model.displayModel = GrModelCreate(shapes->second);
    GrModelSetTag(model.displayModel, model.GetTag(MODEL_TAG_DISPLAY));
    GrModelSetLayer(model.displayModel, model.layer);
    model.flags |= MODEL_FLAG_CHANGED;
    model.Set(MODEL_FLAG_DISPLAY_FOLLOWS, follows);
    if (follows) IModelApplyVisibility(model);
}

void ModelSetDisplayMode(const HModel& handle, EModelDisplayMode mode) {
    CModel& model = IModelGet(handle);
    model.displayMode = mode;
    IModelRebuildDisplay(model);
}
