#include "Base/Os/Seal.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "Base/Os/DiskFile.h"
#include "Base/Os/Exe.h"
#include "Base/Os/Library.h"
#include "Base/Os/Path.h"

TEST(Seal, LetsNothingOutsideChangeAndNothingStart) {
    namespace fs = std::filesystem;
    const std::string root = testing::TempDir() + "seal", inside = root + "/inside", other = root + "/other";
    fs::remove_all(root);
    for (const std::string& folder : {inside, other}) {
        fs::create_directories(folder);
        std::ofstream(folder + "/file") << "as it was";
    }
    fs::create_symlink(other, inside + "/link");
    fs::create_symlink(other + "/file", inside + "/linked");
    fs::create_symlink("circle", inside + "/circle");  // a place there leads nowhere, and opens nothing
    const std::string library = "libm.so.6";
    std::string libraryPath;
    std::ifstream maps("/proc/self/maps");
    for (std::string line; libraryPath.empty() && std::getline(maps, line);)
        if (line.ends_with('/' + library)) libraryPath = line.substr(line.find('/'));
    EXPECT_TRUE(OsLibrary::Load(libraryPath));
    const std::span<const std::byte> bytes = std::as_bytes(std::span("forged"));

    {
        const COsSeal seal({inside, other + "/named", inside + "/circle/lost"});
        for (const std::string& path : {other + "/file", inside + "/../other/file", inside + "/link/file",
                                        inside + "/linked", inside + "/../inside2"}) {
            EXPECT_FALSE(DiskFileReplace(path, bytes)) << path;
            EXPECT_FALSE(DiskFileOpen(path, DISK_FILE_WRITE)) << path;
            EXPECT_FALSE(DiskFileOpen(path + "2", DISK_FILE_CREATE) && path != inside + "/linked") << path;
            EXPECT_FALSE(DiskFileDelete(path)) << path;
            EXPECT_FALSE(DiskFileMove(path, inside + "/taken")) << path;
            EXPECT_FALSE(PathCreateDirectory(path)) << path;
        }
        EXPECT_FALSE(DiskFileMove(inside + "/file", other + "/given"));
        for (const std::string& path : {inside + "/file", inside + "/new", other + "/named"})
            EXPECT_TRUE(DiskFileReplace(path, bytes)) << path;
        EXPECT_FALSE(ExeStart({"touch", inside + "/started"}));
        EXPECT_FALSE(OsLibrary::Load(libraryPath));
        EXPECT_TRUE(OsLibrary::Load(library));
    }
    EXPECT_EQ(fs::file_size(other + "/file"), 9u);
    EXPECT_EQ(std::distance(fs::directory_iterator(other), {}), 2);
    EXPECT_TRUE(DiskFileReplace(other + "/file", bytes));
    fs::remove_all(root);
}
