#include "Engine/Gr/Driver/DrvDraw.h"

#include <algorithm>

#include "Engine/Gr/Ddi/DdiPerf.h"
#include "Engine/Gr/Ddi/DdiShader.h"
#include "Engine/Gr/Geom/GrFvf.h"

CDrvDraw::CDrvDraw(const DrvDevice& device, IDrvGeometry& geometry, IDrvTextures& textures,
                   IDrvPipeline& pipeline)
    : m_device(device),
      m_geometry(geometry),
      m_textures(textures),
      m_pipeline(pipeline),
      m_shaders(device, pipeline),
      m_constants(device, pipeline) {}

void CDrvDraw::DrawBatch(const DdiCmdDrawBatch& batch) {
    BuildList(batch.draws);
    if (m_entries.IsEmpty()) return;

    // Neighbours with one shader are a run: each pass goes over all of it before the next one.
    m_constants.BeginBatch();
    const std::span<const Entry> entries = m_entries;
    for (size_t first = 0, end; first < entries.size(); first = end) {
        const uint32_t shaderId = entries[first].draw->shaderId;
        for (end = first + 1; end < entries.size() && entries[end].draw->shaderId == shaderId;) ++end;
        const std::span<DrvPass> passes = m_shaders.GetPasses(shaderId);
        for (uint32_t i = 0; i < passes.size(); ++i)
            DrawPass(entries.subspan(first, end - first), passes[i], i);
    }
    m_textures.UnbindAll();
}

void CDrvDraw::BuildList(std::span<const DdiDraw* const> draws) {
    m_entries.Clear();
    size_t groupFirst = 0;
    uint32_t drawGroup = 0;
    for (const DdiDraw* draw : draws) {
        const DrvGeometry geometry = m_geometry.Prepare(*draw);
        if (!geometry.count) continue;
        if (draw->drawGroup != drawGroup) {
            GroupByFormat(groupFirst);
            groupFirst = m_entries.Count();
            drawGroup = draw->drawGroup;
        }
        m_entries.Add({draw, geometry});
    }
    GroupByFormat(groupFirst);
}

// Vertex formats need programs of their own, so draws that may change places stand together by format: the
// first three formats each for itself, in the order in which they appear, and then the rest as it came.
void CDrvDraw::GroupByFormat(size_t first) {
    const std::span<Entry> group = std::span(m_entries).subspan(first);
    const auto hasFirstFormat = [group](const Entry& e) { return e.geometry.fvf == group[0].geometry.fvf; };
    if (std::ranges::all_of(group, hasFirstFormat)) return;

    m_ungrouped.Clear();
    m_ungrouped.Append(group);
    uint32_t formats[3] = {};
    const auto getRank = [&formats](const Entry& entry) {
        for (uint32_t rank = 0; rank < std::size(formats); ++rank) {
            if (!formats[rank]) formats[rank] = entry.geometry.fvf;
            if (formats[rank] == entry.geometry.fvf) return rank;
        }
        return static_cast<uint32_t>(std::size(formats));
    };
    auto next = group.begin();
    for (uint32_t rank = 0; rank <= std::size(formats); ++rank)
        next =
            std::ranges::copy_if(m_ungrouped, next, [&](const Entry& e) { return getRank(e) == rank; }).out;
}

void CDrvDraw::DrawPass(std::span<const Entry> run, DrvPass& pass, uint32_t passIndex) {
    m_pipeline.SetPassStates(pass.states);
    m_pipeline.SetSamplers({pass.textures, pass.textureCount});

    // What the draw before had. Whatever is still the same isn't looked at again.
    const DdiDraw* last = nullptr;
    bool wasLit = false;
    DrvVariant lastVariant;
    CDrvProgram* program = nullptr;
    uint32_t cubeMask = 0;

    for (const Entry& entry : run) {
        const DdiDraw& draw = *entry.draw;
        bool isSharedStale = !last;
        if (!last || draw.materialId != last->materialId) {
            cubeMask = BindTextures(draw, pass);
            GrPerfCounterAdd(GR_COUNTER_MATERIAL_PASSES, 1);
            if (!passIndex) GrPerfCounterAdd(GR_COUNTER_MATERIALS, 1);
        }
        if (!last || draw.materialFlags != last->materialFlags || draw.shaderFlags != last->shaderFlags)
            SetDrawStates(draw, pass, passIndex);
        if (!last || draw.camera != last->camera) {
            m_constants.SetCamera(*draw.camera);
            isSharedStale = true;
        }
        const bool isLit = draw.shaderFlags & DDI_SHADER_LIT && !(entry.geometry.fvf & GR_FVF_DIFFUSE);
        if (!last || isLit != wasLit ||
            (isLit && (draw.lightMask != last->lightMask || draw.materialFlags != last->materialFlags))) {
            m_constants.SetLights(isLit ? draw.lightMask : 0,
                                  draw.materialFlags & GR_MATERIAL_NO_DIRECTIONAL_LIGHTS);
            isSharedStale = true;
        }

        const bool hasHaze = m_device.haze.isOn && !(draw.materialFlags & GR_MATERIAL_NO_HAZE);
        DrvVariant variant;
        variant.fvf = static_cast<uint16_t>(entry.geometry.fvf);
        variant.cubeMask = cubeMask;
        variant.haze = !hasHaze                  ? SHADER_HAZE_NONE
                       : m_device.haze.hasHeight ? SHADER_HAZE_DISTANCE_AND_HEIGHT
                                                 : SHADER_HAZE_DISTANCE;
        if (pass.vertexFlags & (SHADER_VERTEX_DIFFUSE | SHADER_VERTEX_DUAL_LIGHTING)) {
            const DrvLights& lights = m_constants.GetLights();
            variant.directionalLights = std::min(lights.directionalCount, 7u);
            variant.omniLights = std::min(lights.omniCount, 7u);
            variant.wrapsLighting = (draw.materialFlags & GR_MATERIAL_WRAP_LIGHTING) != 0;
        }
        if (!last || variant != lastVariant) {
            program = m_shaders.GetProgram(pass, variant);
            if (program) m_pipeline.SetProgram(*program);
            lastVariant = variant;
            isSharedStale = true;
        }
        last = &draw;
        wasLit = isLit;
        if (!program) continue;

        if (isSharedStale) m_constants.SendShared(*program, pass, hasHaze);
        m_constants.SendDraw(*program, pass, draw, entry.geometry.isInWorldSpace);
        m_geometry.Draw(entry.geometry);
    }
    GrPerfCounterAdd(GR_COUNTER_DRAW_CALLS, static_cast<uint32_t>(run.size()));
}

uint32_t CDrvDraw::BindTextures(const DdiDraw& draw, const DrvPass& pass) {
    const std::span<const uint32_t> layers = m_device.services.materials.GetTextures(draw.materialId);
    uint32_t ids[SHADER_TEXTURES_MAX];
    for (uint32_t i = 0; i < pass.textureCount; ++i) {
        // Material files name layers that the material may not have.
        const auto layer = static_cast<uint32_t>(pass.textures[i].layer);
        ids[i] = layer < layers.size() ? layers[layer] : DDI_INVALID_ID;
    }
    return m_textures.Bind({ids, pass.textureCount}, draw.materialDepth);
}

void CDrvDraw::SetDrawStates(const DdiDraw& draw, const DrvPass& pass, uint32_t passIndex) {
    const uint32_t shaderFlags = draw.shaderFlags;
    m_pipeline.SetColorWrites(pass.flags & DRV_PASS_NO_COLOR ? 0 : pass.flags & DRV_PASS_ALPHA_ONLY ? 8 : 15);

    DrvDepthStates depth;
    depth.tests = !(shaderFlags & DDI_SHADER_NO_DEPTH_TEST || pass.flags & DRV_PASS_NO_DEPTH_TEST);
    const bool isFirst = !passIndex || pass.flags & DRV_PASS_DEPTH_LESS_EQUAL ||
                         draw.materialFlags & GR_MATERIAL_NO_DEPTH_WRITE;
    if (draw.materialFlags & GR_MATERIAL_DEPTH_EQUAL || (m_device.hasDepth && !isFirst))
        depth.compare = SHADER_COMPARE_EQUAL;
    else if (!m_device.hasDepth)
        depth.compare = SHADER_COMPARE_ALWAYS;

    const bool isSorted = draw.materialFlags & GR_MATERIAL_SORT_MASK;
    const bool isSeeThrough =
        shaderFlags & DDI_SHADER_TRANSLUCENT && (!(shaderFlags & DDI_SHADER_ORDERED) || isSorted);
    depth.writes = m_device.hasDepth && !isSeeThrough && !(shaderFlags & DDI_SHADER_STENCIL_MASK) &&
                   !(shaderFlags & DDI_SHADER_NO_DEPTH_WRITE) && !(pass.flags & DRV_PASS_NO_DEPTH_WRITE);
    if (shaderFlags & DDI_SHADER_WIREFRAME) depth.bias = static_cast<float>(passIndex) / -65535.0f;
    m_pipeline.SetDepthStates(depth);
}
