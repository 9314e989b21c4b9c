#include "Engine/Services/PostProc/PostProc.h"

#include <algorithm>

#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Services/PostProc/PostProcPasses.h"

namespace {

constexpr uint32_t BASIC = POST_PROC_BLOOM | POST_PROC_OVERLAYS | POST_PROC_FILTER | POST_PROC_TINT;
constexpr uint32_t MEMORY_MIN = 0x2000000;

constexpr uint32_t Set(std::initializer_list<EPostSurface> surfaces) {
    uint32_t set = 0;
    for (const EPostSurface surface : surfaces) set |= 1u << surface;
    return set;
}
constexpr struct {
    uint32_t effect, surfaces;
} s_surfaces[] = {
    {~0u, Set({POST_SURFACE_QUARTER_A, POST_SURFACE_QUARTER_B, POST_SURFACE_SCENE})},
    {POST_PROC_BLOOM_WIDE, Set({POST_SURFACE_HALF_A, POST_SURFACE_HALF_B})},
    {POST_PROC_FXAA, Set({POST_SURFACE_FULL_B})},
    {POST_PROC_SSAO,
     Set({POST_SURFACE_HALF_A, POST_SURFACE_HALF_B, POST_SURFACE_FULL_B, POST_SURFACE_DEPTH})},
};

struct Module {
    CPostProcState state;
    CPostProcTargets targets;
    CPostProcPasses passes{targets};
    uint32_t enabled = 0;
    bool isInitialized = false;
    HGrModel brightener;           // does for bloom where there are no passes
    TArray<HGrModel> plainModels;  // empty between frames, but it keeps its room
};
Module& Get() {
    // Never destroyed: what it holds goes with PostProcReset.
    static auto& module = *new Module;
    return module;
}

Coord3f UnpackColor(uint32_t color) {
    const auto channel = [color](int shift) { return static_cast<float>(color >> shift & 0xFF) / 255; };
    return {channel(16), channel(8), channel(0)};
}

uint32_t GetSupported() {
    const uint32_t caps = GrDeviceGetMetric(GR_METRIC_CAPS);
    const auto has = [caps](uint32_t wanted) { return (caps & wanted) == wanted; };
    // The first of these can be switched off, which concerns materials alone.
    constexpr uint32_t pixelShaders = GR_CAPS_PIXEL_SHADER_1_1 | GR_CAPS_PIXEL_SHADER_1_4 |
                                      GR_CAPS_PIXEL_SHADER_2_0 | GR_CAPS_PIXEL_SHADER_3_0;
    if (!has(GR_CAPS_RENDER_TARGETS | GR_CAPS_ANY_TEXTURE_SIZE) || !(caps & pixelShaders) ||
        has(GR_CAPS_PROGRAMS) || GrDeviceGetMetric(GR_METRIC_VIDEO_MEMORY) < MEMORY_MIN)
        return 0;
    uint32_t supported = BASIC;
    if (has(GR_CAPS_PIXEL_SHADER_3_0)) supported |= POST_PROC_BLOOM_WIDE | POST_PROC_FXAA;
    if (has(GR_CAPS_PIXEL_SHADER_3_0 | GR_CAPS_DEPTH_TEXTURES)) supported |= POST_PROC_SSAO;
    return supported;
}

// Draws the scene, and leaves its picture in POST_SURFACE_SCENE.
class Scene {
public:
    Scene(Module& module, uint32_t passes, std::span<const HGrModel> models,
          std::optional<uint32_t> clearColor)
        : m_module(module), m_passes(passes), m_models(models), m_clearColor(clearColor) {}

    void Draw() {
        const bool isSmooth = GrDeviceGetMetric(GR_METRIC_ANTIALIAS) != 0;
        if (isSmooth || m_passes & POST_PROC_FILTER)
            DrawOverBackBuffer();
        else
            DrawDirectly();
    }
    // What the overlays must be hidden behind.
    EPostSurface GetDepth() const { return m_depth; }

private:
    void Clear() const {
        GrDeviceClear(GR_CLEAR_DEPTH | (m_clearColor ? GR_CLEAR_COLOR : 0u), m_clearColor.value_or(0));
    }
    void Render(uint32_t flags) const {
        GrDeviceRenderModels(m_models, flags);
        GrDeviceEndSubFrame();
    }

    void DrawDirectly() {
        const bool hasSsao = m_passes & POST_PROC_SSAO;
        m_depth = hasSsao ? POST_SURFACE_DEPTH : POST_SURFACE_BACK_BUFFER_DEPTH;
        m_module.targets.Bind(POST_SURFACE_SCENE, m_depth);
        Clear();
        if (!hasSsao) return Render(0);
        Render(GR_RENDER_OPAQUE);
        m_module.passes.MakeSsao(POST_SURFACE_FULL_B);
        m_module.passes.Blur(POST_SURFACE_FULL_B, POST_SURFACE_HALF_A, POST_SURFACE_HALF_B);
        m_module.passes.Transfer(POST_SURFACE_HALF_B, POST_SURFACE_SCENE);
        m_module.targets.Bind(POST_SURFACE_SCENE, m_depth);
        Render(GR_RENDER_NOT_OPAQUE);
    }

    // Where several samples or the last frame are needed.
    void DrawOverBackBuffer() {
        const bool hasSsao = m_passes & POST_PROC_SSAO;
        if (hasSsao) {
            m_module.targets.Bind(POST_SURFACE_FULL_B, POST_SURFACE_DEPTH);
            GrDeviceClear(GR_CLEAR_DEPTH);
            Render(GR_RENDER_OPAQUE);
            m_module.passes.MakeSsao(POST_SURFACE_FULL_B);
            m_module.passes.Blur(POST_SURFACE_FULL_B, POST_SURFACE_HALF_B, POST_SURFACE_HALF_A);
        }
        m_module.targets.BindBackBuffer();
        Clear();
        Render(hasSsao ? uint32_t{GR_RENDER_OPAQUE} : 0);
        if (hasSsao) {
            m_module.passes.Transfer(POST_SURFACE_HALF_A, POST_SURFACE_BACK_BUFFER);
            Render(GR_RENDER_NOT_OPAQUE);
        }
        if (m_passes & POST_PROC_FILTER && m_module.targets.HasLastScene())
            m_module.passes.MotionBlur(POST_SURFACE_SCENE, m_module.state.GetFilter());
        m_module.passes.Copy(POST_SURFACE_BACK_BUFFER, POST_SURFACE_SCENE);
    }

    Module& m_module;
    const uint32_t m_passes;
    const std::span<const HGrModel> m_models;
    const std::optional<uint32_t> m_clearColor;
    EPostSurface m_depth = POST_SURFACE_BACK_BUFFER_DEPTH;
};

HGrModel MakeBrightener() {
    const HGrMaterial material = GrMaterialCreate({{.texture = GrBuildColorTexture(0xFFFFFFFF),
                                                    .op = GR_TEXOP_MODULATE_2X,
                                                    .flags = GR_TEXFLAG_TINTED}},
                                                  GR_MATERIAL_INTERFACE & ~GR_MATERIAL_PIXEL_EXACT, 15);
    const HGrModel model = GrBuildQuadModel({0, 0, 1, 1}, 0, GR_BUILD_UV_TEXTURE, material);
    const CGrTransformScope projection(GR_TRANSFORM_PROJECTION), view(GR_TRANSFORM_VIEW),
        world(GR_TRANSFORM_WORLD);
    for (const EGrTransform transform : {GR_TRANSFORM_PROJECTION, GR_TRANSFORM_VIEW, GR_TRANSFORM_WORLD})
        GrTransformIdentity(transform);
    GrTransformOrthoRect(GR_TRANSFORM_PROJECTION, {0, 0, 1, 1}, 1);
    GrModelSetCamera(model);
    GrModelSetTransform(model, 0);
    return model;
}

// As much light as bloom would give, over all of the picture.
const HGrModel& GetBrightener(Module& module) {
    if (!module.brightener) module.brightener = MakeBrightener();
    const float strength = module.state.GetBloom() * (module.state.IsScreen() ? 0.125f : 0.25f);
    const uint32_t gray = std::min(MathFloorToUnsigned(std::max(strength, 0.0f) * 255 + 128), 255u);
    GrModelSetColor(module.brightener, gray * 0x01010101);
    return module.brightener;
}

void RenderPlain(Module& module, std::span<const HGrModel> models, std::optional<uint32_t> clearColor) {
    GrDeviceClear(GR_CLEAR_DEPTH | (clearColor ? GR_CLEAR_COLOR : 0u), clearColor.value_or(0));
    TArray<HGrModel>& all = module.plainModels;
    all.Append(models);
    if (module.state.GetBloom() > 0 && GrDeviceGetDebugMode() <= GR_DEBUG_PERF)
        all.Add(GetBrightener(module));
    GrDeviceRenderModels(all);
    all.Clear();
    GrDeviceEndSubFrame();
    module.targets.EndFrame(false);
}

}  // namespace

void PostProcInit(uint32_t requested) {
    Module& module = Get();
    module.enabled = GetSupported() & requested;
    for (const auto& [effect, surfaces] : s_surfaces)
        if (module.enabled & effect) module.targets.Create(surfaces);
    module.isInitialized = true;
}

void PostProcReset() {
    Module& module = Get();
    module.passes.Release();
    module.targets.Release();
    module.state.Clear();
    module.brightener.Close();
    module.enabled = 0;
    module.isInitialized = false;
}
bool PostProcGetState() { return Get().isInitialized; }

void PostProcSetBloom(float strength, bool screen) { Get().state.SetBloom(strength, screen); }
void PostProcSetTint(float amount, uint32_t color, float saturation) {
    Get().state.SetTint({amount, saturation, UnpackColor(color)});
}
void PostProcClearEffects() { Get().state.Clear(); }

void PostProcSetBloomTarget(float strength) { Get().state.SetBloomTarget(strength); }
void PostProcSetTintTarget(float amount, uint32_t color, float saturation) {
    Get().state.SetTintTarget({amount, saturation, UnpackColor(color)});
}
void PostProcSetDistortion(float amplitude, float scale, float speed) {
    Get().state.SetDistortion(amplitude, scale, speed);
}
void PostProcSetFilterTarget(float amount, float zoom) { Get().state.SetFilterTarget({amount, zoom}); }
void PostProcFadeIn(float seconds) { Get().state.FadeIn(seconds); }
void PostProcFadeOut(float seconds) { Get().state.FadeOut(seconds); }
void PostProcUpdate(float seconds) { Get().state.Update(seconds); }

void PostProcRender(std::span<const HGrModel> models, std::span<const HGrModel> overlays,
                    std::optional<uint32_t> clearColor) {
    Module& module = Get();
    const uint32_t passes = module.state.GetPasses(module.enabled) |
                            (overlays.empty() ? 0u : POST_PROC_OVERLAYS & module.enabled);
    const bool canDo =
        passes && GrDeviceGetMetric(GR_METRIC_DETAIL) && GrDeviceGetDebugMode() <= GR_DEBUG_PERF;
    if (!canDo || !module.targets.Begin()) return RenderPlain(module, models, clearColor);

    Scene scene(module, passes, models, clearColor);
    scene.Draw();
    module.targets.EndFrame(true);
    EPostSurface dest = passes & POST_PROC_FXAA ? POST_SURFACE_FULL_B : POST_SURFACE_BACK_BUFFER;
    if (passes & (POST_PROC_BLOOM | POST_PROC_TINT)) {
        const EPostSurface bloom =
            passes & POST_PROC_BLOOM_WIDE ? module.passes.MakeWideBloom() : module.passes.MakeBloom();
        module.passes.Composite(bloom, dest, module.state, passes & POST_PROC_TINT);
    } else {
        module.passes.Copy(POST_SURFACE_SCENE, dest);
    }
    if (passes & POST_PROC_FXAA) {
        dest = POST_SURFACE_BACK_BUFFER;
        module.passes.Fxaa(POST_SURFACE_FULL_B, dest);
    }
    if (!overlays.empty()) {
        module.targets.Bind(dest, scene.GetDepth());
        GrDeviceRenderModels(overlays, GR_RENDER_OVERLAY);
        GrDeviceEndSubFrame();
    }
    module.targets.BindBackBuffer();
}

HGrTexture PostProcGetSurface(EPostSurface surface) { return Get().targets.GetTexture(surface); }
