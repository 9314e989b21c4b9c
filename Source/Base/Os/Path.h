// Paths on disk: UTF-8 text with '/' between folders. Names that come from data files or from people may use
// '\' as well; it separates everywhere here, and PathFromString turns such text into a path that the system
// takes. What an extension is includes its point: ".txt".
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"

// The name alone when it is absolute, or the folder is empty.
std::string PathCombine(std::string_view folder, std::string_view name);
// The full path without "." and ".." steps. Relative text starts at the folder, by default the current one.
std::string PathFromString(std::string_view text, std::string_view folder = {});
// How to get from the folder to the path, with "../" steps where needed.
std::string PathMakeRelative(std::string_view folder, std::string_view path);

// The parts of a path, borrowed from it; empty when there is no such part.
std::string_view PathGetFileName(std::string_view path);
std::string_view PathGetExtension(std::string_view path);
std::string_view PathRemoveFileName(std::string_view path);
std::string_view PathRemoveExtension(std::string_view path);
std::string PathSetExtension(std::string_view path, std::string_view extension);
std::string PathSetDefaultExtension(std::string_view path, std::string_view extension);
// A drive letter makes a path absolute too, so that data files can't slip one past a caller.
bool PathIsRelative(std::string_view path);

// With all parents. A folder that exists already is fine.
Result<void> PathCreateDirectory(const std::string& path);

struct PathEntry {
    std::string path;  // the pattern's folder, then what lies below it
    bool isDirectory;
    uint64_t size;
    uint64_t writeTime;  // file time
};
enum EPathFind : uint32_t {
    PATH_FIND_FILES = 1,
    PATH_FIND_DIRECTORIES = 2,
    PATH_FIND_HIDDEN = 4,  // names that start with a point
    PATH_FIND_RECURSIVE = 16,
};
// What matches the pattern, sorted by path. Only its last part may hold '*' and '?', and upper and lower case
// ASCII letters match each other. A missing folder has no entries.
TArray<PathEntry> PathFindFiles(std::string_view pattern, uint32_t flags);
