// Where a map's conversion learns about the models that stand on it.
#pragma once

#include <functional>

#include "Base/File/FilePath.h"
#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"

// Gives a model's information stream (Model/Format/ModelInfo.h). It fails for a file that is missing, and
// gives no bytes for one that has none.
using PrModelSource = std::function<Result<ByteArray>(const FilePath& model)>;
