// Streaks: the fading ribbon behind a swung weapon or a projectile. A streak grows for some time, fades, and
// then removes itself.
#pragma once

#include "Engine/Model/Model.h"

// Prepares a material, so that the first blow doesn't stall the frame.
void AvStreakInit();
// The ribbon is spanned by the model's two points AV_POINT_STREAK_EDGE. A model without them has no streak,
// or with `mayFallBack` a narrow one at its point 0.
void AvStreakCreate(uint32_t streakClass, const HModel& model, float seconds, bool mayFallBack);
// Call it after the models have been animated. Appends the models to be drawn by the current camera. Returns
// whether there were any.
bool AvStreakUpdateAll(float seconds, TArray<HGrModel>& models);
void AvStreakShutdown();
size_t AvStreakGetCount();
