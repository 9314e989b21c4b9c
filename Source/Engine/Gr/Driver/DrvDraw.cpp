#include "Engine/Gr/Driver/DrvDraw.h"

#include <algorithm>
#include <utility>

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
      m_queue(pipeline, geometry),
      m_constants(device, m_queue) {}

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

// Most neighbours do.
bool CDrvDraw::DifferOnlyInConstants(const Entry& entryA, const Entry& entryB) {
    const DdiDraw &a = *entryA.draw, &b = *entryB.draw;
    return a.materialId == b.materialId && a.materialFlags == b.materialFlags &&
           a.shaderFlags == b.shaderFlags && a.camera == b.camera && a.lightMask == b.lightMask &&
           entryA.geometry.fvf == entryB.geometry.fvf;
}

void CDrvDraw::DrawPass(std::span<const Entry> run, DrvPass& pass, uint32_t passIndex) {
    m_pipeline.SetPassStates(pass.states);
    m_pipeline.SetSamplers({pass.textures, pass.textureCount});
    Current current{.pass = pass, .passIndex = passIndex};
    uint32_t drawCalls = 0;
    for (size_t i = 0; i < run.size(); ++i) {
        const Entry& entry = run[i];
        if (!i || !DifferOnlyInConstants(entry, run[i - 1])) {
            m_queue.Flush();
            MakeCurrent(entry, current);
        }
        if (!current.program) continue;
        m_constants.SendDraw(*current.program, pass, *entry.draw, entry.geometry.isInWorldSpace);
        m_queue.Draw(entry.geometry);
        ++drawCalls;
    }
    m_queue.Flush();
    GrPerfCounterAdd(GR_COUNTER_DRAW_CALLS, drawCalls);
}

void CDrvDraw::MakeCurrent(const Entry& entry, Current& current) {
    const DdiDraw& draw = *entry.draw;
    const DdiDraw* const last = std::exchange(current.draw, &draw);
    bool hasChanged = !last;
    if (!last || draw.materialId != last->materialId) {
        current.cubeMask = BindTextures(draw, current.pass);
        GrPerfCounterAdd(GR_COUNTER_MATERIAL_PASSES, 1);
        if (!current.passIndex) GrPerfCounterAdd(GR_COUNTER_MATERIALS, 1);
    }
    const bool hasNewFlags =
        !last || draw.materialFlags != last->materialFlags || draw.shaderFlags != last->shaderFlags;
    if (hasNewFlags) SetDrawStates(draw, current.pass, current.passIndex);
    if (!last || draw.camera != last->camera) {
        m_constants.SetCamera(*draw.camera);
        hasChanged = true;
    }
    const bool isLit = draw.shaderFlags & DDI_SHADER_LIT && !(entry.geometry.fvf & GR_FVF_DIFFUSE);
    const uint32_t lightMask = isLit ? draw.lightMask : 0;
    if (hasNewFlags || lightMask != current.lightMask) {
        m_constants.SetLights(lightMask, draw.materialFlags & GR_MATERIAL_NO_DIRECTIONAL_LIGHTS);
        current.lightMask = lightMask;
        hasChanged = true;
    }

    const DrvVariant variant = GetVariant(entry, current);
    if (!last || variant != current.variant) {
        current.variant = variant;
        current.program = m_shaders.GetProgram(current.pass, variant);
        if (current.program) m_pipeline.SetProgram(*current.program);
        hasChanged = true;
    }
    if (hasChanged && current.program) m_constants.SendShared(*current.program, current.pass);
}

DrvVariant CDrvDraw::GetVariant(const Entry& entry, const Current& current) const {
    const bool hasHaze = m_device.haze.isOn && !(entry.draw->materialFlags & GR_MATERIAL_NO_HAZE);
    DrvVariant variant;
    variant.fvf = static_cast<uint16_t>(entry.geometry.fvf);
    variant.cubeMask = current.cubeMask;
    variant.haze = !hasHaze                  ? SHADER_HAZE_NONE
                   : m_device.haze.hasHeight ? SHADER_HAZE_DISTANCE_AND_HEIGHT
                                             : SHADER_HAZE_DISTANCE;
    if (current.pass.vertexFlags & (SHADER_VERTEX_DIFFUSE | SHADER_VERTEX_DUAL_LIGHTING)) {
        const DrvLights& lights = m_constants.GetLights();
        variant.directionalLights = std::min(lights.directionalCount, 7u);
        variant.omniLights = std::min(lights.omniCount, 7u);
        variant.wrapsLighting = (entry.draw->materialFlags & GR_MATERIAL_WRAP_LIGHTING) != 0;
    }
    return variant;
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
