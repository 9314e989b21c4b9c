// What drivers compile of a material: its passes, and flags that sum up what it needs. Materials with equal
// descriptions share one, however their textures differ.
#pragma once

#include "Engine/Gr/Ddi/DdiId.h"
#include "Engine/Gr/Ddi/DdiServices.h"
#include "Engine/Gr/Material/GrMaterial.h"
#include "Engine/Gr/Material/MaterialFile.h"

struct GrShaderDesc {
    uint32_t flags = 0;  // EDdiShaderFlags; those that the description itself implies are added

    // One of these three: layers that are compiled for the driver's room …
    TArray<GrShaderLayer> layers;
    // … the records of all passes, with the programs that they name …
    TArray<DdiStage> stages;
    TArray<HGrMaterialProgram> programs;
    // … or a file, with the model's slots for its texture transforms.
    THandle<CGrMaterialData> data;
    TArray<uint32_t> texTransforms;

    bool operator==(const GrShaderDesc&) const = default;
};

class CGrShader final : public CGrIdObject {
public:
    // The one that was made from an equal description, or a new one.
    static THandle<CGrShader> Make(GrShaderDesc desc);
    explicit CGrShader(GrShaderDesc desc);

    uint32_t GetFlags() const { return m_flags; }
    bool IsBinary() const { return static_cast<bool>(m_desc.data); }
    const GrShaderDesc& GetDesc() const { return m_desc; }
    uint32_t GetTexArrayRange() const { return m_texArrayRange; }  // not of a binary one
    uint32_t GetTexTransformRange() const { return m_texTransformRange; }

    IDdiMaterials::Pass GetPass(std::span<const uint32_t> stageCounts);

    THashLink<CGrShader> link;

private:
    struct CompiledPass {
        TArray<uint32_t> stageCounts;  // that it was asked for with
        GrCompiledPass pass;
    };

    void SumUpCoords(int32_t texArray, uint32_t texFlags, int32_t texTransform);
    void SumUpLayers();
    void SumUpPasses();
    void SumUpPrograms();

    TArray<GrShaderLayer> ReadFileLayers() const;
    IDdiMaterials::Pass GetStoredPass(std::span<const uint32_t> stageCounts) const;
    IDdiMaterials::Pass GetCompiledPass(std::span<const uint32_t> stageCounts);

    const GrShaderDesc m_desc;
    uint32_t m_flags;
    uint32_t m_texArrayRange = 0;
    uint32_t m_texTransformRange = 0;
    TArray<CompiledPass> m_compiled;
};
