// The signs on the skills' pictures: a weapon for attacks, else an emblem of the deed.
#pragma once

#include "Sandbox/Content/Paint/Canvas.h"
#include "Vq/Const/ConstSkill.h"

// `variant` tells apart skills of one profession that do the same.
void SkillSignDraw(CBrush& brush, const SkillData& skill, const PaintColor& color, uint32_t variant);
