// Effects, auras, missiles and marks: the models that the agent views show by the ids of their own tables.
#pragma once

#include "Base/File/FilePath.h"
#include "Base/Rtl/Array.h"

// Those that play in the sandbox can bring up. The views don't wait for them, so they belong in every map's
// manifest.
TArray<FileId> SpellsListModels();
