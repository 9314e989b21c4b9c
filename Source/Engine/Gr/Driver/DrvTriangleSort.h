// Orders the triangles of alpha-blended geometry from back to front: depth sorting.
#pragma once

#include "Engine/Gr/Ddi/DdiDraw.h"

class CDrvTriangleSort {
public:
    // The geoset's indices in the order that the draw's GR_MATERIAL_SORT_MASK asks for, valid until the next
    // call. Equally deep triangles stand in the order of their indices.
    std::span<const uint16_t> Sort(const DdiDraw& draw);

private:
    struct Triangle {
        uint32_t key;  // rises as it comes nearer
        uint16_t indices[3];
    };

    TArray<Coord4f> m_rows;
    TArray<float> m_depths;
    TArray<Triangle> m_triangles;
    TArray<uint16_t> m_indices;
};
