#include "Base/Os/Library.h"

#include <dlfcn.h>

#include "Base/Os/Seal.h"
#include "Base/Rtl/Log.h"

Result<std::unique_ptr<OsLibrary>> OsLibrary::Load(const std::string& path) {
    // The system itself knows where those without a folder lie.
    if (OsIsSealed() && path.find('/') != path.npos) return Fail("a playback loads no %s", path);
    void* library = dlopen(path.c_str(), RTLD_NOW | RTLD_LOCAL);
    if (!library) return Fail("%s", dlerror());
    return std::unique_ptr<OsLibrary>(new OsLibrary(library, path));
}

OsLibrary::~OsLibrary() { dlclose(m_library); }

void* OsLibrary::Find(const char* name) const {
    void* function = dlsym(m_library, name);
    if (!function) LogPrintf(LOG_ERROR, "%s has no %s", m_path, name);
    return function;
}
