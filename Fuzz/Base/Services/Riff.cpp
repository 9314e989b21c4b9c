#include "Base/Services/Riff.h"

#include "Fuzz/Fuzz.h"

void FuzzInput(std::span<const std::byte> input) {
    const auto file = CRiffReader::Open(input);
    if (!file) return;
    CRiffWriter writer(file->GetType());
    for (const RiffChunk& chunk : file->GetChunks()) writer.Set(chunk.id, ByteArray(file->Find(chunk.id)));
    const ByteArray data = writer.Save();
    const auto again = CRiffReader::Open(data);
    ASSERT(again);
    for (const RiffChunk& chunk : again->GetChunks())
        ASSERT(ByteArray(chunk.data) == ByteArray(file->Find(chunk.id)));
}

std::vector<ByteArray> FuzzSeeds() {
    CRiffWriter writer(RIFF_TYPE_MAP);
    writer.Set(1, ByteArray{std::byte(7)});
    writer.Set(0x20000000, ByteArray{std::byte(8), std::byte(9)});
    return {writer.Save()};
}
