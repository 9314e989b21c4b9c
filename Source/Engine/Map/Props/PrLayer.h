// What the props layer consists of, for the files behind Props.h.
#pragma once

#include <map>
#include <unordered_map>

#include "Base/Spatial/Partition.h"
#include "Engine/Map/Props/PrFade.h"
#include "Engine/Map/Props/PrPrimers.h"
#include "Engine/Map/Props/Props.h"

// What the props of one model file share.
struct PrModelData {
    FilePath name;
    HModel specimen;  // never drawn: it keeps the file's data and textures at hand
    ModelBounds bounds{};
    bool canFade = false;
};

struct Prop {
    // What every frame looks at.
    HModel model;
    const PrModelData* modelData = nullptr;
    PrPose pose{};
    uint8_t flags = 0;
    uint32_t frameStamp = ~0u;          // in which it last moved on
    uint32_t renderCount = 0;           // the layer's, when the normal view last drew it
    uint32_t grIndex = 0, grCount = 0;  // what it drew then, among the layer's `grModels`
    PrFade fade;

    uint32_t sequence = 0, sequenceFlags = 0;
    std::optional<GrColorAdjust> color;
    uint32_t painterToken = 0;
    HGrTexture texture;
    PartitionEntry entry;

    Coord2f Xy() const { return {pose.position.x, pose.position.y}; }
};

// What the debug view shows of the models, in the order in which it comes.
enum EPrVisMode {
    PR_VIS_COLLISION,
    PR_VIS_SIGHT,
    PR_VIS_COLLISION_AND_SIGHT,
    PR_VIS_LIGHTS,
    PR_VIS_SOUNDS,
    PR_VIS_FLAT,
    PR_VIS_NONE,
    PR_VIS_MODES,
};

struct PrLayer {
    std::map<FilePath, PrModelData> modelData;
    CPrPrimers primers;
    std::vector<Prop> props;
    std::unordered_map<uint32_t, uint32_t> indexById;
    std::map<uint32_t, PrPainter> painters;  // by token
    PrCubeMapSource getCubeMap;
    HGrTexture picture;  // what those that bend it have been given

    TPartition<Prop, &Prop::entry> partition;
    TArray<Prop*> alwaysDrawn;  // these aren't in it
    float drawDistance = 0;

    PrView view;
    std::array<TArray<Prop*>, MAP_VIS_TYPES> visible;
    TArray<HGrModel> grModels;
    uint32_t renderCount = 1;
    EPrVisMode visMode = PR_VIS_NONE;

    const Prop& Get(uint32_t propIndex) const { return const_cast<PrLayer*>(this)->Get(propIndex); }
    Prop& Get(uint32_t propIndex) {
        ASSERT(propIndex < props.size());
        return props[propIndex];
    }
    std::span<const HGrModel> GetDrawn(const Prop& prop) const {
        if (prop.renderCount != renderCount) return {};
        return std::span(grModels).subspan(prop.grIndex, prop.grCount);
    }
};

// EModelCreateFlags for a prop's flags.
inline uint32_t IPrGetCreateFlags(uint8_t propFlags) {
    return propFlags & PR_FLAG_NO_SUN ? uint32_t{MODEL_CREATE_NO_DIRECTIONAL_LIGHTS} : 0;
}
void IPrPropBuildModel(PrLayer& layer, Prop& prop);
