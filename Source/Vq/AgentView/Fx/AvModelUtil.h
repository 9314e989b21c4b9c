// Asking models for their points, and posing them.
#pragma once

#include "Engine/Model/Model.h"

// Where the model's first attachment point with the key is in the world.
std::optional<Coord3f> AvUtilGetActionPoint(const HModel& model, uint32_t key);
// As many of them as `points` holds, or false.
bool AvUtilGetActionPoints(const HModel& model, uint32_t key, std::span<Coord3f> points);

// Places a model so that it truly faces `forward` and stands along `up`: unit vectors at a right angle.
void AvUtilSetPose(const HModel& model, const Coord3f& position, const Coord3f& forward, const Coord3f& up);
