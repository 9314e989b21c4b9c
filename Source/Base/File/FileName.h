// Files as other files name them: models, effects and sound scripts.
//
//     const FilePath texture = FileResolveName(model, nameInTheModel);
#pragma once

#include "Base/File/FilePath.h"

// The file that `owner` means by a name: an archive file, or a path from the owner's folder. Empty when an
// archive file names anything but another archive file: what comes from a server opens nothing on the disk.
FilePath FileResolveName(const FilePath& owner, std::u16string_view name);
