// The makers of the props, by source file. `form` counts from 0.
#pragma once

#include "Sandbox/Content/Props/Parts.h"

using PropMaker = void(CProp& prop, uint32_t form);

PropMaker MakeHouse;
PropMaker MakeBellTower, MakeWindmill, MakeKiln, MakeForge;
PropMaker MakeWall, MakeTower, MakeGate, MakeBridge, MakeTerrace, MakeJetty, MakeStand;
PropMaker MakeWell, MakeStatue, MakeGlobe, MakeMosaic, MakeLantern, MakeBanner, MakeStall, MakeGoods;
PropMaker MakeSignpost, MakeBench, MakeFence, MakeCart, MakeHaystack, MakeDummy, MakeBoat;
PropMaker MakeRotunda, MakeColumn, MakeArch;
PropMaker MakeOak, MakeBirch, MakeFir, MakeCherry, MakeBush, MakeCrop, MakeRock;
