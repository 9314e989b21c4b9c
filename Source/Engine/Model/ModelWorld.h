// What all models share in a frame: the clock, the wind, the viewer and the switches.
#pragma once

#include "Engine/Model/Anim/ModelPose.h"

struct ModelView {
    Coord3f eye{};
    ModelBillboards billboards;
};

constexpr uint32_t MODEL_VIEW_ABUSE = 10;  // so many views at once mean that somebody doesn't pop

struct ModelWorld {
    int64_t clock = 0;  // ticks; wide enough never to wrap
    Coord3f wind{};
    std::array<ModelView, MODEL_VIEW_ABUSE - 1> views;
    uint32_t topView = 0;
    int impostorsOff = 0, fullDetail = 0, noMaterialWait = 0;

    const ModelView& GetView() const { return views[topView]; }
};
const ModelWorld& IModelGetWorld();

// A member of each model: when the last one goes, what was kept for them goes too.
struct ModelCount {
    ModelCount();
    ~ModelCount();
    ModelCount(const ModelCount&) = delete;
    ModelCount& operator=(const ModelCount&) = delete;
};
