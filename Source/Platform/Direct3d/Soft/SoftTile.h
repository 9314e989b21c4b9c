// The second half of drawing: fills one tile with the triangles that touch it, in their order. A tile's
// pixels stay in the cache meanwhile, and no other thread touches them.
//
// A triangle that hides what is below it only leaves a mark where it is seen. Its program runs when nothing
// can cover it any more, so what is hidden costs little, in whatever order things come. Triangles that lie
// wholly behind what is there aren't even walked over.
#pragma once

#include "Platform/Direct3d/Soft/SoftBatch.h"

// One thread's room for its work, kept from tile to tile.
struct SoftTileRoom {
    struct Marked {
        const SoftParcel* parcel;
        const SoftTriangle* triangle;
        uint32_t groups;  // in which it is seen
    };
    struct Place {
        uint32_t mark, group;
    };

    CSoftRegisters registers;
    SoftMarks marks = {};
    TArray<Marked> marked;  // by their marks, which count from 1
    TArray<Place> places;
    TArray<uint32_t> sorted;  // the groups of one marked triangle after the other
};

RectI SoftGetTileRect(const SoftPass& pass, uint32_t tile);
void SoftDrawTile(const SoftPass& pass, uint32_t tile, SoftTileRoom& room);
