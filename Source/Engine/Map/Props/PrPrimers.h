// Has the driver build the shaders of a map's models with its first frames, and not in the middle of play
// when one first comes into sight or fades. On the interactive thread.
//
//     primers.Add(file);
//     primers.Draw(target, models);   // each frame
#pragma once

#include "Engine/Gr/Scene/GrVeil.h"
#include "Engine/Model/Model.h"

class CPrPrimers {
public:
    // The model, opaque and fading. Flags are EModelCreateFlags.
    void Add(const FilePath& file, uint32_t createFlags = 0);
    // Appends those that haven't been drawn yet, too small to be seen. They must stand where the view looks.
    void Draw(const Coord3f& at, TArray<HGrModel>& models);

private:
    struct Primer {
        HModel model;
        size_t copies = 1;
    };
    TArray<Primer> m_primers;
    CGrVeils m_veils;
};
