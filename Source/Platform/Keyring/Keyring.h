// The one remembered password, in the desktop's keyring (the Secret Service, through libsecret) and nowhere
// else. Every call may wait for the player to unlock the keyring, so none is for the interactive thread;
// stopping the token ends it.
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

// They fail where there is no keyring. The realm keeps apart the passwords for different servers, so that
// none is ever offered to the wrong one.
Result<std::optional<KeyringCredential>> KeyringRead(const std::string& realm, std::stop_token stop = {});
Result<void> KeyringWrite(const std::string& realm, const KeyringCredential& credential,
                          std::stop_token stop = {});
// It is no failure when there was none.
Result<void> KeyringDelete(const std::string& realm, std::stop_token stop = {});
