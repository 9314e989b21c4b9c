// The figures in the seas of a chart.
#pragma once

#include "Sandbox/Content/Chart/ChartPlan.h"
#include "Sandbox/Content/Chart/Ink.h"

void ChartDrawFigure(CInk& ink, const ChartFigure& figure);
