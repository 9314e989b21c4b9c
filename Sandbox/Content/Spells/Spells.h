// Effects, auras, projectiles and marks: the models that the agent views show, with the ids of the views'
// tables.
#pragma once

#include "Base/File/FilePath.h"
#include "Base/Rtl/Array.h"

// The models that playing in the sandbox can need. The views don't wait for them, so each map's manifest must
// include them.
TArray<FileId> SpellsListModels();
