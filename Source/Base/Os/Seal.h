// A playback does what a file from somebody else says. So before it begins, the program seals itself off: it
// changes files in a few named places alone, starts no other program, opens no connection, loads no library
// but the system's own, and keeps from the keyring and the desktop's clipboard. Whatever meets the system in
// one of these ways asks here.
#pragma once

#include <string>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"

// While this exists. There is one at a time, made while no other thread asks.
class COsSeal {
public:
    // Folders with all that lies below them, and files. Empty ones count for nothing.
    explicit COsSeal(const TArray<std::string>& places = {});
    ~COsSeal();
    COsSeal(const COsSeal&) = delete;
    COsSeal& operator=(const COsSeal&) = delete;
};

bool OsIsSealed();
// Fails for a path that leads elsewhere, through links and ".." steps too.
Result<void> OsCheckChange(const std::string& path);
