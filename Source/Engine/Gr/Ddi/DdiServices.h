// What drivers may ask of the core while they run commands. Each interface is answered by its own module, and
// a driver's test brings its own. Ids must be live unless said otherwise; what is returned stays valid until
// the driver is done with its commands.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "Engine/Gr/Ddi/DdiDevice.h"
#include "Engine/Gr/Ddi/DdiStage.h"
#include "Engine/Gr/Ddi/DdiTexture.h"
#include "Engine/Gr/Img/Image.h"

// Answered by Engine/Gr.
class IDdiDevices {
public:
    virtual EGrMode GetMode(uint32_t deviceId) = 0;
    // Records the mode that the driver really runs. With `markPending`, all settings are to be applied again.
    virtual void SetMode(uint32_t deviceId, EGrMode mode, bool markPending) = 0;
    // The current mode's metric; nothing when nobody has set it.
    virtual std::optional<uint32_t> GetMetric(uint32_t deviceId, EGrMetric metric) = 0;
    virtual void SetMetric(uint32_t deviceId, EGrMode mode, EGrMetric metric, uint32_t value,
                           bool markPending) = 0;
    virtual std::string GetTitle(uint32_t deviceId) = 0;
    // Values of material constants, by constant id.
    virtual std::span<const Coord4f> GetConstants(uint32_t deviceId) = 0;
    // The driver has rebuilt its device, and render targets have lost their contents.
    virtual void NotifyReset(uint32_t deviceId) = 0;

protected:
    ~IDdiDevices() = default;
};

// Answered by Engine/Gr/Texture.
class IDdiTextures {
public:
    // Finishes what the texture still waits for. One whose file isn't there yet is a transparent 4 × 4 image,
    // and is released when the file has come, so that the driver asks again.
    virtual DdiTextureInfo GetInfo(uint32_t textureId) = 0;
    // The levels of a face in the texture's own format, to be uploaded or converted. None when the texture is
    // a render target, or the id isn't in use any more.
    virtual ImgConstView GetImage(uint32_t textureId, uint32_t face = 0) = 0;
    // The driver has the image of a texture with DDI_TEXTURE_TRANSFER_DEVICE, and the core needs it no more.
    virtual void ReleaseBits(uint32_t textureId) = 0;

protected:
    ~IDdiTextures() = default;
};

struct DdiShaderInfo {
    uint32_t flags;  // EDdiShaderFlags
    bool isBinary;   // from a material file, and perhaps compiled; else only stages describe it
    // For a binary shader: the model's texture-transform slot for each one that the file numbers.
    std::span<const uint32_t> texTransforms;
};

struct DdiProgram {
    std::span<const std::byte> code;
    std::span<const std::string> constantNames;
};

// Answered by Engine/Gr/Material.
class IDdiMaterials {
public:
    // The ids of the material's textures; DdiStage::texLayer counts among them.
    virtual std::span<const uint32_t> GetTextures(uint32_t materialId) = 0;

    virtual DdiShaderInfo GetShader(uint32_t shaderId) = 0;
    // A chunk of the material file, from its tag on ("DX9S"); empty when it has none.
    virtual std::span<const std::byte> GetChunk(uint32_t shaderId, std::string_view tag) = 0;

    struct Pass {
        std::span<const DdiStage> stages;  // the last one says how the pass meets the frame buffer
        bool isLast;                       // no pass follows
        bool isDefault;                    // the shader has no such pass, or it needs more stages
    };
    // Ask for the passes from the first on. `stageCounts` holds the number of stages that came back for each
    // earlier pass and ends with the most that the driver can take in this one, at least 2; with less room
    // the layers of a material spread over more passes.
    virtual Pass GetPass(uint32_t shaderId, std::span<const uint32_t> stageCounts) = 0;

    virtual DdiProgram GetPixelProgram(uint32_t programId) = 0;
    virtual DdiProgram GetVertexProgram(uint32_t programId) = 0;

    // Names of constants that compiled shaders read. A known name keeps its id, and the smaller size.
    virtual uint32_t RegisterConstant(std::string_view name, uint32_t registerCount) = 0;
    virtual std::string_view GetConstantName(uint32_t constantId) = 0;

protected:
    ~IDdiMaterials() = default;
};

struct DdiServices {
    IDdiDevices& devices;
    IDdiTextures& textures;
    IDdiMaterials& materials;
};
