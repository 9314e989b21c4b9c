// Streaks: the fading ribbon behind a swung weapon or a projectile. One grows for a while, and goes by itself
// when it has faded.
#pragma once

#include "Engine/Model/Model.h"

// Builds now what would hold up the first blow.
void AvStreakInit();
// It runs between the model's two points AV_POINT_STREAK_EDGE. A model without them leaves none, or with
// `mayFallBack` a narrow one from its point 0.
void AvStreakCreate(uint32_t streakClass, const HModel& model, float seconds, bool mayFallBack);
// After their models have been animated. Appends what is to be drawn, with the current camera; returns
// whether there was anything.
bool AvStreakUpdateAll(float seconds, TArray<HGrModel>& models);
void AvStreakShutdown();
size_t AvStreakGetCount();
