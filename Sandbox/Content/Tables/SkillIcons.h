// The icons of skills. Each is a small mosaic in its profession's colours, with a sign for the skill's
// effect. The skill's manner decides how the tiles are arranged, and elite skills have a golden wreath.
#pragma once

#include "Engine/Gr/Img/Image.h"
#include "Sandbox/Content/Catalog/Catalog.h"

constexpr uint32_t SKILL_ICON_SIZE = 64;

CImage SkillIconPaint(uint32_t skill);
void SkillIconsList(CCatalog& catalog);
