// Small drawings that stand for what covers the land, seen from the south as on old maps.
#pragma once

#include "Sandbox/Content/Chart/Ink.h"

enum EChartStamp { CHART_MOUNTAIN, CHART_HILL, CHART_TREE, CHART_TOWN };
struct ChartStamp {
    EChartStamp kind;
    Coord2f at;        // the centre of its base
    float size;        // half its width
    float chance = 0;  // from 0 to 1; varies the drawing
};

// Near stamps cover those behind them.
void ChartDrawStamps(CInk& ink, TArray<ChartStamp> stamps);
