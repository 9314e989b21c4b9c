#include "Engine/Services/PostProc/PostProcPasses.h"

#include <cmath>

#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"

namespace {

constexpr uint32_t GRID_SIDE = 40;
constexpr EPostSurface NONE = POST_SURFACE_BACK_BUFFER;

void SetConstant(std::string_view name, const Coord4f& value) {
    GrDeviceSetConstant(GrMaterialConstantGetId(name), value);
}
// What the programs take as a strength.
Coord4f Strength(float value) {
    const float scaled = value * 0.98f + 0.008f;
    return {scaled, scaled, scaled, scaled};
}

// From (0, 0) to (1, 1), with so many vertices on a side.
HGrGeoset MakeGrid(uint32_t side) {
    TArray<Coord3f> vertices;
    TArray<uint16_t> indices;
    const auto last = static_cast<float>(side - 1);
    for (uint32_t row = 0; row < side; ++row)
        for (uint32_t column = 0; column < side; ++column) {
            vertices.Add({static_cast<float>(column) / last, static_cast<float>(row) / last, 0});
            if (row + 1 == side || column + 1 == side) continue;
            const uint32_t a = row * side + column;
            for (const uint32_t index : {a, a + 1, a + side, a + side, a + 1, a + side + 1})
                indices.Add(static_cast<uint16_t>(index));
        }
    return GrGeosetCreate(GR_FVF_POSITION, vertices, indices);
}

}  // namespace

void CPostProcPasses::SetTexelSize(const char* name, EPostSurface surface) const {
    const Coord2u dims = m_targets.GetDims(surface);
    SetConstant(name, {1 / static_cast<float>(dims.x), 1 / static_cast<float>(dims.y), 0, 0});
}

// A pass keeps its material as long as its textures stay.
const HGrModel& CPostProcPasses::GetModel(EPostProgram program, std::array<EPostSurface, 2> sources) {
    Model* model = nullptr;
    for (Model& other : m_models)
        if (other.program == program && other.sources == sources) model = &other;
    if (!model) model = &m_models.Emplace(Model{program, sources, {}, {}});
    const std::array textures = {m_targets.GetTexture(sources[0]), m_targets.GetTexture(sources[1])};
    if (model->model && textures == model->textures) return model->model;

    model->textures = textures;
    const HGrMaterial material = GrMaterialCreateFromData(
        PostProcGetProgram(program), std::span(textures).first(sources[1] == NONE ? 1 : 2), {},
        GR_MATERIAL_INTERFACE);
    if (model->model) {
        GrModelSetMaterial(model->model, material);
        return model->model;
    }
    const uint32_t side = program == POST_PROGRAM_COMPOSITE_DISTORTION ? GRID_SIDE : 2;
    model->model = GrModelCreate({{.geometry = MakeGrid(side), .material = material}});
    const CGrTransformScope projection(GR_TRANSFORM_PROJECTION), view(GR_TRANSFORM_VIEW),
        world(GR_TRANSFORM_WORLD);
    for (const EGrTransform transform : {GR_TRANSFORM_PROJECTION, GR_TRANSFORM_VIEW, GR_TRANSFORM_WORLD})
        GrTransformIdentity(transform);
    // The programs need no camera, but models are only drawn when one sees them.
    GrTransformOrthoRect(GR_TRANSFORM_PROJECTION, {-1, -1, 2, 2}, 1);
    GrModelSetTransform(model->model, 0);
    GrModelSetCamera(model->model);
    return model->model;
}

void CPostProcPasses::Draw(EPostProgram program, std::array<EPostSurface, 2> sources, EPostSurface dest) {
    m_targets.Bind(dest);
    GrDeviceRenderModels({&GetModel(program, sources), 1}, GR_RENDER_ANY_ORDER);
    GrDeviceEndSubFrame();
}
void CPostProcPasses::Draw(EPostProgram program, EPostSurface source, EPostSurface dest) {
    SetTexelSize("ScreenDimsInv", source);
    Draw(program, {source, NONE}, dest);
}

void CPostProcPasses::Copy(EPostSurface source, EPostSurface dest) {
    if (source != POST_SURFACE_BACK_BUFFER) return Draw(POST_PROGRAM_COPY, source, dest);
    ASSERT(m_targets.GetDims(source) == m_targets.GetDims(dest));
    m_targets.BindBackBuffer();
    GrDeviceEndSubFrame();
    GrDeviceCopyRenderTarget(m_targets.GetTexture(dest));
}

void CPostProcPasses::Blur(EPostSurface source, EPostSurface between, EPostSurface dest) {
    const auto draw = [this](EPostProgram program, EPostSurface from, EPostSurface to) {
        const Coord2u dims = m_targets.GetDims(from);
        SetConstant("BlurParams", {1 / static_cast<float>(dims.x), 1 / static_cast<float>(dims.y), 0, 1});
        Draw(program, {from, NONE}, to);
    };
    draw(POST_PROGRAM_BLUR_H, source, between);
    draw(POST_PROGRAM_BLUR_V, between, dest);
}

EPostSurface CPostProcPasses::MakeBloom() {
    Draw(POST_PROGRAM_BRIGHT, POST_SURFACE_SCENE, POST_SURFACE_QUARTER_A);
    for (int i = 0; i < 2; ++i) Blur(POST_SURFACE_QUARTER_A, POST_SURFACE_QUARTER_B, POST_SURFACE_QUARTER_A);
    return POST_SURFACE_QUARTER_A;
}

// Each level lies in the lower left of its surface.
void CPostProcPasses::DrawBloomLevel(EPostProgram program, EPostSurface source, EPostSurface dest,
                                     uint32_t level, int nextLevel) {
    const Coord2u full = m_targets.GetDims(POST_SURFACE_SCENE), from = m_targets.GetDims(source),
                  to = m_targets.GetDims(dest);
    const auto part = [&](uint32_t side, uint32_t whole, uint32_t atLevel) {
        return std::min(static_cast<float>(side >> atLevel) / static_cast<float>(whole), 1.0f);
    };
    const auto next = static_cast<uint32_t>(nextLevel);
    SetConstant("ScreenViewport", {0, 1 - part(full.y, from.y, level), part(full.x, from.x, level), 1});
    SetTexelSize("ScreenDimsInv", source);
    m_targets.Bind(dest);
    GrDeviceSetViewport({0, 0, part(full.x, to.x, next), part(full.y, to.y, next)});
    Draw(program, {source, NONE}, dest);
    GrDeviceSetViewport({0, 0, 1, 1});
}

EPostSurface CPostProcPasses::MakeWideBloom() {
    // As many levels as the light is to reach far, in parts of the screen.
    const Coord2u dims = m_targets.GetDims(POST_SURFACE_SCENE);
    const float diagonal = std::hypot(static_cast<float>(dims.x), static_cast<float>(dims.y));
    const uint32_t levels =
        std::max(1u, MathRoundToUnsigned(std::max(0.0f, std::log2(diagonal * 0.021875f / 3))));
    EPostSurface last = POST_SURFACE_HALF_A, other = POST_SURFACE_HALF_B;
    DrawBloomLevel(POST_PROGRAM_BLOOM_FIRST, POST_SURFACE_SCENE, last, 0, 1);
    for (uint32_t level = 1; level < levels; ++level) {
        DrawBloomLevel(POST_PROGRAM_BLOOM_DOWN, last, other, level, static_cast<int>(level) + 1);
        std::swap(last, other);
    }
    for (uint32_t level = levels; level > 1; --level) {
        DrawBloomLevel(POST_PROGRAM_BLOOM_UP, last, other, level, static_cast<int>(level) - 1);
        std::swap(last, other);
    }
    return last;
}

void CPostProcPasses::Composite(EPostSurface bloom, EPostSurface dest, const CPostProcState& state,
                                bool isTinted) {
    const PostProcTint& tint = state.GetTint();
    const auto [r, g, b] = tint.color;
    SetTexelSize("ScreenDimsInv", POST_SURFACE_SCENE);
    SetTexelSize("BloomDimsInv", bloom);
    SetConstant("BloomAmount", Strength(state.GetBloom()));
    SetConstant("PostProcSaturation", Strength(tint.saturation));
    SetConstant("PostProcTintColor", {r, g, b, tint.amount});
    SetConstant("PostProcTintColorComp", {1 - r, 1 - g, 1 - b, tint.amount});

    EPostProgram program = state.IsScreen() ? POST_PROGRAM_COMPOSITE_SCREEN : POST_PROGRAM_COMPOSITE;
    if (const auto distortion = state.GetDistortion()) {
        SetConstant("DistortAFT", {distortion->amplitude, distortion->scale, distortion->phase, 0});
        program = POST_PROGRAM_COMPOSITE_DISTORTION;
    } else if (isTinted) {
        program = tint.amount > 0 ? POST_PROGRAM_COMPOSITE_TINT : POST_PROGRAM_COMPOSITE_SATURATION;
    }
    Draw(program, {POST_SURFACE_SCENE, bloom}, dest);
}

void CPostProcPasses::MotionBlur(EPostSurface source, const PostProcFilter& filter) {
    SetConstant("MotionBlur", {(filter.zoom - 1) * 0.5f, 2 - filter.zoom, 0, filter.amount});
    Draw(POST_PROGRAM_MOTION_BLUR, source, POST_SURFACE_BACK_BUFFER);
}

void CPostProcPasses::MakeSsao(EPostSurface dest) {
    // Back from what the projection made of the scene
    const GrMatrix4 projection = GrMatrix4FromProjection(GrTransformGet(GR_TRANSFORM_PROJECTION));
    const GrMatrix4 inverse = GrMatrix4Invert(projection);
    constexpr const char* rows[] = {"ProjInv0", "ProjInv1", "ProjInv2", "ProjInv3"};
    for (size_t i = 0; i < 4; ++i)
        SetConstant(rows[i], {inverse.m[i][0], inverse.m[i][1], inverse.m[i][2], inverse.m[i][3]});
    SetConstant("ProjScale",
                {projection.m[0][0], projection.m[1][1], projection.m[1][2], projection.m[2][2]});
    SetConstant("SsaoParams", {40, 15 * MATH_PI / 180, 0.9f, 0});
    Draw(POST_PROGRAM_SSAO, POST_SURFACE_DEPTH, dest);
}

void CPostProcPasses::Transfer(EPostSurface source, EPostSurface dest) {
    SetConstant("TransferAmount", {1, 1, 1, 1});
    Draw(POST_PROGRAM_TRANSFER, source, dest);
}

void CPostProcPasses::Fxaa(EPostSurface source, EPostSurface dest) { Draw(POST_PROGRAM_FXAA, source, dest); }
