#pragma once

#include "Sandbox/Content/Music/Tune.h"

constexpr uint32_t SCENERY_TUNES = 5;

std::span<const MusicTune> SceneryGetTunes();
