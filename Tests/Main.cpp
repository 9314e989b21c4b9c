// Runs a folder's tests: those that are linked to it, or those of a module, whose file is the first argument.
// Tests run side by side, so each process gets a folder of its own for all passing files, and takes it away
// at the end.
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <signal.h>

#include <charconv>
#include <cstdlib>
#include <filesystem>

namespace fs = std::filesystem;

// A run that was ended by force leaves its folder, which is named after the process, to a later one.
static void RemoveForsaken(const fs::path& parent, std::string_view prefix) {
    std::error_code ignored;
    for (const fs::directory_entry& entry : fs::directory_iterator(parent, ignored)) {
        const std::string name = entry.path().filename();
        pid_t process = 0;
        if (!name.starts_with(prefix)) continue;
        std::from_chars(name.data() + prefix.size(), name.data() + name.size(), process);
        if (process > 0 && kill(process, 0) != 0 && errno == ESRCH) fs::remove_all(entry, ignored);
    }
}

int main(int argc, char** argv) {
    if (argc > 1 && std::string_view(argv[1]).ends_with(".so") && !dlopen(argv[1], RTLD_NOW)) {
        std::fprintf(stderr, "%s\n", dlerror());
        return EXIT_FAILURE;
    }
    testing::InitGoogleTest(&argc, argv);
    // A child that a test started again from here keeps its parent's.
    if (std::getenv("TEST_TMPDIR")) return RUN_ALL_TESTS();
    const fs::path parent = fs::temp_directory_path();
    const std::string prefix = "TessarineTest.";
    RemoveForsaken(parent, prefix);
    std::string folder = parent / (prefix + std::to_string(getpid()) + ".XXXXXX");
    if (!mkdtemp(folder.data())) return EXIT_FAILURE;
    setenv("TEST_TMPDIR", folder.c_str(), 1);
    setenv("TMPDIR", folder.c_str(), 1);
    const int result = RUN_ALL_TESTS();
    std::error_code ignored;
    fs::remove_all(folder, ignored);
    return result;
}
