// The vertices and indices of draws in the driver's buffers.
#pragma once

#include "Engine/Gr/Ddi/DdiDraw.h"

// What one draw is made of, ready to be drawn until the frame ends.
struct DrvGeometry {
    uint32_t fvf = 0;      // EGrFvf of the vertices as they stand in the buffer
    uint32_t binding = 0;  // the interface's: buffers and vertex layout. Equal ones need no new binding
    uint32_t first = 0;    // index, or vertex when there are no indices
    uint32_t count = 0;    // 0: it couldn't be made, and isn't drawn
    // The vertices that the indices name: interfaces draw faster when they needn't look for them.
    uint32_t firstVertex = 0, lastVertex = 0;
    bool hasIndices = false;
    bool hasEdges = false;  // behind the triangles' indices stand those of their edges, twice as many
    bool isLines = false;
    bool isForFrame = false;      // its vertices or indices are made anew for each frame
    bool isInWorldSpace = false;  // the transforms are in the vertices already
};

// A draw in the driver's list.
struct DrvItem {
    const DdiDraw* draw;
    DrvGeometry geometry;
    uint32_t position;  // before the list was grouped
    uint32_t run;       // counts the changes of shader before it, then too
};

class IDrvGeometry {
public:
    // Uploads what isn't there yet. The shader's flags in the draw say which components it needs.
    virtual DrvGeometry Prepare(const DdiDraw& draw) = 0;
    // Whether draws show only the edges of triangles, for which the shader has DDI_SHADER_WIREFRAME.
    virtual void ShowEdges(bool showsEdges) = 0;
    // One call for all triangles. Everything but the buffers has been set.
    virtual void Draw(const DrvGeometry& geometry, uint32_t instanceCount) = 0;

protected:
    ~IDrvGeometry() = default;
};
