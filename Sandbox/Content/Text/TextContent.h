// The string files of all languages, made from the catalogue's texts. A text without a wording shows its
// number.
#pragma once

#include <string_view>

#include "Base/Rtl/Array.h"

// Encodes a text for a string file, with as few bits per character as its alphabet allows.
ByteArray TextContentBuildRecord(std::u16string_view text);
