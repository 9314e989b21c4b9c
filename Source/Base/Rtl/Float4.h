// Four floats at once, in the compiler's own portable form.
#pragma once

#include <cstdint>
#include <cstring>

using Float4 = float __attribute__((vector_size(16)));
using Int4 = int32_t __attribute__((vector_size(16)));

inline Float4 Load4(const float* at) {
    Float4 value;
    std::memcpy(&value, at, sizeof(value));
    return value;
}
template <class Vector, class T>
inline void Store4(T* at, Vector value) {
    std::memcpy(at, &value, sizeof(value));
}

// Rows become columns.
template <class Vector>
inline void Transpose4(Vector& a, Vector& b, Vector& c, Vector& d) {
    const Vector ab0 = __builtin_shufflevector(a, b, 0, 4, 1, 5),
                 ab1 = __builtin_shufflevector(a, b, 2, 6, 3, 7);
    const Vector cd0 = __builtin_shufflevector(c, d, 0, 4, 1, 5),
                 cd1 = __builtin_shufflevector(c, d, 2, 6, 3, 7);
    a = __builtin_shufflevector(ab0, cd0, 0, 1, 4, 5);
    b = __builtin_shufflevector(ab0, cd0, 2, 3, 6, 7);
    c = __builtin_shufflevector(ab1, cd1, 0, 1, 4, 5);
    d = __builtin_shufflevector(ab1, cd1, 2, 3, 6, 7);
}
