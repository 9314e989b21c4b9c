#include "Base/File/File.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "Base/File/Archive.h"
#include "Base/File/PendingFile.h"
#include "Tests/LogCapture.h"

namespace {

std::span<const std::byte> Bytes(std::string_view text) { return std::as_bytes(std::span(text)); }
std::string Text(std::span<const std::byte> bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

// A folder of its own for each test.
class FileTest : public testing::Test {
protected:
    FileTest() : m_folder(testing::TempDir() + "/tessarine-" + std::to_string(getpid())) {
        std::filesystem::remove_all(m_folder);
        std::filesystem::create_directories(m_folder);
    }
    ~FileTest() override {
        ArchiveSetDefault(nullptr);
        std::filesystem::remove_all(m_folder);
    }
    std::string Path(const char* name) const { return m_folder + "/" + name; }

    std::string m_folder;
};

}  // namespace

TEST(FilePath, ReadsAndWritesTheCodedForm) {
    const struct {
        FilePath path;
        std::u16string coded;
    } cases[] = {
        {1, u"\u0100\u0100"},
        {65280, u"\uFFFF\u0100"},
        {65281, u"\u0100\u0101"},
        {FilePath(0x1234, 11), u"\u1333\u0100\u010B"},
        {0xFE010000, u"\uFFFF\uFFFF"},
        {FilePath::FromDisk("art/fire.dds"), u"art/fire.dds"},
        {FilePath::FromDisk("\u5730\u56FE"), u"./\u5730\u56FE"},
    };
    for (const auto& [path, coded] : cases) {
        EXPECT_EQ(path.GetCoded(), coded);
        EXPECT_TRUE(!path.IsArchive() || FilePath(coded) == path);
    }
    EXPECT_EQ(FilePath(0xFE010001).GetCoded(), u"");
    EXPECT_EQ(FilePath(u"art\\fire.dds"), FilePath::FromDisk("art/fire.dds"));
    EXPECT_TRUE(FilePath(u"").IsEmpty());
    EXPECT_EQ(FilePath(0x1234).GetDisplayName(), "0x001234");
}

TEST_F(FileTest, ReadsAndReplacesFilesOnDisk) {
    const FilePath path = FilePath::FromDisk(Path("template.txt"));
    EXPECT_FALSE(FileExists(path));
    EXPECT_FALSE(FileOpen(path));
    EXPECT_FALSE(FileRead(path));
    EXPECT_FALSE(FileOpen(FilePath::FromDisk(m_folder)));
    ASSERT_TRUE(FileWrite(path, Bytes("first and longer")));
    ASSERT_TRUE(FileWrite(path, Bytes("\xEF\xBB\xBFz\xC3\xBCrich")));
    const HFile file = FileOpen(path);
    EXPECT_EQ(FileLockText(file), u"z\u00FCrich");
    EXPECT_TRUE(FileIsReady(file));
    ASSERT_TRUE(FileWrite(path, Bytes({"\xFE\xFF\0A\0", 5})));
    EXPECT_EQ(FileLockText(FileOpen(path)), u"A");
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(m_folder), {}), 1);
    ASSERT_TRUE(FileDelete(path));
    EXPECT_FALSE(FileExists(path));
    EXPECT_FALSE(FileDelete(path));
}

TEST_F(FileTest, ADamagedFileComesAnewForWhoNeedsIt) {
    const auto archive = ArchiveCreate(Path("main.dat"));
    ASSERT_TRUE(archive);
    ArchiveSetDefault(*archive);
    for (const FilePath& path : {FilePath(16), FilePath(16, 1), FilePath(16, 2), FilePath(17), FilePath(18)})
        ASSERT_TRUE(
            FileWrite(path, Bytes("old " + path.GetDisplayName() + "," + std::to_string(path.GetStream()))));
    const auto damage = [&](std::string_view text) {
        std::stringstream image;
        image << std::ifstream(Path("main.dat")).rdbuf();
        std::fstream(Path("main.dat")).seekp(static_cast<std::streamoff>(image.str().find(text))) << "damage";
    };

    // What was made from another stream is made again.
    FileSetRemaker([](FileId fileId) { return FileWrite({fileId, 1}, Bytes("made")); });
    damage("old 0x000010,1");
    EXPECT_EQ(FileLockText(FileOpen({16, 1})), u"made");
    EXPECT_EQ(Text(*FileRead({16, 2})), "old 0x000010,2");
    FileSetRemaker(nullptr);

    // The rest is supplied, and who can't go on without it waits. Nobody throws away what can't be supplied.
    struct : IFileSupplier {
        bool Request(FileId fileId) override { return fileId == 17; }
        bool Replace(FileId fileId) override {
            if (!Request(fileId) || !FileDropDamaged({}, fileId)) return Request(fileId);
            delivery = std::jthread([fileId] {
                std::this_thread::sleep_for(std::chrono::milliseconds(30));
                EXPECT_TRUE(FileWrite(fileId, Bytes("new")));
            });
            return true;
        }
        std::jthread delivery;
    } supplier;
    FileSetSupplier(&supplier);
    damage("old 0x000011");
    damage("old 0x000012");
    const HFile file = FileOpen(17);
    EXPECT_EQ(Text(FileLockData(file)), "new");
    CLogCapture log;
    for (int i = 0; i < 3; ++i) EXPECT_FALSE(FileRead(18));
    EXPECT_EQ(std::ranges::count(log.Take(), '\n'), 1);
    EXPECT_TRUE(FileExists(18));
    FileSetSupplier(nullptr);
}

TEST_F(FileTest, AFileThatComesBetweenTwoLooksIsThere) {
    ArchiveSetDefault(*ArchiveCreate(Path("main.dat")));
    struct : IFileSupplier {
        bool Request(FileId) override { return true; }
        // As if another thread had written it just now.
        bool SupplyAtOnce(FileId fileId) override {
            EXPECT_TRUE(FileWrite(fileId, Bytes("new")));
            return false;
        }
    } supplier;
    FileSetSupplier(&supplier);
    EXPECT_EQ(FileLockText(FileOpen(16)), u"new");
    FileSetSupplier(nullptr);
}

TEST_F(FileTest, FindsFilesInTheDefaultAndTheMountedArchives) {
    EXPECT_FALSE(FileWrite(FilePath(1), Bytes("nowhere")));
    {
        const auto old = ArchiveCreate(Path("old.dat")), patch = ArchiveCreate(Path("patch.dat"));
        ASSERT_TRUE(old && patch);
        for (const FileId fileId : {1, 2, 3}) ASSERT_TRUE(FileWrite(*old, fileId, Bytes("old")));
        for (const FileId fileId : {1, 2}) ASSERT_TRUE(FileWrite(*patch, fileId, Bytes("patch")));
    }
    const auto archive = ArchiveCreate(Path("main.dat"));
    const auto old = ArchiveOpen(Path("old.dat"), ARCHIVE_READ);
    const auto patch = ArchiveOpen(Path("patch.dat"), ARCHIVE_READ);
    ASSERT_TRUE(archive && old && patch);
    ArchiveSetDefault(*archive);
    ArchiveMount(*old);
    ArchiveMount(*patch);
    ASSERT_TRUE(FileWrite(FilePath(1), Bytes("main")));
    EXPECT_EQ(Text(*FileRead(FilePath(1))), "main");
    EXPECT_EQ(Text(*FileRead(FilePath(2))), "patch");
    EXPECT_EQ(Text(*FileRead(FilePath(3))), "old");
    EXPECT_FALSE(FileExists(FilePath(3, 1)));
    ArchiveUnmount(*patch);
    ArchiveUnmount(*old);
    EXPECT_FALSE(FileOpen(3));
}
