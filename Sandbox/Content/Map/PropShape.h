// Adds the results of a CPathShape to a prop's model: outlines, floors and sight solids.
#pragma once

#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/Path/PathShape.h"

inline void PropSetShape(ModelDesc& model, const CPathShape& shape) {
    model.outlines = shape.GetOutlines();
    model.solids = shape.GetSolids();
    model.floors.Clear();
    for (const ModelCollisionMesh& floor : shape.GetMeshes()) {
        Mesh& mesh = model.floors.Emplace();
        for (const Coord3f& position : floor.positions) mesh.vertices.Add({position});
        for (const uint16_t index : floor.indices) mesh.indices.Add(index);
    }
}
