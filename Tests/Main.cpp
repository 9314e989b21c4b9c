// Runs a folder's tests: those that are linked to it, or those of a module, whose file is the first argument.
// Tests run side by side, so each process gets a folder of its own for what testing::TempDir() names, and
// takes it away at the end.
#include <dlfcn.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

int main(int argc, char** argv) {
    if (argc > 1 && std::string_view(argv[1]).ends_with(".so") && !dlopen(argv[1], RTLD_NOW)) {
        std::fprintf(stderr, "%s\n", dlerror());
        return EXIT_FAILURE;
    }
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
