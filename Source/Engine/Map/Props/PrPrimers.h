// Has the driver build the shaders of models with a map's first frames, and not in the middle of play when
// one first comes into sight or fades. On the interactive thread.
//
//     primers.Add(file);
//     primers.Draw(target, models);   // each frame
#pragma once

#include "Engine/Model/Model.h"

class CPrPrimers {
public:
    // The file's model, opaque and fading. Flags are EModelCreateFlags.
    void Add(const FilePath& file, uint32_t createFlags = 0);
    // A model that nobody else draws.
    void Add(HModel model);
    // Appends the models that haven't been drawn in every way yet, too small to be seen. They must stand
    // where the view looks. With the time come particles, and those are as large as ever.
    void Draw(const Coord3f& at, TArray<HGrModel>& models, float seconds = 0);
    bool IsEmpty() const { return m_primers.IsEmpty(); }

private:
    struct Primer {
        HModel model;
        size_t way = 0;
    };
    TArray<Primer> m_primers;
};
