#include "Base/Os/DiskFile.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>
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

TEST_F(DiskFileTest, ReplacingKeepsRightsAndWhatALinkNames) {
    const std::string path = m_folder / "file", link = m_folder / "link";
    ASSERT_TRUE(DiskFileReplace(path, Bytes("old")));
    std::filesystem::permissions(path, std::filesystem::perms::owner_all);
    std::filesystem::create_symlink("file", link);
    ASSERT_TRUE(DiskFileReplace(link, Bytes("somebody's")));
    EXPECT_FALSE(std::filesystem::is_symlink(link));
    EXPECT_EQ(std::filesystem::file_size(path), 3u);
    ASSERT_TRUE(DiskFileReplace(path, Bytes("newer")));
    EXPECT_EQ(std::filesystem::file_size(path), 5u);
    EXPECT_EQ(std::filesystem::status(path).permissions(), std::filesystem::perms::owner_all);
    // The old one stays when the disk has no room for the new one.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    const rlimit fourBytes = {4, limit.rlim_max};
    setrlimit(RLIMIT_FSIZE, &fourBytes);
    EXPECT_EQ(DiskFileReplace(path, Bytes("newest")).ErrorCode(), DISK_FILE_FULL);
    setrlimit(RLIMIT_FSIZE, &limit);
    EXPECT_EQ(std::filesystem::file_size(path), 5u);
    EXPECT_FALSE(DiskFileReplace(m_folder / "missing" / "file", Bytes("nowhere")));
    EXPECT_FALSE(DiskFileReplace(m_folder, Bytes("a folder")));
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(m_folder), {}), 2);
}
