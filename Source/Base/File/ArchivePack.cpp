#include "Base/File/ArchivePack.h"

#include <xxh_x86dispatch.h>
#include <zstd.h>

namespace {

// Higher levels take much longer, but hardly save another block.
constexpr int ZSTD_LEVEL = 1;

Result<ByteArray> Decompress(std::span<const std::byte> packed, size_t size) {
    if (ZSTD_getFrameContentSize(packed.data(), packed.size()) != size) return Fail("it is damaged");
    struct Free {
        void operator()(ZSTD_DCtx* context) const { ZSTD_freeDCtx(context); }
    };
    thread_local const std::unique_ptr<ZSTD_DCtx, Free> t_context(ZSTD_createDCtx());
    ByteArray bytes;
    bytes.SetCountRaw(size);
    if (ZSTD_decompressDCtx(t_context.get(), bytes.data(), size, packed.data(), packed.size()) != size)
        return Fail("it is damaged");
    return bytes;
}

}  // namespace

uint64_t ArchiveHash(std::span<const std::byte> bytes, uint64_t seed) {
    return XXH3_64bits_withSeed(bytes.data(), bytes.size(), seed);
}

ByteArray ArchivePack(std::span<const std::byte> bytes) {
    const size_t blockCount = ArchiveCountBlocks(bytes.size());
    if (blockCount < 2) return {};
    ByteArray packed;
    packed.SetCountRaw(ZSTD_compressBound(bytes.size()));
    const size_t size = ZSTD_compress(packed.data(), packed.Count(), bytes.data(), bytes.size(), ZSTD_LEVEL);
    if (ZSTD_isError(size) || ArchiveCountBlocks(size) * 4 > blockCount * 3) return {};
    packed.SetCountRaw(size);
    return packed;
}

Result<ByteArray> ArchiveUnpack(const ArchiveContent& content, ByteArray stored) {
    if (content.size > ARCHIVE_FILE_SIZE_MAX) return Fail("it is damaged");
    Result<ByteArray> bytes =
        content.storedSize == content.size ? std::move(stored) : Decompress(stored, content.size);
    if (bytes && ArchiveHash(*bytes) != content.hash) return Fail("it is damaged");
    return bytes;
}
