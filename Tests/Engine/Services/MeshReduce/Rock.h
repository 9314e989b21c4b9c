// A closed, lumpy mesh with a texture seam down its back.
#pragma once

#include "Engine/Services/MeshReduce/MeshReduce.h"
#include "Sandbox/Content/Shape/Shapes.h"

struct PlainMesh {
    struct Vertex {
        Coord3f position;
        Coord2f uv;
    };
    TArray<Vertex> vertices;
    TArray<uint16_t> indices;

    ReduceMesh Get() const {
        return {GR_FVF_POSITION | GR_FVF_TEXCOORDS(1), std::as_bytes(std::span(vertices)), indices};
    }
};

inline PlainMesh ToPlain(const Mesh& mesh) {
    PlainMesh plain;
    for (const MeshVertex& vertex : mesh.vertices) plain.vertices.Add({vertex.position, vertex.uv});
    for (const uint32_t index : mesh.indices) plain.indices.Add(static_cast<uint16_t>(index));
    return plain;
}

inline PlainMesh MakeRock(uint32_t sides) {
    return ToPlain(ShapeBall({50, 40, 30}, sides).Roughened(25, 3).Mapped());
}
