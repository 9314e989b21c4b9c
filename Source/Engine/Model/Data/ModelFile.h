// Opens the streams of a model file, and expands its compact form first where that hasn't happened yet. A
// file on disk is its own expanded form. Any thread may call.
//
//     const HFile file = ModelLoadCollision(name);
//     const ModelInfo info = ModelReadInfo(FileLockData(file));     // Format/ModelInfo.h
#pragma once

#include "Base/File/File.h"

// The expanded form; null when there is none to be had.
HFile ModelFileOpen(const FilePath& name);
// Opens the expanded form, after expanding the file anew.
HFile ModelFileRefresh(const FilePath& name);
// The information stream: outlines, cylinders and sight solids. Null, and logged, when there is none.
HFile ModelLoadCollision(const FilePath& name);
