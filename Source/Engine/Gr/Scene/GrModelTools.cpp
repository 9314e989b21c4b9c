#include "Engine/Gr/Scene/GrModelTools.h"

#include "Base/Rtl/Angle.h"
#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Math.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Scene/GrTransform.h"

void GrModelPlace(const HGrModel& model, const Coord3f& position) {
    const GrMatrix world = GrMatrixTranslateLocal(GR_MATRIX_IDENTITY, position);
    GrModelSetTransforms(model, {&world, 1});
}

void GrModelSetTexMatrix(const HGrModel& model, uint32_t slot, const GrMatrix& matrix) {
    const CGrTransformScope scope(GR_TRANSFORM_TEXTURE);
    GrTransformSet(GR_TRANSFORM_TEXTURE, matrix);
    GrModelSetTexTransform(model, slot);
}

HGrModel GrBuildModel(const HGrGeometry& geometry, const HGrMaterial& material, uint32_t layer) {
    const HGrModel model = GrModelCreate({{geometry, material}});
    GrModelSetLayer(model, layer);
    GrModelPlace(model, {});
    for (uint32_t slot = 0; slot < GrMaterialGetTexTransformCount(material); ++slot)
        GrModelSetTexMatrix(model, slot, GR_MATRIX_IDENTITY);
    return model;
}

HGrModel GrBuildBlankModel(uint32_t fvf, const HGrMaterial& material) {
    // A triangle without area, whose bounds every camera stands in.
    constexpr float EVERYWHERE = 1e7f;
    ByteWriter vertices;
    for (const float at : {-EVERYWHERE, EVERYWHERE, EVERYWHERE}) {
        vertices.Write(Coord3f{at, at, at});
        while (vertices.Position() % GrVertexSize(fvf)) vertices.Write(0.0f);
    }
    return GrBuildModel(GrGeosetCreate(fvf, vertices.Bytes(), std::array<uint16_t, 3>{0, 1, 2}), material);
}

Coord2f GrRingGetDirection(uint32_t vertex) {
    constexpr uint32_t sides = GR_RING_VERTICES - 1;
    const float radians = 2 * MATH_PI * (vertex % sides) / sides;
    return MathFromHeading(radians);
}

TArray<uint16_t> GrRingMakeIndices(uint32_t ringCount) {
    constexpr uint32_t next = GR_RING_VERTICES;
    TArray<uint16_t> indices;
    for (uint32_t ring = 0; ring + 1 < ringCount; ++ring)
        for (uint32_t i = 0; i + 1 < GR_RING_VERTICES; ++i)
            for (const uint32_t step : {0u, next + 1, next, 0u, 1u, next + 1})
                indices.Add(ring * next + i + step);
    return indices;
}

bool GrDeviceRunsPrograms() {
    constexpr uint32_t needed =
        GR_CAPS_PIXEL_SHADER_1_1 | GR_CAPS_PIXEL_SHADER_2_0 | GR_CAPS_VERTEX_SHADER_1_1;
    return (GrDeviceGetMetric(GR_METRIC_CAPS) & needed) == needed && GrDeviceGetMetric(GR_METRIC_DETAIL);
}
