// Which models get an impostor, and how they sit for its pictures.
#include <limits>

#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Model/ModelObject.h"

namespace {

constexpr uint32_t SITTER_FLAGS = MODEL_CREATE_NO_IMPOSTOR | MODEL_CREATE_NO_SOUNDS |
                                  MODEL_CREATE_FULL_DETAIL | MODEL_CREATE_NO_TEXTURE_WAIT;

// A quad would save too little, or be no likeness of something that lies flat.
bool IsTooSimple(const ModelGeometryData& geometry, const ModelCylinder& bounds) {
    constexpr size_t fewIndices = 300;
    constexpr float flatHeight = 2;
    if (geometry.geosets.IsEmpty()) return false;
    return (geometry.SubmodelCount() == 1 && geometry.geosets[0].indices.back().Count() < fewIndices) ||
           std::abs(bounds.upper - bounds.lower) < flatHeight;
}

class CSitter final : public IImpostorSitter {
public:
    CSitter(HModel model, const Coord3f& eye) : m_model(std::move(model)), m_eye(eye) {}

    bool IsReady() {
        CModel& model = IModelGet(m_model);
        CModelMaterials& materials = model.geometry->GetMaterials();
        const auto alphaSet =
            materials.Acquire(MODEL_SET_ALPHA_PASS, model.blitTextures, model.opaqueSet->buildFlags);
        return materials.textures.AreReady() && model.opaqueSet->IsLoaded() && alphaSet->IsLoaded();
    }

    // Layered materials leave any alpha in the picture, so a second pass writes where the model is.
    void Draw() override {
        const CModel& model = IModelGet(m_model);
        TArray<HGrModel> list;
        ModelViewPush();
        ModelViewSet(m_eye, model.position - m_eye);
        ModelAnimate(m_model, 0, &list);
        ModelViewPop();
        GrModelListSetCamera(list);

        const auto draw = [&] {
            GrDeviceRenderModels(list);
            GrDeviceEndSubFrame();
        };
        const bool hasShaders = GrDeviceGetMetric(GR_METRIC_CAPS) & GR_CAPS_PIXEL_SHADER_1_1;
        if (!hasShaders || !model.geometry->data.materials[0].isBinary) draw();
        if (!hasShaders) return;
        ModelAddEffect(m_model, MODEL_SET_ALPHA_PASS);
        draw();
    }

private:
    const HModel m_model;
    const Coord3f m_eye;
};

}  // namespace

void IModelCreateImpostor(CModel& model) {
    const ModelSkeletonData& data = model.skeleton->data;
    const ModelCylinder& bounds = data.cylinders[0];
    if (!model.Has(MODEL_FLAG_LOADED) || !(data.flags & MODEL_SKELETON_FLAG_IMPOSTORS) ||
        IsTooSimple(model.geometry->data, bounds))
        return;

    const uint32_t variant = model.flags & MODEL_CREATE_NO_DIRECTIONAL_LIGHTS;
    const auto pose = [geometry = model.geometry, skeleton = model.skeleton, variant](
                          const Coord3f& position, Coord2f facing, const Coord3f& eye) {
        const HModel copy = IModelCreate(geometry, skeleton, position, SITTER_FLAGS | variant);
        ModelSetPositionForward(copy, position, {facing.x, facing.y, 0});
        ModelPlaySequence(copy, MODEL_SEQUENCE_IMPOSTOR, MODEL_PLAY_CUT);
        auto sitter = std::make_unique<CSitter>(copy, eye);
        return sitter->IsReady() ? std::move(sitter) : nullptr;
    };
    const ImpostorSubject subject = {{model.geometry.get(), model.skeleton.get(), variant},
                                     bounds.radius,
                                     bounds.upper,
                                     bounds.lower,
                                     data.impostorDistance,
                                     model.GetTag(MODEL_TAG_IMPOSTOR),
                                     pose};
    model.impostor = std::make_unique<CModelImpostor>(subject, model.position, model.forward, model.up);
    model.impostorDistanceSq = data.impostorDistance * data.impostorDistance;
    model.flags |= MODEL_FLAG_IMPOSTOR;
}

void ModelSetImpostorDistance(const HModel& handle, float distance) {
    CModel& model = IModelGet(handle);
    if (!model.impostor) return;
    if (distance == 0) distance = model.skeleton->data.impostorDistance;
    model.impostorDistanceSq = distance * std::abs(distance);
    model.Set(MODEL_FLAG_IMPOSTOR, distance < std::numeric_limits<float>::infinity());
}
