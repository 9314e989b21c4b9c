#include "Engine/Map/Base/MsChunk.h"

Result<std::span<const std::byte>> MsReadBytes(ByteCursor& cursor, uint64_t count) {
    return TRY_OR(cursor.ReadBytes(count), "data cut short");
}

Result<MsChunkHeader> MsChunkReadAny(EMapStage stage, ByteCursor& cursor) {
    const auto tag = cursor.Read<uint8_t>();
    if (!tag) return Fail("a sub-chunk is missing");
    if (stage == MAP_STAGE_STRIP) return MsChunkHeader{*tag, 0};
    const auto length = cursor.Read<uint32_t>();
    if (!length || *length > cursor.Remaining()) return Fail("sub-chunk %u cut short", *tag);
    return MsChunkHeader{*tag, *length};
}

Result<MsChunkHeader> MsChunkRead(EMapStage stage, ByteCursor& cursor, uint8_t tag) {
    Result<MsChunkHeader> header = MsChunkReadAny(stage, cursor);
    if (header && header->tag != tag) return Fail("sub-chunk %u stands in place of %u", header->tag, tag);
    return header;
}

std::optional<MsChunkHeader> MsChunkReadOptional(EMapStage stage, ByteCursor& cursor, uint8_t tag) {
    ByteCursor ahead = cursor;
    const Result<MsChunkHeader> header = MsChunkRead(stage, ahead, tag);
    if (!header) return {};
    cursor = ahead;
    return *header;
}

Result<void> MsChunkSkip(EMapStage stage, ByteCursor& cursor) {
    ASSERT(stage != MAP_STAGE_STRIP);
    cursor.Skip(TRY(MsChunkReadAny(stage, cursor)).length);
    return {};
}

Result<TArray<uint32_t>> MsChunkReadList32(EMapStage stage, ByteCursor& cursor, uint8_t tag) {
    TRY(MsChunkRead(stage, cursor, tag));
    return MsReadList<uint16_t, uint32_t>(cursor);
}

size_t MsChunkWrite(EMapStage stage, ByteWriter& writer, uint8_t tag) {
    writer.Write(tag);
    if (stage != MAP_STAGE_STRIP) writer.Write(uint32_t{0});
    return writer.Position();
}

void MsChunkEnd(EMapStage stage, ByteWriter& writer, size_t content) {
    if (stage == MAP_STAGE_STRIP) return;
    writer.Patch(content - sizeof(uint32_t), static_cast<uint32_t>(writer.Position() - content));
}

void MsChunkWrite(EMapStage stage, ByteWriter& writer, uint8_t tag, std::span<const std::byte> content) {
    MsChunkWrite(stage, writer, tag, [&] { writer.WriteBytes(content); });
}
