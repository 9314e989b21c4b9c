#include "Vq/AgentView/Core/AvCheck.h"

#include "Vq/AgentView/Core/AvUtil.h"
#include "Vq/Const/ConstEffect.h"
#include "Vq/Protocol/CharEventMsg.h"

namespace {

using namespace Av;

constexpr float SECONDS_MAX = 3600, AMOUNT_MAX = 1e6f;

bool IsTime(float seconds) { return seconds >= 0 && seconds <= SECONDS_MAX; }
bool IsAmount(float value) { return std::abs(value) <= AMOUNT_MAX; }

bool Check(const ActivationTime& time) { return IsTime(time.seconds); }
bool Check(const KnockDown& fall) { return IsTime(fall.seconds); }
bool Check(const SetAttackTiming& timing) {
    return IsTime(timing.intervalSeconds) && IsTime(timing.modifier);
}
bool Check(const Projectile& shot) { return AvIsFinite(shot.target) && IsTime(shot.flightSeconds); }
bool Check(const GroundEffect& effect) { return AvIsFinite(effect.point); }
bool Check(const ChangeHealth& damage) {
    return IsAmount(damage.delta) && (damage.delta <= 0 || damage.flags & AV_DAMAGE_HARMLESS);
}
bool Check(const ChangeStat& change) { return IsAmount(change.delta); }
bool Check(const ChangeEnergy& change) { return IsAmount(change.delta); }
bool Check(const SetStat& set) { return IsAmount(set.fraction) && IsAmount(set.rate); }
bool Check(const SetStatFraction& set) { return IsAmount(set.fraction); }
bool Check(const SetStatPendingRate& set) { return IsAmount(set.rate); }
bool Check(const DeformerWeight& set) { return IsAmount(set.weight); }
bool Check(const Fade& fade) { return IsAmount(fade.opacity); }

bool Check(const Equip& equip) { return equip.slot < ITEM_EQUIP_SLOTS; }
bool Check(const Unequip& unequip) { return unequip.slot < ITEM_EQUIP_SLOTS; }
bool Check(const PlayVoice& voice) { return voice.sound && (voice.flags & SND_FLAG_TYPE) < SND_NUM_TYPES; }
bool Check(const SetAura& set) { return set.aura < AURAS; }
bool Check(const SetGlow& set) { return set.glow < GLOWS; }
bool Check(const SetNpcMarker& set) { return set.marker < NPC_BANGS; }
bool Check(const SetAllegiance& set) { return set.allegiance && set.allegiance < CHAR_ALLEGIANCE_NONE; }
bool Check(const SetProfessions& set) {
    return set.primary < CHAR_PROFESSIONS && set.secondary < CHAR_PROFESSIONS;
}

bool Check(const MannequinSet& figure) {
    return figure.slot < AV_MANNEQUINS && figure.count <= AV_MANNEQUIN_ITEMS;
}
bool Check(const MannequinClear& clear) { return clear.slot < AV_MANNEQUINS; }
bool Check(const MannequinPlace& place) {
    const auto [x, y, z] = place.position;
    return place.slot < AV_MANNEQUINS &&
           std::ranges::all_of(std::array{x, y, z, place.facing.x, place.facing.y}, IsAmount);
}

}  // namespace

bool AvIsSound(const Event& event) {
    return std::visit(
        [](const auto& report) {
            bool isSound = true;
            if constexpr (requires { report.stat; }) isSound &= report.stat < AV_CHAR_STATS;
            if constexpr (requires { report.skill; }) isSound &= report.skill < SKILLS;
            if constexpr (requires { Check(report); }) isSound &= Check(report);
            return isSound;
        },
        event);
}
