// Reads the textures that nearly all pixels read: colours, with sides that are powers of two, filtered as
// usual.
#pragma once

#include "Platform/Direct3d/Soft/SoftSampler.h"

bool SoftIsPlain(const SoftSampler& sampler, const SoftSampling& sampling);
void SoftSamplePlain(const SoftSampler& sampler, const SoftSampling& sampling, uint32_t groups);
