#include "Engine/Map/Base/MapDependencies.h"

#include "Base/Rtl/Log.h"
#include "Engine/Map/Base/MsChunk.h"

namespace {

constexpr uint32_t SIGNATURE = 0x29939830;
constexpr uint32_t OLD_SIGNATURE = 0x76981124;
constexpr uint8_t VERSION = 1;
constexpr size_t NAME_LENGTH_MAX = 259;

Result<MapDependencies> Read(ByteCursor cursor) {
    const auto signature = cursor.Read<uint32_t>();
    const auto version = cursor.Read<uint8_t>();
    if (!signature || !version) return Fail("MapPath: Invalid size");
    if (*signature != SIGNATURE && *signature != OLD_SIGNATURE)
        return Fail("MapPath: Invalid signature (expected %x, found %x)", SIGNATURE, *signature);
    if (*version != VERSION)
        return Fail("MapPath: Invalid version (found %u, expected %u)", *version, VERSION);

    MapDependencies files;
    while (const auto name = cursor.ReadString<char16_t>()) {
        const FilePath file(*name);
        if (name->size() > NAME_LENGTH_MAX || !file.IsArchive())
            return Fail("MapPath: Invalid filename '%s'", file.GetDisplayName());
        files.Add(file);
    }
    return files;
}

}  // namespace

Result<MapDependencies> MapPathRead(std::span<const std::byte> bytes) {
    Result<MapDependencies> files = Read(ByteCursor(bytes));
    if (!files) LogWrite(LOG_ERROR, files.Error());
    return files;
}

ByteArray MapPathWrite(std::span<const FilePath> files) {
    ByteWriter writer;
    MsWriteSignature<uint8_t>(writer, SIGNATURE, VERSION);
    for (const FilePath& file : files) {
        const std::u16string name = file.GetCoded();
        const bool pathValid = file.IsArchive() && !name.empty();
        ASSERT(pathValid);
        writer.WriteString(name);
    }
    return writer.Take();
}
