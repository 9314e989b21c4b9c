// The signs on the skills' icons: a weapon for attacks, or else a symbol of the effect.
#pragma once

#include "Sandbox/Content/Paint/Canvas.h"
#include "Vq/Const/ConstSkill.h"

// `variant` distinguishes skills of the same profession with the same effect.
void SkillSignDraw(CBrush& brush, const SkillData& skill, const PaintColor& color, uint32_t variant);
