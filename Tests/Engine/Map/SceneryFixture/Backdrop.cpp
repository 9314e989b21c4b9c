#include "Tests/Engine/Map/SceneryFixture/Backdrop.h"

#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"

namespace {

MapWaterPtr LoadWater() {
    const MapChunkDesc chunk = SceneryWriteWater();
    return *MapWaterLoad(chunk.data, chunk.files);
}

void SetView(const Coord3f& eye, const Coord3f& way) {
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, eye, eye + way,
                      way.x || way.y ? Coord3f{0, 0, -1} : Coord3f{0, 1, 0});
}

}  // namespace

CBackdrop::CBackdrop(EnvData data, const TrnGround* ground)
    : water(LoadWater()), environment(BACKDROP_MAP, std::move(data), ground, *water) {
    GrTextureFinishLoads();
}

void CBackdrop::Update(float seconds, const Coord3f& eye, const Coord3f& target, float aspect) {
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformPerspective(GR_TRANSFORM_PROJECTION, 0.8f, 48000, aspect, GR_PERSPECTIVE_VERTICAL);
    SetView(eye, target - eye);
    environment.Update(seconds, target, MathNormalize(target - eye));
}

void CBackdrop::Draw(const Coord3f& eye, const Coord3f& target, std::span<const HGrModel> models,
                     float aspect) {
    Update(0, eye, target, aspect);
    const auto collect = [&](float eyeZ, const Coord3f& way, bool withWater) {
        TArray<HGrModel> all;
        environment.Render(eye, all);
        if (withWater) MapWaterCollectModels(*water, all);
        SetView({0, 0, eyeZ}, way);
        GrModelListSetCamera(all);
        SetView({eye.x, eye.y, eyeZ}, way);
        GrModelListSetCamera(models);
        all.Append(models);
        return all;
    };
    const Coord3f way = target - eye;
    if (environment.WantsReflection())
        MapWaterRenderPrepare(*water,
                              collect(2 * MapWaterGetLevel(*water) - eye.z, {way.x, way.y, -way.z}, false));
    GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, environment.GetCurrent().fog.color);
    GrDeviceRenderModels(collect(eye.z, way, true));
}
