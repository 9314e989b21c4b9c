#include "Engine/Gr/Shader/MaterialWriter.h"

#include "Base/Rtl/OffsetWriter.h"

namespace {

constexpr uint32_t Tag(const char (&name)[5]) {
    uint32_t tag = 0;
    for (int i = 0; i < 4; ++i) tag |= static_cast<uint32_t>(static_cast<uint8_t>(name[i])) << (8 * i);
    return tag;
}

class ShadersWriter : private COffsetWriter {
public:
    ByteArray Write(const MaterialShaders& shaders) {
        Words({Tag("DX9S"), 0});
        WriteTable(shaders.textures, &ShadersWriter::WriteTexture);
        WriteTable(shaders.programs, &ShadersWriter::WriteProgram);
        WriteTable(shaders.techniques, &ShadersWriter::WriteTechnique);
        ByteArray chunk = Finish();
        const auto size = static_cast<uint32_t>(chunk.Count() - 8);
        std::memcpy(&chunk[4], &size, sizeof(size));
        return chunk;
    }

private:
    template <class Item>
    void WriteTable(const TArray<Item>& items, void (ShadersWriter::*write)(const Item&)) {
        Word(static_cast<uint32_t>(items.Count()));
        Offset([this, &items, write] {
            for (const Item& item : items) Offset([this, &item, write] { (this->*write)(item); });
        });
    }
    void WriteWordTable(const TArray<uint32_t>& words) {
        Word(static_cast<uint32_t>(words.Count()));
        Offset([this, &words] { Words(words); });
    }

    void WriteTexture(const MaterialTexture& texture) {
        Word(static_cast<uint32_t>(texture.layer));
        WriteWordTable(texture.states);
    }
    void WriteProgram(const ShaderAssembly& program) {
        Words({0, 0});
        WriteWordTable(program.tokens);
        Word(static_cast<uint32_t>(program.constants.Count()));
        Offset([this, &program] {
            for (const auto& constant : program.constants)
                Word(constant.firstRegister | uint32_t{constant.registerCount} << 16);
        });
        Offset([this, &program] {
            for (const auto& constant : program.constants)
                Offset([this, &constant] { Out().WriteString(constant.name); });
        });
    }
    void WriteTechnique(const MaterialTechnique& technique) {
        Words({Tag("TECH"), 0});
        Offset([this, &technique] { Out().WriteString(technique.name); });
        Word(0);
        WriteTable(technique.passes, &ShadersWriter::WritePass);
        Out().Write(technique.pixelVersion);
        Out().Write(technique.vertexVersion);
    }
    void WritePass(const MaterialPass& pass) {
        Words({Tag("PASS"), 0});
        WriteWordTable(pass.states);
        WriteWordTable(pass.textures);
        Words({pass.pixelProgram, pass.vertexProgram});
        WriteWordTable(pass.coords);
        Offset([this, &pass] { Words(pass.transforms); });
        Words({pass.vertexFlags, pass.flags});
    }
};

}  // namespace

ByteArray MaterialWriteShaders(const MaterialShaders& shaders) { return ShadersWriter().Write(shaders); }

ByteArray MaterialWrite(const MaterialDesc& desc, const MaterialShaders& shaders) {
    constexpr uint32_t version = 4, descSize = 24;
    ByteWriter file;
    for (const uint32_t word : {Tag("HMAT"), version, Tag("GRMT"), descSize}) file.Write(word);
    for (const uint8_t byte : {desc.texArrayRange, desc.textureCount, desc.texTransformRange, desc.sortCode})
        file.Write(byte);
    file.Write(desc.bits);
    file.Write(desc.cubeMask);
    // Every texture at each level of detail
    for (int level = 0; level < 4; ++level) file.Write((1u << desc.textureCount) - 1);
    file.WriteBytes(MaterialWriteShaders(shaders));
    return file.Take();
}
