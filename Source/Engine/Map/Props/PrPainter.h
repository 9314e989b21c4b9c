// Paints a prop's own copy of its texture, such as a banner in the colours of the team with that token.
#pragma once

#include <functional>

#include "Engine/Gr/Texture/GrTexture.h"

// The texture is the model's blit slot 2, or without one its slot 1. It is as the file has it.
using PrPainter = std::function<void(const HGrTexture& texture, uint32_t token, bool isSecondSlot)>;
