#include "Base/Os/DiskFile.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "Base/Rtl/Array.h"

namespace {

std::span<const std::byte> Bytes(std::string_view text) { return std::as_bytes(std::span(text)); }

class DiskFileTest : public testing::Test {
protected:
    DiskFileTest() : m_folder(testing::TempDir() + "tessarine-disk-" + std::to_string(getpid())) {
        std::filesystem::create_directories(m_folder);
    }
    ~DiskFileTest() override { std::filesystem::remove_all(m_folder); }

    const std::filesystem::path m_folder;
};

}  // namespace

TEST_F(DiskFileTest, AFileThatShrinksWhileItIsMappedFailsToRead) {
    const std::string path = m_folder / "file";
    ByteArray bytes;
    bytes.SetCount(100'000);
    bytes.Top() = std::byte(7);
    ASSERT_TRUE(DiskFileReplace(path, bytes));
    const auto file = DiskFileOpen(path, DISK_FILE_READ);
    ASSERT_TRUE(file);
    (*file)->SpeedUpRereads();
    ByteArray read;
    read.SetCount(50'000);
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE((*file)->Read(50'000, read));
        EXPECT_EQ(read.Top(), std::byte(7));
    }
    std::filesystem::resize_file(path, 60'000);
    EXPECT_FALSE((*file)->Read(50'000, read));
    EXPECT_TRUE((*file)->Read(0, read));
}

TEST_F(DiskFileTest, ReplacingKeepsLinksAndRights) {
    const std::string path = m_folder / "file", link = m_folder / "link";
    ASSERT_TRUE(DiskFileReplace(path, Bytes("old")));
    std::filesystem::permissions(path, std::filesystem::perms::owner_all);
    std::filesystem::create_symlink("file", link);
    ASSERT_TRUE(DiskFileReplace(link, Bytes("newer")));
    EXPECT_TRUE(std::filesystem::is_symlink(link));
    EXPECT_EQ(std::filesystem::file_size(path), 5u);
    EXPECT_EQ(std::filesystem::status(path).permissions(), std::filesystem::perms::owner_all);
    EXPECT_FALSE(DiskFileReplace(m_folder / "missing" / "file", Bytes("nowhere")));
    EXPECT_FALSE(DiskFileReplace(m_folder, Bytes("a folder")));
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(m_folder), {}), 2);
}
