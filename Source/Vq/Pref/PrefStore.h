// Loading and saving preferences: this computer's in a profile in the data archive, the account's and the
// character's as bytes that the server stores.
#pragma once

#include "Base/File/FilePath.h"
#include "Vq/Pref/Pref.h"

constexpr FileId PREF_FILE = 3;

// Replaces all preferences: this computer's are read from the profile's text, all others get their initial
// values.
void PrefLoadProfile(std::u16string_view profile);
// Has only values that differ from the initial ones, so that new initial values in a later version take
// effect.
std::string PrefWriteProfile();

// The data that the server sent for the account or the character. Damaged data, or data of a later version,
// are ignored.
void PrefSetServerData(EPrefLocation location, std::span<const std::byte> data);
// Restores the initial values, when the account or the character changes.
void PrefResetServerData(EPrefLocation location);
constexpr size_t PREF_SERVER_DATA_MAX = 256;
// Sets how changes are sent to the server. Without a sender, they wait.
void PrefSetServerSender(EPrefLocation location, std::function<void(std::span<const std::byte> data)> sender);

// Call it if the server couldn't store the data.
void PrefSendAgain(EPrefLocation location);

// Saves and sends what has changed since the last call. Returns whether the archive has a new file, which
// isn't committed yet.
Result<bool> PrefFlush();
