// A fast sampler for the most common textures: colours with usual filters, whose sizes are powers of two if
// they wrap.
#pragma once

#include "Platform/Direct3d/Soft/SoftSampler.h"

bool SoftIsPlain(const SoftSampler& sampler, const SoftSampling& sampling);
void SoftSamplePlain(const SoftSampler& sampler, const SoftSampling& sampling, uint32_t groups);
