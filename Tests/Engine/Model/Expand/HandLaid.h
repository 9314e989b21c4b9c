// A compact model laid out by hand, in bare numbers: it shares no record with the expander or with any
// writer.
#pragma once

#include "Base/Rtl/ByteCursor.h"
#include "Base/Services/Riff.h"

struct Raw {
    ByteWriter out;

    template <class T>
    Raw& Put(std::initializer_list<T> values) {
        for (const T value : values) out.Write(value);
        return *this;
    }
    Raw& Bytes(std::initializer_list<uint8_t> values) { return Put(values); }
    Raw& Halves(std::initializer_list<uint16_t> values) { return Put(values); }
    Raw& Words(std::initializer_list<uint32_t> values) { return Put(values); }
    Raw& Floats(std::initializer_list<float> values) { return Put(values); }
    Raw& Zeros(size_t words) {
        while (words--) Words({0});
        return *this;
    }
    operator ByteArray() const { return ByteArray(out.Bytes()); }
};

inline ByteArray HandLaidGeometry() {
    Raw r;
    r.Words({38, 0, 0x7FE, 11, 12, 0})
        .Bytes({1, 1})
        .Halves({1})
        .Bytes({2, 1})
        .Halves({1})
        .Words({1, 0x1040})
        .Floats({0, 0});
    // A light, and its animation: colour and intensity
    r.Words({1}).Bytes({1, 10, 20, 30}).Floats({2, 5, 50, 0, 0, 1});
    r.Words({1, 1, 0, 2, 2, 0, 0}).Floats({0, 0.5f}).Bytes({1, 2, 3, 4, 5, 6}).Floats({0, 0.25f, 7, 8});
    // A material of two layers
    r.Bytes({0x17, 8}).Words({77}).Bytes({0, 2}).Halves({0x8A, 0x3}).Bytes({0, 0xFE}).Words({0, 0});
    r.Bytes({8, 7}).Bytes({0, 1}).Bytes({0x21, 5});
    // A binary one
    r.Bytes({0, 0})
        .Words({0})
        .Bytes({1, 1, 1})
        .Halves({0})
        .Bytes({0x81, 5})
        .Words({2, 78})
        .Bytes({'k', 0})
        .Words({0, 0});
    // Cloth: a strip of two triangles that hangs from two vertices
    r.Words({31 + 24 + 80 + 12 + 3, 1})
        .Words({1, 1, 0})
        .Bytes({0x43})
        .Floats({2})
        .Bytes({6, 1, 1})
        .Halves({4})
        .Words({6});
    r.Halves({2}).Bytes({0}).Halves({1}).Words({1, 0, 0, 0, 0, 0});
    r.Floats({0, 0, 0, 0, 0, 3, 0, 0, 1, 0, 0, 0, 4, 0, 1, 3, 0, 4, 1, 1})
        .Halves({0, 1, 2, 2, 1, 3})
        .Halves({3})
        .Bytes({51});
    // Lightning
    r.Words({1, 1, 1}).Words({4, 0}).Floats({0.1f, 0.2f, 9}).Words({6}).Floats({1, 2, 3, 0.5f}).Words({1, 1});
    r.Words({0, 2}).Floats({0.3f, 1, 2}).Words({1}).Words({1, 9}).Floats({3, 4});
    // A geoset of five vertices in two groups
    r.Words({1})
        .Words({0x20, 1, 3, 5, 1, 2, 3, 1})
        .Halves({0, 1, 4})
        .Floats({0, 0, 0, 1, 0, 0, 2, 0, 0, 3, 0, 0, 4, 5, 6});
    r.Halves({32767, 16383, 32767, 16383 + 0x8000, 0, 0, 0, 0, 0, 0});
    r.Halves({2, 1})
        .Halves({3, 2, 5})
        .Halves({0, 5, 0xFFFF})
        .Halves({0, 32768, 65535, 0, 0, 0, 0, 0, 65535, 65535});
    r.Halves({3, 2}).Bytes({1, 2}).Bytes({0, 0, 1}).Words({4, 100, 200});
    // A collision mesh, and a tagged one
    r.Words({1, 3, 3}).Halves({0, 1, 2}).Floats({0, 0, 0, 1, 0, 0, 0, 1, 0});
    r.Words({1, 99, 3, 1}).Halves({0, 0, 0}).Floats({0, 0, 0});
    // A streak
    r.Words({1, 1})
        .Words({0, 0, 0xFFFFFFFF, 0})
        .Words({9, 0, 0, 1})
        .Zeros(13)
        .Floats({0.4f, 0.02f, 1})
        .Words({77});
    // A visibility list
    r.Words({1, 2, 0, 0, 2, 0});
    // A cloud with two emitters, whose points are out of order, and an obstacle
    r.Words({88 + 160 + 24, 1, 2, 1})
        .Words({1, 1, 0, 79})
        .Floats({8, 0, 0.5f, 1, 2, 3, 4, 5, 6, 1, 2})
        .Zeros(5)
        .Words({2, 1});
    r.Zeros(4).Words({1, 3}).Floats({0.1f, 1, 2, 3, 4, 5, 0, 0, 0, 0, 0, 0, 1, 1});
    r.Zeros(4).Words({0, 4}).Floats({0.2f}).Zeros(13);
    return r.Floats({0, 0, -1, 0, 0.25f}).Words({7});
}

inline ByteArray HandLaidSkeleton() {
    Raw r;
    r.Words({38, 0, 0xFFFA, 11, 12, 2, 2, 0x10}).Floats({0}).Words({55}).Floats({1.5f});
    r.Words({0}).Floats({400, 90, 1}).Words({2}).Floats({5, 6, 7});
    r.Words({2}).Words({21}).Floats({1, 2, 3}).Words({0, 0}).Words({22}).Floats({0, 0, 0}).Words({0, 1});
    // Two bones: one that moves, with the light; its child turns, and has both points
    r.Words({2, 2})
        .Floats({0, 0, 0})
        .Words({0x4000000})
        .Halves({3, 0, 0})
        .Bytes({0x4A, 0x40, 0x05})
        .Floats({0, 0, 0, 1, 1, 1, 2, 2, 2});
    r.Floats({0, 0, -9}).Words({0x200}).Halves({0, 2, 0}).Bytes({0x40, 0x4A});
    r.Bytes({0xBF, 0xFF, 0x03, 0xBF, 0xFF, 0x03, 0xBF, 0xFF, 0x03}).Bytes({0x80, 0x80, 0x02, 0, 0});
    // Action points, and two sequences with one id
    r.Words({2, 50000, 25000}).Bytes({3, 4});
    r.Words({7, 0, 100})
        .Bytes({0, 1})
        .Words({0})
        .Floats({110})
        .Words({7, 200, 300})
        .Bytes({1, 2})
        .Words({40})
        .Floats({0});
    r.Words({1, 7, 0, 0, 1, 2});
    // Sounds: one that never ends, one in the second sequence, one in a third that there isn't; and a key
    r.Words({3, 1}).Words({5, 0xD3BDF2C9}).Bytes({0, 0}).Floats({0}).Halves({0, 0, 0});
    r.Words({30, 7}).Bytes({1, 0}).Floats({900}).Halves({1, 2, 0xFFFD});
    r.Words({30, 7}).Bytes({2, 0}).Floats({0}).Halves({0, 0, 0}).Words({0, 0, 66});
    r.Words({1, 77, 2, 0, 10, 0xFF000000, 0xFFFFFFFF});
    r.Words({1, 0})
        .Floats({0.5f, 0.5f, 0})
        .Words({0x8000000, 80})
        .Halves({2, 0})
        .Bytes({0x40, 0x4A})
        .Floats({0, 0, 0, 1, 0, 0});
    r.Words({1, 78, 2, 0, 10}).Floats({1, 2});
    r.Words({1, 81, 2, 0, 10}).Bytes({3, 4});
    r.Words({1, 82, 2, 0, 10}).Floats({1, 2, 3, 4, 5, 6, 7, 8});
    r.Words({1, 250}).Bytes({0, 0});
    r.Words({1, 31, 2, 1, 0, 50});
    return r.Words({1, 79, 2, 0, 10}).Floats({5, 6});
}

inline ByteArray HandLaidModel() {
    CRiffWriter file(RIFF_TYPE_MODEL);
    file.Set(3000, HandLaidGeometry());
    file.Set(3001, HandLaidSkeleton());
    file.Set(3002, Raw().Words({2, 1}).Bytes({1, 2, 3, 4}).Floats({5, 6, 7}));
    file.Set(3003, Raw().Words({1, 2}).Halves({0x100, 0x100, 0, 0x101, 0x100, 0}));
    for (const uint32_t names : {3004, 3008, 3009}) file.Set(names, Raw().Words({1, 1}).Halves({'a', 0}));
    file.Set(3006, Raw()
                       .Words({1, 1, 9})
                       .Floats({1, 2, 3, 0, 0, 0, 1, 0.8f})
                       .Words({0, 0, 2})
                       .Floats({0, 2, 0.5f, 0.6f}));
    file.Set(3007, Raw().Words({1, 2, 5, 0, 3, 1}).Floats({0, 0, 1, 2}).Bytes({0xEE}));
    return file.Save();
}
