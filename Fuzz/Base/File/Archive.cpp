// An archive whose tables lie, with checksums that hide it. The input is a list of changes to what the
// archive says of itself: a 16-bit number of a 32-bit word, and its new value.
#include "Base/File/ArchivePack.h"
#include "Base/File/ArchiveStore.h"
#include "Base/Rtl/ByteCursor.h"
#include "Fuzz/Fuzz.h"
#include "Tests/Base/File/SimulatedDisk.h"

namespace {

constexpr FileId FILES = 30;

template <class T>
T* At(ByteArray& image, uint64_t block) {
    const uint64_t offset = block * ARCHIVE_BLOCK;
    return offset + ARCHIVE_BLOCK <= image.Count() ? reinterpret_cast<T*>(image.data() + offset) : nullptr;
}

// Calls `visit` with each block of the tables and each record, and the seed of its checksum.
template <class Visit>
void ForEachBlock(ByteArray& image, Visit&& visit) {
    const ArchiveHeader header = *At<ArchiveHeader>(image, 0);
    for (uint32_t i = 0; i < std::min(header.tables.count, 100u); ++i)
        visit(uint64_t(header.tables.first) + i, header.salt + i);
    uint32_t block = header.firstRecord;
    for (int i = 0; i < 10 && At<ArchiveRecord>(image, block); ++i) {
        visit(block, header.salt);
        block = At<ArchiveRecord>(image, block)->next;
    }
}

void Seal(ByteArray& image) {
    ForEachBlock(image, [&](uint64_t block, uint64_t seed) {
        // Records and the tables' blocks have their checksum at the same place.
        auto* record = At<ArchiveRecord>(image, block);
        if (record) record->checksum = ArchiveGetChecksum(*record, seed);
    });
    for (const uint32_t block : ARCHIVE_HEADER_BLOCKS) {
        auto* header = At<ArchiveHeader>(image, block);
        header->checksum = ArchiveGetChecksum(*header);
    }
}

struct Base {
    SimulatedDisk disk;
    TArray<uint64_t> words;  // offsets of what the input may change
};

const Base& GetBase() {
    static const Base s_base = [] {
        Base base;
        for (const bool isNew : {true, false}) {
            auto file = std::make_unique<CSimulatedDiskFile>(base.disk);
            CSimulatedDiskFile& program = *file;
            const auto archive = HandleCreate<CArchive>("fuzz.dat", std::move(file), true);
            CArchive& object = *HandleGetObject(archive);
            ASSERT(isNew ? object.Create() : object.Load());
            for (FileId i = 1; i <= FILES; ++i) {
                ByteArray bytes;
                bytes.SetCount(i * (isNew ? 500 : 400));
                ASSERT(object.Write({i, i % 3}, bytes));
                if (!isNew && i % 10 == 0) ASSERT(object.Commit());
            }
            if (!isNew) program.Kill();  // leaves a chain of records
        }
        const auto addWords = [&](uint64_t block, uint64_t) {
            for (uint64_t i = 0; i < ARCHIVE_BLOCK; i += 4) base.words.Add(block * ARCHIVE_BLOCK + i);
        };
        for (const uint32_t block : ARCHIVE_HEADER_BLOCKS) addWords(block, 0);
        ForEachBlock(base.disk.seen, addWords);
        return base;
    }();
    return s_base;
}

}  // namespace

void FuzzInput(std::span<const std::byte> input) {
    SimulatedDisk disk;
    disk.seen = GetBase().disk.seen;
    ByteCursor cursor(input);
    while (const auto word = cursor.Read<uint16_t>()) {
        const uint32_t value = cursor.Read<uint32_t>().value_or(0);
        std::memcpy(disk.seen.data() + GetBase().words[*word % GetBase().words.Count()], &value,
                    sizeof(value));
    }
    Seal(disk.seen);
    for (int i = 0; i < 2; ++i) {
        const auto archive =
            HandleCreate<CArchive>("fuzz.dat", std::make_unique<CSimulatedDiskFile>(disk), true);
        CArchive& object = *HandleGetObject(archive);
        if (!object.Load()) return;
        object.Verify();
        for (FileId fileId = 1; fileId <= FILES; ++fileId) {
            object.GetLinkRange(fileId);
            (void)bool(object.Read({fileId, fileId % 3}));
            if (fileId % 2) (void)bool(object.Delete(fileId));
            if (fileId % 7 == 0) (void)bool(object.Write(fileId, input));
        }
        (void)bool(object.Commit());
    }
}

std::vector<ByteArray> FuzzSeeds() {
    ByteWriter writer;
    writer.Write(uint16_t(3));
    writer.Write(uint32_t(1));
    return {writer.Take()};
}
