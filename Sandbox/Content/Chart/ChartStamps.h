// The little drawings that stand for what covers a land: seen from the south, as chartmakers do.
#pragma once

#include "Sandbox/Content/Chart/Ink.h"

enum EChartStamp { CHART_MOUNTAIN, CHART_HILL, CHART_TREE, CHART_TOWN };
struct ChartStamp {
    EChartStamp kind;
    Coord2f at;        // the middle of its foot
    float size;        // half its width
    float chance = 0;  // from 0 to 1, makes each its own
};

// The nearer ones stand before those behind them.
void ChartDrawStamps(CInk& ink, TArray<ChartStamp> stamps);
