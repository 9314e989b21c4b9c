// Reads the counted sections of model files. It remembers a failure: from then on everything that it gives is
// zero or empty, so that a section is read straight through and judged once, at its end.
//
//     const auto meshes = in.ReadEach(header.meshCount, ReadMesh);
//     in.Require(meshes.Count() <= MAX_MESHES);
//     if (!in.IsSound()) return Fail("bad meshes");
#pragma once

#include <cmath>
#include <functional>
#include <limits>

#include "Base/Rtl/ByteCursor.h"
#include "Engine/Model/Format/ModelTrack.h"

class CModelCursor {
public:
    explicit CModelCursor(std::span<const std::byte> bytes) : m_bytes(bytes), m_cursor(bytes) {}

    bool IsSound() const { return m_isSound; }
    bool IsAtEnd() const { return m_cursor.IsAtEnd(); }
    size_t Position() const { return m_cursor.Position(); }
    // What has been read from that position on.
    std::span<const std::byte> Since(size_t position) const {
        return m_bytes.subspan(position, Position() - position);
    }

    // Returns whether all is well so far.
    bool Require(bool condition) { return m_isSound = m_isSound && condition; }
    // For records and arrays that hold nothing but floats. The limit keeps their products finite too.
    template <class... Floats>
    void RequireFinite(const Floats&... floats) {
        (Require(AreFinite(BytesOf(floats))), ...);
    }

    template <class T>
    T Read() {
        return Take(m_cursor.Read<T>());
    }
    template <class T>
    TArray<T> ReadArray(uint64_t count) {
        return Take(m_cursor.ReadArray<T>(count));
    }
    std::span<const std::byte> ReadBytes(uint64_t count) { return Take(m_cursor.ReadBytes(count)); }
    std::span<const std::byte> ReadRest() { return ReadBytes(m_cursor.Remaining()); }
    template <class Char>
    std::basic_string<Char> ReadString() {
        return Take(m_cursor.ReadString<Char>());
    }

    // For records of varying size. The function reads at least a byte, which bounds a count that lies.
    template <class Function>
    void Repeat(uint64_t count, Function&& read) {
        for (uint64_t i = 0; i < count && m_isSound; ++i) read(*this);
    }
    template <class Function>
    auto ReadEach(uint64_t count, Function&& read) {
        TArray<std::invoke_result_t<Function, CModelCursor&>> items;
        Repeat(count, [&](CModelCursor& in) { items.Add(read(in)); });
        return items;
    }

    // The bytes of records that the function only reads past.
    template <class Function>
    std::span<const std::byte> SkipEach(uint64_t count, Function&& skip) {
        const size_t start = Position();
        Repeat(count, skip);
        return Since(start);
    }
    // Reads a 32-bit count into a field that may be narrower, and returns it.
    template <class Field>
    uint64_t MoveCount(Field& field, uint32_t least = 0, uint32_t most = std::numeric_limits<Field>::max()) {
        const uint32_t count = Read<uint32_t>();
        Require(count >= least && count <= most);
        return field = static_cast<Field>(count);
    }

    TArray<int32_t> ReadKeyTimes(uint64_t count) { return Checked(ReadArray<int32_t>(count)); }
    TArray<int32_t> ReadKeySeconds(uint64_t count) {
        TArray<int32_t> times;
        for (const float seconds : ReadArray<float>(count)) times.Add(ModelTicks(seconds));
        return Checked(std::move(times));
    }
    // The values for times that have just been read.
    template <class T>
    TModelTrack<T> ReadKeyValues(TArray<int32_t> times) {
        TArray<T> values = ReadArray<T>(times.Count());
        if constexpr (std::same_as<T, float> || std::same_as<T, Coord3f> || std::same_as<T, Coord4f>)
            RequireFinite(values);
        return {std::move(times), std::move(values)};
    }
    template <class T>
    TModelTrack<T> ReadTrack(uint64_t count) {
        return ReadKeyValues<T>(ReadKeyTimes(count));
    }

    // What may be a ramp over an effect's age: its keys may share a time, and a single one holds throughout.
    template <class T>
    TModelTrack<T> ReadRamp(uint64_t count) {
        TModelTrack<T> ramp = ReadKeyValues<T>(ReadArray<int32_t>(count));
        Require(std::ranges::is_sorted(ramp.times) && HaveShortSpan(ramp.times));
        if (ramp.Count() == 1) ramp.Add(ramp.times[0], T{ramp.values[0]});
        return ramp;
    }

private:
    template <class T>
    T Take(std::optional<T> value) {
        return Require(value.has_value()) ? std::move(*value) : T{};
    }
    template <class T>
    static std::span<const std::byte> BytesOf(const T& value) {
        if constexpr (std::ranges::contiguous_range<T>)
            return std::as_bytes(std::span(value));
        else
            return std::as_bytes(std::span(&value, 1));
    }
    static bool AreFinite(std::span<const std::byte> floats);
    static bool HaveShortSpan(std::span<const int32_t> times);
    TArray<int32_t> Checked(TArray<int32_t> times);

    std::span<const std::byte> m_bytes;
    ByteCursor m_cursor;
    bool m_isSound = true;
};

template <class Indices>
bool ModelAreBelow(const Indices& indices, uint64_t count) {
    return std::ranges::all_of(indices, [&](uint64_t index) { return index < count; });
}
inline bool ModelAreTriangles(std::span<const uint16_t> indices, uint64_t vertexCount) {
    return indices.size() % 3 == 0 && ModelAreBelow(indices, vertexCount);
}
template <class Items, class Member = std::identity>
uint64_t ModelSum(const Items& items, Member member = {}) {
    uint64_t sum = 0;
    for (const auto& item : items) sum += std::invoke(member, item);
    return sum;
}

// The other way: their elements as they lie in memory, one array after the other.
template <class... Arrays>
void ModelWriteArrays(ByteWriter& out, const Arrays&... arrays) {
    (out.WriteBytes(std::as_bytes(std::span(arrays))), ...);
}
