// A single prop's model, and what the game changes of it.

#include "Engine/Gr/Scene/GrModelLayers.h"
#include "Engine/Map/Props/PrLayer.h"

namespace {

// Gives it its texture as the file has it, or nothing when it has none to paint in.
std::optional<EPrBlitSlot> RestorePaint(const Prop& prop) {
    for (const EPrBlitSlot slot : {PR_BLIT_PAINTED_SECOND, PR_BLIT_PAINTED}) {
        if (!ModelGetTexture(prop.model, slot).texture) continue;
        ModelRestoreTexture(prop.model, slot);
        return slot;
    }
    return {};
}

void ApplyColor(const Prop& prop) {
    if (const auto slot = RestorePaint(prop))
        GrTextureAdjust(ModelGetTexture(prop.model, *slot).texture, *prop.color);
}

void ApplyPainter(PrLayer& layer, const Prop& prop) {
    if (const auto slot = RestorePaint(prop); slot && prop.painterToken)
        layer.painters[prop.painterToken](ModelGetTexture(prop.model, *slot).texture, prop.painterToken,
                                          *slot == PR_BLIT_PAINTED_SECOND);
}

EModelDisplayMode GetDisplayMode(EPrVisMode mode, uint8_t flags) {
    const auto unless = [&](uint8_t without, EModelDisplayMode shown) {
        return flags & without ? MODEL_DISPLAY_NONE : shown;
    };
    switch (mode) {
        case PR_VIS_COLLISION: return unless(PR_FLAG_NO_OUTLINE, MODEL_DISPLAY_COLLISION);
        case PR_VIS_SIGHT: return unless(PR_FLAG_NO_SIGHT, MODEL_DISPLAY_SIGHT);
        case PR_VIS_COLLISION_AND_SIGHT:
            return unless(PR_FLAG_NO_OUTLINE | PR_FLAG_NO_SIGHT, MODEL_DISPLAY_COLLISION_AND_SIGHT);
        case PR_VIS_LIGHTS: return MODEL_DISPLAY_LIGHTS;
        case PR_VIS_SOUNDS: return MODEL_DISPLAY_SOUNDS;
        default: return MODEL_DISPLAY_NONE;
    }
}

void ApplyVisMode(EPrVisMode mode, const Prop& prop) {
    ModelSetTextureView(prop.model, mode == PR_VIS_FLAT ? MODEL_VIEW_FLAT : MODEL_VIEW_TEXTURES);
    ModelSetDisplayMode(prop.model, GetDisplayMode(mode, prop.flags));
}

}  // namespace

void IPrPropBuildModel(PrLayer& layer, Prop& prop) {
    const PrPose& pose = prop.pose;
    ModelBlitTextures textures;
    textures[PR_BLIT_OWN] = prop.texture;
    if (prop.flags & PR_FLAG_MIRRORS) textures[PR_BLIT_CUBE_MAP] = layer.getCubeMap(pose.position);
    if (prop.flags & PR_FLAG_BENDS_PICTURE) textures[PR_BLIT_PICTURE] = layer.picture;
    prop.model = ModelCreate(prop.modelData->name, pose.position, IPrGetCreateFlags(prop.flags), textures);
    ModelPlaySequence(prop.model, prop.sequence, prop.sequenceFlags);

    if (prop.painterToken)
        ApplyPainter(layer, prop);
    else if (prop.color)
        ApplyColor(prop);
    if (prop.flags & (PR_FLAG_ALWAYS_DRAWN | PR_FLAG_NO_IMPOSTOR))
        ModelSetImpostorDistance(prop.model, INFINITY);
    if (layer.visMode != PR_VIS_NONE) ApplyVisMode(layer.visMode, prop);
    ModelSetPosition(prop.model, pose.position, pose.forward, pose.up);
    if (pose.scale != 1) ModelSetScale(prop.model, pose.scale);
    ModelSetLayer(prop.model, GR_MODEL_LAYER_PROPS);
}

void PrCycleVisMode(PrLayer& props) {
    props.visMode = EPrVisMode((props.visMode + 1) % PR_VIS_MODES);
    for (const Prop& prop : props.props)
        if (prop.model) ApplyVisMode(props.visMode, prop);
}

void PrPropPlaySequence(PrLayer& props, uint32_t propIndex, uint32_t sequence, uint32_t flags) {
    Prop& prop = props.Get(propIndex);
    prop.sequence = sequence;
    prop.sequenceFlags = flags;
    if (prop.model) ModelPlaySequence(prop.model, sequence, flags);
}

void PrPropSetColor(PrLayer& props, uint32_t propIndex, const GrColorAdjust& color) {
    Prop& prop = props.Get(propIndex);
    if (prop.color && !std::memcmp(&*prop.color, &color, sizeof(color))) return;
    prop.color = color;
    if (prop.model) ApplyColor(prop);
}

void PrPropSetCallback(PrLayer& props, uint32_t propIndex, uint32_t token, PrPainter painter) {
    ASSERT(painter || !token);
    Prop& prop = props.Get(propIndex);
    prop.painterToken = token;
    if (token) props.painters.try_emplace(token, std::move(painter));
    if (prop.model) ApplyPainter(props, prop);
}

void PrPropRestoreTexture(PrLayer& props, uint32_t propIndex, uint32_t blitSlot) {
    if (blitSlot >= MODEL_NUM_TEX_BLITIDS) return;
    Prop& prop = props.Get(propIndex);
    // The colour is gone: it doesn't come back with the model, and setting it again does something.
    if (blitSlot == PR_BLIT_PAINTED || blitSlot == PR_BLIT_PAINTED_SECOND) prop.color.reset();
    if (prop.model) ModelRestoreTexture(prop.model, blitSlot);
}
