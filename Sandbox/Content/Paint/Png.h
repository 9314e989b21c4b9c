// Reads and writes PNG files.
#pragma once

#include <string>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"
#include "Engine/Gr/Img/Image.h"

enum EPngAlpha { PNG_OPAQUE, PNG_WITH_ALPHA };

Result<CImage> PngLoad(const std::string& path);  // ARGB 8888
ByteArray PngEncode(const CImage& image, EPngAlpha alpha = PNG_OPAQUE);
Result<void> PngWrite(const std::string& path, const CImage& image, EPngAlpha alpha = PNG_OPAQUE);
