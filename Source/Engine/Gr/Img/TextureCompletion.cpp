#include "Engine/Gr/Img/TextureCompletion.h"

#include "Engine/Gr/Img/ImgBlt.h"
#include "Engine/Gr/Img/ImgScale.h"
#include "Engine/Gr/Img/TextureContainer.h"

namespace {

constexpr float SHARPNESS = 1.0f;

}  // namespace

bool TextureCompletionIsFor(std::span<const std::byte> file) {
    uint32_t signature = 0;
    if (file.size() < sizeof(signature)) return false;
    std::memcpy(&signature, file.data(), sizeof(signature));
    return signature == HTEX_SIGNATURE;
}

bool CTextureCompletion::Step() {
    if (!m_texture.image) return Load();
    const uint32_t levels = m_texture.image.GetLevels();
    if (m_levelsComplete == levels) return Finish(GrImageWriteMemory("htex", m_texture.image));

    const ImgView texture = m_texture.image;
    if (!m_pixels) {
        m_pixels = CImage(GR_FORMAT_ARGB8888, texture.dims);
        ImgBlt(m_pixels.GetView().Sub(0, m_levelsMade), texture.Sub(0, m_levelsMade));
        return true;
    }
    const ImgView pixels = m_pixels;
    if (m_levelsMade < levels) {
        ImgScale(pixels.Sub(m_levelsMade, 1), pixels.Sub(m_levelsMade - 1, 1), SHARPNESS);
        ++m_levelsMade;
    } else {
        ImgBlt(texture.Sub(m_levelsComplete, 1), pixels.Sub(m_levelsComplete, 1));
        ++m_levelsComplete;
    }
    return true;
}

bool CTextureCompletion::Load() {
    if (!TextureCompletionIsFor(m_file)) return Finish(Fail("not a texture container"));
    auto texture = GrImageLoadFromMemory(m_file);
    if (!texture) return Finish(texture.GetFailure());
    m_texture = *std::move(texture);
    m_levelsMade = m_levelsComplete = m_texture.levels;
    return true;
}

bool CTextureCompletion::Finish(Result<ByteArray> result) {
    m_result = std::move(result);
    m_texture = {};
    m_pixels = {};
    return false;
}
