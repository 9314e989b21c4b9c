#include "Base/Services/Riff.h"

#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Log.h"

constexpr std::array<char, 4> SIGNATURE = {'H', 'R', 'I', 'F'};

ERiffType RiffGetType(std::span<const std::byte> data) {
    ByteCursor cursor(data);
    const auto signature = cursor.Read<std::array<char, 4>>();
    const auto type = cursor.Read<uint8_t>();
    return type && *signature == SIGNATURE && *type < RIFF_TYPES ? static_cast<ERiffType>(*type)
                                                                 : RIFF_TYPE_INVALID;
}

Result<CRiffReader> CRiffReader::Open(std::span<const std::byte> data) {
    CRiffReader file;
    file.m_type = RiffGetType(data);
    if (!file.m_type) return Fail("this is no chunk file");
    ByteCursor cursor(data.subspan(SIGNATURE.size() + 1));
    bool emptySeen = false;
    while (!cursor.IsAtEnd()) {
        const auto id = cursor.Read<uint32_t>();
        const auto count = cursor.Read<uint32_t>();
        if (!count) return Fail("the chunk file ends inside a chunk's header");
        const auto bytes = cursor.ReadBytes(*count);
        if (!bytes)
            return Fail("chunk %u has %u bytes, of which %u are there", *id, *count, cursor.Remaining());
        if (*count) {
            file.m_chunks.Add({*id, *bytes});
        } else if (!std::exchange(emptySeen, true)) {  // a bad file may have millions
            LogPrintf(LOG_ERROR, "Riff: Discarding zero byte chunk %u", *id);
        }
    }
    return file;
}

std::span<const std::byte> CRiffReader::Find(uint32_t id) const {
    for (const RiffChunk& chunk : m_chunks)
        if (chunk.id == id) return chunk.data;
    return {};
}

CRiffWriter::CRiffWriter(ERiffType type) : m_type(type) { ASSERT(type && type < RIFF_TYPES); }

void CRiffWriter::Set(uint32_t id, ByteArray data) {
    ASSERT(data.Count() <= UINT32_MAX);
    for (Chunk& chunk : m_chunks) {
        if (chunk.id != id) continue;
        chunk.data = std::move(data);
        return;
    }
    m_chunks.Add({id, std::move(data)});
}

ByteArray CRiffWriter::Save() const {
    ByteWriter writer;
    writer.Write(SIGNATURE);
    writer.Write(m_type);
    for (const Chunk& chunk : m_chunks) {
        if (chunk.data.IsEmpty()) continue;
        writer.Write(chunk.id);
        writer.Write(static_cast<uint32_t>(chunk.data.Count()));
        writer.WriteBytes(chunk.data);
    }
    return writer.Take();
}
