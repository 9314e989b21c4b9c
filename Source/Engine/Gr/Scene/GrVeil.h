// Veils: what has faded because it stands before the thing that the player looks at. A render call draws them
// after all else, so that nothing vanishes behind them, and of them all only the nearest surface: a fifth of
// opacity is a fifth however many walls lie behind each other. Towards the eye their lit surfaces dissolve.
//
//     m_veils.Clear();              // in each frame
//     m_veils.Add(drawnOfTheArch);
#pragma once

#include "Engine/Gr/Scene/GrModel.h"

class CGrVeils {
public:
    CGrVeils() = default;
    CGrVeils(const CGrVeils&) = delete;
    CGrVeils& operator=(const CGrVeils&) = delete;
    ~CGrVeils() { Clear(); }

    // Opaque parts, and those that write no depth, such as particles, are drawn as always.
    void Add(std::span<const HGrModel> models);
    void Clear();

private:
    TArray<HGrModel> m_models;
};
