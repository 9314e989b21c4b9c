#include "Engine/Gr/Driver/DrvCompiledPass.h"

#include <algorithm>
#include <cstring>

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Ddi/DdiShader.h"

namespace {

constexpr uint32_t TECHNIQUE_TAG = 0x48434554;  // "TECH"
constexpr uint32_t PASS_TAG = 0x53534150;       // "PASS"

// Far beyond what files hold. They keep the work small when a broken one names the same parts over and over.
constexpr uint32_t PARTS_MAX = 256;
constexpr uint32_t FILE_PASSES_MAX = 16;
constexpr uint32_t NAME_SIZE_MAX = 256;
constexpr uint32_t TOKENS_MAX = 0x8000;

constexpr uint32_t REGISTERS_MAX = 256;  // that any program has for constants

// A place in the chunk, which can't leave it: whatever is read beyond the end is 0 and marks the chunk as
// bad. Offsets in the file count from the field that holds them.
class CChunk {
public:
    explicit CChunk(std::span<const std::byte> bytes) : m_bytes(bytes) {}

    bool IsBad() const { return m_isBad; }
    void MarkBad() { m_isBad = true; }

    uint32_t Word(uint64_t at) { return Read<uint32_t>(at); }
    uint16_t Half(uint64_t at) { return Read<uint16_t>(at); }
    uint64_t Follow(uint64_t at) {
        const int64_t target = static_cast<int64_t>(at) + static_cast<int32_t>(Word(at));
        if (target >= 0 && static_cast<uint64_t>(target) < m_bytes.size())
            return static_cast<uint64_t>(target);
        m_isBad = true;
        return m_bytes.size();
    }
    // The table that the field points to holds offsets as well.
    uint64_t FollowEntry(uint64_t field, uint32_t index) {
        return Follow(Follow(field) + uint64_t(4) * index);
    }
    TArray<uint32_t> Words(uint64_t at, uint64_t count) {
        TArray<uint32_t> words;
        if (const std::byte* bytes = Find(at, count * 4)) {
            words.SetCountRaw(count);
            std::memcpy(words.data(), bytes, count * 4);
        }
        return words;
    }
    std::string_view Text(uint64_t at) {
        if (at < m_bytes.size()) {
            const char* text = reinterpret_cast<const char*>(m_bytes.data() + at);
            const size_t room = std::min<size_t>(m_bytes.size() - at, NAME_SIZE_MAX);
            const size_t length = strnlen(text, room);
            if (length < room) return {text, length};
        }
        m_isBad = true;
        return {};
    }
    // Whether the words are there, without reading them.
    void Require(uint64_t at, uint64_t count) { Find(at, count * 4); }

private:
    const std::byte* Find(uint64_t at, uint64_t size) {
        if (size <= m_bytes.size() && at <= m_bytes.size() - size) return m_bytes.data() + at;
        m_isBad = true;
        return nullptr;
    }
    template <class T>
    T Read(uint64_t at) {
        T value{};
        if (const std::byte* bytes = Find(at, sizeof(T))) std::memcpy(&value, bytes, sizeof(T));
        return value;
    }

    std::span<const std::byte> m_bytes;
    bool m_isBad = false;
};

class CReader {
public:
    CReader(std::span<const std::byte> chunk, const DrvCompiledWishes& wishes)
        : m_chunk(chunk), m_wishes(wishes) {}

    Result<TArray<DrvPass>> Read() {
        m_textureCount = ReadCount(8);
        m_programCount = ReadCount(16);
        const uint32_t techniqueCount = ReadCount(24);
        for (uint32_t i = 0; i < m_textureCount; ++i) ReadTexture(i);
        for (uint32_t i = 0; i < m_programCount; ++i) CheckProgram(i);

        // The first technique that suits the detail, or else the last one that can run.
        std::optional<uint64_t> chosen;
        bool isSuited = false;
        for (uint32_t i = 0; i < techniqueCount; ++i) {
            const uint64_t technique = m_chunk.FollowEntry(28, i);
            ReadPasses(technique, false);
            if (m_chunk.IsBad()) break;
            if (isSuited || !IsWithinVersions(technique)) continue;
            isSuited = IsWithinDetail(m_chunk.Text(m_chunk.Follow(technique + 8)));
            chosen = technique;
        }
        TArray<DrvPass> passes;
        if (chosen && m_wishes.detail && !m_chunk.IsBad()) passes = ReadPasses(*chosen, true);
        if (m_chunk.IsBad()) return Fail("a part lies outside or makes no sense");
        return passes;
    }

private:
    uint32_t ReadCount(uint64_t at, uint32_t most = PARTS_MAX) {
        const uint32_t count = m_chunk.Word(at);
        if (count <= most) return count;
        m_chunk.MarkBad();
        return 0;
    }

    bool IsWithinVersions(uint64_t technique) {
        return m_chunk.Half(technique + 24) <= m_wishes.pixelVersion &&
               m_chunk.Half(technique + 26) <= m_wishes.vertexVersion;
    }
    bool IsWithinDetail(std::string_view name) const {
        switch (name.empty() ? 0 : name[0]) {
            case 'h': return m_wishes.detail >= 3;
            case 'm': return m_wishes.detail >= 2;
            case 'l': return true;
        }
        LogPrintf(LOG_ERROR, "Invalid shader technique name for %u.", m_wishes.shaderId);
        return true;
    }

    DrvTexture ReadTexture(uint32_t index) {
        const uint64_t block = m_chunk.FollowEntry(12, index);
        DrvTexture texture;
        texture.layer = static_cast<int32_t>(m_chunk.Word(block));
        if (const uint32_t wordCount = m_chunk.Word(block + 4)) {
            const auto states = DrvReadSamplerStates(m_chunk.Words(m_chunk.Follow(block + 8), wordCount));
            if (!states)
                m_chunk.MarkBad();
            else
                texture.sampler = *states;
        }
        SharpenTexture(texture.sampler);
        return texture;
    }
    void SharpenTexture(DrvSamplerStates& sampler) const {
        if (m_wishes.anisotropy < 2 || sampler.minFilter < DRV_FILTER_LINEAR ||
            sampler.mipFilter < DRV_FILTER_LINEAR || sampler.maxAnisotropy > m_wishes.anisotropy)
            return;
        sampler.minFilter = DRV_FILTER_ANISOTROPIC;
        sampler.maxAnisotropy = m_wishes.anisotropy;
    }

    void CheckProgram(uint32_t index) {
        const uint64_t record = m_chunk.FollowEntry(20, index);
        const uint32_t tokenCount = m_chunk.Word(record + 8);
        if (!tokenCount || tokenCount > TOKENS_MAX) m_chunk.MarkBad();
        m_chunk.Require(m_chunk.Follow(record + 12), tokenCount);
        const uint32_t constantCount = ReadCount(record + 16);
        for (uint32_t i = 0; i < constantCount; ++i) {
            const uint32_t registers = m_chunk.Word(m_chunk.Follow(record + 20) + uint64_t(4) * i);
            if (registers < 0x10000 || (registers & 0xFFFF) + (registers >> 16) > REGISTERS_MAX)
                m_chunk.MarkBad();
            m_chunk.Text(m_chunk.FollowEntry(record + 24, i));
        }
    }
    DrvCode ReadProgram(uint32_t index, bool isPixel) {
        const uint64_t record = m_chunk.FollowEntry(20, index);
        auto code = std::make_shared<ShaderCode>();
        code->tokens = m_chunk.Words(m_chunk.Follow(record + 12), m_chunk.Word(record + 8));
        if (code->tokens.IsEmpty() || (code->tokens[0] >= SHADER_PIXEL_VERSION) != isPixel) m_chunk.MarkBad();
        const uint32_t constantCount = ReadCount(record + 16);
        for (uint32_t i = 0; i < constantCount && !m_chunk.IsBad(); ++i) {
            const uint32_t registers = m_chunk.Word(m_chunk.Follow(record + 20) + uint64_t(4) * i);
            const std::string_view name = m_chunk.Text(m_chunk.FollowEntry(record + 24, i));
            const auto first = static_cast<uint16_t>(registers);
            const auto count = static_cast<uint16_t>(registers >> 16);
            const auto known = ShaderFindConstant(name);
            // What the draw brings has one place.
            if (known &&
                std::ranges::find(code->constants, *known, &ShaderConstantUse::id) != code->constants.end())
                m_chunk.MarkBad();
            code->constants.Add(
                {known ? *known : SHADER_CONSTANTS + m_wishes.registerConstant(name, count), first, count});
        }
        return code;
    }

    TArray<DrvPass> ReadPasses(uint64_t technique, bool withPrograms) {
        TArray<DrvPass> passes;
        if (m_chunk.Word(technique) != TECHNIQUE_TAG) m_chunk.MarkBad();
        m_chunk.Text(m_chunk.Follow(technique + 8));
        const uint32_t count = ReadCount(technique + 16, FILE_PASSES_MAX);
        for (uint32_t i = 0; i < count; ++i)
            passes.Add(ReadPass(m_chunk.FollowEntry(technique + 20, i), withPrograms));
        return passes;
    }
    DrvPass ReadPass(uint64_t at, bool withPrograms) {
        DrvPass pass;
        if (m_chunk.Word(at) != PASS_TAG) m_chunk.MarkBad();
        if (const uint32_t wordCount = m_chunk.Word(at + 8)) {
            const auto states = DrvReadPassStates(m_chunk.Words(m_chunk.Follow(at + 12), wordCount));
            if (!states)
                m_chunk.MarkBad();
            else
                pass.states = *states;
        }
        pass.textureCount = ReadCount(at + 16, SHADER_TEXTURES_MAX);
        pass.coordCount = ReadCount(at + 32, SHADER_TEXTURES_MAX);
        for (uint32_t i = 0; i < pass.textureCount; ++i) {
            const uint32_t block = m_chunk.Word(m_chunk.Follow(at + 20) + uint64_t(4) * i);
            if (block >= m_textureCount) m_chunk.MarkBad();
            pass.textures[i] = ReadTexture(block);
        }
        for (uint32_t i = 0; i < pass.coordCount; ++i) {
            pass.coords[i] = m_chunk.Word(m_chunk.Follow(at + 36) + uint64_t(4) * i);
            const uint32_t reference = m_chunk.Word(m_chunk.Follow(at + 40) + uint64_t(4) * i);
            const uint32_t number = reference & 0xFF;
            pass.transforms[i] = reference == DRV_TRANSFORM_NONE || number >= m_wishes.texTransforms.size()
                                     ? DRV_TRANSFORM_NONE
                                     : m_wishes.texTransforms[number] | (reference & DRV_TRANSFORM_BUMP);
        }
        const uint32_t pixelProgram = m_chunk.Word(at + 24), vertexProgram = m_chunk.Word(at + 28);
        if (pixelProgram >= m_programCount) m_chunk.MarkBad();
        if (withPrograms) {
            pass.pixelCode = ReadProgram(pixelProgram, true);
            if (vertexProgram < m_programCount) pass.vertexCode = ReadProgram(vertexProgram, false);
        }

        pass.vertexFlags = m_chunk.Word(at + 44);
        if (m_wishes.shaderFlags & DDI_SHADER_HALF_LIGHTING) pass.vertexFlags |= SHADER_VERTEX_HALF_COLOR;
        pass.flags = m_chunk.Word(at + 48);
        pass.states.cull = GetCull(pass.flags);
        return pass;
    }
    uint32_t GetCull(uint32_t passFlags) const {
        const uint32_t flags = m_wishes.shaderFlags;
        if (flags & DDI_SHADER_CULL_BACK) return DRV_CULL_BACK;
        if (flags & DDI_SHADER_CULL_FRONT) return DRV_CULL_FRONT;
        if (flags & DDI_SHADER_CULL_NONE) return DRV_CULL_NONE;
        return passFlags & DRV_PASS_CULL_BACK    ? DRV_CULL_BACK
               : passFlags & DRV_PASS_CULL_FRONT ? DRV_CULL_FRONT
                                                 : DRV_CULL_NONE;
    }

    CChunk m_chunk;
    const DrvCompiledWishes& m_wishes;
    uint32_t m_textureCount = 0, m_programCount = 0;
};

}  // namespace

Result<TArray<DrvPass>> DrvReadCompiledPasses(std::span<const std::byte> chunk,
                                              const DrvCompiledWishes& wishes) {
    if (chunk.size() < 32) return Fail("cut short");
    uint32_t size;
    std::memcpy(&size, chunk.data() + 4, sizeof(size));
    // Bytes that follow the chunk are none of its business.
    if (size < chunk.size() - 8) chunk = chunk.first(size_t(8) + size);
    return CReader(chunk, wishes).Read();
}
