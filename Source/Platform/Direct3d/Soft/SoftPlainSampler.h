// Reads the textures that nearly all pixels read: colours, filtered as usual, with sides that are powers of
// two where they wrap.
#pragma once

#include "Platform/Direct3d/Soft/SoftSampler.h"

bool SoftIsPlain(const SoftSampler& sampler, const SoftSampling& sampling);
void SoftSamplePlain(const SoftSampler& sampler, const SoftSampling& sampling, uint32_t groups);
