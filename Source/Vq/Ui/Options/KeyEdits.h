// The player's edits of the key table. Each goes to the preferences at once; the table as it was at the
// beginning is kept, for undoing them.
#pragma once

#include "Base/Rtl/Array.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Pref/Pref.h"

class CKeyEdits {
public:
    std::optional<uint32_t> GetCommand(uint32_t key) const {
        const uint32_t code = PrefGetKeys()[key];
        return code >= CONST_KEY_FIRST && code < CONST_KEY_TERM ? std::optional(code) : std::nullopt;
    }
    TArray<uint32_t> GetKeys(uint32_t command) const {
        TArray<uint32_t> keys;
        for (uint32_t key = 0; key < PrefGetKeys().size(); ++key)
            if (GetCommand(key) == command) keys.Add(key);
        return keys;
    }

    // The key no longer does what it did.
    void Bind(uint32_t key, uint32_t command) {
        PrefKeys keys = PrefGetKeys();
        keys[key] = command;
        PrefSetKeys(keys);
    }
    // A key without a command stands for itself.
    void Unbind(uint32_t key) { Bind(key, key); }

    bool IsDefault() const { return PrefGetKeys() == PREF_DEFAULT_KEYS; }
    void RestoreDefaults() { PrefSetKeys(PREF_DEFAULT_KEYS); }
    bool CanUndo() const { return PrefGetKeys() != m_original; }
    void Undo() { PrefSetKeys(m_original); }

private:
    const PrefKeys m_original = PrefGetKeys();
};
