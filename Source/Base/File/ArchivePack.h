// How contents are hashed, packed and checked. No state: any thread may call.
#pragma once

#include "Base/File/ArchiveFormat.h"
#include "Base/Rtl/Result.h"

constexpr uint32_t ARCHIVE_FILE_SIZE_MAX = 1u << 30;

uint64_t ArchiveHash(std::span<const std::byte> bytes, uint64_t seed = 0);
// What the checksum field should say, which is the header's last one and the first one of other blocks.
inline uint64_t ArchiveGetChecksum(const ArchiveHeader& header) {
    return ArchiveHash(std::as_bytes(std::span(&header, 1)).first(offsetof(ArchiveHeader, checksum)));
}
inline uint64_t ArchiveGetChecksum(const ArchiveSpareTables& spare, uint64_t salt) {
    return ArchiveHash(std::as_bytes(std::span(&spare.run, 1)), salt);
}
template <class Block>
uint64_t ArchiveGetChecksum(const Block& block, uint64_t seed) {
    return ArchiveHash(std::as_bytes(std::span(&block, 1)).subspan(sizeof(block.checksum)), seed);
}

// The packed bytes, or nothing when packing doesn't save at least a quarter of the blocks.
ByteArray ArchivePack(std::span<const std::byte> bytes);
// What the file holds, from what is stored. Fails when it isn't what was written.
Result<ByteArray> ArchiveUnpack(const ArchiveContent& content, ByteArray stored);
