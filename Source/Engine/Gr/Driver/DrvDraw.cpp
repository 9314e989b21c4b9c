#include "Engine/Gr/Driver/DrvDraw.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "Engine/Gr/Ddi/DdiPerf.h"
#include "Engine/Gr/Ddi/DdiShader.h"
#include "Engine/Gr/Geom/GrFvf.h"

namespace {

// From here on it is worth a program of their own to draw alike things with one call.
constexpr size_t INSTANCES_MIN = 8;

// Most neighbours do.
bool DifferOnlyInConstants(const DrvItem& itemA, const DrvItem& itemB) {
    const DdiDraw &a = *itemA.draw, &b = *itemB.draw;
    return a.materialId == b.materialId && a.materialFlags == b.materialFlags &&
           a.shaderFlags == b.shaderFlags && a.camera == b.camera && a.lightMask == b.lightMask &&
           itemA.geometry.fvf == itemB.geometry.fvf;
}

// Whether both draw the same thing, in different places.
bool AreInstances(const DrvItem& a, const DrvItem& b) {
    return a.geometry.first == b.geometry.first && a.geometry.binding == b.geometry.binding &&
           a.geometry.count == b.geometry.count && a.draw->color == b.draw->color &&
           a.draw->constants.empty() && b.draw->constants.empty() && a.draw->texProjections.empty() &&
           b.draw->texProjections.empty() && !a.geometry.isInWorldSpace && !(a.geometry.fvf & GR_FVF_GROUP) &&
           DifferOnlyInConstants(a, b);
}

// Things of one shape stand together within one material, since alike neighbours need only one call.
void GroupByShape(std::span<DrvItem> group) {
    while (!group.empty() && !group[0].draw->isDepthSorted) {
        size_t count = 1;
        while (count < group.size() && DifferOnlyInConstants(group[count - 1], group[count])) ++count;
        if (count > INSTANCES_MIN)
            std::ranges::sort(group.first(count), {}, [](const DrvItem& item) {
                return std::tuple(item.geometry.binding, item.geometry.first, item.position);
            });
        group = group.subspan(count);
    }
}

size_t CountInstances(std::span<const DrvItem> items) {
    size_t count = 1;
    while (count < items.size() && AreInstances(items[count - 1], items[count])) ++count;
    return count;
}

// What the material decides about its program, whatever is drawn with it.
void SetMaterialVariant(const DdiDraw& draw, uint32_t cubeMask, DrvVariant& variant) {
    variant.cubeMask = cubeMask;
    variant.wrapsLighting = (draw.materialFlags & GR_MATERIAL_WRAP_LIGHTING) != 0;
    if (draw.materialFlags & GR_MATERIAL_NO_HAZE) variant.haze = SHADER_HAZE_NONE;
}

// A triangle without area, in any vertex format.
class CBlankTriangle final : public IDdiDynamic {
public:
    explicit CBlankTriangle(uint32_t fvf) : m_fvf(fvf) {}

    uint32_t GetFvf() const override { return m_fvf; }
    uint32_t GetVertexCount() const override { return 1; }
    uint32_t GetIndexCount() const override { return 3; }
    bool Output(const DdiDynamicOutput& output) override {
        std::ranges::fill(output.vertices, std::byte{});
        std::ranges::fill(output.indices, 0);
        return false;
    }

private:
    const uint32_t m_fvf;
};

}  // namespace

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
    if (m_items.IsEmpty()) return;

    // Draws that came with one shader after each other are a run: each pass goes over all of it before the
    // next one.
    m_pipeline.SetAmbientColor(batch.ambientColor);
    m_constants.BeginBatch();
    const std::span<const DrvItem> items = m_items;
    for (size_t first = 0, end; first < items.size(); first = end) {
        for (end = first + 1; end < items.size() && items[end].run == items[first].run;) ++end;
        const std::span<DrvPass> passes = m_shaders.GetPasses(items[first].draw->shaderId);
        for (uint32_t i = 0; i < passes.size(); ++i)
            DrawPass(items.subspan(first, end - first), passes[i], i);
    }
    m_textures.UnbindAll();
}

// Drivers compile a program only at its first draw, for the states and texture formats that it meets there.
bool CDrvDraw::BindShader(const DdiCmdBindShader& material) {
    const GrFrustum camera{};
    DdiDraw draw{};
    draw.camera = &camera;
    draw.shaderFlags = material.shaderFlags;
    draw.materialId = material.materialId;
    draw.materialFlags = material.materialFlags;

    const std::span<DrvPass> passes = m_shaders.GetPasses(material.shaderId);
    for (uint32_t i = 0; i < passes.size(); ++i) {
        SetPass(passes[i]);
        const uint32_t cubeMask = BindTextures(draw, passes[i]);
        SetDrawStates(draw, passes[i], i);
        const auto setMaterial = [&](DrvVariant& variant) {
            SetMaterialVariant(draw, cubeMask, variant);
            if (material.fvf) variant.fvf = static_cast<uint16_t>(material.fvf);
        };
        for (const DrvVariant& variant : m_shaders.GetLikelyVariants(passes[i], setMaterial)) {
            CBlankTriangle triangle(variant.fvf);
            draw.dynamic = &triangle;
            const DrvGeometry geometry = m_geometry.Prepare(draw);
            CDrvProgram* program = m_shaders.GetProgram(passes[i], variant, DRV_GUESSED);
            if (!program || !geometry.count) continue;
            m_pipeline.SetProgram(*program);
            m_geometry.Draw(geometry, 1);
        }
    }
    m_textures.UnbindAll();
    return !passes.empty();
}

void CDrvDraw::BuildList(std::span<const DdiDraw* const> draws) {
    m_items.Clear();
    size_t groupFirst = 0;
    uint32_t drawGroup = 0, run = 0, shaderId = 0;
    for (const DdiDraw* draw : draws) {
        if (std::exchange(shaderId, draw->shaderId) != draw->shaderId) ++run;
        const DrvGeometry geometry = m_geometry.Prepare(*draw);
        if (!geometry.count) continue;
        if (draw->drawGroup != drawGroup) {
            OrderGroup(groupFirst);
            groupFirst = m_items.Count();
            drawGroup = draw->drawGroup;
        }
        m_items.Add({draw, geometry, static_cast<uint32_t>(m_items.Count()), run});
    }
    OrderGroup(groupFirst);
}

void CDrvDraw::OrderGroup(size_t first) {
    const std::span<DrvItem> group = std::span(m_items).subspan(first);
    GroupByFormat(group);
    if (m_device.limits.hasInstances) GroupByShape(group);
}

// Vertex formats need programs of their own, so draws that may change places stand together by format: the
// first three formats each for itself, in the order in which they appear, and then the rest as it came.
void CDrvDraw::GroupByFormat(std::span<DrvItem> group) {
    const auto hasFirstFormat = [group](const DrvItem& e) { return e.geometry.fvf == group[0].geometry.fvf; };
    if (std::ranges::all_of(group, hasFirstFormat)) return;

    m_ungrouped.Clear();
    m_ungrouped.Append(group);
    uint32_t formats[3] = {};
    const auto getRank = [&formats](const DrvItem& item) {
        for (uint32_t rank = 0; rank < std::size(formats); ++rank) {
            if (!formats[rank]) formats[rank] = item.geometry.fvf;
            if (formats[rank] == item.geometry.fvf) return rank;
        }
        return static_cast<uint32_t>(std::size(formats));
    };
    auto next = group.begin();
    for (uint32_t rank = 0; rank <= std::size(formats); ++rank)
        next =
            std::ranges::copy_if(m_ungrouped, next, [&](const DrvItem& e) { return getRank(e) == rank; }).out;
}

void CDrvDraw::SetPass(const DrvPass& pass) {
    m_pipeline.SetPassStates(pass.states);
    m_geometry.ShowEdges(pass.states.fill == DRV_FILL_WIREFRAME);
    m_pipeline.SetSamplers({pass.textures, pass.textureCount});
}

void CDrvDraw::DrawPass(std::span<const DrvItem> run, DrvPass& pass, uint32_t passIndex) {
    SetPass(pass);
    Current current{.pass = pass, .passIndex = passIndex};
    for (size_t i = 0, count; i < run.size(); i += count) {
        count = m_device.limits.hasInstances ? CountInstances(run.subspan(i)) : 1;
        const bool isInstanced = count >= INSTANCES_MIN;
        if (!isInstanced) count = 1;
        if (!i || isInstanced != current.variant.isInstanced || !DifferOnlyInConstants(run[i], run[i - 1])) {
            m_queue.Flush();
            MakeCurrent(run[i], isInstanced, current);
        }
        if (!current.program) continue;
        if (isInstanced) {
            DrawInstances(run.subspan(i, count), current);
        } else {
            m_constants.SendDraw(*current.program, pass, run[i]);
            m_queue.Draw(run[i].geometry);
        }
    }
    m_queue.Flush();
}

void CDrvDraw::DrawInstances(std::span<const DrvItem> items, const Current& current) {
    m_constants.SendDraw(*current.program, current.pass, items[0]);
    const size_t most = SHADER_INSTANCE_REGISTERS / std::max(current.program->GetInstanceSize(), 1u);
    for (; !items.empty(); items = items.subspan(std::min(most, items.size()))) {
        const auto part = items.first(std::min(most, items.size()));
        m_constants.SendInstances(*current.program, current.pass, part);
        m_queue.Draw(part[0].geometry, static_cast<uint32_t>(part.size()));
    }
}

void CDrvDraw::MakeCurrent(const DrvItem& item, bool isInstanced, Current& current) {
    const DdiDraw& draw = *item.draw;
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
    const bool isLit = draw.shaderFlags & DDI_SHADER_LIT && !(item.geometry.fvf & GR_FVF_DIFFUSE);
    const uint32_t lightMask = isLit ? draw.lightMask : 0;
    if (hasNewFlags || lightMask != current.lightMask) {
        m_constants.SetLights(lightMask, draw.materialFlags & GR_MATERIAL_NO_DIRECTIONAL_LIGHTS);
        current.lightMask = lightMask;
        hasChanged = true;
    }

    DrvVariant variant = GetVariant(item, current);
    variant.isInstanced = isInstanced;
    if (!last || variant != current.variant) {
        current.variant = variant;
        current.program = m_shaders.GetProgram(current.pass, variant);
        if (current.program) m_pipeline.SetProgram(*current.program);
        hasChanged = true;
    }
    if (hasChanged && current.program) m_constants.SendShared(*current.program, current.pass);
}

DrvVariant CDrvDraw::GetVariant(const DrvItem& item, const Current& current) const {
    DrvVariant variant;
    variant.fvf = static_cast<uint16_t>(item.geometry.fvf);
    variant.haze = !m_device.haze.isOn       ? SHADER_HAZE_NONE
                   : m_device.haze.hasHeight ? SHADER_HAZE_DISTANCE_AND_HEIGHT
                                             : SHADER_HAZE_DISTANCE;
    const DrvLights& lights = m_constants.GetLights();
    variant.directionalLights = std::min(lights.directionalCount, SHADER_LIGHTS_MAX);
    variant.omniLights = std::clamp(lights.omniCount, m_device.limits.omniLightsMin, SHADER_LIGHTS_MAX);
    SetMaterialVariant(*item.draw, current.cubeMask, variant);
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

    m_pipeline.SetAntialias(!(draw.materialFlags & GR_MATERIAL_NO_ANTIALIAS));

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
