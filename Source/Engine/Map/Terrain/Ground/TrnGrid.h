// A value for each sample of a terrain, row by row from the north. A terrain of n tiles a side has n + 1
// samples: files hold the first n, and the last column and row repeat the ones before them.
//
//     for (int32_t y = 0; y <= heights.GetDims().y; ++y)
//         for (const float height : heights.GetRow(y)) ...
#pragma once

#include "Base/Rtl/ByteCursor.h"
#include "Engine/Map/Base/CellWindow.h"
#include "Engine/Map/Base/MapParams.h"

template <class T>
class TTrnGrid {
public:
    TTrnGrid() = default;
    // All zero.
    explicit TTrnGrid(Coord2i dims) : m_dims(dims) { m_values.SetCount(GetStride() * (dims.y + 1)); }

    Coord2i GetDims() const { return m_dims; }  // in tiles
    size_t GetStride() const { return m_dims.x + 1; }
    bool Contains(Coord2i sample) const {
        return MathRectContains({0, 0, m_dims.x + 1, m_dims.y + 1}, sample);
    }

    T& operator[](Coord2i sample) {
        ASSERT(Contains(sample));
        return m_values.data()[sample.y * GetStride() + sample.x];
    }
    const T& operator[](Coord2i sample) const { return const_cast<TTrnGrid&>(*this)[sample]; }
    // The nearest sample that there is.
    const T& GetClamped(Coord2i sample) const {
        return (*this)[{std::clamp(sample.x, 0, m_dims.x), std::clamp(sample.y, 0, m_dims.y)}];
    }
    std::span<const T> GetRow(int32_t y) const { return {&(*this)[{0, y}], GetStride()}; }
    std::span<T> GetAll() { return m_values; }
    std::span<const T> GetAll() const { return m_values; }

    void FillBorder() {
        for (int32_t y = 0; y < m_dims.y; ++y) (*this)[{m_dims.x, y}] = (*this)[{m_dims.x - 1, y}];
        std::ranges::copy(GetRow(m_dims.y - 1), &(*this)[{0, m_dims.y}]);
    }

    // Files hold one chunk after the other, each row by row. Reading fills the border too.
    size_t GetStoredSize() const { return sizeof(T) * m_dims.x * m_dims.y; }
    void ReadChunks(std::span<const std::byte> bytes) {
        ASSERT(bytes.size() == GetStoredSize());
        ForEachStoredRow([&](Coord2i first) {
            std::memcpy(&(*this)[first], bytes.data(), CHUNK_SIZE * sizeof(T));
            bytes = bytes.subspan(CHUNK_SIZE * sizeof(T));
        });
        FillBorder();
    }
    void WriteChunks(ByteWriter& writer) const {
        ForEachStoredRow(
            [&](Coord2i first) { writer.WriteBytes(std::as_bytes(std::span(&(*this)[first], CHUNK_SIZE))); });
    }

    bool operator==(const TTrnGrid&) const = default;

private:
    template <class Visitor>
    void ForEachStoredRow(Visitor&& visit) const {
        MapForEachCell({0, 0, m_dims.x / CHUNK_SIZE, m_dims.y / CHUNK_SIZE}, [&](Coord2i chunk) {
            for (int32_t row = 0; row < CHUNK_SIZE; ++row) visit(chunk * CHUNK_SIZE + Coord2i{0, row});
        });
    }

    Coord2i m_dims{};
    TArray<T> m_values;
};
