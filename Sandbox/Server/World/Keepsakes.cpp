#include "Sandbox/Server/World/Keepsakes.h"

#include "Base/Rtl/Log.h"

Result<void> KeepsakesCreateTable(CDatabase& database) {
    return database.Run(
        "CREATE TABLE IF NOT EXISTS Keepsakes (character BLOB REFERENCES Characters ON DELETE CASCADE,"
        " name TEXT, bytes BLOB, PRIMARY KEY (character, name))");
}

ByteArray KeepsakeLoadBytes(CDatabase& database, const NetGuid& character, const char* name) {
    const auto rows =
        database.Query("SELECT bytes FROM Keepsakes WHERE character = ? AND name = ?", {character, name});
    ByteArray bytes;
    if (!rows) LogPrintf(LOG_ERROR, "Can't load a character's %s: %s", name, rows.Error());
    if (rows && !rows->IsEmpty()) (*rows)[0].Read(bytes);
    return bytes;
}

Result<void> KeepsakeSaveBytes(CDatabase& database, const NetGuid& character, const char* name,
                               std::span<const std::byte> bytes) {
    return database.Run("INSERT OR REPLACE INTO Keepsakes VALUES (?, ?, ?)", {character, name, bytes});
}
