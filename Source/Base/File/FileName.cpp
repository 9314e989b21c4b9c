#include "Base/File/FileName.h"

#include "Base/Os/Path.h"

FilePath FileResolveName(const FilePath& owner, std::u16string_view name) {
    const FilePath path(name);
    if (path.IsArchive() || path.IsEmpty()) return path;
    if (owner.IsArchive()) return {};
    return FilePath::FromDisk(PathFromString(path.GetDiskPath(), PathRemoveFileName(owner.GetDiskPath())));
}
