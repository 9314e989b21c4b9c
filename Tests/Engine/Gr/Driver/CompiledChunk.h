// Writes the compiled chunk of a material file, as the tests need it.
#pragma once

#include <functional>
#include <string>

#include "Base/Rtl/ByteCursor.h"

struct ChunkProgram {
    TArray<uint32_t> tokens;
    struct Constant {
        std::string name;
        uint32_t first, count = 1;
    };
    TArray<Constant> constants;
};
struct ChunkTexture {
    int32_t layer = 0;
    TArray<uint32_t> states;
};
struct ChunkPass {
    TArray<uint32_t> states = {};
    TArray<uint32_t> textures = {};
    uint32_t pixelProgram = 0;
    uint32_t vertexProgram = ~0u;
    TArray<uint32_t> coords = {}, transforms = {};
    uint32_t vertexFlags = 0;
    uint32_t flags = 0;
};
struct ChunkTechnique {
    std::string name = "high";
    TArray<ChunkPass> passes;
    uint16_t pixelVersion = 0x101, vertexVersion = 0x101;
};

class CChunkWriter {
public:
    static ByteArray Write(const TArray<ChunkTexture>& textures, const TArray<ChunkProgram>& programs,
                           const TArray<ChunkTechnique>& techniques) {
        CChunkWriter writer;
        writer.Words({0x53395844, 0});
        writer.WriteTable(textures, &CChunkWriter::WriteTexture);
        writer.WriteTable(programs, &CChunkWriter::WriteProgram);
        writer.WriteTable(techniques, &CChunkWriter::WriteTechnique);
        writer.WriteParts();
        writer.m_bytes.Patch(4, static_cast<uint32_t>(writer.m_bytes.Position() - 8));
        return writer.m_bytes.Take();
    }

private:
    void Word(uint32_t word) { m_bytes.Write(word); }
    void Words(const TArray<uint32_t>& words) { m_bytes.WriteBytes(std::as_bytes(std::span(words))); }
    // An offset to what `write` will write once the record around it is complete.
    template <class Write>
    void Offset(Write write) {
        const size_t field = m_bytes.Position();
        Word(0);
        m_parts.Add([this, field, write] {
            m_bytes.Patch(field, static_cast<int32_t>(m_bytes.Position() - field));
            write();
        });
    }
    void WriteParts() {
        while (!m_parts.IsEmpty()) {
            const auto parts = std::exchange(m_parts, {});
            for (const auto& write : parts) write();
        }
    }
    template <class Item>
    void WriteTable(const TArray<Item>& items, void (CChunkWriter::*write)(const Item&)) {
        Word(static_cast<uint32_t>(items.Count()));
        Offset([this, &items, write] {
            for (const Item& item : items) Offset([this, &item, write] { (this->*write)(item); });
        });
    }

    void WriteTexture(const ChunkTexture& texture) {
        Word(static_cast<uint32_t>(texture.layer));
        WriteWordTable(texture.states);
    }
    void WriteWordTable(const TArray<uint32_t>& words) {
        Word(static_cast<uint32_t>(words.Count()));
        Offset([this, &words] { Words(words); });
    }
    void WriteProgram(const ChunkProgram& program) {
        Words({0, 0});
        WriteWordTable(program.tokens);
        Word(static_cast<uint32_t>(program.constants.Count()));
        Offset([this, &program] {
            for (const auto& constant : program.constants) Word(constant.first | constant.count << 16);
        });
        Offset([this, &program] {
            for (const auto& constant : program.constants)
                Offset([this, &constant] { m_bytes.WriteString(constant.name); });
        });
    }
    void WriteTechnique(const ChunkTechnique& technique) {
        Words({0x48434554, 0});
        Offset([this, &technique] { m_bytes.WriteString(technique.name); });
        Word(0);
        WriteTable(technique.passes, &CChunkWriter::WritePass);
        m_bytes.Write(technique.pixelVersion);
        m_bytes.Write(technique.vertexVersion);
    }
    void WritePass(const ChunkPass& pass) {
        Words({0x53534150, 0});
        WriteWordTable(pass.states);
        WriteWordTable(pass.textures);
        Words({pass.pixelProgram, pass.vertexProgram});
        WriteWordTable(pass.coords);
        Offset([this, &pass] { Words(pass.transforms); });
        Words({pass.vertexFlags, pass.flags});
    }

    ByteWriter m_bytes;
    TArray<std::function<void()>> m_parts;
};
