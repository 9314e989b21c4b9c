// A sample of what a plan can say. The road comes through a pass in the south, climbs over a down, passes a
// hamlet's square and the beach, and leaves to the north-east.
#include "Sandbox/Content/Land/Land.h"

LandPlan LandPlanValley() {
    constexpr float EDGE = 4 * CHUNK_DIMS;
    return {
        .rect = {-EDGE, -EDGE, EDGE, EDGE},
        .seed = 3,
        .rimWidth = 4200,
        .rimHeight = 2700,
        .snowHeight = 2500,
        .ridges = {{{{{-3500, 11000}, 4600, 3300}, {{1500, 10200}, 5600, 4700}, {{6000, 11000}, 4400, 3300}},
                    1},
                   {{{{11000, 500}, 4400, 3600}, {{7800, -1800}, 3000, 1500}, {{5600, -2600}, 2000, 420}},
                    0.85f},
                   {{{{-3800, -6200}, 2400, 330}, {{0, -4600}, 2500, 460}, {{2800, -5200}, 2200, 340}}, 0.1f},
                   {{{{5200, 3800}, 1900, 380}}, 0.25f}},
        .waters =
            {{{{{-7400, -600}, 1900}, {{-4400, 1600}, 3500}, {{-1500, 3300}, 2500}, {{600, 5200}, 1000}}},
             {{{{-6500, 1500}, 900}, {{-9500, 3200}, 620}, {{-EDGE - 500, 2400}, 800}}, 200, 1500}},
        .islands = {{{-4300, 2100}, 1050, 330}},
        .woods = {{{{-7200, -5200}, 1100}, {{-5200, -7300}, 900}}},
        .plots = {{.at = {2300, -300},
                   .halfSize = {520, 400},
                   .turnRadians = 0.5f,
                   .cornerRadius = 260,
                   .tile = LAND_TILE_COBBLES},
                  {.at = {3900, -300},
                   .halfSize = {560, 380},
                   .turnRadians = 0.3f,
                   .cornerRadius = 80,
                   .tile = LAND_TILE_EARTH}},
        .roads = {{{{{2200, -9400}, 135},
                    {{700, -7600}, 135},
                    {{-300, -6000}, 135},
                    {{700, -4500}, 135},
                    {{100, -2900}, 135},
                    {{1500, -1500}, 150},
                    {{2500, 0}, 160},
                    {{2500, 1900}, 135},
                    {{3400, 4800}, 135},
                    {{5600, 6200}, 135},
                    {{8200, 7000}, 135}}},
                  {{{{2200, -200}, 90}, {{1000, 100}, 90}, {{200, -300}, 85}, {{-900, -100}, 80}}}},
    };
}
