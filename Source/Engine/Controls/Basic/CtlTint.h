// The models of a control's text, kept so that their colour can change without a new layout.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"

struct CtlTint {
    uint32_t color;
    TArray<HGrModel> models = {};

    void Apply() const {
        for (const HGrModel& model : models) GrModelSetColor(model, color);
    }
    void Set(uint32_t newColor) {
        if (std::exchange(color, newColor) != newColor) Apply();
    }
};
