#include "Vq/AgentView/Fx/AvSound.h"

#include <numeric>

#include "Base/Rtl/Math.h"
#include "Base/Rtl/Random.h"
#include "Engine/Sound/Snd.h"
#include "Vq/AgentView/Fx/AvTrigger.h"

namespace {

constexpr uint32_t CROWD_IMPACTS = 16, CROWD_ONE_IN = 6;

CAvImpactWindow s_impacts;
TArray<FilePath> s_files;

uint32_t Roll(size_t count) { return uint32_t(RandomGetRange(0, int32_t(count))); }

uint32_t GetFlags(bool isLocal) { return isLocal ? SND_TYPE_EFFECT | SND_FLAG_PRIORITY : SND_TYPE_EFFECT; }

struct Variable {
    uint32_t key;
    uint32_t value;
};
void PlayWith(const FilePath& name, const Coord3f& position, float range, bool isLocal,
              std::initializer_list<Variable> variables) {
    const HSound sound = SndPlay3d(name, GetFlags(isLocal), position, range);
    if (!sound) return;
    for (const auto& [key, value] : variables) SndSetSoundVariable(sound, key, int32_t(value));
    SndDetach(sound);
}

void PlayOfModel(const HModel& model, uint32_t key, const Coord3f& position, bool isLocal) {
    if (const auto name = AvSoundGetModelSound(model, key)) AvSoundPlayNamed(*name, position, isLocal);
}

uint32_t PickMaterial(uint32_t materials) {
    for (uint32_t skipped = Roll(MathBitCount(materials)); skipped; --skipped) materials &= materials - 1;
    return MathLowBitPos(materials);
}

FilePath ChooseImpact(const HModel& weapon, uint32_t impactClass, uint32_t material) {
    if (impactClass >= AV_IMPACT_FIRST_FIXED_CLASS)
        return AV_SOUND_FIXED_IMPACTS[impactClass - AV_IMPACT_FIRST_FIXED_CLASS];
    if (impactClass != AV_IMPACT_CLASS_OWN)
        return AV_SOUND_IMPACTS[impactClass - AV_IMPACT_FIRST_TABLE_CLASS][material];
    const auto [ownKey, nearestKey] = AV_SOUND_KEYS_IMPACT[material];
    for (const uint32_t key : {ownKey, nearestKey, AV_SOUND_KEY_ANY_IMPACT})
        if (const auto name = AvSoundGetModelSound(weapon, key)) return *name;
    return ChooseImpact(weapon, AV_IMPACT_CLASS_DEFAULT, material);
}

}  // namespace

uint32_t CAvImpactWindow::Count(double nowSeconds) {
    constexpr double SPAN = 1.5, FORGOTTEN_AFTER = 12;
    if (nowSeconds - m_start >= FORGOTTEN_AFTER) {
        m_counts = {};
        m_start = nowSeconds;
    }
    auto span = size_t(std::max(nowSeconds - m_start, 0.0) / SPAN);
    for (; span >= m_counts.size(); --span, m_start += SPAN)
        *std::shift_left(m_counts.begin(), m_counts.end(), 1) = 0;
    ++m_counts[span];
    return std::reduce(m_counts.begin(), m_counts.end());
}

void AvSoundInit() { s_impacts = {}; }
void AvSoundShutdown() { s_files = {}; }

std::optional<FilePath> AvSoundGetModelSound(const HModel& model, uint32_t key) {
    s_files.Clear();
    if (model) ModelGetFiles(model, key, s_files);
    if (s_files.IsEmpty()) return std::nullopt;
    return s_files[Roll(s_files.Count())];
}

uint32_t AvSoundImpactClassOfItemType(uint32_t itemType) {
    constexpr std::pair<uint32_t, uint32_t> CLASSES[] = {{3, 9},  {4, 12}, {5, 13},  {6, 8},
                                                         {7, 10}, {8, 14}, {11, 11}, {13, 10}};
    for (const auto& [type, impactClass] : CLASSES)
        if (type == itemType) return impactClass;
    return AV_IMPACT_CLASS_DEFAULT;
}

void AvSoundPlayImpact(const HModel& weapon, const AvImpact& impact) {
    ASSERT(impact.materials && impact.materials >> AV_MATERIALS == 0);
    const bool isCrowded = s_impacts.Count(AvTriggerGetClock()) >= CROWD_IMPACTS;
    if (impact.impactClass >= AV_IMPACT_CLASSES) return;
    if (const FileId crowd = AV_SOUND_CROWDS[impact.impactClass]; isCrowded && crowd && !Roll(CROWD_ONE_IN))
        SndPlay3d(crowd, SND_TYPE_EFFECT | SND_FLAG_NO_HANDLE, impact.position, impact.range);
    PlayWith(ChooseImpact(weapon, impact.impactClass, PickMaterial(impact.materials)), impact.position,
             impact.range, impact.isLocal,
             {{AV_SOUND_VAR_CRITICAL, impact.isCritical}, {AV_SOUND_VAR_KILLING_BLOW, impact.isKillingBlow}});
}

void AvSoundPlayScriptedImpact(uint32_t impactClass, uint32_t materials, uint32_t outcome,
                               const Coord3f& position, bool isLocal) {
    PlayWith(AV_SOUND_SCRIPTED_IMPACT, position, 0, isLocal,
             {{AV_SOUND_VAR_IMPACT_CLASS, impactClass},
              {AV_SOUND_VAR_OUTCOME, outcome},
              {AV_SOUND_VAR_MATERIAL, materials ? MathHighBitPos(materials) : 0}});
}

void AvSoundPlayWhoosh(float flightSeconds, const Coord3f& start, const Coord3f& end, bool isLocal) {
    constexpr float SHARE_OF_THE_WAY = 0.9f, LEAD_SECONDS = 0.22f, DELAY_MIN_MS = 100, DELAY_MAX_MS = 60'000;
    const float delayMs =
        std::fmin(std::fmax((flightSeconds - LEAD_SECONDS) * 1000, DELAY_MIN_MS), DELAY_MAX_MS);
    PlayWith(AV_SOUND_WHOOSH, start + (end - start) * SHARE_OF_THE_WAY, 0, isLocal,
             {{AV_SOUND_VAR_WHOOSH_DELAY_MS, uint32_t(delayMs)}});
}

void AvSoundPlayFootstep(const HModel& model, uint32_t foot, uint32_t footKind, uint32_t tileType,
                         const Coord3f& position, bool isLocal) {
    constexpr uint32_t KIND_DEFAULT = 2;
    ASSERT(tileType);
    if (tileType > AV_SOUND_TILE_TYPES || footKind > AV_SOUND_FOOT_KINDS) return;
    PlayOfModel(model, AvSoundGetFootstepKey(tileType, footKind ? footKind : KIND_DEFAULT, foot), position,
                isLocal);
}

void AvSoundPlayArmorStep(uint32_t variant, uint32_t materials, const Coord3f& position, bool isLocal) {
    if (SndGetQuality() < (isLocal ? 1 : 2)) return;
    for (const auto& [material, files] : AV_SOUND_ARMOR_STEPS)
        if (materials >> material & 1 && variant < std::size(files))
            return AvSoundPlayNamed(files[variant], position, isLocal);
}

void AvSoundPlayModelEffect(const HModel& model, EAvModelSound sound, const Coord3f& position, bool isLocal) {
    PlayOfModel(model, AV_SOUND_KEYS_MODEL[sound], position, isLocal);
}

void AvSoundPlayEffect(EAvSoundEffect effect, const Coord3f& position, bool isLocal) {
    ASSERT(effect < SOUND_EFFECTS);
    AvSoundPlayNamed(AV_SOUND_EFFECT_FILES[effect], position, isLocal);
}

void AvSoundPlayNamed(const FilePath& name, const Coord3f& position, bool isLocal) {
    SndPlay3d(name, GetFlags(isLocal) | SND_FLAG_NO_HANDLE, position);
}
