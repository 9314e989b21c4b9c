// Composites of everyone who isn't a player. Their models are complete, or have parts that need no painting.
#include "Base/Rtl/Log.h"
#include "Engine/Gr/Scene/GrModelLayers.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Composite/CpsBase.h"
#include "Vq/Composite/CpsCache.h"
#include "Vq/Mission/Cli/MissionCli.h"

namespace {

constexpr uint32_t SOUND_VARIABLE_RESTLESS = 0xD0997AE3;

struct ModelValue {
    int8_t hue, saturation, value;
    uint8_t scalePercent;
};

HComposite Adopt(const HModel& model) {
    ModelSetLayer(model, GR_MODEL_LAYER_CHARACTERS);
    return HandleCreate<CIComposite>(model);
}

TArray<FileId> GetParts(AgentId agent) {
    constexpr size_t PARTS_MAX = 8;
    if (!(CharCliCharacterGetClassData(agent).flags & CHAR_CLASS_FLAG_COMPOSITE)) return {};
    TArray<FileId> parts = CharCliCharacterGetComposites(agent);
    if (parts.Count() >= PARTS_MAX) {
        LogPrintf(LOG_PERF,
                  "CharCliCharacterEnumCompositeData() returned more than %u composite ids and the model "
                  "geometry was truncated.",
                  PARTS_MAX - 1);
        parts.SetCount(PARTS_MAX);
    }
    return parts;
}

}  // namespace

HComposite CpsCreateMonster(FileId skeleton, FileId geometry, const Coord3f& position) {
    CpsMonsterLook look = {.model = skeleton};
    if (geometry) look.parts = {geometry};
    return Adopt(CpsCacheCreateMonsterModel(look, position));
}

HComposite CpsCreateMonsterAgent(uint32_t agentId, uint32_t classId, const Coord3f& position) {
    const CharClassData& data = CharCliClassGetData(classId);
    const bool isRestless = CharCliCharacterGetClassData(agentId).flags & CHAR_CLASS_FLAG_RESTLESS;
    const bool isHushed = isRestless && MissionCliIsInOutpost();
    const auto [hue, saturation, value, scalePercent] =
        std::bit_cast<ModelValue>(CharCliCharacterGetModelId(agentId));
    const HModel model =
        CpsCacheCreateMonsterModel({classId, data.modelFile, data.skinFile, hue, saturation, value,
                                    isHushed ? uint32_t{MODEL_CREATE_NO_SOUNDS} : 0, GetParts(agentId)},
                                   position);
    if (isRestless) ModelSetSoundVariable(model, SOUND_VARIABLE_RESTLESS, 1);

    constexpr uint32_t LEAST_PERCENT = 6;
    if (scalePercent < LEAST_PERCENT)
        LogPrintfThrottled(LOG_ERROR, "Monster class %u has a scale of %u%%", classId, scalePercent);
    ModelSetScale(model, float(std::max<uint32_t>(scalePercent, LEAST_PERCENT)) / 100);
    return Adopt(model);
}

void CpsSetAgentGeometry(const HComposite& composite, uint32_t agentId) {
    ASSERT(agentId);
    if (const TArray<FileId> parts = GetParts(agentId); !parts.IsEmpty())
        ModelLoadGeometryFileIds(CpsGetModel(composite), parts);
}
