// What an archive of 500,000 files costs: the time to open it beside that of reading its tables, and memory.
#include <malloc.h>

#include <filesystem>

#include "Base/File/Archive.h"
#include "Base/File/ArchiveFormat.h"
#include "Base/Os/DiskFile.h"
#include "Benchmarks/Bench.h"

namespace {

constexpr uint32_t FILES = 500'000;

size_t GetAllocatedBytes() {
    const auto info = mallinfo2();
    return info.uordblks + info.hblkhd;
}

}  // namespace

int main() {
    const std::string path = std::filesystem::temp_directory_path() / "tessarine-open-bench.dat";
    std::filesystem::remove(path);
    {
        const auto archive = *ArchiveCreate(path);
        for (uint32_t i = 1; i <= FILES; ++i) {
            const auto written = FileWrite(archive, i * 7, std::as_bytes(std::span(&i, 1)));
            ASSERT(written);
        }
    }
    const double read = BenchSeconds([&] {
        const auto disk = *DiskFileOpen(path, DISK_FILE_READ);
        ArchiveHeader header;
        ASSERT(disk->Read(0, std::as_writable_bytes(std::span(&header, 1))));
        ByteArray tables;
        tables.SetCountRaw(size_t(header.tables.count) * ARCHIVE_BLOCK);
        ASSERT(disk->Read(uint64_t(header.tables.first) * ARCHIVE_BLOCK, tables));
    });
    const double open = BenchSeconds([&] { ASSERT(ArchiveOpen(path, ARCHIVE_WRITE)); });
    BenchReport("Open an archive of 500,000 files", open * 1e3, "ms", open / read,
                "times as long as reading its tables");

    const size_t before = GetAllocatedBytes();
    const auto archive = *ArchiveOpen(path, ARCHIVE_WRITE);
    BenchReport("Memory for a file, reading", double(GetAllocatedBytes() - before) / FILES, "bytes");
    const auto start = std::chrono::steady_clock::now();
    ASSERT(FileWrite(archive, 1, {}));
    const std::chrono::duration<double, std::milli> firstWrite = std::chrono::steady_clock::now() - start;
    BenchReport("Memory for a file, writing", double(GetAllocatedBytes() - before) / FILES, "bytes");
    BenchReport("First change", firstWrite.count(), "ms");
    BenchReport("Find a file",
                BenchSeconds([&] {
                    for (uint32_t i = 0; i < FILES; ++i)
                        BenchKeep(FileExists(archive, (i * 7919u) % FILES * 7));
                }) / FILES *
                    1e9,
                "ns");
    std::filesystem::remove(path);
}
