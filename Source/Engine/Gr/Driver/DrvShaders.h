// The shaders of materials as this device draws them, and the programs that they need.
#pragma once

#include "Engine/Gr/Driver/DrvDevice.h"
#include "Engine/Gr/Driver/DrvPipeline.h"

enum EDrvNeed { DRV_NEEDED, DRV_GUESSED };  // only what is needed tells what is likely

class CDrvShaders {
public:
    CDrvShaders(const DrvDevice& device, IDrvPipeline& pipeline);

    // Built when first asked for. None when nothing can be drawn with the shader. They stay where they are
    // until shaders are destroyed.
    std::span<DrvPass> GetPasses(uint32_t shaderId);
    // Null when the machine can't run any program for it.
    CDrvProgram* GetProgram(DrvPass& pass, DrvVariant variant, EDrvNeed need = DRV_NEEDED);
    // The variants that the pass will most likely need for a material, whose part of them the function sets:
    // what was drawn lately with other shaders. Once the pass has been drawn with, one that it has will do.
    TArray<DrvVariant> GetLikelyVariants(const DrvPass& pass,
                                         const std::function<void(DrvVariant&)>& setMaterial) const;

    void Destroy(uint32_t shaderId);
    // All passes are out of date. Each keeps its programs until it is built again, so that those which are
    // still right needn't be made anew.
    void Expire() { ++m_generation; }

private:
    struct Shader {
        uint32_t generation = 0;  // 0: not built
        TArray<DrvPass> passes;
    };

    TArray<DrvPass> Build(uint32_t shaderId) const;
    TArray<DrvPass> BuildCompiled(uint32_t shaderId, const DdiShaderInfo& info) const;
    TArray<DrvPass> BuildFromStages(uint32_t shaderId, uint32_t shaderFlags) const;
    std::shared_ptr<CDrvProgram> CreateProgram(const DrvPass& pass, const DrvVariant& variant) const;

    const DrvDevice& m_device;
    IDrvPipeline& m_pipeline;
    uint32_t m_generation = 1;
    TArray<Shader> m_shaders;  // by id
    TArray<DrvVariant> m_lately;
};
