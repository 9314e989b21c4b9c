// Chunk files: maps, models and sound scripts are made of chunks that are found by their number. On disk, a
// signature and a byte for the type, then for each chunk its id, its byte count and its bytes. An empty chunk
// and a missing one are the same.
#pragma once

#include <cstdint>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"

enum ERiffType : uint8_t {
    RIFF_TYPE_INVALID = 0,
    RIFF_TYPE_MAP = 1,
    RIFF_TYPE_MODEL = 2,
    RIFF_TYPE_MAP_BLOATED = 3,
    RIFF_TYPE_TERRAIN_TEXTURE = 4,
    RIFF_TYPE_MODEL_WITH_IMAGES = 5,
    RIFF_TYPE_SOUND_SCRIPT = 8,
    RIFF_TYPES = 9,
};

// RIFF_TYPE_INVALID when the data is no chunk file.
ERiffType RiffGetType(std::span<const std::byte> data);

struct RiffChunk {
    uint32_t id;
    std::span<const std::byte> data;
};

// Borrows the file's data.
class CRiffReader {
public:
    static Result<CRiffReader> Open(std::span<const std::byte> data);

    ERiffType GetType() const { return m_type; }
    std::span<const std::byte> Find(uint32_t id) const;
    std::span<const RiffChunk> GetChunks() const { return m_chunks; }  // in the file's order

private:
    ERiffType m_type = RIFF_TYPE_INVALID;
    TArray<RiffChunk> m_chunks;
};

class CRiffWriter {
public:
    explicit CRiffWriter(ERiffType type);

    // In place of an earlier chunk with that id, if there is one.
    void Set(uint32_t id, ByteArray data);
    ByteArray Save() const;

private:
    struct Chunk {
        uint32_t id;
        ByteArray data;
    };

    ERiffType m_type;
    TArray<Chunk> m_chunks;
};
