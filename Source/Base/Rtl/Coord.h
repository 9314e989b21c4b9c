// Points, vectors, sizes and rectangles: plain records with the operators that read like the formula.
#pragma once

#include <cstdint>

template <class T>
struct TCoord2 {
    T x, y;

    bool operator==(const TCoord2&) const = default;
    TCoord2 operator+(TCoord2 b) const { return {x + b.x, y + b.y}; }
    TCoord2 operator-(TCoord2 b) const { return {x - b.x, y - b.y}; }
    TCoord2 operator*(T s) const { return {x * s, y * s}; }
    TCoord2 operator-() const { return {-x, -y}; }
    TCoord2& operator+=(TCoord2 b) { return *this = *this + b; }
    TCoord2& operator-=(TCoord2 b) { return *this = *this - b; }
    TCoord2& operator*=(T s) { return *this = *this * s; }
};

template <class T>
struct TCoord3 {
    T x, y, z;

    bool operator==(const TCoord3&) const = default;
    TCoord3 operator+(const TCoord3& b) const { return {x + b.x, y + b.y, z + b.z}; }
    TCoord3 operator-(const TCoord3& b) const { return {x - b.x, y - b.y, z - b.z}; }
    TCoord3 operator*(T s) const { return {x * s, y * s, z * s}; }
    TCoord3 operator-() const { return {-x, -y, -z}; }
    TCoord3& operator+=(const TCoord3& b) { return *this = *this + b; }
    TCoord3& operator-=(const TCoord3& b) { return *this = *this - b; }
    TCoord3& operator*=(T s) { return *this = *this * s; }
};

template <class T>
struct TCoord4 {
    T x, y, z, w;

    bool operator==(const TCoord4&) const = default;
};

// Empty when x1 <= x0 or y1 <= y0.
template <class T>
struct TRect {
    T x0, y0, x1, y1;

    static TRect At(TCoord2<T> corner, TCoord2<T> size) {
        return {corner.x, corner.y, corner.x + size.x, corner.y + size.y};
    }
    T Width() const { return x1 - x0; }
    T Height() const { return y1 - y0; }
    TCoord2<T> Size() const { return {Width(), Height()}; }
    TCoord2<T> Center() const { return {(x0 + x1) / 2, (y0 + y1) / 2}; }
    bool operator==(const TRect&) const = default;
};

using Coord2f = TCoord2<float>;
using Coord2i = TCoord2<int32_t>;
using Coord2u = TCoord2<uint32_t>;
using Coord3f = TCoord3<float>;
using Coord4f = TCoord4<float>;
using RectF = TRect<float>;
using RectI = TRect<int32_t>;
