#include "Vq/AgentView/Char/AvFightPrimers.h"

#include "Vq/AgentView/Char/AvChar.h"
#include "Vq/AgentView/Char/AvPendingGhosts.h"
#include "Vq/AgentView/Core/AvManager.h"
#include "Vq/AgentView/Keys/AvFiles.h"
#include "Vq/AgentView/Keys/AvModelKeys.h"
#include "Vq/Const/ConstEffect.h"
#include "Vq/Const/ConstSkill.h"

namespace {

// Effects that can occur in any fight.
constexpr FileId USUAL_FILES[] = {AV_FILE_TARGET_CURSOR,   AV_FILE_IMPACT, AV_FILE_IMPACT_PARRIED,
                                  AV_FILE_IMPACT_CRITICAL, AV_FILE_HEALED, AV_FILE_DRAINED,
                                  AV_FILE_SKILL_BROKEN};
constexpr EEffect USUAL_EFFECTS[] = {EFFECT_SHORT_WARM_UP, EFFECT_LONG_WARM_UP, EFFECT_ATTACK_SKILL,
                                     EFFECT_ARROW};

// How a fight lights up who takes part in it.
constexpr EAvModelEffect LIGHTS[][2] = {{AV_MODEL_EFFECT_SELECTED, AV_MODEL_EFFECT_HIT},
                                        {AV_MODEL_EFFECT_SELECTED, AV_MODEL_EFFECT_SELECTED},
                                        {AV_MODEL_EFFECT_HIT, AV_MODEL_EFFECT_HIT}};

}  // namespace

CAvFightPrimers::CAvFightPrimers(const CAvManager& manager) : m_manager(manager) {
    for (const FileId file : USUAL_FILES) PrepareFile(file);
    for (const EEffect effect : USUAL_EFFECTS) PrepareFile(AvGetEffectFile(effect));
    for (uint32_t aura = 0; aura < AURAS_WITH_FILES; ++aura) PrepareFile(ConstAuraGet(aura).file);
    for (const AvDustFile& dust : AV_FILES_DUST) PrepareFile(dust.model);
}

void CAvFightPrimers::Prepare(uint32_t skill) {
    for (const uint32_t effect : ConstSkillGetData(skill).effects) PrepareFile(AvGetEffectFile(effect));
}

void CAvFightPrimers::PrepareFile(FileId file) {
    if (file && std::ranges::find(m_prepared, file, &Prepared::file) == m_prepared.end())
        m_prepared.Add({file});
}

bool CAvFightPrimers::PrepareNext() {
    for (Prepared& each : m_prepared) {
        if (each.isMade || !ModelPreload(each.file)) continue;
        each.isMade = true;
        each.model = ModelCreate(each.file, {}, MODEL_CREATE_NO_IMPOSTOR | MODEL_CREATE_NO_SOUNDS);
        return true;
    }
    return false;
}

bool CAvFightPrimers::PrepareAll() {
    while (PrepareNext()) {
    }
    for (Prepared& each : m_prepared)
        if (each.model && !std::exchange(each.isDrawn, true)) m_primers.Add(each.model);
    return m_isUnseen = !m_primers.IsEmpty() || m_nextLight < std::size(LIGHTS);
}

void CAvFightPrimers::Render(const Coord3f& inView, TArray<HGrModel>& models) {
    constexpr float step = 0.2f;
    for (const HModel& model : std::exchange(m_lit, {}))
        for (const EAvModelEffect effect : LIGHTS[0]) ModelRemoveEffect(model, effect);
    if (!std::exchange(m_isUnseen, false)) return;
    m_primers.Draw(inView, models, step);
    if (m_nextLight == std::size(LIGHTS)) return;
    m_manager.ForEachChar([this](const CAvChar& view) { m_lit.Add(view.GetModel()); });
    for (const EAvModelEffect effect : LIGHTS[m_nextLight++])
        for (const HModel& model : m_lit) ModelAddEffect(model, effect);
}
