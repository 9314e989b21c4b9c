// Textures in OpenGL ES. Each is made when it is first needed, from the image that the core keeps.
#pragma once

#include "Base/Rtl/Array.h"
#include "Engine/Gr/Ddi/DdiServices.h"
#include "Engine/Gr/Driver/DrvDevice.h"
#include "Engine/Gr/Driver/DrvTextures.h"
#include "Engine/Gr/Gles3/Gles3Format.h"
#include "Engine/Gr/Shader/ShaderCode.h"

struct Gles3Texture {
    GLuint name = 0;    // 0: it has no storage
    GLenum target = 0;  // 0: the core's texture hasn't been looked at
    Gles3Format format;
    Coord2u dims{};  // of the first level that is stored
    uint32_t levels = 0;
    uint32_t skippedLevels = 0;
    bool isRenderTarget = false;
    uint64_t bytes = 0;
    uint32_t lastFrame = 0;  // that used it
};

class CGles3Textures final : public IDrvTextures {
public:
    explicit CGles3Textures(const DrvDevice& device);
    ~CGles3Textures();

    uint32_t Bind(std::span<const uint32_t> textureIds, float depth) override;
    // A texture that a unit holds, but no program reads, can be a target.
    void UnbindAll() override {}
    void Use(uint32_t textureId) override { Get(textureId); }
    void Update(uint32_t textureId, const TRect<uint32_t>& rect) override;
    void Destroy(uint32_t textureId) override;
    void SetDetail(uint32_t skippedLevels) override;
    // There may be room now for textures that got no storage.
    void TryAgain();

    const Gles3Texture& Get(uint32_t textureId);
    // Returns the bytes of the textures that the frame has used.
    uint64_t EndFrame();

    // Makes a unit active that drawing doesn't use. Whoever binds textures himself does it there.
    void SelectWorkUnit() { SelectUnit(SHADER_TEXTURES_MAX); }

private:
    void SelectUnit(GLuint unit) {
        if (m_unit != unit) glActiveTexture(GL_TEXTURE0 + (m_unit = unit));
    }
    void SetPointSampling(GLuint unit, bool isOn);
    void Create(Gles3Texture& texture, uint32_t textureId);
    void Upload(const Gles3Texture& texture, GLenum face, ImgConstView image) const;
    void Free(Gles3Texture& texture);

    const DrvDevice& m_device;
    TArray<Gles3Texture> m_textures;  // by id
    GLuint m_black = 0;
    GLuint m_bound[SHADER_TEXTURES_MAX] = {};
    GLuint m_unit = 0;
    // Depth textures can only be read without a filter, whatever the pass asks for.
    GLuint m_pointSampler = 0;
    uint32_t m_pointUnits = 0;                            // bit mask
    GLuint m_replacedSamplers[SHADER_TEXTURES_MAX] = {};  // there
    uint32_t m_skippedLevels = 0;
    uint32_t m_frame = 1;
    uint64_t m_frameBytes = 0;
};
