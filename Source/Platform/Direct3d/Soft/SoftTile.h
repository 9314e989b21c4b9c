// The second stage of drawing: fills one tile with the triangles that touch it, in order. The tile's pixels
// stay in the cache, and no other thread uses them.
//
// An opaque triangle first only marks the pixels in which it is visible. Its program runs when no later
// triangle can cover them, so hidden pixels cost little, in any drawing order. Triangles that are completely
// behind the present contents are skipped.
#pragma once

#include "Platform/Direct3d/Soft/SoftBatch.h"

// The buffers of one thread, reused for each tile.
struct SoftTileRoom {
    struct Marked {
        const SoftParcel* parcel;
        const SoftTriangle* triangle;
        uint32_t groups;  // number of groups in which it is visible
    };
    struct Place {
        uint32_t mark, group;
    };

    CSoftRegisters registers;
    SoftMarks marks = {};
    TArray<Marked> marked;  // indexed by mark − 1
    TArray<Place> places;
    TArray<uint32_t> sorted;  // sorted by triangle
};

RectI SoftGetTileRect(const SoftPass& pass, uint32_t tile);
void SoftDrawTile(const SoftPass& pass, uint32_t tile, SoftTileRoom& room);
