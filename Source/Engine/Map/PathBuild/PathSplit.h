// Cuts a plane's segments where they meet, so that afterwards they share nothing but their ends.
//
// This is snap rounding: each end and each crossing makes its point of the fixed grid "hot", and every
// segment is led through all hot points that it passes within half a step. Cutting only the two segments of a
// crossing would bend them across others.
#pragma once

#include "Engine/Map/PathBuild/PathOutlines.h"

// Where segments lie on each other, the earliest stays. Fails when they meet in millions of places.
Result<TArray<PathSegment>> PathSplitSegments(std::span<const PathSegment> segments);
