// Makes the clips of this area. A different seed gives a different take of the same sound.
#pragma once

#include "Sandbox/Content/Foley/Foley.h"
#include "Vq/AgentView/Keys/AvSoundIds.h"

enum EClipWeapon : uint32_t { CLIP_POINT, CLIP_BLUNT, CLIP_EDGE, CLIP_WEAPONS };

ByteArray ClipMakeImpact(EClipWeapon weapon, EAvMaterial material, uint32_t seed);
ByteArray ClipMake(EFoley sound, uint32_t seed);
ByteArray ClipMakeCry(EFoleyVoice voice, EFoleyCry cry, uint32_t seed);
ByteArray ClipMakeCombatMusic();
