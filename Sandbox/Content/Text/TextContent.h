// String files for all languages, made from the catalogue's texts. A text that nobody has worded shows its
// number.
#pragma once

#include <string_view>

#include "Base/Rtl/Array.h"

// One text as string files hold it, in as few bytes as its alphabet allows.
ByteArray TextContentBuildRecord(std::u16string_view text);
