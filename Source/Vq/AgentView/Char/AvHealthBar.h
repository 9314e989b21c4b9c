// The bar over a character's head, and the pointer that bobs above the target.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"

// Materials and meshes that all bars share.
struct AvHealthBarArt {
    AvHealthBarArt();

    HGrMaterial material;
    HGrModel pointer;
};

class CAvHealthBar {
public:
    struct Look {
        Coord3f top;  // of the character's head
        Coord2f cameraDirection;
        float fraction;
        uint32_t color;
        bool isWide, hasPointer;
    };
    void Collect(const AvHealthBarArt& art, const Look& look, TArray<HGrModel>& models);

private:
    void Rebuild();

    HGrDynaset m_geometry;
    HGrModel m_bar, m_pointer;
    float m_fraction = 1;
    bool m_isWide = false;
};
