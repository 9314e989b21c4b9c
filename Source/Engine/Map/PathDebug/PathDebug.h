// The debug view of the path layer: the ground's walls stand as fences, and the obstacles as cylinders.
// Interactive thread.
//
//     PathDebugToggle(view, *path.data, 0x80FF4020, [&](Coord2f at) { return GetTerrainAltitude(at); });
//     PathDebugAddModel(view, frameModels);
#pragma once

#include <functional>

#include "Engine/Gr/Scene/GrModel.h"
#include "Engine/Map/Path/PathData.h"

struct PathDebugView {
    bool isOn = false;
    HGrModel model;  // in the world's space; none when there is nothing to show
};

using PathAltitudeFunction = std::function<float(Coord2f point)>;

// The colour is ARGB.
void PathDebugToggle(PathDebugView& view, const PathStaticData& data, uint32_t color,
                     const PathAltitudeFunction& getAltitude);
void PathDebugAddModel(const PathDebugView& view, TArray<HGrModel>& models);
