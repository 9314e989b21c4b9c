// Finds attachment points of models, and poses models.
#pragma once

#include "Engine/Model/Model.h"

// The world position of the model's first attachment point with this key.
std::optional<Coord3f> AvUtilGetActionPoint(const HModel& model, uint32_t key);
// Fills `points` completely, or returns false.
bool AvUtilGetActionPoints(const HModel& model, uint32_t key, std::span<Coord3f> points);

// Places a model so that it truly faces `forward` and stands along `up`: unit vectors at a right angle.
void AvUtilSetPose(const HModel& model, const Coord3f& position, const Coord3f& forward, const Coord3f& up);
