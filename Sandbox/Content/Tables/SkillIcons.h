// The pictures of the skills. Each is a small mosaic in its profession's colours, with a sign for what the
// skill does; its manner changes how the tiles are laid, and elite skills wear a golden wreath.
#pragma once

#include "Engine/Gr/Img/Image.h"
#include "Sandbox/Content/Catalog/Catalog.h"

constexpr uint32_t SKILL_ICON_SIZE = 64;

CImage SkillIconPaint(uint32_t skill);
void SkillIconsList(CCatalog& catalog);
