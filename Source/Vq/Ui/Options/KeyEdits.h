// The player's changes to the key bindings. Each is stored in the preferences at once. The bindings from
// before are kept, for Undo.
#pragma once

#include "Base/Rtl/Array.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Pref/Pref.h"

class CKeyEdits {
public:
    std::optional<uint32_t> GetCommand(uint32_t key) const {
        const uint32_t code = PrefGetKeys()[key];
        return code >= CONST_KEY_FIRST ? std::optional(code) : std::nullopt;
    }
    TArray<uint32_t> GetKeys(uint32_t command) const {
        TArray<uint32_t> keys;
        for (uint32_t key = 0; key < PrefGetKeys().size(); ++key)
            if (GetCommand(key) == command) keys.Add(key);
        return keys;
    }

    // Replaces the key's previous command.
    void Bind(uint32_t key, uint32_t command) {
        PrefKeys keys = PrefGetKeys();
        keys[key] = command;
        PrefSetKeys(keys);
    }
    // In the table, a key without a command has its own code.
    void Unbind(uint32_t key) { Bind(key, key); }

    bool IsDefault() const { return PrefGetKeys() == PREF_DEFAULT_KEYS; }
    void RestoreDefaults() { PrefSetKeys(PREF_DEFAULT_KEYS); }
    bool CanUndo() const { return PrefGetKeys() != m_original; }
    void Undo() { PrefSetKeys(m_original); }

private:
    const PrefKeys m_original = PrefGetKeys();
};
