// Writers for the chunks that Scenery.h adds, from the records that the client reads. Any thread may call.
#pragma once

#include "Engine/Map/Environment/EnvRecord.h"
#include "Engine/Map/Shore/ShoreChain.h"
#include "Engine/Map/Sound/MapSound.h"
#include "Sandbox/Content/Scenery/Scenery.h"

// Rounds numbers to values that the chunk can store. An environment that isn't active needs a tag.
MapChunkDesc SceneryWriteEnvironment(const EnvData& data);
MapChunkDesc SceneryWriteWater();
// All shores use the same foam.
MapChunkDesc SceneryWriteShore(std::span<const ShoreChain> chains);
MapChunkDesc SceneryWriteSounds(const MapSoundData& data);

// Convert a plan to records.
EnvData SceneryGetEnvironment(const SceneryPlan& plan);
MapSoundData SceneryGetSounds(const SceneryPlan& plan);
// The lines where the ground meets the water, with rounded corners.
TArray<ShoreChain> SceneryTraceShores(const TrnGround& ground);
