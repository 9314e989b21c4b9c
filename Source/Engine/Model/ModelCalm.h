// For models that are shown indoors, as a doll is in a window. On the interactive thread.
//
//     const CModelCalmScope calm;
//     ModelAnimate(doll, seconds, &drawList);
#pragma once

#include "Base/Rtl/Coord.h"

// While it lives, no wind blows.
class CModelCalmScope {
public:
    CModelCalmScope();
    ~CModelCalmScope();
    CModelCalmScope(const CModelCalmScope&) = delete;
    CModelCalmScope& operator=(const CModelCalmScope&) = delete;

private:
    const Coord3f m_wind;
};
