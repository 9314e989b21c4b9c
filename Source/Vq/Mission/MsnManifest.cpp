#include "Vq/Mission/MsnManifest.h"

#include "Base/Rtl/ByteCursor.h"

namespace {

// A byte below CODE_SHORT is the difference − 1. After CODE_SHORT come 16 bits with the difference −
// SHORT_BASE, and after CODE_LONG all 32 bits of the difference.
constexpr uint8_t CODE_SHORT = 254, CODE_LONG = 255;
constexpr uint32_t SHORT_BASE = 255;

void WriteDifference(ByteWriter& writer, uint32_t difference) {
    if (difference - 1 < CODE_SHORT) {
        writer.Write(static_cast<uint8_t>(difference - 1));
    } else if (difference - SHORT_BASE <= UINT16_MAX) {
        writer.Write(CODE_SHORT);
        writer.Write(static_cast<uint16_t>(difference - SHORT_BASE));
    } else {
        writer.Write(CODE_LONG);
        writer.Write(difference);
    }
}

std::optional<uint32_t> ReadDifference(ByteCursor& cursor) {
    const uint8_t code = *cursor.Read<uint8_t>();
    if (code == CODE_LONG) return cursor.Read<uint32_t>();
    if (code != CODE_SHORT) return code + 1u;
    const auto rest = cursor.Read<uint16_t>();
    if (!rest) return std::nullopt;
    return SHORT_BASE + *rest;
}

}  // namespace

ByteArray MsManifestEncode(std::span<const uint32_t> ids) {
    ByteWriter writer;
    // The count is only a hint: a reader goes on to the last byte.
    writer.Write(static_cast<uint16_t>(std::min<size_t>(ids.size(), UINT16_MAX)));
    if (!ids.empty()) writer.Write(ids[0]);
    for (size_t index = 1; index < ids.size(); ++index) WriteDifference(writer, ids[index] - ids[index - 1]);
    return writer.Take();
}

Result<TArray<uint32_t>> MsManifestDecode(std::span<const std::byte> bytes) {
    TArray<uint32_t> ids;
    ByteCursor cursor(bytes);
    if (bytes.empty() || !TRY_OR(cursor.Read<uint16_t>(), "the list ends in its count")) return ids;
    ids.Add(TRY_OR(cursor.Read<uint32_t>(), "the list ends in its first id"));
    while (!cursor.IsAtEnd()) {
        const uint32_t difference = TRY_OR(ReadDifference(cursor), "the list ends in an id");
        ids.Add(ids.Top() + difference);
    }
    return ids;
}
