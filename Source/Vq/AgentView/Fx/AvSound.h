// Chooses and plays the sounds of fighting and walking. `isLocal` says that the controlled character is
// involved, which gives a sound priority. What has no file stays silent.
#pragma once

#include "Engine/Model/Model.h"
#include "Vq/AgentView/Keys/AvSoundIds.h"

void AvSoundInit();
void AvSoundShutdown();

// One of those that the model has for the key, at random.
std::optional<FilePath> AvSoundGetModelSound(const HModel& model, uint32_t key);
uint32_t AvSoundImpactClassOfItemType(uint32_t itemType);

struct AvImpact {
    uint32_t impactClass;
    uint32_t materials;  // a bit for each EAvMaterial, and at least one
    Coord3f position;
    float range = 0;
    bool isCritical = false, isKillingBlow = false, isLocal = false;
};
void AvSoundPlayImpact(const HModel& weapon, const AvImpact& impact);
// Of an attack that did no harm, for which `outcome` gives the reason.
void AvSoundPlayScriptedImpact(uint32_t impactClass, uint32_t materials, uint32_t outcome,
                               const Coord3f& position, bool isLocal);
void AvSoundPlayWhoosh(float flightSeconds, const Coord3f& start, const Coord3f& end, bool isLocal);

// A foot kind is a profession, or 0.
void AvSoundPlayFootstep(const HModel& model, uint32_t foot, uint32_t footKind, uint32_t tileType,
                         const Coord3f& position, bool isLocal);
void AvSoundPlayArmorStep(uint32_t variant, uint32_t materials, const Coord3f& position, bool isLocal);

void AvSoundPlayModelEffect(const HModel& model, EAvModelSound sound, const Coord3f& position, bool isLocal);
void AvSoundPlayEffect(EAvSoundEffect effect, const Coord3f& position, bool isLocal);
void AvSoundPlayNamed(const FilePath& name, const Coord3f& position, bool isLocal);

// How many impacts there were lately: in four spans of a second and a half.
class CAvImpactWindow {
public:
    // Returns the count with this one.
    uint32_t Count(double nowSeconds);

private:
    std::array<uint32_t, 4> m_counts = {};  // the oldest first
    double m_start = 0;
};
