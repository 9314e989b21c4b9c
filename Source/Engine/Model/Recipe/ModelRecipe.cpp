#include "Engine/Model/Recipe/ModelRecipe.h"

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Model/Format/ModelMaterial.h"
#include "Engine/Model/Recipe/ModelBuiltIn.h"

namespace {

bool s_isModulate2x;

constexpr uint32_t ARG_TEXTURE = DDI_ARG_TEXTURE_COLOR | DDI_ARG_TEXTURE_ALPHA;
// What a stage's own arguments replace.
constexpr uint32_t TEXFLAG_ARGUMENTS =
    GR_TEXFLAG_ADD_ARG | GR_TEXFLAG_MODULATE_ARG | GR_TEXFLAG_ARG_COLOR_MASK | GR_TEXFLAG_ARG_ALPHA_MASK;

bool IsLit(const GrLayer& layer) { return (layer.flags & GR_TEXFLAG_LIT) == GR_TEXFLAG_LIT; }
EGrTexOp LightingOp() { return s_isModulate2x ? GR_TEXOP_MODULATE_2X : GR_TEXOP_MODULATE; }
bool ShowsThrough(EGrTexOp op) {
    return op == GR_TEXOP_ALPHA_TEST || op == GR_TEXOP_ALPHA_TEST_LOW || op == GR_TEXOP_BLEND ||
           op == GR_TEXOP_BLEND_INVERSE;
}

GrPassStage Stage(const GrLayer& layer, uint32_t args, EGrTexOp colorOp, EGrTexOp alphaOp, uint32_t flags) {
    return {layer.texture, args, colorOp, alphaOp, flags, layer.texArray, layer.texTransform};
}

// Null when the device can't draw them.
HGrMaterial CreatePasses(const TArray<GrPass>& passes, uint32_t flags, uint32_t sortOrder) {
    const HGrMaterial material = GrMaterialCreatePasses(passes, flags, sortOrder);
    return material && (!GrDeviceIsCreated() || GrDeviceValidateMaterial(material)) ? material : nullptr;
}

// Glowing materials: see ModelBuiltIn.h

struct GlowInput {
    std::span<const GrLayer> layers;
    uint32_t flags, sortOrder;
    bool isColorEffect = false;

    bool IsOpaque() const { return sortOrder == GR_SORT_OPAQUE; }
    EGrTexOp FrameOp() const { return IsOpaque() ? GR_TEXOP_LOAD : GR_TEXOP_BLEND; }
};

// A further layer, as opaque as the surface is.
GrPass PassOverSurface(const GrLayer& layer, const GrLayer& surface, bool takesModelColor) {
    const uint32_t args = takesModelColor
                              ? ARG_TEXTURE | DDI_ARG_BELOW_CONSTANT_COLOR | DDI_ARG_BELOW_CONSTANT_ALPHA
                              : ARG_TEXTURE;
    return {layer.op == GR_TEXOP_ADD ? GR_TEXOP_ADD_ALPHA : layer.op,
            {Stage(layer, args, takesModelColor ? GR_TEXOP_MODULATE : GR_TEXOP_LOAD,
                   layer.op == GR_TEXOP_BLEND ? GR_TEXOP_BLEND_INVERSE_REVERSED : GR_TEXOP_KEEP,
                   layer.flags | GR_TEXFLAG_DEPTH_EQUAL),
             Stage(surface, DDI_ARG_TEXTURE_ALPHA, GR_TEXOP_KEEP, GR_TEXOP_MODULATE_2X,
                   surface.flags | GR_TEXFLAG_DEPTH_EQUAL)}};
}

// Without a program there is no glow: the first layer isn't drawn.
HGrMaterial IModelMtlCreatePasses(const GlowInput& input) {
    constexpr size_t LAYERS_DRAWN_MAX = 4;
    const size_t count = std::min(input.layers.size(), LAYERS_DRAWN_MAX);
    if (count < 2) return nullptr;
    const GrLayer& surface = input.layers[1];
    const bool isAlone = count == 2;
    const uint32_t args = ARG_TEXTURE | DDI_ARG_BELOW_DIFFUSE_COLOR |
                          (isAlone ? DDI_ARG_BELOW_CONSTANT_ALPHA : DDI_ARG_BELOW_DIFFUSE_ALPHA);
    TArray<GrPass> passes = {{input.FrameOp(),
                              {Stage(surface, args, isAlone ? GR_TEXOP_MODULATE_2X : LightingOp(),
                                     GR_TEXOP_MODULATE_2X, surface.flags)}}};
    for (size_t i = 2; i < count; ++i)
        passes.Add(PassOverSurface(input.layers[i], surface, input.isColorEffect && i == count - 1));
    return CreatePasses(passes, input.flags, input.sortOrder);
}

HGrMaterial CreateFromGlowFile(const GlowInput& input, EModelGlowFile file) {
    TArray<HGrTexture> textures;
    for (const GrLayer& layer : input.layers) textures.Add(layer.texture);
    return GrMaterialCreateFromData(ModelGetGlowFile(file), textures, {}, input.flags);
}

HGrMaterial IModelMtlCreateForShaderId(const GlowInput& input) {
    constexpr uint32_t PROGRAM_FLAGS = 0x1800000;  // for drivers that run the program
    const uint32_t caps = GrDeviceIsCreated() ? GrDeviceGetMetric(GR_METRIC_CAPS) : 0;
    const size_t count = input.layers.size();
    if (!(caps & GR_CAPS_PIXEL_SHADER_1_1)) return IModelMtlCreatePasses(input);

    if (caps & GR_CAPS_PROGRAMS) {
        if (count != 2) return IModelMtlCreatePasses(input);
        const GrProgramPass pass = {ModelGetGlowProgram(), nullptr, input.FrameOp(),
                                    TArray<GrLayer>(input.layers)};
        return GrMaterialCreateProgram({&pass, 1}, input.flags | PROGRAM_FLAGS, input.sortOrder);
    }
    if (count == 2 && input.IsOpaque())
        return CreateFromGlowFile(input, s_isModulate2x ? MODEL_GLOW_OPAQUE_2X : MODEL_GLOW_OPAQUE);
    if (count == 2)
        return CreateFromGlowFile(input, s_isModulate2x ? MODEL_GLOW_BLENDED_2X : MODEL_GLOW_BLENDED);
    if (count == 3 && input.layers[2].op == GR_TEXOP_MODULATE_2X && s_isModulate2x)
        return CreateFromGlowFile(input, MODEL_GLOW_THREE_LAYERS);
    return IModelMtlCreatePasses(input);
}

HGrMaterial Build(const ModelRecipeInput& input, bool isColorEffect) {
    const uint32_t flags = input.flags | input.buildFlags;
    if (input.pixelShaderId)
        if (const HGrMaterial glowing =
                IModelMtlCreateForShaderId({input.layers, flags, input.sortOrder, isColorEffect}))
            return glowing;
    return IModelMtlCreateLayers(input.layers, flags, input.sortOrder);
}

// Fading. Each way gives null for layers that it doesn't suit.

uint32_t FadeSortOrder(const ModelRecipeInput& input) {
    return input.sortOrder == GR_SORT_TRANSLUCENT || ShowsThrough(input.layers[0].op)
               ? MODEL_SORT_LATE
               : GR_SORT_TRANSLUCENT + 0u;
}

HGrMaterial FadeGlowing(const ModelRecipeInput& input, uint32_t flags) {
    return input.pixelShaderId ? IModelMtlCreateForShaderId({input.layers, flags, MODEL_SORT_LATE}) : nullptr;
}

// Layers that only multiply each other fit into one blended pass.
HGrMaterial FadeModulated(const ModelRecipeInput& input, uint32_t flags) {
    constexpr size_t LAYERS_MAX = 4;
    constexpr uint32_t DROPPED = TEXFLAG_ARGUMENTS | GR_TEXFLAG_OPAQUE;
    const GrLayer& first = input.layers[0];
    const std::span others = input.layers.subspan(1);
    const auto multiplies = [](const GrLayer& layer) {
        return layer.op == GR_TEXOP_MODULATE || layer.op == GR_TEXOP_MODULATE_2X;
    };
    if (input.layers.size() > LAYERS_MAX || !std::ranges::all_of(others, multiplies)) return nullptr;
    if (first.op != GR_TEXOP_LOAD && !ShowsThrough(first.op)) return nullptr;

    const bool isLit = std::ranges::any_of(input.layers, IsLit);
    uint32_t args = DDI_ARG_TEXTURE_COLOR | DDI_ARG_BELOW_CONSTANT_ALPHA;
    args |= first.op == GR_TEXOP_LOAD ? DDI_ARG_DIFFUSE_ALPHA : DDI_ARG_TEXTURE_ALPHA;
    if (isLit) args |= DDI_ARG_BELOW_DIFFUSE_COLOR;
    GrPass pass = {GR_TEXOP_BLEND,
                   {Stage(first, args, isLit ? LightingOp() : GR_TEXOP_LOAD, GR_TEXOP_MODULATE,
                          first.flags & ~DROPPED)}};
    for (const GrLayer& layer : others) {
        const bool isOnlyLight = IsLit(layer) && layer.flags & GR_TEXFLAG_TEXTURE_IDENTITY;
        if (!isOnlyLight)
            pass.stages.Add(
                Stage(layer, DDI_ARG_TEXTURE_COLOR, layer.op, GR_TEXOP_KEEP, layer.flags & ~DROPPED));
    }
    return CreatePasses({pass}, flags, FadeSortOrder(input));
}

// A lit surface, through whose alpha a reflection shows.
HGrMaterial FadeReflecting(const ModelRecipeInput& input, uint32_t flags) {
    if (input.layers.size() != 2) return nullptr;
    const GrLayer &reflection = input.layers[0], &surface = input.layers[1];
    if (reflection.op != GR_TEXOP_LOAD || surface.op != GR_TEXOP_ADD_DEST_ALPHA || !IsLit(surface))
        return nullptr;
    const GrPass pass = {
        GR_TEXOP_BLEND,
        {Stage(surface, ARG_TEXTURE | DDI_ARG_BELOW_DIFFUSE_COLOR | DDI_ARG_BELOW_DIFFUSE_ALPHA, LightingOp(),
               GR_TEXOP_LOAD, surface.flags & ~TEXFLAG_ARGUMENTS),
         Stage(reflection, DDI_ARG_TEXTURE_COLOR | DDI_ARG_CONSTANT_ALPHA, GR_TEXOP_ADD_DEST_ALPHA_REVERSED,
               GR_TEXOP_LOAD, reflection.flags & ~TEXFLAG_ARGUMENTS)}};
    return CreatePasses({pass}, flags, FadeSortOrder(input));
}

HGrMaterial FadeAdded(const ModelRecipeInput& input, uint32_t flags) {
    TArray<GrLayer> layers(input.layers);
    for (GrLayer& layer : layers) {
        if (layer.op != GR_TEXOP_ADD || layer.flags & GR_TEXFLAG_OP_ARG_MASK) return nullptr;
        layer.op = GR_TEXOP_ADD_ALPHA;
        layer.flags |= GR_TEXFLAG_FADED;
    }
    return GrMaterialCreate(layers, flags, FadeSortOrder(input));
}

}  // namespace

void IModelMtlSetModulate2x(bool isOn) { s_isModulate2x = isOn; }
bool IModelMtlGetModulate2x() { return s_isModulate2x; }

HGrMaterial IModelMtlCreateLayers(std::span<const GrLayer> layers, uint32_t flags, uint32_t sortOrder) {
    TArray<GrLayer> changed(layers);
    for (GrLayer& layer : changed) {
        if (!s_isModulate2x || !IsLit(layer)) continue;
        layer.flags = (layer.flags & ~GR_TEXFLAG_MODULATE_ARG) | GR_TEXFLAG_MODULATE_2X_ARG;
        flags |= GR_MATERIAL_HALF_COLOR;
    }
    const HGrMaterial material = GrMaterialCreate(changed, flags, sortOrder);
    return material ? material : ModelGetBuiltIn(MODEL_MTL_FALLBACK);
}

HGrMaterial IModelMtlBuild(const ModelRecipeInput& input) { return Build(input, false); }

HGrMaterial IModelMtlBuildWithEffects(const ModelRecipeInput& input, const CModelEffects& effects,
                                      uint32_t key, uint32_t projectionSlot, uint32_t& effectFlags) {
    if (input.sortOrder == GR_SORT_TRANSLUCENT || input.layers[0].op == GR_TEXOP_ADD)
        return IModelMtlBuild(input);
    const HmetEffect* const effect = effects.Find(key);
    if (!effect) {
        LogPrintf(LOG_PERF, "no effect found for 0x%x", key);
        return ModelGetBuiltIn(MODEL_MTL_FALLBACK);
    }
    TArray<GrLayer> layers(input.layers);
    effects.MergeLayers(*effect, projectionSlot, layers);
    effectFlags |= effect->flags & (HMET_EFFECT_COLOR | HMET_EFFECT_PROJECTION);
    ModelRecipeInput merged = input;
    merged.layers = layers;
    return Build(merged, effect->flags & HMET_EFFECT_COLOR);
}

HGrMaterial IModelMtlBuildFade(const ModelRecipeInput& input) {
    for (const auto fade : {FadeGlowing, FadeModulated, FadeReflecting, FadeAdded})
        if (const HGrMaterial material = fade(input, input.flags | input.buildFlags)) return material;
    return IModelMtlBuild(input);
}

HGrMaterial IModelMtlBuildAlphaPass(const ModelRecipeInput& input) {
    const uint32_t flags = input.buildFlags | GR_MATERIAL_ALPHA_ONLY;
    TArray<GrLayer> layers(input.layers);
    layers.Add({ModelGetBuiltIn(MODEL_TEXTURE_CLEAR), GR_TEXOP_ALPHA_TEST, 0, GR_TEXARRAY_POSITION});
    if (input.pixelShaderId)
        if (const HGrMaterial glowing = IModelMtlCreateForShaderId({layers, flags, input.sortOrder}))
            return glowing;
    if (layers[0].op == GR_TEXOP_LOAD) {
        layers.SetCount(1);
        layers[0].texture = ModelGetBuiltIn(MODEL_TEXTURE_WHITE);
    }
    return IModelMtlCreateLayers(layers, flags, GR_SORT_DEFAULT);
}
