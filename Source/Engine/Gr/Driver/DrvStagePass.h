// Passes from the stages that describe a material without programs.
#pragma once

#include "Engine/Gr/Driver/DrvDevice.h"
#include "Engine/Gr/Driver/DrvPass.h"

// `stages` with its last record; `passIndex` counts from 0, `shaderFlags` are EDdiShaderFlags. Nothing when a
// stage can't be drawn as such: with fewer stages in a pass it may become the first of its own.
std::optional<DrvPass> DrvMakeStagePass(std::span<const DdiStage> stages, uint32_t passIndex,
                                        uint32_t shaderFlags, const DrvDevice& device);
