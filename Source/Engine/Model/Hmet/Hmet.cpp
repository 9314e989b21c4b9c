#include "Engine/Model/Hmet/Hmet.h"

#include "Engine/Model/Format/ModelCursor.h"
#include "Engine/Model/Format/ModelMaterial.h"
#include "Engine/Model/Format/ModelRecords.h"

namespace {

// Offsets can name the same bytes again and again, so the file's size doesn't bound the work.
constexpr uint64_t BYTES_READ_MAX = 16 << 20;

// Places are positions in the file. Whatever is read outside of it is 0, and marks the file as bad.
class CReader {
public:
    explicit CReader(std::span<const std::byte> bytes) : m_bytes(bytes) {}

    Result<HmetFile> Read() {
        const uint32_t signature = Word(offsetof(HmetHeader, signature));
        if (signature != HMET_SIGNATURE || Word(offsetof(HmetHeader, version)) != HMET_VERSION)
            return Fail("not a model-effects file");
        const auto header = At<HmetHeader>(0);
        Require(header.dataStart < m_bytes.size());
        m_file.usesFileIds = header.flags & HMET_USES_FILE_IDS;
        m_file.materials = Files(offsetof(HmetHeader, materials), header.materialCount);
        m_file.textures = Files(offsetof(HmetHeader, textures), header.textureCount);
        for (const FilePath& texture : m_file.textures) Require(!texture.IsEmpty());
        for (uint32_t i = 0; i < header.colorCount && m_isSound; ++i)
            m_file.colors.Add(Word(Element(offsetof(HmetHeader, colors), i)));
        for (uint32_t i = 0; i < header.effectCount && m_isSound; ++i) m_file.effects.Add(Effect(i));
        if (!m_isSound) return Fail("a part lies outside or makes no sense");
        return std::move(m_file);
    }

private:
    void Require(bool condition) { m_isSound = m_isSound && condition; }

    template <class Function>
    auto ReadAt(uint64_t place, Function&& read) {
        CModelCursor in(m_bytes.subspan(std::min<uint64_t>(place, m_bytes.size())));
        auto value = read(in);
        m_bytesRead += in.Position();
        Require(in.IsSound() && m_bytesRead <= BYTES_READ_MAX);
        return value;
    }
    template <class T>
    T At(uint64_t place) {
        return ReadAt(place, [](CModelCursor& in) { return in.Read<T>(); });
    }
    template <class Char>
    std::basic_string<Char> Text(uint64_t place) {
        return ReadAt(place, [](CModelCursor& in) { return in.ReadString<Char>(); });
    }
    uint32_t Word(uint64_t place) { return At<uint32_t>(place); }
    uint64_t Follow(uint64_t field) {
        const int64_t target = static_cast<int64_t>(field) + At<HmetOffset>(field);
        Require(target >= 0);
        return m_isSound ? static_cast<uint64_t>(target) : m_bytes.size();
    }
    // Where an element lies of the array that the field leads to.
    uint64_t Element(uint64_t field, uint64_t index, size_t size = sizeof(uint32_t)) {
        return Follow(field) + index * size;
    }

    FilePath File(uint64_t place) {
        return m_file.usesFileIds ? FilePath(Word(place)) : FilePath(Text<char16_t>(Follow(place)));
    }
    TArray<FilePath> Files(uint64_t field, uint32_t count) {
        TArray<FilePath> files;
        for (uint32_t i = 0; i < count && m_isSound; ++i) files.Add(File(Element(field, i)));
        return files;
    }

    HmetTexture Texture(uint64_t typesField, uint64_t indicesField, uint32_t number) {
        const HmetTexture texture = {At<EHmetTextureType>(Element(typesField, number)),
                                     Word(Element(indicesField, number))};
        if (texture.type == HMET_TEXTURE_COLOR) Require(texture.index < m_file.colors.Count());
        if (texture.type == HMET_TEXTURE_FILE) Require(texture.index < m_file.textures.Count());
        Require(texture.type <= HMET_TEXTURE_OWN);
        return texture;
    }

    HmetLayer Layer(uint64_t record, uint32_t number) {
        using Record = HmetLayerRecord;
        const auto word = [&](size_t field) { return Word(Element(record + field, number)); };
        const HmetLayer layer = {Texture(record + offsetof(Record, textureTypes),
                                         record + offsetof(Record, textureIndices), number),
                                 ModelConvertTexOp(word(offsetof(Record, ops))),
                                 ModelConvertTexFlags(word(offsetof(Record, textureFlags))),
                                 static_cast<int32_t>(word(offsetof(Record, texArrays)))};
        Require(ModelIsTexArray(layer.texArray));
        return layer;
    }

    HmetConstant Constant(uint32_t nameIndex, uint32_t vectorIndex) {
        const auto readVector = [](CModelCursor& in) {
            const auto vector = in.Read<Coord4f>();
            in.RequireFinite(vector);
            return vector;
        };
        return {Text<char>(Follow(Element(offsetof(HmetHeader, constantNames), nameIndex))),
                ReadAt(Element(offsetof(HmetHeader, vectors), vectorIndex, sizeof(Coord4f)), readVector)};
    }

    HmetReplacement Replacement(uint64_t place) {
        using Record = HmetReplacementRecord;
        const auto record = At<Record>(place);
        HmetReplacement replacement = {File(place)};
        if (replacement.material.IsEmpty()) return replacement;
        Require(record.textureCount < MDLEXP_MAX_MTL_SHADERS);
        for (uint32_t i = 0; i < record.textureCount && m_isSound; ++i) {
            replacement.textures.Add(
                Texture(place + offsetof(Record, textureTypes), place + offsetof(Record, textureIndices), i));
            Require(replacement.textures.Top().type != HMET_TEXTURE_COLOR);
        }
        for (uint32_t i = 0; i < record.bindingCount && m_isSound; ++i) {
            const auto word = [&](size_t field) { return Word(Element(place + field, i)); };
            const uint32_t kind = word(offsetof(Record, bindingKinds)),
                           index = word(offsetof(Record, bindingIndices));
            if (kind == HMET_BINDING_SET)
                replacement.constants.Add(Constant(word(offsetof(Record, nameIndices)), index));
            if (kind == HMET_BINDING_ANIMATE) replacement.animatedConstants.Add(index);
        }
        return replacement;
    }

    HmetEffect Effect(uint32_t number) {
        const uint64_t place = Follow(Element(offsetof(HmetHeader, layerRecords), number));
        const auto record = At<HmetLayerRecord>(place);
        HmetEffect effect = {Word(Element(offsetof(HmetHeader, effectKeys), number)), record.flags, {}, {}};
        for (uint32_t i = 0; i < record.layerCount && m_isSound; ++i) effect.layers.Add(Layer(place, i));
        for (size_t i = 0; i < m_file.materials.Count() && m_isSound; ++i) {
            const uint64_t table = Element(offsetof(HmetHeader, replacements), number);
            effect.replacements.Add(Replacement(Element(table, i, sizeof(HmetReplacementRecord))));
        }
        return effect;
    }

    std::span<const std::byte> m_bytes;
    uint64_t m_bytesRead = 0;
    bool m_isSound = true;
    HmetFile m_file;
};

}  // namespace

Result<HmetFile> HmetRead(std::span<const std::byte> bytes) { return CReader(bytes).Read(); }
