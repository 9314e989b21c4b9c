// Draws batches, with instancing where the interface has it: the common half of every driver's drawing. The
// interface's half is an IDrvPipeline.
//
// The device's side owns one of these for each device, keeps it while the interface's context lives, and
// calls it for the commands about batches and shaders.
#pragma once

#include "Engine/Gr/Ddi/DdiCommand.h"
#include "Engine/Gr/Driver/DrvConstants.h"
#include "Engine/Gr/Driver/DrvGeometry.h"
#include "Engine/Gr/Driver/DrvShaders.h"
#include "Engine/Gr/Driver/DrvTextures.h"

class CDrvDraw {
public:
    // All of them must outlive it.
    CDrvDraw(const DrvDevice& device, IDrvGeometry& geometry, IDrvTextures& textures, IDrvPipeline& pipeline);

    void DrawBatch(const DdiCmdDrawBatch& batch);
    // Builds the shader now, and draws with it out of sight. False when nothing can be drawn with it.
    bool BindShader(const DdiCmdBindShader& material);
    void DestroyShader(uint32_t shaderId) { m_shaders.Destroy(shaderId); }
    // Settings that shaders depend on have changed: each is made anew when it is next needed.
    void ExpireShaders() { m_shaders.Expire(); }

private:
    // What the last draw of a pass has set.
    struct Current {
        DrvPass& pass;
        uint32_t passIndex;
        const DdiDraw* draw = nullptr;
        uint32_t cubeMask = 0;
        uint32_t lightMask = 0;
        DrvVariant variant = {};
        CDrvProgram* program = nullptr;
    };

    void BuildList(std::span<const DdiDraw* const> draws);
    void OrderGroup(size_t first);
    void GroupByFormat(std::span<DrvItem> group);
    void SetPass(const DrvPass& pass);
    void DrawPass(std::span<const DrvItem> run, DrvPass& pass, uint32_t passIndex);
    void DrawInstances(std::span<const DrvItem> items, const Current& current);
    void MakeCurrent(const DrvItem& item, bool isInstanced, Current& current);
    DrvVariant GetVariant(const DrvItem& item, const Current& current) const;
    uint32_t BindTextures(const DdiDraw& draw, const DrvPass& pass);
    void SetDrawStates(const DdiDraw& draw, const DrvPass& pass, uint32_t passIndex);

    const DrvDevice& m_device;
    IDrvGeometry& m_geometry;
    IDrvTextures& m_textures;
    IDrvPipeline& m_pipeline;
    CDrvShaders m_shaders;
    CDrvDrawQueue m_queue;
    CDrvConstants m_constants;

    // Kept for their memory
    TArray<DrvItem> m_items, m_ungrouped;
};
