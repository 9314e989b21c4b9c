// Lets stb's encoders write to memory.
#pragma once

#include "Base/Rtl/Array.h"

// A stbi_write_func, whose context is a ByteArray.
inline void StbAppend(void* file, void* data, int size) {
    static_cast<ByteArray*>(file)->Append({static_cast<const std::byte*>(data), static_cast<size_t>(size)});
}
