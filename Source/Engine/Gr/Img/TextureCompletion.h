// Completes the mip chain of a texture container that came without its mipmaps, as downloads do. The
// work is cut into steps of one level each, to be spread over as many frames:
//
//     CTextureCompletion completion(file);
//     while (completion.Step()) WaitForNextFrame();
//     const Result<ByteArray> whole = completion.TakeFile();
#pragma once

#include "Engine/Gr/Img/ImageFile.h"

// Whether the file is one to complete. Terrain textures come whole.
bool TextureCompletionIsFor(std::span<const std::byte> file);

class CTextureCompletion {
public:
    // The file is borrowed for the first step.
    explicit CTextureCompletion(std::span<const std::byte> file) : m_file(file) {}

    // False when the work is done, or has failed.
    bool Step();
    // Once, after the last step.
    Result<ByteArray> TakeFile() { return std::move(m_result); }

private:
    bool Load();
    bool Finish(Result<ByteArray> result);

    std::span<const std::byte> m_file;
    GrImageFile m_texture{};
    CImage m_pixels;                // the same in ARGB 8888
    uint32_t m_levelsMade = 0;      // of m_pixels
    uint32_t m_levelsComplete = 0;  // of m_texture
    Result<ByteArray> m_result = Fail("not completed");
};
