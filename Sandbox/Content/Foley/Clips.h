// The recipes of this area. Those with a seed give another take of the same sound for each.
#pragma once

#include "Sandbox/Content/Foley/Foley.h"
#include "Vq/AgentView/Keys/AvSoundIds.h"

enum EClipWeapon : uint32_t { CLIP_POINT, CLIP_BLUNT, CLIP_EDGE, CLIP_WEAPONS };

ByteArray ClipMakeImpact(EClipWeapon weapon, EAvMaterial material, uint32_t seed);
ByteArray ClipMake(EFoley sound, uint32_t seed);
ByteArray ClipMakeCry(EFoleyVoice voice, EFoleyCry cry, uint32_t seed);
ByteArray ClipMakeCombatMusic();
