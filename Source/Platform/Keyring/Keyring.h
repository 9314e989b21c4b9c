// Stores the remembered password in the desktop's keyring (the Secret Service, through libsecret), and
// nowhere else. Each call may wait for the player to unlock the keyring, so don't call from the interactive
// thread. Stopping the token ends the call.
//
//     TRY(KeyringWrite(server, {u"somebody@example.com", password}, stop));
#pragma once

#include <optional>
#include <stop_token>

#include "Base/Crypt/Secret.h"
#include "Base/Rtl/Result.h"

struct KeyringCredential {
    std::u16string accountName;
    CSecret password;
};

// All functions fail if there is no keyring. `realm` separates the passwords of different servers, so that
// none is ever sent to the wrong one.
Result<std::optional<KeyringCredential>> KeyringRead(const std::string& realm, std::stop_token stop = {});
Result<void> KeyringWrite(const std::string& realm, const KeyringCredential& credential,
                          std::stop_token stop = {});
// Succeeds if there was no password.
Result<void> KeyringDelete(const std::string& realm, std::stop_token stop = {});
