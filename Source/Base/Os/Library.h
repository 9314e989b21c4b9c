// Libraries of the machine that the program can do without, loaded while it runs.
#pragma once

#include <memory>
#include <string>

#include "Base/Rtl/Result.h"

// Stays loaded as long as the object lives.
class OsLibrary {
public:
    static Result<std::unique_ptr<OsLibrary>> Load(const std::string& path);
    ~OsLibrary();
    OsLibrary(const OsLibrary&) = delete;
    OsLibrary& operator=(const OsLibrary&) = delete;

    // False, with the reason in the log and a null function, when the library has no such function.
    template <class Function>
    bool Bind(const char* name, Function*& function) const {
        function = reinterpret_cast<Function*>(Find(name));
        return function != nullptr;
    }

private:
    explicit OsLibrary(void* library, std::string path) : m_library(library), m_path(std::move(path)) {}
    void* Find(const char* name) const;

    void* m_library;
    std::string m_path;
};
