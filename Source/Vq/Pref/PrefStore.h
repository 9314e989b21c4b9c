// Where preferences come from and go to: a profile in the data archive for this computer's, and for the
// account's and the character's, bytes that the server keeps and gives back.
#pragma once

#include "Base/File/FilePath.h"
#include "Vq/Pref/Pref.h"

constexpr FileId PREF_FILE = 3;

// Starts over with this computer's preferences as a profile's text; the rest has its initial state.
void PrefLoadProfile(std::u16string_view profile);
// Only what the player changed, so that better initial values of a later version reach him.
std::string PrefWriteProfile();

// The server's answer for the account or the character. Data of a later version, or damaged, changes nothing.
void PrefSetServerData(EPrefLocation location, std::span<const std::byte> data);
// Back to the initial state, when another account or character comes.
void PrefResetServerData(EPrefLocation location);
constexpr size_t PREF_SERVER_DATA_MAX = 256;
// How changes get there. Until a sender is set, they wait.
void PrefSetServerSender(EPrefLocation location, std::function<void(std::span<const std::byte> data)> sender);

// The server couldn't keep what it got.
void PrefSendAgain(EPrefLocation location);

// Hands on what changed since the last time. True when that means a new file in the archive, which isn't
// committed yet.
Result<bool> PrefFlush();
