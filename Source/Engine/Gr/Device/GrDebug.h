// What a debug mode puts in the place of everything's materials.
#pragma once

#include <memory>

#include "Engine/Gr/Ddi/DdiDraw.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Material/IGrMaterial.h"

class CGrDebug {
public:
    // Null for a mode that draws with the scene's own materials.
    static std::unique_ptr<CGrDebug> Create(EGrDebug mode);

    // Overdraw adds up, and starts from one dark colour.
    bool ForcesColorClear() const { return m_forceColorClear; }
    void Substitute(DdiDraw& draw) const;

private:
    // What replaces one class of materials: with back faces culled, and with both sides.
    struct Class {
        HGrMaterial materials[2];
        GrMaterialInfo infos[2];
    };
    enum EClass : uint8_t { OPAQUE, TRANSLUCENT, SORTED };

    TArray<Class> m_classes;  // OPAQUE alone stands for all
    bool m_forceColorClear = false;
};
