// What a driver gets when it draws dynamic geometry.
#pragma once

#include "Engine/Gr/Scene/IGrGeometry.h"

struct Drawn {
    // Draws by default through a camera at the origin that looks along z.
    explicit Drawn(const HGrGeometry& geometry, uint32_t materialFlags = 0,
                   const GrMatrix& transform = GR_MATRIX_IDENTITY,
                   const GrMatrix& view = GR_MATRIX_IDENTITY) {
        auto& dynamic = static_cast<CGrDynamic&>(*HandleGetObject(geometry));
        bytes.SetCount(dynamic.GetVertexCount() * GrVertexSize(dynamic.GetFvf()));
        indices.SetCount(dynamic.GetIndexCount());
        GrFrustum camera{};
        camera.view = view;
        camera.eye = GrMatrixInversePoint(view, {0, 0, 0});
        const TArray<GrMatrix> transforms(std::span(&transform, 1));
        isInWorldSpace = dynamic.Output({bytes, indices, transforms, camera, materialFlags});
        GrBound groupBound;
        dynamic.GetGroupBounds({&groupBound, 1});
        bound = groupBound;
    }
    template <class Vertex>
    std::span<const Vertex> Get() const {
        return {reinterpret_cast<const Vertex*>(bytes.data()), bytes.Count() / sizeof(Vertex)};
    }

    ByteArray bytes;
    TArray<uint16_t> indices;
    bool isInWorldSpace;
    GrBound bound;
};
