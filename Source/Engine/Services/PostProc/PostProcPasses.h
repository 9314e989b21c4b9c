// The full-screen passes: each reads surfaces and draws another.
#pragma once

#include "Engine/Services/PostProc/PostProcPrograms.h"
#include "Engine/Services/PostProc/PostProcState.h"
#include "Engine/Services/PostProc/PostProcTargets.h"

class CPostProcPasses {
public:
    explicit CPostProcPasses(CPostProcTargets& targets) : m_targets(targets) {}
    void Release() { m_models.Clear(); }

    void Copy(EPostSurface source, EPostSurface dest);
    // Bright parts, blurred. Returns the surface that holds them.
    EPostSurface MakeBloom();
    EPostSurface MakeWideBloom();
    void Blur(EPostSurface source, EPostSurface between, EPostSurface dest);
    void Composite(EPostSurface bloom, EPostSurface dest, const CPostProcState& state, bool isTinted);
    void MotionBlur(EPostSurface source, const PostProcFilter& filter);
    // Shadows from the depth, and the drawing of them over the scene.
    void MakeSsao(EPostSurface dest);
    void Transfer(EPostSurface source, EPostSurface dest);
    void Fxaa(EPostSurface source, EPostSurface dest);

private:
    struct Model {
        EPostProgram program;
        std::array<EPostSurface, 2> sources;
        std::array<HGrTexture, 2> textures;
        HGrModel model;
    };

    void Draw(EPostProgram program, EPostSurface source, EPostSurface dest);
    void Draw(EPostProgram program, std::array<EPostSurface, 2> sources, EPostSurface dest);
    const HGrModel& GetModel(EPostProgram program, std::array<EPostSurface, 2> sources);
    void SetTexelSize(const char* name, EPostSurface surface) const;
    void DrawBloomLevel(EPostProgram program, EPostSurface source, EPostSurface dest, uint32_t level,
                        int nextLevel);

    CPostProcTargets& m_targets;
    TArray<Model> m_models;
};
