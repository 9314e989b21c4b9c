// Writers of the chunks that Scenery.h adds, from the records that the client reads them into. Any thread.
#pragma once

#include "Engine/Map/Environment/EnvRecord.h"
#include "Engine/Map/Shore/ShoreChain.h"
#include "Engine/Map/Sound/MapSound.h"
#include "Sandbox/Content/Scenery/Scenery.h"

// Numbers are rounded to what the chunk can hold. An environment that isn't active needs a tag.
MapChunkDesc SceneryWriteEnvironment(const EnvData& data);
MapChunkDesc SceneryWriteWater();
// All have the one foam.
MapChunkDesc SceneryWriteShore(std::span<const ShoreChain> chains);
MapChunkDesc SceneryWriteSounds(const MapSoundData& data);

// The records of a plan.
EnvData SceneryGetEnvironment(const SceneryPlan& plan);
MapSoundData SceneryGetSounds(const SceneryPlan& plan);
// The lines where the ground meets the water, with their corners rounded off.
TArray<ShoreChain> SceneryTraceShores(const TrnGround& ground);
