// The file's format: a byte with the number of races; each race's lists by profession and type, each a 16-bit
// count and its ids; then records to the end of the file, each a header with a file id for each slot that it
// names.
#include "Base/Rtl/ByteCursor.h"
#include "Vq/Composite/Data/CpsData.h"

namespace {

constexpr uint32_t HEADER_FLAGS = CPS_RECORD_TINTS_SKIN | CPS_RECORD_OVERLAY | CPS_RECORD_DEVELOPMENT;
constexpr uint32_t HEADER_PROFESSION_SHIFT = 18, HEADER_PROFESSION_MASK = 0xF, HEADER_TYPE_SHIFT = 22;
// File ids are below 2³¹, and the next id must be free for a texture's companion.
constexpr FileId LAST_FILE_ID = 0x7FFFFFFE;

Result<CpsRecord> ReadRecord(uint32_t header, ByteCursor& cursor) {
    CpsRecord record = {header >> HEADER_TYPE_SHIFT,
                        header >> HEADER_PROFESSION_SHIFT & HEADER_PROFESSION_MASK, header & HEADER_FLAGS};
    for (uint32_t slot = 0; slot < CPS_SLOTS; ++slot) {
        if (!(header >> slot & 1)) continue;
        record.files[slot] = TRY_OR(cursor.Read<FileId>(), "record cut short");
        if (record.files[slot] > LAST_FILE_ID) return Fail("file id out of range");
    }
    return record;
}

void WriteRecord(const CpsRecord& record, ByteWriter& writer) {
    uint32_t header =
        record.type << HEADER_TYPE_SHIFT | record.profession << HEADER_PROFESSION_SHIFT | record.flags;
    for (uint32_t slot = 0; slot < CPS_SLOTS; ++slot) header |= uint32_t{record.files[slot] != 0} << slot;
    writer.Write(header);
    for (const FileId file : record.files)
        if (file) writer.Write(file);
}

}  // namespace

Result<CpsData> CpsDataParse(std::span<const std::byte> bytes) {
    ByteCursor cursor(bytes);
    CpsData data;
    for (uint32_t races = TRY_OR(cursor.Read<uint8_t>(), "file is empty"); races; --races)
        for (auto& lists : data.races.Emplace())
            for (TArray<uint16_t>& ids : lists) {
                const uint16_t count = TRY_OR(cursor.Read<uint16_t>(), "lists cut short");
                ids = TRY_OR(cursor.ReadArray<uint16_t>(count), "list cut short");
            }
    while (const auto header = cursor.Read<uint32_t>()) data.records.Add(TRY(ReadRecord(*header, cursor)));
    return data;
}

ByteArray CpsDataWrite(const CpsData& data) {
    ByteWriter writer;
    writer.Write(static_cast<uint8_t>(data.races.Count()));
    for (const CpsData::Lists& race : data.races)
        for (const auto& lists : race)
            for (const TArray<uint16_t>& ids : lists) {
                writer.Write(static_cast<uint16_t>(ids.Count()));
                writer.WriteBytes(std::as_bytes(std::span(ids)));
            }
    for (const CpsRecord& record : data.records) WriteRecord(record, writer);
    return writer.Take();
}
