// The land in detail: an image for each chunk of the world around the visible area. Images load when they are
// needed, fade in, and are dropped some time after they have left the view. On the interactive thread.
#pragma once

#include <map>

#include "Engine/Gr/Scene/GrModel.h"
#include "Vq/Ui/Game/Map/GmMapExplored.h"

class CGmMapChunks {
public:
    // `explored` must outlive this object.
    CGmMapChunks(uint32_t world, const CGmMapExplored& explored);

    // The area of the map that the window shows. The first call waits for the disk, so that a map doesn't
    // open empty.
    void SetVisibleArea(const RectF& area);
    void Update(float seconds);
    void UpdateGround(const TRect<uint32_t>& changedCells);
    // Appends the visible chunks whose images have loaded.
    void Collect(float opacity, TArray<HGrModel>& models) const;

private:
    struct Chunk {
        bool isRequested = false;
        HGrMaterial material;  // null where there is no image
        HGrModel model;        // null where nothing is explored
        bool hasCome = false;
        float secondsToFade = 0, secondsUnseen = 0;
    };

    template <class Function>
    void ForEachVisible(Function&& function) const;
    uint32_t GetIndex(Coord2u place) const { return place.y * m_dims.x + place.x; }
    bool Request(Coord2u place, Chunk& chunk, bool waitsForDisk) const;
    HGrModel BuildModel(Coord2u chunk, const HGrMaterial& material) const;

    const uint32_t m_world;
    const Coord2u m_dims;
    const CGmMapExplored& m_explored;
    const HGrTexture m_ramp;
    const bool m_canDraw;
    std::map<uint32_t, Chunk> m_chunks;  // by their index in the world's grid
    TRect<uint32_t> m_visible = {};
};
