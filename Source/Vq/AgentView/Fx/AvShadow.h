// Characters' shadows. The nearest few are silhouettes, drawn from the sun in each frame; the others are
// round blobs. One that changes from the one to the other fades out and in again.
//
//     if (!m_shadow) m_shadow = AvShadowCreate(model, position, isControlled);
//     const bool isAnimated = AvShadowUpdate(m_shadow, model, {position, plane, seconds, speed, distance});
#pragma once

#include "Engine/Model/Model.h"

class CShadow;
// None may outlive AvShadowShutdown.
using HShadow = THandle<CShadow>;

// With the map there.
void AvShadowInit();
void AvShadowShutdown();

// At any time. 0 and 1 have only blobs; 2 has one silhouette, 3 nine, and 4 has thirty-two finer ones and
// reaches further.
constexpr uint32_t AV_SHADOW_TYPES = 5;
uint32_t AvShadowGetType();
void AvShadowSetType(uint32_t type);
// Shadows reach as far as before.
void AvShadowSetBlobsOnly(bool isOn);
// From the camera. Shadows have faded to nothing there.
float AvShadowGetDistanceMax();

// The controlled character's is always a silhouette, if there are any.
HShadow AvShadowCreate(const HModel& model, const Coord3f& position, bool isControlled);

struct AvShadowStep {
    Coord3f position;
    uint32_t plane;
    float seconds, animationSpeed;
    float cameraDistance;
    float presence = 1;  // how much there is of who casts it
};
// Returns whether it drew a silhouette, and so has animated the model by the step's time. The current
// transforms and render target stay as they are.
bool AvShadowUpdate(const HShadow& shadow, const HModel& model, const AvShadowStep& step);
// Takes it off the ground until its next update.
void AvShadowHide(const HShadow& shadow);
// It fades out over so long, and stays so until it is told 0.
void AvShadowFade(const HShadow& shadow, float seconds);

// Each once in a frame: the first gives the silhouettes to those nearest to the point, by fading them; the
// second makes the change when they have faded.
void AvShadowUpdateProximity(const Coord3f& reference);
void AvShadowUpdateAll();
