// The core as drivers see it, for tests of what lies below.
#pragma once

#include <array>
#include <memory>

#include "Base/Rtl/Array.h"
#include "Engine/Gr/Ddi/DdiServices.h"

// Shaders made of passes with one texture each; the material's id is its only texture's.
class MaterialsStub final : public IDdiMaterials {
public:
    // Returns the shader's id.
    uint32_t Add(uint32_t flags, TArray<EGrTexOp> frameOps, DdiStage stage = {}) {
        stage.texLayer = 0;
        if (!stage.args) stage.args = DDI_ARG_TEXTURE_COLOR | DDI_ARG_DIFFUSE_COLOR;
        if (stage.texArray == GR_TEXARRAY_NONE) stage.texArray = 0;
        stage.alphaOp = GR_TEXOP_KEEP;
        Shader& shader = m_shaders.Emplace();
        shader.id = std::make_unique<ShaderId>();
        shader.flags = flags;
        for (const EGrTexOp op : frameOps) shader.passes.Add({stage, DdiStage{.colorOp = op}});
        return shader.id->GetId();
    }
    // One pass with these stages, the last of which ends it.
    uint32_t Add(uint32_t flags, std::span<const DdiStage> stages) {
        Shader& shader = m_shaders.Emplace();
        shader.id = std::make_unique<ShaderId>();
        shader.flags = flags;
        shader.passes.Add(TArray<DdiStage>(stages));
        return shader.id->GetId();
    }

    std::span<const uint32_t> GetTextures(uint32_t materialId) override {
        m_texture = materialId;
        return {&m_texture, 1};
    }
    DdiShaderInfo GetShader(uint32_t shaderId) override { return {Get(shaderId).flags, false, {}}; }
    std::span<const std::byte> GetChunk(uint32_t, std::string_view) override { return {}; }
    Pass GetPass(uint32_t shaderId, std::span<const uint32_t> stageCounts) override {
        const auto& passes = Get(shaderId).passes;
        return {passes[stageCounts.size() - 1], stageCounts.size() == passes.Count(), false};
    }
    DdiProgram GetPixelProgram(uint32_t) override { return {}; }
    DdiProgram GetVertexProgram(uint32_t) override { return {}; }
    uint32_t RegisterConstant(std::string_view, uint32_t) override { return 0; }
    std::string_view GetConstantName(uint32_t) override { return {}; }

private:
    struct ShaderId : CGrIdObject {
        ShaderId() : CGrIdObject(DDI_ID_SHADER) {}
    };
    struct Shader {
        std::unique_ptr<ShaderId> id;
        uint32_t flags;
        TArray<TArray<DdiStage>> passes;
    };
    Shader& Get(uint32_t id) {
        return *std::ranges::find_if(m_shaders, [id](const Shader& s) { return s.id->GetId() == id; });
    }

    TArray<Shader> m_shaders;
    uint32_t m_texture = 0;
};

class DevicesStub final : public IDdiDevices {
public:
    EGrMode GetMode(uint32_t) override { return GR_MODE_WINDOWED; }
    void SetMode(uint32_t, EGrMode, bool) override {}
    std::optional<uint32_t> GetMetric(uint32_t, EGrMetric) override { return {}; }
    void SetMetric(uint32_t, EGrMode, EGrMetric, uint32_t, bool) override {}
    std::string GetTitle(uint32_t) override { return {}; }
    std::span<const Coord4f> GetConstants(uint32_t) override { return constants; }
    void NotifyReset(uint32_t) override {}

    TArray<Coord4f> constants;
};

class TexturesStub final : public IDdiTextures {
public:
    DdiTextureInfo GetInfo(uint32_t) override { return {}; }
    ImgConstView GetImage(uint32_t, uint32_t) override { return {}; }
    void ReleaseBits(uint32_t) override {}
};

struct ServicesStub {
    DevicesStub devices;
    TexturesStub textures;
    MaterialsStub materials;
    DdiServices services{devices, textures, materials};
};
