// What the layers' chunks of a map file are made of: a magic number with a version, tagged sub-chunks, plain
// records and counted lists. Any thread; nothing reads past the cursor's end.
//
//     TRY(MsReadSignature<uint32_t>(cursor, LAMPS_MAGIC, LAMPS_VERSION));
//     TRY(MsChunkRead(MAP_STAGE_STRIP, cursor, TAG_LAMPS));
//     const TArray<Lamp> lamps = TRY(MsReadList<uint16_t, Lamp>(cursor));
//
//     MsWriteSignature<uint32_t>(writer, LAMPS_MAGIC, LAMPS_VERSION);
//     MsChunkWrite(MAP_STAGE_BLOAT, writer, TAG_LAMPS, [&] { MsWriteList<uint16_t>(writer, lamps); });
//     MsChunkWrite(MAP_STAGE_BLOAT, writer, MS_TAG_END);
#pragma once

#include <limits>

#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Result.h"

// The editor's data, the compact form that is downloaded, and the expanded form that is loaded.
enum EMapStage { MAP_STAGE_RAW, MAP_STAGE_STRIP, MAP_STAGE_BLOAT, MAP_STAGES };

constexpr uint8_t MS_TAG_END = 255;

// Plain records. They lie in the file as they do in memory, so those with odd sizes are packed.
template <class T>
Result<T> MsRead(ByteCursor& cursor) {
    return TRY_OR(cursor.Read<T>(), "record cut short");
}
template <class T>
Result<TArray<T>> MsReadArray(ByteCursor& cursor, uint64_t count) {
    return TRY_OR(cursor.ReadArray<T>(count), "list cut short");
}
Result<std::span<const std::byte>> MsReadBytes(ByteCursor& cursor, uint64_t count);

// A count, and as many records. When these don't fit, the cursor stands behind the count.
template <class Count, class T>
Result<TArray<T>> MsReadList(ByteCursor& cursor) {
    return MsReadArray<T>(cursor, TRY(MsRead<Count>(cursor)));
}
template <class Count, class Range>
void MsWriteList(ByteWriter& writer, const Range& items) {
    ASSERT(std::size(items) <= std::numeric_limits<Count>::max());
    writer.Write(static_cast<Count>(std::size(items)));
    writer.WriteBytes(std::as_bytes(std::span(items)));
}

// A 32-bit magic number, and a version of the given width.
template <class Version>
Result<void> MsReadSignature(ByteCursor& cursor, uint32_t magic, std::type_identity_t<Version> version) {
    if (cursor.Read<uint32_t>() != magic) return Fail("wrong magic number");
    if (cursor.Read<Version>() != version) return Fail("wrong version");
    return {};
}
template <class Version>
void MsWriteSignature(ByteWriter& writer, uint32_t magic, std::type_identity_t<Version> version) {
    writer.Write(magic);
    writer.Write(version);
}

// A sub-chunk opens with its tag. In every stage but the Stripped one, its length follows.
struct MsChunkHeader {
    uint8_t tag;
    uint32_t length;  // lies within the data; 0 in the Stripped stage
};

// Reading a header leaves the cursor at the content.
Result<MsChunkHeader> MsChunkReadAny(EMapStage stage, ByteCursor& cursor);
Result<MsChunkHeader> MsChunkRead(EMapStage stage, ByteCursor& cursor, uint8_t tag);
// When the next sub-chunk is another one, or doesn't fit, the cursor stays where it was.
std::optional<MsChunkHeader> MsChunkReadOptional(EMapStage stage, ByteCursor& cursor, uint8_t tag);
// Passes a whole sub-chunk. Not in the Stripped stage.
Result<void> MsChunkSkip(EMapStage stage, ByteCursor& cursor);
// A sub-chunk that holds a 16-bit count and as many 32-bit entries.
Result<TArray<uint32_t>> MsChunkReadList32(EMapStage stage, ByteCursor& cursor, uint8_t tag);

// Writes a header, and returns where the content begins. Until it is ended the sub-chunk is empty.
size_t MsChunkWrite(EMapStage stage, ByteWriter& writer, uint8_t tag);
void MsChunkEnd(EMapStage stage, ByteWriter& writer, size_t content);

template <std::invocable WriteContent>
void MsChunkWrite(EMapStage stage, ByteWriter& writer, uint8_t tag, WriteContent&& writeContent) {
    const size_t content = MsChunkWrite(stage, writer, tag);
    writeContent();
    MsChunkEnd(stage, writer, content);
}
void MsChunkWrite(EMapStage stage, ByteWriter& writer, uint8_t tag, std::span<const std::byte> content);
