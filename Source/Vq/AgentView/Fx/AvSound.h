// Chooses and plays the sounds of fighting and walking. `isLocal` gives priority to sounds that involve the
// controlled character. Sounds without a file are silent.
#pragma once

#include "Engine/Model/Model.h"
#include "Vq/AgentView/Keys/AvSoundIds.h"

void AvSoundInit();
void AvSoundShutdown();

// A random one of the model's sounds for the key.
std::optional<FilePath> AvSoundGetModelSound(const HModel& model, uint32_t key);
uint32_t AvSoundImpactClassOfItemType(uint32_t itemType);

struct AvImpact {
    uint32_t impactClass;
    uint32_t materials;  // a bit for each EAvMaterial; never 0
    Coord3f position;
    float range = 0;
    bool isCritical = false, isKillingBlow = false, isLocal = false;
};
void AvSoundPlayImpact(const HModel& weapon, const AvImpact& impact);
// The sound of a harmless attack. `outcome` is an EAvOutcome.
void AvSoundPlayScriptedImpact(uint32_t impactClass, uint32_t materials, uint32_t outcome,
                               const Coord3f& position, bool isLocal);
void AvSoundPlayWhoosh(float flightSeconds, const Coord3f& start, const Coord3f& end, bool isLocal);

// `footKind` is a profession, or 0.
void AvSoundPlayFootstep(const HModel& model, uint32_t foot, uint32_t footKind, uint32_t tileType,
                         const Coord3f& position, bool isLocal);
void AvSoundPlayArmorStep(uint32_t variant, uint32_t materials, const Coord3f& position, bool isLocal);

void AvSoundPlayModelEffect(const HModel& model, EAvModelSound sound, const Coord3f& position, bool isLocal);
void AvSoundPlayEffect(EAvSoundEffect effect, const Coord3f& position, bool isLocal);
void AvSoundPlayNamed(const FilePath& name, const Coord3f& position, bool isLocal);

// Counts the impacts of the last six seconds, in four periods of a second and a half.
class CAvImpactWindow {
public:
    // Adds an impact, and returns the count.
    uint32_t Count(double nowSeconds);

private:
    std::array<uint32_t, 4> m_counts = {};  // the oldest period first
    double m_start = 0;
};
