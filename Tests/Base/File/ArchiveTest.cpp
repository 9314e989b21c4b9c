#include "Base/File/Archive.h"

#include <gtest/gtest.h>

#include <atomic>
#include <filesystem>
#include <fstream>
#include <random>
#include <thread>

#include "Base/File/ArchiveStore.h"
#include "Tests/Base/File/SimulatedDisk.h"

namespace {

class ArchiveTest : public testing::Test {
protected:
    ArchiveTest() : m_path(testing::TempDir() + "tessarine-archive-" + std::to_string(getpid()) + ".dat") {
        std::filesystem::remove(m_path);
    }
    ~ArchiveTest() override { std::filesystem::remove(m_path); }

    HArchive Open(EArchiveAccess access = ARCHIVE_WRITE) const {
        const bool exists = std::filesystem::exists(m_path);
        const auto archive = exists ? ArchiveOpen(m_path, access) : ArchiveCreate(m_path);
        EXPECT_TRUE(archive) << archive.Error();
        return archive ? *archive : nullptr;
    }

    const std::string m_path;
};

// Different for each number, and as well packable as the number is odd.
ByteArray MakeBytes(uint32_t number, size_t size) {
    std::mt19937 random(number);
    ByteArray bytes;
    bytes.SetCount(size);
    for (std::byte& byte : bytes) byte = std::byte(random() % (number % 2 ? 4 : 256));
    return bytes;
}

bool Reads(const HArchive& archive, const FilePath& path, const ByteArray& bytes) {
    const auto read = FileRead(archive, path);
    return read && *read == bytes;
}

}  // namespace

TEST_F(ArchiveTest, FilesOfEqualContentsShareTheirStorage) {
    const ByteArray shared = MakeBytes(2, 1 << 20);
    const HArchive archive = Open();
    ASSERT_TRUE(FileWrite(archive, 5, shared));
    ASSERT_TRUE(ArchiveCommit(archive));
    const auto size = std::filesystem::file_size(m_path);
    for (const FileId fileId : {3, 9, 7}) ASSERT_TRUE(FileWrite(archive, fileId, shared));
    ASSERT_TRUE(FileWrite(archive, 4, MakeBytes(4, 100)));
    ASSERT_TRUE(ArchiveCommit(archive));
    EXPECT_LT(std::filesystem::file_size(m_path), size + shared.Count() / 2);

    const auto range = [&](FileId fileId) {
        const auto found = FileGetLinkRange(archive, fileId).value_or(FileLinkRange{});
        return std::pair(found.lowest, found.highest);
    };
    EXPECT_EQ(range(7), std::pair(3u, 9u));
    EXPECT_EQ(range(4), std::pair(4u, 4u));
    EXPECT_EQ(range(6), std::pair(0u, 0u));
    ASSERT_TRUE(FileDelete(archive, 3));
    ASSERT_TRUE(FileWrite(archive, 9, MakeBytes(9, 100)));
    EXPECT_EQ(range(7), std::pair(5u, 7u));
    EXPECT_TRUE(Reads(archive, 7, shared));
}

TEST_F(ArchiveTest, StreamsGoWithTheirFile) {
    const HArchive archive = Open();
    for (const uint32_t stream : {0, 2, 11})
        ASSERT_TRUE(FileWrite(archive, {1, stream}, MakeBytes(stream, 100)));
    ASSERT_TRUE(FileDelete(archive, {1, 2}));
    EXPECT_FALSE(FileDelete(archive, {1, 2}));
    EXPECT_TRUE(FileExists(archive, 1) && FileExists(archive, {1, 11}));
    ASSERT_TRUE(FileDelete(archive, 1));
    EXPECT_FALSE(FileExists(archive, {1, 11}));
}

TEST_F(ArchiveTest, ASecondWriterIsTold) {
    HArchive archive = Open();
    ASSERT_TRUE(FileWrite(archive, 1, MakeBytes(1, 100)));
    ASSERT_TRUE(ArchiveCommit(archive));
    const auto second = ArchiveOpen(m_path, ARCHIVE_WRITE);
    EXPECT_EQ(second.ErrorCode(), DISK_FILE_IN_USE);
    EXPECT_EQ(second.Error(), m_path + " is in use by another program");
    const HArchive reader = Open(ARCHIVE_READ);
    EXPECT_TRUE(Reads(reader, 1, MakeBytes(1, 100)));
    EXPECT_FALSE(FileWrite(reader, 2, {}) || FileDelete(reader, 1));
    archive.Close();
    EXPECT_TRUE(ArchiveOpen(m_path, ARCHIVE_WRITE));

    EXPECT_EQ(ArchiveOpen(m_path + "x", ARCHIVE_READ).ErrorCode(), DISK_FILE_MISSING);
    // What the system refuses to open may be good, which what opens and makes no sense isn't.
    EXPECT_EQ(ArchiveOpen(testing::TempDir(), ARCHIVE_WRITE).ErrorCode(), DISK_FILE_OTHER_ERROR);
    std::ofstream(m_path) << "something else";
    const auto other = ArchiveOpen(m_path, ARCHIVE_WRITE);
    EXPECT_FALSE(other);
    EXPECT_EQ(other.ErrorCode(), 0);
    EXPECT_FALSE(ArchiveCreate(m_path));
}

TEST_F(ArchiveTest, ADamagedFileFailsAloneAndIsRepaired) {
    const ByteArray bytes[] = {MakeBytes(0, 9000), MakeBytes(1, 50'000), MakeBytes(2, 70'000)};
    const auto fill = [&](const HArchive& archive) {
        for (FileId i = 0; i < 3; ++i) ASSERT_TRUE(FileWrite(archive, i + 1, bytes[i]));
    };
    fill(Open());
    // Change a byte of file 3, wherever it lies.
    std::stringstream stream;
    stream << std::ifstream(m_path, std::ios::binary).rdbuf();
    std::string image = stream.str();
    const size_t at = image.find(std::string(reinterpret_cast<const char*>(bytes[2].data()), 100));
    ASSERT_NE(at, image.npos);
    image[at + 40'000] ^= 1;
    std::ofstream(m_path, std::ios::binary) << image;

    const HArchive archive = Open();
    const HFile damaged = FileOpen(archive, 3);
    EXPECT_TRUE(FileLockData(damaged).empty());
    EXPECT_TRUE(Reads(archive, 1, bytes[0]) && Reads(archive, 2, bytes[1]));
    EXPECT_EQ(ArchiveVerify(archive), TArray<FilePath>{3});
    const auto removed = ArchiveRepair(archive);
    EXPECT_TRUE(removed && *removed == TArray<FilePath>{3});
    EXPECT_FALSE(FileExists(archive, 3));
    fill(archive);
    EXPECT_TRUE(Reads(archive, 3, bytes[2]));
    EXPECT_TRUE(ArchiveVerify(archive).IsEmpty());
}

TEST_F(ArchiveTest, ALostBeginningCostsOnlyTheFilesThere) {
    for (FileId i = 1; i <= 60; ++i) ASSERT_TRUE(FileWrite(Open(), i, MakeBytes(2 * i, 20'000)));
    std::fstream(m_path) << std::string(256 << 10, 0);
    const HArchive archive = Open();
    ASSERT_TRUE(archive);
    const size_t lostCount = ArchiveVerify(archive).Count();
    EXPECT_TRUE(lostCount > 0 && lostCount < 15) << lostCount;
    EXPECT_TRUE(Reads(archive, 60, MakeBytes(120, 20'000)));
}

TEST_F(ArchiveTest, ARepairWritesTablesAndHeadersAnew) {
    constexpr FileId FILES = 200;
    {
        const HArchive archive = Open();
        for (FileId i = 1; i <= FILES; ++i) ASSERT_TRUE(FileWrite(archive, i, MakeBytes(2 * i, 20'000)));
    }
    // Once the tables and half of the files are lost, once only the headers.
    for (const bool isCut : {true, false}) {
        const HArchive archive = Open();
        if (isCut)
            std::filesystem::resize_file(m_path, std::filesystem::file_size(m_path) / 2);
        else
            for (const uint32_t block : ARCHIVE_HEADER_BLOCKS)
                std::fstream(m_path).seekp(block * ARCHIVE_BLOCK) << "damage";
        ASSERT_TRUE(ArchiveRepair(archive));
        ASSERT_TRUE(FileWrite(archive, FILES + 1, MakeBytes(isCut, 100)) && ArchiveCommit(archive));
        const HArchive second = Open(ARCHIVE_READ);
        ASSERT_TRUE(second);
        EXPECT_TRUE(Reads(second, 1, MakeBytes(2, 20'000)) &&
                    Reads(second, FILES + 1, MakeBytes(isCut, 100)));
        EXPECT_TRUE(ArchiveVerify(second).IsEmpty());
    }
}

// An archive on the disk, opened for writing.
THandle<CArchive> Open(SimulatedDisk& disk) {
    const auto archive = HandleCreate<CArchive>("test.dat", std::make_unique<CSimulatedDiskFile>(disk), true);
    CArchive& object = *HandleGetObject(archive);
    return (disk.seen.IsEmpty() ? object.Create() : object.Load()) ? archive : nullptr;
}

TEST(Archive, ATableBlockIsLostWhenBothCopiesAreAndCostsOnlyItsOwnItems) {
    std::vector<FileId> fileIds(1000);
    std::generate(fileIds.begin(), fileIds.end(), std::mt19937(1));
    SimulatedDisk disk;
    {
        const auto archive = Open(disk);
        for (const FileId fileId : fileIds)
            ASSERT_TRUE(HandleGetObject(archive)->Write(fileId, MakeBytes(fileId, 20)));
    }
    ArchiveHeaderBlock block;
    std::memcpy(&block, disk.seen.data(), sizeof(block));
    const uint32_t first = block.header.tables.first, count = block.header.tables.count;
    const auto countLost = [&](std::initializer_list<uint32_t> damagedBlocks) {
        SimulatedDisk damaged;
        damaged.seen = disk.seen;
        for (const uint32_t each : damagedBlocks)
            damaged.seen[each * size_t{ARCHIVE_BLOCK} + 100] ^= std::byte(1);
        const auto archive = Open(damaged);
        return std::ranges::count_if(fileIds, [&](FileId id) { return !HandleGetObject(archive)->Find(id); });
    };
    ptrdiff_t lostCount = 0;
    for (uint32_t i = 0; i < count; ++i) {
        EXPECT_EQ(countLost({first + i, block.spare.run.first + (i + 1) % count}), 0);
        lostCount += countLost({first + i, block.spare.run.first + i});
    }
    // Each file is named once in each of the two tables.
    EXPECT_EQ(lostCount, 2 * std::ssize(fileIds));
}

// What is damaged makes room for a new archive, and that would cost the player his options.
TEST(Archive, ADiskThatIsAwayForAMomentDoesNotPassForDamage) {
    SimulatedDisk disk;
    ASSERT_TRUE(HandleGetObject(Open(disk))->Write(1, MakeBytes(1, 20)));
    for (size_t readCount = 0; readCount < 5; ++readCount) {
        SCOPED_TRACE(readCount);
        disk.readCount = readCount;
        const auto archive =
            HandleCreate<CArchive>("test.dat", std::make_unique<CSimulatedDiskFile>(disk), true);
        const auto loaded = HandleGetObject(archive)->Load();
        EXPECT_TRUE(loaded ? HandleGetObject(archive)->Find(1).has_value() : loaded.ErrorCode());
    }
}

// The file's last block is then no whole one.
TEST(Archive, ARepairKeepsAFileThatEndsWhereTheArchiveIsCutOff) {
    const ByteArray last = MakeBytes(2, 4'000'001);
    SimulatedDisk disk;
    // The first file leaves a gap for the tables, which the last one doesn't fit into.
    ASSERT_TRUE(HandleGetObject(Open(disk))->Write(1, MakeBytes(4, 3'000'000)));
    ASSERT_TRUE(HandleGetObject(Open(disk))->Delete(1));
    ASSERT_TRUE(HandleGetObject(Open(disk))->Write(2, last));
    const ArchiveContent content = HandleGetObject(Open(disk))->Find(2)->content;
    disk.seen.SetCount(size_t{content.block} * ARCHIVE_BLOCK + content.storedSize);
    EXPECT_TRUE(ArchiveRepair(Open(disk)));
    EXPECT_TRUE(Reads(Open(disk), 2, last));
}

TEST(Archive, AFullDiskCanBeEmptied) {
    for (uint32_t layout = 0; layout < 40; ++layout) {
        SCOPED_TRACE(layout);
        SimulatedDisk disk;
        disk.capacity = (300 + 37 * layout) * ARCHIVE_BLOCK;
        const auto write = [&](CArchive& archive, FileId fileId) {
            return archive.Write(fileId, MakeBytes(2 * fileId, 10 + layout % 3 * (fileId % 5) * 1500));
        };
        FileId count = 0;
        {
            const auto archive = Open(disk);
            CArchive& object = *HandleGetObject(archive);
            while (write(object, count + 1))
                if (++count % (20 + layout * 9) == 0) {
                    ASSERT_TRUE(object.Commit());
                }
        }
        const auto archive = Open(disk);
        CArchive& object = *HandleGetObject(archive);
        for (FileId fileId = 1; fileId <= count; ++fileId) {
            ASSERT_TRUE(object.Delete(fileId));
            if (fileId == layout % 2 || fileId == count) {
                ASSERT_TRUE(object.Commit());
            }
        }
        for (FileId fileId = 1; fileId <= count / 2; ++fileId) ASSERT_TRUE(write(object, fileId));
    }
}

TEST(Archive, AReaderGetsTheNewBytesWhenItsBlocksAreTaken) {
    SimulatedDisk disk;
    ASSERT_TRUE(HandleGetObject(Open(disk))->Write(1, MakeBytes(2, 5000)));
    const auto archive = Open(disk);
    CArchive& object = *HandleGetObject(archive);
    disk.beforeRead = [&] {
        // So much is freed that the commits free the blocks, and other files take them.
        for (FileId i = 0; i < 1500; ++i)
            ASSERT_TRUE(object.Write(1 + i % 3, MakeBytes(2 * i, 5000)) && object.Commit());
    };
    const auto bytes = object.Read(1);
    EXPECT_TRUE(bytes && *bytes == MakeBytes(2 * 1497, 5000));
}

// Whatever is changed, the reader gives right bytes or none, and goes on.
TEST(Archive, SurvivesRandomDamage) {
    constexpr FileId FILES = 300;
    std::vector<ByteArray> files;
    for (FileId i = 0; i <= FILES; ++i) files.push_back(MakeBytes(i, i * 31));
    SimulatedDisk disk;
    // Closed several times, it has its tables in the midst of files.
    for (const FileId first : {1, 100, 200, 300}) {
        const auto archive = Open(disk);
        for (FileId i = first; i < first + 100 && i <= FILES; ++i)
            ASSERT_TRUE(HandleGetObject(archive)->Write(i, files[i]));
    }
    std::mt19937 random(1);
    size_t lostCount = 0;
    for (int round = 0; round < 150; ++round) {
        SimulatedDisk damaged;
        damaged.seen = disk.seen;
        if (round % 8 == 0) damaged.seen.SetCount(random() % disk.seen.Count());
        // Mostly where the headers and tables are.
        const size_t range =
            round % 2 ? damaged.seen.Count() : std::min<size_t>(damaged.seen.Count(), 200'000);
        for (size_t i = random() % 30; i-- > 0 && range;)
            damaged.seen[random() % range] = std::byte(random());

        // Each time it is closed, freed blocks may be used again: none that a file still needs.
        std::vector<bool> isNew(FILES + 1);
        for (const FileId step : {2, 3, 5}) {
            const auto archive = Open(damaged);
            if (!archive) break;
            CArchive& object = *HandleGetObject(archive);
            for (FileId i = 1; i <= FILES; ++i) {
                const auto bytes = object.Read(i);
                lostCount += !bytes;
                EXPECT_TRUE(bytes ? *bytes == files[i] : !isNew[i]);
            }
            for (FileId i = step; i <= FILES; i += step) {
                (void)bool(object.Delete(i));
                isNew[i] = false;
                EXPECT_TRUE(object.Write(i - 1, files[i - 1]));
                isNew[i - 1] = true;
            }
            EXPECT_TRUE(object.Commit());
        }
    }
    EXPECT_GT(lostCount, 0u);
}

TEST_F(ArchiveTest, ThreadsReadWhileOthersWriteAndCommit) {
    constexpr FileId FILES = 20;
    const HArchive archive = Open();
    // A file's bytes are all equal, so that any mixture of two versions shows.
    const auto write = [&](FileId fileId, uint32_t version) {
        ByteArray bytes;
        bytes.SetCount(1000 + version % 7 * 5000);
        std::fill(bytes.begin(), bytes.end(), std::byte(version));
        return bool(FileWrite(archive, fileId, bytes));
    };
    for (FileId i = 1; i <= FILES; ++i) ASSERT_TRUE(write(i, i));
    std::atomic<bool> isDone = false;
    std::atomic<int> badCount = 0;
    {
        std::vector<std::jthread> threads;
        for (uint32_t thread = 0; thread < 2; ++thread)
            threads.emplace_back([&, thread] {
                for (uint32_t i = 0; i < 1500; ++i) badCount += !write(1 + (i * 2 + thread) % FILES, i);
                isDone = true;
            });
        threads.emplace_back([&] {
            while (!isDone) badCount += !ArchiveCommit(archive);
        });
        for (uint32_t thread = 0; thread < 3; ++thread)
            threads.emplace_back([&, thread] {
                for (uint32_t i = thread; !isDone; ++i) {
                    const HFile file = FileOpen(archive, 1 + i % FILES);
                    const auto bytes = FileLockData(file);
                    badCount += bytes.empty() || std::adjacent_find(bytes.begin(), bytes.end(),
                                                                    std::not_equal_to()) != bytes.end();
                }
            });
    }
    EXPECT_EQ(badCount, 0);
    EXPECT_TRUE(ArchiveVerify(archive).IsEmpty());
}

TEST_F(ArchiveTest, ACommitHoldsNoWriteWithoutThoseBeforeIt) {
    constexpr FileId EARLIER = 1, LATER = 2;
    const HArchive archive = Open();
    for (uint32_t round = 1; round <= 5; ++round) {
        // So many changes that the commit takes a while to go through them.
        for (uint32_t i = 0; i < 100'000; ++i) ASSERT_TRUE(FileWrite(archive, LATER + i * 7919 % 2000, {}));
        const ByteArray bytes = MakeBytes(round, 100);
        std::jthread writer([&] {
            std::this_thread::sleep_for(std::chrono::microseconds(300 * round));
            for (const FileId fileId : {EARLIER, LATER}) EXPECT_TRUE(FileWrite(archive, fileId, bytes));
        });
        ASSERT_TRUE(ArchiveCommit(archive));
        writer.join();
        const HArchive disk = Open(ARCHIVE_READ);
        ASSERT_TRUE(Reads(disk, EARLIER, bytes) || !Reads(disk, LATER, bytes));
        ASSERT_TRUE(ArchiveCommit(archive));
    }
}
