// Runs a folder's tests. Tests run side by side, so each process gets a folder of its own for what
// testing::TempDir() names, and takes it away at the end.
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    // A child that a test started again from here keeps its parent's.
    if (std::getenv("TEST_TMPDIR")) return RUN_ALL_TESTS();
    std::string folder = std::filesystem::temp_directory_path() / "tessarine-test-XXXXXX";
    if (!mkdtemp(folder.data())) return EXIT_FAILURE;
    setenv("TEST_TMPDIR", folder.c_str(), 1);
    const int result = RUN_ALL_TESTS();
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
    return result;
}
