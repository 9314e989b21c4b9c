#include "Base/Os/Path.h"

#include <chrono>
#include <filesystem>

#include "Base/Os/Seal.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"
#include "Base/Rtl/Time.h"

namespace {

constexpr std::string_view SEPARATORS = "/\\";

bool HasDrive(std::string_view path) {
    return path.size() >= 2 && path[1] == ':' && StrCharToUpper(path[0]) >= 'A' &&
           StrCharToUpper(path[0]) <= 'Z';
}

size_t FileNameStart(std::string_view path) {
    const size_t separator = path.find_last_of(SEPARATORS);
    if (separator != path.npos) return separator + 1;
    return HasDrive(path) ? 2 : 0;
}

bool Matches(std::string_view name, std::string_view pattern) {
    // Where to go on when a mismatch lets the last star take one more character.
    size_t at = 0, star = pattern.npos, retry = 0;
    for (size_t i = 0; i < name.size();) {
        if (at < pattern.size() && pattern[at] == '*') {
            star = at++;
            retry = i;
        } else if (at < pattern.size() &&
                   (pattern[at] == '?' || StrCharToUpper(pattern[at]) == StrCharToUpper(name[i]))) {
            ++at, ++i;
        } else if (star != pattern.npos) {
            at = star + 1;
            i = ++retry;
        } else {
            return false;
        }
    }
    return pattern.find_first_not_of('*', at) == pattern.npos;
}

uint64_t FileTime(std::filesystem::file_time_type time) {
    const auto unix = std::chrono::file_clock::to_sys(time).time_since_epoch();
    return TimeUnixToFileTime(std::chrono::duration_cast<std::chrono::nanoseconds>(unix).count());
}

// A name that was found in the folder is one, also if it looks like an absolute path: "E: healer.txt".
std::string PathOfEntry(std::string_view folder, std::string_view name) {
    std::string path(folder);
    if (!path.empty() && !name.empty() && SEPARATORS.find(path.back()) == SEPARATORS.npos) path += '/';
    return path += name;
}

void FindIn(const std::string& folder, std::string_view pattern, uint32_t flags, TArray<PathEntry>& found) {
    std::error_code error;
    std::filesystem::directory_iterator at(folder.empty() ? "." : folder, error), end;
    for (; !error && at != end; at.increment(error)) {
        const std::string name = at->path().filename();
        if (name[0] == '.' && !(flags & PATH_FIND_HIDDEN)) continue;
        std::error_code gone;  // or a link to nowhere: either way there is no such entry
        const bool isDirectory = at->is_directory(gone);
        const std::string path = PathOfEntry(folder, name);
        if ((flags & (isDirectory ? PATH_FIND_DIRECTORIES : PATH_FIND_FILES)) && Matches(name, pattern)) {
            const uint64_t size = isDirectory ? 0 : at->file_size(gone);
            const auto writeTime = at->last_write_time(gone);
            if (!gone) found.Add({path, isDirectory, size, FileTime(writeTime)});
        }
        // A link to a folder above would never end.
        if (isDirectory && (flags & PATH_FIND_RECURSIVE) && !at->is_symlink(gone))
            FindIn(path, pattern, flags, found);
    }
    if (error && error != std::errc::no_such_file_or_directory && error != std::errc::not_a_directory)
        LogPrintf(LOG_ERROR, "PathFindFiles(%s) failed: %s", folder, error.message());
}

}  // namespace

std::string PathCombine(std::string_view folder, std::string_view name) {
    return PathIsRelative(name) ? PathOfEntry(folder, name) : std::string(name);
}

std::string PathFromString(std::string_view text, std::string_view folder) {
    std::string path = PathCombine(folder, text);
    std::replace(path.begin(), path.end(), '\\', '/');
    std::error_code error;
    path = std::filesystem::absolute(path.empty() ? "." : path, error).lexically_normal();
    if (path.size() > 1 && path.back() == '/') path.pop_back();
    return path;
}

std::string PathMakeRelative(std::string_view folder, std::string_view path) {
    return std::filesystem::path(PathFromString(path)).lexically_relative(PathFromString(folder));
}

std::string_view PathGetFileName(std::string_view path) { return path.substr(FileNameStart(path)); }

std::string_view PathGetExtension(std::string_view path) {
    const std::string_view name = PathGetFileName(path);
    const size_t point = name.rfind('.');
    return point == name.npos ? std::string_view() : name.substr(point);
}

std::string_view PathRemoveFileName(std::string_view path) {
    size_t length = FileNameStart(path);
    if (length > 1 && SEPARATORS.find(path[length - 1]) != SEPARATORS.npos) --length;
    return path.substr(0, length);
}

std::string_view PathRemoveExtension(std::string_view path) {
    return path.substr(0, path.size() - PathGetExtension(path).size());
}

std::string PathSetExtension(std::string_view path, std::string_view extension) {
    return std::string(PathRemoveExtension(path)).append(extension);
}

std::string PathSetDefaultExtension(std::string_view path, std::string_view extension) {
    return PathGetExtension(path).empty() ? PathSetExtension(path, extension) : std::string(path);
}

bool PathIsRelative(std::string_view path) {
    return path.empty() || (SEPARATORS.find(path[0]) == SEPARATORS.npos && !HasDrive(path));
}

Result<void> PathCreateDirectory(const std::string& path) {
    TRY(OsCheckChange(path));
    std::error_code error;
    std::filesystem::create_directories(path, error);
    // An existing file of that name is no error to the library.
    if (!error && !path.empty() && !std::filesystem::is_directory(path, error) && !error)
        error = std::make_error_code(std::errc::not_a_directory);
    if (error) return Fail("can't create the folder %s: %s", path, error.message());
    return {};
}

TArray<PathEntry> PathFindFiles(std::string_view pattern, uint32_t flags) {
    TArray<PathEntry> found;
    FindIn(std::string(PathRemoveFileName(pattern)), PathGetFileName(pattern), flags, found);
    std::sort(found.begin(), found.end(),
              [](const PathEntry& a, const PathEntry& b) { return a.path < b.path; });
    return found;
}
