// What drivers ask of materials.
#include "Engine/Gr/Material/GrCollage.h"
#include "Engine/Gr/Material/GrMaterialProgram.h"
#include "Engine/Gr/Material/GrShader.h"
#include "Engine/Gr/Material/IGrMaterial.h"

IDdiMaterials& IGrMaterialGetServices() {
    static class final : public IDdiMaterials {
        static CGrShader& Shader(uint32_t id) { return DdiIdGet<CGrShader>(DDI_ID_SHADER, id); }

        std::span<const uint32_t> GetTextures(uint32_t materialId) override {
            return DdiIdGet<CGrCollage>(DDI_ID_MATERIAL, materialId).GetTextureIds();
        }
        DdiShaderInfo GetShader(uint32_t shaderId) override {
            const CGrShader& shader = Shader(shaderId);
            return {shader.GetFlags(), shader.IsBinary(), shader.GetDesc().texTransforms};
        }
        std::span<const std::byte> GetChunk(uint32_t shaderId, std::string_view tag) override {
            ASSERT(Shader(shaderId).IsBinary());
            return MaterialFileFindChunk(HandleGetObject(Shader(shaderId).GetDesc().data)->GetBytes(), tag);
        }
        Pass GetPass(uint32_t shaderId, std::span<const uint32_t> stageCounts) override {
            return Shader(shaderId).GetPass(stageCounts);
        }
        DdiProgram GetPixelProgram(uint32_t programId) override {
            return DdiIdGet<CGrMaterialProgram>(DDI_ID_PIXEL_PROGRAM, programId).GetProgram();
        }
        DdiProgram GetVertexProgram(uint32_t programId) override {
            return DdiIdGet<CGrMaterialProgram>(DDI_ID_VERTEX_PROGRAM, programId).GetProgram();
        }
        uint32_t RegisterConstant(std::string_view name, uint32_t registerCount) override {
            return MaterialConstantRegister(name, registerCount);
        }
        std::string_view GetConstantName(uint32_t constantId) override {
            return MaterialConstantGetName(constantId);
        }
    } s_services;
    return s_services;
}
