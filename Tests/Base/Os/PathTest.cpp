#include "Base/Os/Path.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

TEST(Path, SplitsAndJoins) {
    const struct {
        std::string_view path, folder, name, extension;
    } cases[] = {
        {"a/b.txt", "a", "b.txt", ".txt"},
        {"/b", "/", "b", ""},
        {"a.b/c", "a.b", "c", ""},
        {"", "", "", ""},
        {"C:\\art\\x.tga", "C:\\art", "x.tga", ".tga"},
        {"C:x.tga", "C:", "x.tga", ".tga"},
        {"12:30.jpg", "", "12:30.jpg", ".jpg"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(PathRemoveFileName(c.path), c.folder) << c.path;
        EXPECT_EQ(PathGetFileName(c.path), c.name) << c.path;
        EXPECT_EQ(PathGetExtension(c.path), c.extension) << c.path;
    }
    EXPECT_EQ(PathCombine("a", "b"), "a/b");
    EXPECT_EQ(PathCombine("a/", "b"), "a/b");
    EXPECT_EQ(PathCombine("a", "/b"), "/b");
    EXPECT_EQ(PathSetExtension("a.b/c.txt", ".bmp"), "a.b/c.bmp");
    EXPECT_EQ(PathSetDefaultExtension("a.b/c", ".bmp"), "a.b/c.bmp");
    EXPECT_EQ(PathSetDefaultExtension("c.txt", ".bmp"), "c.txt");
    EXPECT_EQ(PathFromString("..\\b\\.\\c", "/x/a"), "/x/b/c");
    EXPECT_EQ(PathMakeRelative("/x/a", "/x/b/c"), "../b/c");
}

TEST(Path, FindsFiles) {
    const std::string root = testing::TempDir() + "PathFinds[x]";
    std::filesystem::remove_all(root);
    ASSERT_TRUE(PathCreateDirectory(root + "/sub.txt/deep"));
    for (const char* name : {"/B.TXT", "/a.txt", "/.hidden.txt", "/note", "/sub.txt/deep/c.txt"})
        std::ofstream(root + name) << "four";
    std::filesystem::create_directory_symlink("..", root + "/sub.txt/loop");
    EXPECT_FALSE(PathCreateDirectory(root + "/note"));

    auto names = [&](std::string_view pattern, uint32_t flags) {
        std::string all;
        for (const PathEntry& entry : PathFindFiles(root + std::string(pattern), flags))
            all += entry.path.substr(root.size()) + (entry.isDirectory ? "/ " : " ");
        return all;
    };
    EXPECT_EQ(names("/*.txt", PATH_FIND_FILES), "/B.TXT /a.txt ");
    EXPECT_EQ(names("/?.t*t", PATH_FIND_FILES | PATH_FIND_RECURSIVE), "/B.TXT /a.txt /sub.txt/deep/c.txt ");
    EXPECT_EQ(names("/*", PATH_FIND_DIRECTORIES), "/sub.txt/ ");
    EXPECT_EQ(names("/*hid*", PATH_FIND_FILES | PATH_FIND_HIDDEN), "/.hidden.txt ");
    EXPECT_EQ(names("/nothing/*", PATH_FIND_FILES), "");
    const auto found = PathFindFiles(root + "/a.txt", PATH_FIND_FILES);
    ASSERT_EQ(found.Count(), 1u);
    EXPECT_EQ(found[0].size, 4u);
    std::filesystem::remove_all(root);
}
